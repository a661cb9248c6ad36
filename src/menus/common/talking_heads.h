#pragma once

#include "common/localisation/localised_text.h"
#include "engine/animation/animator.h"
#include "engine/graphics/image.h"
#include "engine/ui/widget.h"

struct DialogueData;

// Plays a dialogue between two portraits. A click anywhere completes the line that is rolling in, or else shows the next.
// Its template is "kit/talking_heads".
class TalkingHeads : public Component {
public:
	struct Head {
		Ref<Image> actorIcon;
		Ref<QM_TextUI> actorName;

		FIELDS(Required(actorIcon), Required(actorName))
	};

	// One that has no record is logged, and ends at once.
	void StartDialogue(int dialogueId);
	void ProgressDialogue();
	void EndDialogue();

	// Once for each dialogue, also a skipped one. A listener may start the next.
	Event<> dialogueCompleted;

	Ref<Animator> animator;
	Ref<Button> skipButton;
	Ref<TextRoller> textBox;
	Ref<Image> background;

	// Left, then right.
	std::array<Head, 2> actors;

	// Otherwise the box stays, with "processing" in the place of "nextButton".
	bool turnOffOnComplete = true;
	Ref<SceneObject> processing;
	Ref<SceneObject> nextButton;

	FIELDS(animator, skipButton, textBox, background, actors, turnOffOnComplete, processing, nextButton)

protected:
	void OnCreate() override { Listen(skipButton->onClick, &TalkingHeads::EndDialogue); }
	void OnUpdate() override;

private:
	void ShowProcessing(bool isProcessing);

	const DialogueData* dialogue = nullptr;
	size_t dialogueStep = 0;
	int64_t startFrame = -1;

	// Also after the last line, and before the first dialogue.
	bool dialogueSkipped = true;
};
