// The player numbers of these records do not travel, so none is used: ids are looked for on both sides, and what is shown
// over the board belongs to the local half.

#include "analytics/events/analytics_manager.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "ingame_ui/animation/effect.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/cards/hover_cards.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/panels/announcer.h"
#include "ingame_ui/panels/message_display.h"
#include "ingame_ui/panels/tutorial_guide.h"
#include "ingame_ui/playback/hand_cards.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/units/monkey.h"
#include "simbridge/events/presentation_events.h"
#include "simbridge/events/tutorial_events.h"

namespace {

// Looks the monkey up by id on each call, so it can be used after a wait. An id that is gone, or
// that names something other than a monkey, does nothing.
void ShowReadiness(ObjectId id, bool shown)
{
	if (auto* monkey = dynamic_cast<InGameUI::Monkey*>(InGameUI::TryGetTarget(id)))
		monkey->ToggleReadyVFX(shown);
}

// The hint stands for the glow of a monkey that is ready.
Task<> HintAtDrag(ObjectId fromId, ObjectId targetId, TutorialGuide& guide)
{
	// Only ids are kept across the animation. The monkey that gets its glow back is looked up
	// afresh and may have left the board meanwhile.
	ShowReadiness(fromId, false);
	co_await guide.ShowDragAnimation(fromId, targetId);
	ShowReadiness(fromId, true);
}

// The screen reports it, because the rules may run on a host that reports nothing.
void ReportMessage(const MessageData& message)
{
	AnalyticsManager::PopupSummoned(message.name, message.uniqueId);
}

Task<> DoAction(const ShowMessageEvent& event, InGameUI& screen)
{
	// The message lets the announcer finish first. The screen may be closed during that wait,
	// hence the test that follows.
	co_await screen.announcer->UntilFree();
	if (!screen.Exists())
		co_return;

	std::vector<const MessageData*> messages;
	for (const int id : event.messageId) {
		// An unknown id is left out and the rest still show: of 4, 9 and 7 with 9 unknown, 4 and 7
		// are narrated in that order.
		const MessageData* message = ShownRecords::FindMessage(id);
		if (!message)
			continue;
		messages.push_back(message);
		ReportMessage(*message);
		// This milestone hangs on the message's name, so renaming the message in the data would
		// stop the report.
		if (message->name == "Tutorial_PlimpAttack")
			AnalyticsManager::FirstTimeUserExperience("tutorial_1_turn_end");
	}
	// The next record waits until the narration is over.
	co_await screen.messageObject->Narrate(std::move(messages));
}

Task<> DoAction(const UpdateTutorialTextEvent& event, InGameUI& screen)
{
	ReportMessage(*AllData::Get().allMessageData.GetMessageFromID(event.messageId));
	return screen.tutorial->UpdateTutorialText(event.messageId);
}

Task<> DoAction(const TutorialMessageMarkersEvent& event, InGameUI& screen)
{
	screen.tutorial->AddTutorialMessageMarkers(event.messageId, event.cardId);
	return {};
}

Task<> DoAction(const TutorialRemoveMessageMarkersEvent&, InGameUI& screen)
{
	screen.tutorial->RemoveTutorialMessageMarkers();
	return {};
}

Task<> DoAction(const ShowMarkerEvent& event, InGameUI& screen)
{
	// The hands are searched first, then the targets, and an id found in neither puts the marker
	// on the local player's interface.
	if (Cards::Card* card = FindInHands(screen, event.targetId))
		return card->ShowMarker(event.markerId);
	Target* view = screen.GetTarget(event.targetId);
	return view ? view->ShowMarker(event.markerId) : screen.clientUI->ShowMarker(event.markerId);
}

Task<> DoAction(const HideMarkersEvent& event, InGameUI& screen)
{
	// The same order of search as in ShowMarkerEvent, so that a marker is taken off the view that
	// received it. Change the two together.
	if (Cards::Card* card = FindInHands(screen, event.targetId))
		card->HideMarkers();
	else if (Target* view = screen.GetTarget(event.targetId))
		return view->HideMarkers();
	else
		screen.clientUI->HideMarkers();
	return {};
}

Task<> DoAction(const ShowHoverCardEvent& event, InGameUI& screen)
{
	// Only a CardUnit has card data to show. Any other target, or none, leaves the screen as it
	// is.
	const auto* view = dynamic_cast<const CardUnit*>(screen.GetTarget(event.targetId));
	if (const CardData* card = view ? view->GetCardData() : nullptr)
		screen.clientUI->ShowHoverCard(
			HoverCards::kScriptedId, card, view->Variables(), view->GetPosition(), {}, {}, event.markerId);
	return {};
}

Task<> DoAction(const HideHoverCardEvent&, InGameUI& screen)
{
	// The id is shared with ShowHoverCardEvent, so only the card shown by script is taken down and
	// not one under the pointer.
	screen.clientUI->HideHoverCard(HoverCards::kScriptedId);
	return {};
}

Task<> DoAction(const ShowDragAnimationEvent& event, InGameUI& screen)
{
	// The hint runs beside the match and outlasts this record, so it gets copies of the ids and no
	// reference to the event.
	TaskExtensions::RunAsync(HintAtDrag(event.fromId, event.targetId, *screen.tutorial));
	return {};
}

Task<> DoAction(const HideDragAnimationEvent& event, InGameUI& screen)
{
	screen.tutorial->HideDragAnimation();
	// HintAtDrag also turns the glow on when its animation ends. Doing it here makes the glow
	// return with this record, without waiting for that task.
	ShowReadiness(event.fromId, true);
	return {};
}

// The tutorial's steps are kept in a second record, which is no second completion.
Task<> DoAction(const CompleteCampaignStepEvent& event, InGameUI& screen)
{
	// Every completed step goes to the services, but analytics hears only of steps in the campaign
	// that this match belongs to.
	MatchScreenServices::Get().CompleteCampaignStep(event.campaignId, event.campaignStepId);
	if (event.campaignId == screen.Match().gameInfo.CampaignId)
		AnalyticsManager::TutorialStepComplete(ToString(event.campaignId), ToString(event.campaignStepId));
	return {};
}

REGISTER_PLAYBACK(ShowMessageEvent, UpdateTutorialTextEvent, TutorialMessageMarkersEvent, TutorialRemoveMessageMarkersEvent,
	ShowMarkerEvent, HideMarkersEvent, ShowHoverCardEvent, HideHoverCardEvent, ShowDragAnimationEvent, HideDragAnimationEvent,
	CompleteCampaignStepEvent);

} // namespace
