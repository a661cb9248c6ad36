// GameTest in a match.

#include "ingame_ui/screen/in_game_ui.h"
#include "local_services/matches/matchmaking.h"
#include "menus/framework/menu_names.h"
#include "simbridge/server/single_player_server.h"
#include "simulation/match/match_simulator.h"
#include "support/game/game_test.h"
#include "user/game.h"

void GameTest::PlayToMulligan()
{
	// When the match screen already exists, the map has been accepted and only the hand is left to
	// wait for.
	if (!InGameUI::Instance()) {
		WaitUntil("an offer of a map", [] { return IsShown("confirmMap") && Find<Button>("confirmMap").IsInteractable(); });
		Press("confirmMap");
	}
	WaitUntil("the opening hand", [] { return IsShown("confirmHandBtn"); });
}

void GameTest::PlayMatch(Ending ending, int turns)
{
	PlayToMulligan();
	Press("confirmHandBtn");

	const InGameUI& screen = *InGameUI::Instance();
	const int self = screen.Bridge().GetClientPlayerNumber();
	// A round counts only if it is later than the last one played, because the screen may still
	// show the same turn just after EndTurn. With three turns, EndTurn is called three times and
	// the loop ends at the start of the fourth.
	for (int turn = 0, lastRound = -1;; ++turn) {
		WaitUntil(
			"the player's turn",
			[&] {
				return screen.HasEnded() ||
					(screen.IsIdle() && screen.ActivePlayer() == self && screen.CurrentRound() > lastRound);
			},
			5min);
		// This comes before the count of turns, so a match that ended early is reported and not
		// taken for the wanted ending.
		if (screen.HasEnded())
			throw std::runtime_error(fmt::format("The match ended by itself after {} turns", turn));
		if (turn == turns)
			break;
		lastRound = screen.CurrentRound();
		screen.Bridge().EndTurn();
	}

	MatchSimulator& rules = RulesOfMatch();
	// The players are numbered 0 and 1, so 1 - self is the opponent. RunChecks then has the rules
	// act on the health of 0.
	rules.GetPlayer(ending == Ending::Win ? 1 - self : self).SetPlayerHealth(0);
	rules.RunChecks();
	WaitUntil("the end of the match", [] { return IsShown("exitBtn") && Find<Button>("exitBtn").IsInteractable(); });
}

MatchSimulator& GameTest::RulesOfMatch()
{
	const Game& game = *Game::Instance();
	std::shared_ptr<ServerSession> session;
	if (const auto* local = dynamic_cast<SinglePlayerServer*>(game.Server.get()))
		session = local->serverSession;
	else if (game.Bridge)
		session = Services().Get<Local::Matchmaking>().lobbies.host.FindMatch(game.Bridge->GetMatchId());
	// The local pointer ends with this call, so the reference is good only while the server keeps
	// the session.
	return session && session->matchSimulator ? *session->matchSimulator : throw std::logic_error("No match is on");
}
