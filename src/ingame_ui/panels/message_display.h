#pragma once

#include "common/localisation/localised_text.h"
#include "data/effects.h"
#include "engine/animation/animator.h"
#include "engine/graphics/image.h"

#include <deque>

// Shows what characters say during a match, one message after another. It is hidden while there is none.
class MessageDisplay : public Component {
public:
	// The box for one position on the screen.
	class MessageGroup : public Component {
	public:
		MessagePosition messagePosition = MessagePosition::TopLeftTitle;
		Ref<Text> titleText;
		Ref<Image> titleBackground;
		Ref<Image> actorIcon;
		Ref<TextRoller> descriptionText;

		FIELDS(messagePosition, titleText, titleBackground, actorIcon, descriptionText)
	};

	// Ends when the player has pressed through all of them: a press completes a text that is still rolling, and otherwise
	// goes on. One that is held from before does not count.
	Task<> Narrate(std::vector<const MessageData*> messages);

	bool HasMessages() const { return currentText != nullptr; }
	void ForceContinue();

	// Ends the present messages, and lets no more come: a conceded match would wait behind them.
	void Silence();

	// The two portraits hear the triggers "Talk", "Shout" and "Stop".
	Ref<Animator> leftActorContainer;
	Ref<Image> leftScreenActor;
	Ref<Animator> rightActorContainer;
	Ref<Image> rightScreenActor;
	std::vector<Ref<MessageGroup>> messageGroups;

	FIELDS(leftActorContainer, leftScreenActor, rightActorContainer, rightScreenActor, messageGroups)

private:
	void ShowNext();
	void ShowMessage(const MessageData& message);
	void ShowSpeakers(const MessageData& message);
	MessageGroup& GroupAt(MessagePosition position) const;

	bool isSilent = false;
	std::deque<const MessageData*> pendingMessages;
	Ref<TextRoller> currentText;
	Ref<Animator> speaker;
};
