/*
 * Plays a queue of messages one at a time, each in the box for its position, with up to two
 * portraits beside it. Narrate fills the queue and then waits frame by frame, while ShowNext takes
 * the front message off and has it drawn. The text on show doubles as the sign that narration is
 * running: once it is null, HasMessages turns false and the waiting loop ends. Silence takes the
 * same way out, by emptying the queue before it calls ShowNext.
 */
#include "ingame_ui/panels/message_display.h"

#include "common/basics/debug.h"
#include "common/localisation/localization_manager.h"
#include "ingame_ui/input/input_controller.h"
#include "ingame_ui/panels/show_picture.h"
#include "ingame_ui/panels/side_panels.h"
#include "menus/framework/menu_popups.h"

using MessageGroup = MessageDisplay::MessageGroup;

namespace {

// The side panels lie over the messages, and a press on one is no answer to who speaks.
bool IsPressForMessages()
{
	const std::vector<SceneObject*> hits = InputController::GetEventSystemRaycastResults();
	return !MenuPopups::IsPopupActive() && (hits.empty() || !hits.front()->FindAbove<SidePanels>());
}

} // namespace

Task<> MessageDisplay::Narrate(std::vector<const MessageData*> messages)
{
	if (messages.empty()) {
		QMDebug::LogErrorFormat("ERROR: {} was sent {} message data", Object().name, "no");
		co_return;
	}
	if (isSilent)
		co_return;
	// This replaces what was still queued. Only pointers are kept, so the message data must
	// outlive its turn in the queue.
	pendingMessages.assign(messages.begin(), messages.end());
	ShowNext();

	InputController::SetInputLock(InputLockType::InGameUI);
	// A press that began before the narration is waited out here, under the lock, so that it
	// cannot skip the first message.
	while (InputController::IsInputDown() && Exists())
		co_await NextFrame();
	InputController::SetInputLock(InputLockType::None);

	while (HasMessages()) {
		co_await NextFrame();
		// Silence may have ended the messages during the wait, so this asks again before it takes
		// a press.
		if (HasMessages() && InputController::IsInputDownThisFrame() && IsPressForMessages())
			ForceContinue();
	}
}

void MessageDisplay::ForceContinue()
{
	if (currentText && currentText->textStarted)
		currentText->InterruptRollingText();
	else
		ShowNext();
}

void MessageDisplay::Silence()
{
	isSilent = true;
	pendingMessages.clear();
	ShowNext();
}

void MessageDisplay::ShowNext()
{
	currentText = nullptr;
	for (const Ref<MessageGroup>& group : messageGroups)
		group->Object().SetActive(false);

	Object().SetActive(!pendingMessages.empty());
	if (pendingMessages.empty())
		return;
	const MessageData* message = pendingMessages.front();
	pendingMessages.pop_front();
	ShowMessage(*message);
}

void MessageDisplay::ShowMessage(const MessageData& message)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	MessageGroup& group = GroupAt(message.position);
	group.Object().SetActive(true);
	group.titleText->SetText(message.messageTitleKey.empty() ? "" : texts.GetText(message.messageTitleKey));
	group.descriptionText->SetRollingText(texts.GetText(message.messageDiscriptionKey));
	currentText = group.descriptionText;

	ShowPicture(*group.titleBackground, message.titleBackground);
	ShowPicture(*group.actorIcon, message.actorIcon);
	ShowSpeakers(message);
}

void MessageDisplay::ShowSpeakers(const MessageData& message)
{
	using enum MessagePosition;
	const Ref<Animator> previous = speaker;
	leftActorContainer->Object().SetActive(ShowPicture(*leftScreenActor, message.leftActorIcon));
	rightActorContainer->Object().SetActive(ShowPicture(*rightScreenActor, message.rightActorIcon));

	// With both portraits shown and a message on the right, this clears the speaker and the next
	// check sets the right one. If the left one spoke before, it then hears "Stop".
	if (leftActorContainer->Object().IsActive())
		speaker = message.position == TopLeftTitle ? leftActorContainer : Ref<Animator>();
	const bool onTheRight = message.position == BottomRightTitle || message.position == MiddleRightTitle;
	if (rightActorContainer->Object().IsActive() && onTheRight)
		speaker = rightActorContainer;

	if (previous && previous.Get() != speaker.Get())
		previous->SetTrigger("Stop");
	if (speaker)
		speaker->SetTrigger(message.shout ? "Shout" : "Talk");
}

// A message must not get lost for want of its box, so the first one stands in.
MessageGroup& MessageDisplay::GroupAt(MessagePosition position) const
{
	for (const Ref<MessageGroup>& group : messageGroups) {
		if (group->messagePosition == position)
			return *group;
	}
	QMDebug::LogError("No message box is at " + ToString(position));
	// At least one group must be set up, since at(0) throws on an empty list.
	return *messageGroups.at(0);
}

REGISTER_KINDS(MessageDisplay, MessageGroup);
