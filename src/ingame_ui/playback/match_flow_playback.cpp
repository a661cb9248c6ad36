/*
 * Takes a match from its start through mulligans, turns and action counts to its result and
 * rewards, mostly by passing records on to the screen. The starts of match and turn and the end of
 * the match return the screen's task, so later records wait for them. The others are done at once.
 */
#include "analytics/events/analytics_manager.h"
#include "ingame_ui/input/client_ui.h"
#include "ingame_ui/playback/playback.h"
#include "ingame_ui/screen/history_text.h"
#include "simbridge/client/client_bridge.h"
#include "simbridge/events/match_flow_events.h"

namespace {

Task<> DoAction(const StartMatchEvent& event, InGameUI& screen)
{
	return screen.OnMatchStarted(event);
}

Task<> DoAction(const MulliganCardEvent& event, InGameUI& screen)
{
	screen.GetPlayerUI(event.playerNumber)->UpdateMulligan(event.mulligansUsed, event.mulligansMax);
	// The counters above are refreshed for a refused mulligan too, but only a valid one is
	// reported.
	if (event.valid)
		AnalyticsManager::Mulligan(event.cardDataId, true);
	return {};
}

Task<> DoAction(const StartTurnEvent& event, InGameUI& screen)
{
	InGameUI::AddHistoryEntry("HistoryMessageTurnStarted", HistoryText::Player(event.playerNumber));
	// Resets the haste before the screen announces the turn, so the opponent starts at full length
	// again.
	if (!screen.Bridge().IsClientPlayer(event.playerNumber))
		Playback::BeginOpponentsTurn();
	return screen.OnTurnStarted(event.playerNumber, event.currentRound);
}

Task<> DoAction(const UpdateActionsEvent& event, InGameUI& screen)
{
	const Ref<PlayerUI> half = screen.GetPlayerUI(event.playerNumber);
	// Stored before the notification, which carries no value of its own.
	half->availableActions = event.availableActions;
	half->OnAvailableActionsChanged();
	return {};
}

Task<> DoAction(const EndTurnEvent& event, InGameUI& screen)
{
	// After a refusal the turn goes on, so no end is written to the history.
	if (event.actionDenied) {
		screen.OnTurnEndedCancelled(event.playerNumber);
		return {};
	}
	InGameUI::AddHistoryEntry("HistoryMessageTurnEnded", HistoryText::Player(event.playerNumber));
	screen.OnTurnEnded(event.playerNumber);
	return {};
}

Task<> DoAction(const PingEndTurnEvent&, InGameUI& screen)
{
	screen.clientUI->PlayerTransitionReady();
	return {};
}

Task<> DoAction(const EndMatchEvent& event, InGameUI& screen)
{
	// The winner's enum value doubles as the player number. A draw names no player and gets no
	// entry.
	if (event.endMatchWinner != EndMatchWinner::Draw)
		InGameUI::AddHistoryEntry("HistoryMessageGameWon", HistoryText::Player(static_cast<int>(event.endMatchWinner)));
	return screen.OnMatchEnded(event);
}

Task<> DoAction(const EndMatchRewardsEvent& event, InGameUI& screen)
{
	screen.OnMatchXpAwarded(event);
	return {};
}

REGISTER_PLAYBACK(StartMatchEvent, MulliganCardEvent, StartTurnEvent, UpdateActionsEvent, EndTurnEvent, PingEndTurnEvent,
	EndMatchEvent, EndMatchRewardsEvent);

} // namespace
