/*
 * Drives a real match screen by stepping frames until a condition holds. The rules run ahead of
 * what the screen shows, so the waits look at both the simulator and the screen. OpenMatch must
 * come first, since the bridge and the players are reached through what it opens.
 */
#include "support/screen/match_screen_test.h"

#include "app/start_services.h"
#include "menus/framework/menu_manager.h"
#include "simulation/match/match_simulator.h"
#include "simulation/player/player.h"

MatchScreenTest::MatchScreenTest(ApplicationOptions options) : DisplayTest(std::move(options))
{
	StartServices(application);
	quickPlay = QuickPlay::Install();
}

void MatchScreenTest::OpenMatch(MatchSetup setup)
{
	const Task<Ref<InGameUI>> opening = quickPlay->Open(std::move(setup));
	WaitUntil([&] { return opening.IsDone(); });
	screen = opening.Result();
	// Accepts a started match as well, in case no opening hand is offered.
	WaitUntil([this] { return Sim().IsMulliganOpen() || Sim().matchStarted; });
	WaitUntilIdle();
}

void MatchScreenTest::StartMatch(MatchSetup setup)
{
	OpenMatch(std::move(setup));
	Bridge().ConfirmHand();
	WaitForOwnTurn();
}

void MatchScreenTest::WaitUntil(const std::function<bool()>& condition, TimeSpan limit)
{
	// The condition is tested before the time, so one that comes true in the last step still
	// counts.
	const TimeSpan end = Clock::RealTimeSpan() + limit;
	while (!condition()) {
		if (Clock::RealTimeSpan() > end)
			throw std::runtime_error("What the test waits for did not happen");
		Step();
	}
}

void MatchScreenTest::WaitUntilIdle()
{
	// Gives the screen a frame to take up what was just queued; without it, the screen could still
	// look idle from before.
	Step();
	WaitUntil([this] { return screen->IsIdle(); });
}

void MatchScreenTest::WaitForOwnTurn()
{
	Step();
	WaitUntil([this] {
		const int own = Bridge().GetClientPlayerNumber();
		// The screen and the rules must agree on whose turn it is, with no switch between players
		// under way.
		const bool isOwnTurn = screen->ActivePlayer() == own && &Sim().GetCurrentPlayer() == &Me() && !Sim().IsSwitchPending();
		return screen->IsIdle() && (isOwnTurn || screen->HasEnded());
	});
}

void MatchScreenTest::PassTurn()
{
	Bridge().EndTurn();
	// First waits for the turn to leave the player. Otherwise WaitForOwnTurn could be satisfied by
	// the very turn that is being ended.
	WaitUntil([this] { return screen->ActivePlayer() != Bridge().GetClientPlayerNumber() || screen->HasEnded(); });
	WaitForOwnTurn();
}

void MatchScreenTest::CloseScreen()
{
	MenuPopups::OnGameRestarted();
	const Task<> closing = MenuManager::Instance()->CloseScene(MenuNames::InGameUI);
	WaitUntil([&] { return closing.IsDone(); });
	closing.Result();
}

MatchSimulator& MatchScreenTest::Sim() const
{
	MatchSimulator* simulator = quickPlay->Simulator();
	return simulator ? *simulator : throw std::logic_error("No match is running");
}

Simulation::Player& MatchScreenTest::Me() const
{
	return Sim().GetPlayer(Bridge().GetClientPlayerNumber());
}

Simulation::Player& MatchScreenTest::Opponent() const
{
	return Sim().GetPlayer(Bridge().GetOpponentPlayerNumber());
}
