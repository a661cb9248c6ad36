/*
 * Brings monkeys, plimps, blockers and traps onto the board, moves or replaces them, and takes
 * them off again. Most handlers only find the player's half and return the task of the method they
 * call there. Adding a monkey or a plimp also reports to the analytics if it is the client
 * player's own, and storm plimps and removals leave an entry in the history.
 */
#include "analytics/events/analytics_manager.h"
#include "data/all_data.h"
#include "ingame_ui/board/play_field_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/screen/history_text.h"
#include "ingame_ui/units/monkey.h"
#include "ingame_ui/units/plimp.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/board_events.h"

namespace {

constexpr int kPauseAfterMonkeyMilliseconds = 500;

Task<> DoAction(const AddMonkeyToPlayFieldEvent& event, InGameUI& screen)
{
	// Asked before the wait, so that the screen is not needed after it. The event is still read
	// then, and must live until the task ends.
	const bool own = screen.Bridge().IsClientPlayer(event.playerNumber);
	co_await screen.GetPlayerUI(event.playerNumber)
		->AddMonkey(event.uniqueDataId, event.id, event.variables, event.cosmetics, event.playFieldPosition, event.silent);
	if (own)
		AnalyticsManager::CreateMonkey(event.id, event.uniqueDataId, event.playFieldPosition);
	// Begun only after the monkey's own task is over; a silent arrival gets no pause.
	if (!event.silent)
		Playback::BeginPause(kPauseAfterMonkeyMilliseconds);
}

Task<> DoAction(const AddPlimpToPlayFieldEvent& event, InGameUI& screen)
{
	// A negative StruckPlayer means that there is nobody to name, and an unknown card id has no
	// card to name; either way the entry is left out. The plimp itself is added regardless.
	if (const CardData* card = AllData::Get().allCardsData.allCards.Find(event.cardId); card && screen.StruckPlayer() >= 0)
		InGameUI::AddHistoryEntry(
			"HistoryMessageStormPlimp", HistoryText::Card(*card), HistoryText::Player(screen.StruckPlayer()));
	const bool own = screen.Bridge().IsClientPlayer(event.playerNumber);
	co_await screen.GetPlayerUI(event.playerNumber)
		->AddPlimp(event.cardId, event.plimpId, event.variables, event.cosmetics, event.placeholderId);
	if (own)
		AnalyticsManager::CreatePlimp(event.plimpId, event.cardId);
}

Task<> DoAction(const MoveMonkeyEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->MoveMonkey(event.id, event.playfieldPosition);
}

Task<> DoAction(const ReplaceMonkeyEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->ReplaceMonkey(event.id);
}

Task<> DoAction(const AddMonkeyBlockerEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->AddMonkeyBlocker(event.blockerDataId, event.blockerId, event.index);
}

Task<> DoAction(const AddPlimpBlockerEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->AddPlimpBlocker(event.blockerDataId, event.blockerId, event.index);
}

Task<> DoAction(const AddTrapToPlayFieldEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->AddTrap(event.trapDataId, event.trapId, event.variables, event.playFieldIndex);
}

Task<> DoAction(const ReplaceTrapEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->ReplaceTrap(event.id);
}

Task<> DoAction(const ExpiredEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->playFieldUI->ExpireTarget(screen.GetTarget(event.id));
}

Task<> DoAction(const DiedEvent& event, InGameUI& screen)
{
	return screen.GetPlayerUI(event.playerNumber)->playFieldUI->KillTarget(screen.GetTarget(event.id));
}

Task<> DoAction(const RemovedEvent& event, InGameUI& screen)
{
	// The view is looked up once and its card noted before RemoveTarget, because the entry reads
	// the card through the view.
	Target* view = screen.GetTarget(event.id);
	const auto note = [&](std::string_view key, const CardData& card) {
		InGameUI::AddHistoryEntry(key, HistoryText::Player(event.playerNumber), HistoryText::Card(card));
	};
	// A cast of null gives null, so an id without a view leaves no entry, and neither does a view
	// that is no monkey or plimp.
	if (const auto* monkey = dynamic_cast<InGameUI::Monkey*>(view))
		note("HistoryMessageMonkeyRemoved", *monkey->cardData);
	else if (const auto* plimp = dynamic_cast<InGameUI::Plimp*>(view))
		note("HistoryMessagePlimpRemoved", *plimp->cardData);
	screen.GetPlayerUI(event.playerNumber)->playFieldUI->RemoveTarget(view);
	// Unlike expiring and dying, a plain removal hands back no task to wait for.
	return {};
}

} // namespace

REGISTER_PLAYBACK(AddMonkeyToPlayFieldEvent, AddPlimpToPlayFieldEvent, MoveMonkeyEvent, ReplaceMonkeyEvent, AddMonkeyBlockerEvent,
	AddPlimpBlockerEvent, AddTrapToPlayFieldEvent, ReplaceTrapEvent, ExpiredEvent, DiedEvent, RemovedEvent);
