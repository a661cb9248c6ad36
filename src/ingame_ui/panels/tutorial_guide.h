#pragma once

#include "data/ids.h"
#include "engine/animation/animator.h"
#include "engine/text/text.h"
#include "ingame_ui/board/drag_anim_object.h"

struct MessageData;

// What a scripted match shows to lead the player: the text of the present lesson, and a hint at what to drag where.
class TutorialGuide : public Component {
public:
	// The box shows the message's title while the player has the move; an empty one takes the box away. Throws MissingRecord
	// for an unknown id.
	Task<> UpdateTutorialText(int messageId);

	// From now on, grabbing that card changes the text, until it is put back.
	void AddTutorialMessageMarkers(int messageId, CardId cardId);
	void RemoveTutorialMessageMarkers() { messageOfCard.clear(); }

	// Sends hints from one view to the other until they are hidden, or one of the two is gone. They, too, need the move.
	Task<> ShowDragAnimation(ObjectId fromId, ObjectId targetId);
	void HideDragAnimation();

	// Hears the bool "Hide" and the trigger "NewText".
	Ref<Animator> tutorialInfo;
	Ref<Text> tutorialInfoText;

	// The text before, which fades out.
	Ref<Text> tutorialAnimationText;

	Ref<SceneObject> dragAnimContainer;
	Ref<DragAnimObject> dragAnimTemplate;

	FIELDS(tutorialInfo, tutorialInfoText, tutorialAnimationText, dragAnimContainer, dragAnimTemplate)

protected:
	void OnUpdate() override;

private:
	void OnGrabbedCard(CardId cardId);
	void OnReleasedCard();
	void SendDragHint(const Target& from, Target& target);

	OrderedMap<CardId, int> messageOfCard;
	bool hearsGrabs = false;
	const MessageData* tutorialMessage = nullptr;
	const MessageData* messageBeforeGrab = nullptr;
	CancellationSource dragHints;
};

// A hand that takes hold of a card and carries it to where it can be played, again and again. It rests while somebody talks,
// while the card cannot be played, and until the player has the move.
class PointingHand : public Component {
public:
	Ref<SceneObject> hand;
	float seconds = 1.6f;

	FIELDS(hand, seconds)

protected:
	void OnUpdate() override;

private:
	// From 0 to 1.
	float way = 0;
};
