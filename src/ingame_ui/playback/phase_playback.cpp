// The phases before the first turn, and the opponent's pointer over their hand.

#include "common/basics/debug.h"
#include "ingame_ui/cards/hand_ui.h"
#include "ingame_ui/halves/player_ui.h"
#include "ingame_ui/playback/playback.h"
#include "simbridge/events/hand_events.h"
#include "simbridge/events/match_flow_events.h"

namespace {

// These two are for the lobby.

Task<> DoAction(const WaitingForMapConfirmationEvent&, InGameUI&)
{
	return {};
}

Task<> DoAction(const MoveToInGameEvent&, InGameUI&)
{
	return {};
}

Task<> DoAction(const WaitingForHandConfirmationEvent& event, InGameUI& screen)
{
	screen.GetPlayerUI(event.playerNumber)
		->WaitingForHandConfirmation(event.mulliganCount, event.mulliganMax, event.hasConfirmed);
	return {};
}

Task<> DoAction(const PlayersReadyEvent&, InGameUI& screen)
{
	screen.PlayersReady();
	return {};
}

Task<> DoAction(const HoveredOverCardEvent& event, InGameUI& screen)
{
	const HandUI& hand = *screen.GetPlayerUI(event.playerNumber)->handUI;
	Cards::Card* hovered = hand.GetCard(event.cardObjectId);

	// No error: a hover overtakes the record that draws its card, and the opponent may name any id.
	if (!hovered)
		return {};
	for (Cards::Card* card : hand.GetCards())
		card->ClearHighlight();
	hovered->Highlight();
	return {};
}

} // namespace

REGISTER_PLAYBACK(
	WaitingForMapConfirmationEvent, MoveToInGameEvent, WaitingForHandConfirmationEvent, PlayersReadyEvent, HoveredOverCardEvent);
