#pragma once

#include "app/quick_play.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "simbridge/client/client_bridge.h"
#include "support/display/fixture.h"

namespace Simulation {
class Player;
}

// The game with its shipped records and texts, and a seeded match against the AI on the real screen:
//
//     StartMatch(MatchSetup::Between(7, "Harrow", "Pyralis"));
//     EXPECT_EQ(Ui().ActivePlayer(), Me().playerIndex);
//
// A test of a single view need not open a match.
class MatchScreenTest : public DisplayTest {
protected:
	explicit MatchScreenTest(ApplicationOptions options = {});

	// Plays up to the choice of the opening hand.
	void OpenMatch(MatchSetup setup = MatchSetup::Between(1));

	// Also keeps that hand, and plays on to the player's first turn.
	void StartMatch(MatchSetup setup = MatchSetup::Between(1));

	// These step frames, and throw std::runtime_error when the simulated time runs out.
	void WaitUntil(const std::function<bool()>& condition, TimeSpan limit = 120s);
	void WaitUntilIdle();

	// Ends with the match too.
	void WaitForOwnTurn();

	// By the bridge, not by the pointer. Plays on to the player's next turn.
	void PassTurn();

	// Queues a record as though the rules had sent it. Play also waits until it has been shown.
	template <SimEventRecord Record>
	void Queue(Record record)
	{
		Bridge().ReceiveNewEventMessage(MakeSimEvent(std::move(record)));
	}

	template <SimEventRecord Record>
	void Play(Record record)
	{
		Queue(std::move(record));
		WaitUntilIdle();
	}

	// As the screen stack does.
	void CloseScreen();

	InGameUI& Ui() const { return *screen; }
	ClientBridge& Bridge() const { return screen->Bridge(); }
	MatchSimulator& Sim() const;
	Simulation::Player& Me() const;
	Simulation::Player& Opponent() const;

	std::shared_ptr<QuickPlay> quickPlay;
	Ref<InGameUI> screen;
};
