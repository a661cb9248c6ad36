/*
 * Checks how a match ends, how its rewards are delivered and when it counts as stale. Most tests
 * bring about an ending by health, concession or an empty deck, then compare the trace of events
 * and the log lines. The endings by health take effect only when RunChecks is called, whereas a
 * concession works at once. Rewards come from an asynchronous task, so those tests must also step
 * time forward.
 */
#include "support/match/test_match.h"
#include "support/support.h"

#include <gmock/gmock.h>

namespace {

using enum VariableId;
using Rewards = std::array<EndGameXp, 2>;

TEST(MatchEnd, IsDecidedByWinsAndDeathsTogether)
{
	// For each side: 'w' has won, 'd' is dead, 'b' both, '-' neither.
	const std::tuple<std::string_view, EndMatchWinner, std::string> cases[] = {
		{"-d", EndMatchWinner::Player0, "Match ended! Player 1 'ada' is victorious!"},
		{"-w", EndMatchWinner::Player1, "Match ended! Player 2 'bo' is victorious!"},
		{"b-", EndMatchWinner::Player1, "Match ended! Player 2 'bo' is victorious!"},
		{"dd", EndMatchWinner::Draw, "Match ended in a Draw"},
		{"ww", EndMatchWinner::Draw, "Match ended in a Draw"},
	};
	for (const auto& [states, winner, line] : cases) {
		TestMatch match;
		for (int side = 0; side < kSides; ++side) {
			// A side that has won and is dead counts as dead, so "b-" goes to the other side.
			// Equal states make a draw.
			match.Side(side).hasWon = states[side] == 'w' || states[side] == 'b';
			if (states[side] == 'd' || states[side] == 'b')
				match.Side(side).SetPlayerHealth(0);
		}
		match.sim.RunChecks();
		EXPECT_EQ(match.Events<EndMatchEvent>().at(0).endMatchWinner, winner) << states;
		EXPECT_EQ(match.log, std::vector{line});
	}
}

TEST(MatchEnd, AHeroCanBeSavedAtTheLastMomentAndDiesOnlyOnce)
{
	TestMatch match;
	// The first check leaves the hero at 1 and alive, the second at 0 and dead. The third check
	// must not ask again, or lives would fall to -1.
	int lives = 2;
	match.sim.onHeroAboutToDieAction.Add({}, [&](Hero& hero) { hero.SetValue(CurrentHealth, --lives); });
	match.Side(1).SetPlayerHealth(0);
	match.sim.RunChecks();
	EXPECT_FALSE(match.sim.matchEnded);

	match.Clear();
	match.Side(1).SetPlayerHealth(0);
	match.sim.RunChecks();
	match.sim.RunChecks();
	EXPECT_EQ(match.Trace(), "Died EndMatch EndMatchRewards EndMatchRewards");
	EXPECT_EQ(lives, 0);
}

TEST(MatchEnd, HealingDoesNotBringBackAHeroThatDied)
{
	TestMatch match;
	match.PlacePlimp(1, "Puffling", {{CurrentHealth, 0}});
	// The plimp has no health left, so it dies in the same check as the hero. Its death heals the
	// hero to 5, which comes too late.
	match.sim.onPlimpDestroyedActions.Add({}, [&](auto&) { match.Side(1).SetPlayerHealth(5); });
	match.Side(1).SetPlayerHealth(0);
	match.sim.RunChecks();
	EXPECT_TRUE(match.sim.matchEnded);
}

TEST(MatchEnd, StopsTheTurnCycleAndEveryCommand)
{
	for (int fakeEnd : {0, 1}) {
		// Run with and without FakeEndTurn, since the leak must end the match in both and nothing
		// may follow the rewards.
		TestMatch match({.heroVariables = {{FakeEndTurn, fakeEnd}}});
		match.PlacePlimp(0, "Puffling");
		match.sim.onPlimpLeakedActions.Add({}, [](auto&, Hero& hero) { hero.SetValue(CurrentHealth, 0); });
		match.PassTurn();
		match.Tick(500);
		EXPECT_TRUE(match.Trace().ends_with("PlimpEndAttack Died EndMatch EndMatchRewards EndMatchRewards")) << match.Trace();
	}

	TestMatch match;
	match.Side(1).PlayerConcede();
	EXPECT_FALSE(match.Play(match.GiveCard(0, "PinPrick")));
	EXPECT_FALSE(match.Side(0).PlayerEndTurn());
}

TEST(MatchEnd, ByConcession)
{
	TestMatch match;
	EXPECT_THAT([&] { (void)match.sim.ConcedeMatch(2, {}); },
		testing::ThrowsMessage<std::out_of_range>(testing::StrEq("Collection should only have 2 indexes")));

	match.Side(1).PlayerConcede({.wasDisconnect = true});
	const EndMatchEvent end = match.Events<EndMatchEvent>().at(0);
	EXPECT_TRUE(end.hasConceded && end.wasDisconnect && !end.wasDeckOut);
	EXPECT_EQ(match.log, (std::vector<std::string>{"Player conceded: bo", "Match conceded! Player 1 'ada' is victorious!"}));
	EXPECT_FALSE(match.ActionsOf(1).canConcede);

	// The match is already over, so the winner's own concession leaves neither an event nor a log
	// line.
	match.Clear();
	match.Side(0).PlayerConcede();
	EXPECT_TRUE(match.events.empty() && match.log.empty());
}

TEST(MatchEnd, ByAnEmptyDeckBeforeTheTurnStarts)
{
	TestMatch match;
	match.Side(1).deck->cards.clear();
	match.Clear();
	match.PassTurn();
	EXPECT_EQ(match.Trace(), "EndTurn PingEndTurn EndMatch EndMatchRewards EndMatchRewards");
	EXPECT_EQ(match.log.back(), "Match ended from decking out! Player 1 'ada' is victorious!");
	EXPECT_TRUE(match.Events<EndMatchEvent>().at(0).wasDeckOut);
}

TEST(MatchEnd, NeedsNeitherALogNorAFinishedSetUp)
{
	BareRecords().Install();
	MatchServices services;
	int records = 0;
	// The bool adds 0 or 1, so this counts the events meant for player 1.
	MatchSimulator sim("", MatchOptions().setups, 1, {}, services, [&](const SimEventPtr& event) { records += event->IsFor(1); });
	sim.GetPlayer(0).PlayerConcede({.wasDisconnect = true});
	sim.RunChecks();
	sim.SetupMap();
	EXPECT_EQ(records, 2);
}

TEST(Rewards, ReachEachSideWhenTheHostAnswers)
{
	TestMatch match;
	TaskCompletionSource<Rewards> host;
	match.services.rewards = host.GetTask();
	match.Side(0).PlayerConcede();
	EXPECT_EQ(match.Count<EndMatchRewardsEvent>(), 0);

	host.SetResult(Rewards{{{1, 2}, {30, 40}}});
	// The answer is delivered on a later frame, not inside SetResult.
	StepFrames(1);
	const EndMatchRewardsEvent second = match.Events<EndMatchRewardsEvent>().at(1);
	EXPECT_EQ(second.playerNumber, 1);
	EXPECT_EQ(second.endGameXp, (EndGameXp{30, 40}));
}

TEST(Rewards, AreEmptyAfterTenSecondsAndNotSentByAMatchThatIsGone)
{
	TaskCompletionSource<Rewards> silentHost;
	TestMatch match;
	auto abandoned = std::make_unique<HeadlessMatch>();
	for (HeadlessMatch* ending : {static_cast<HeadlessMatch*>(&match), abandoned.get()}) {
		ending->services.rewards = silentHost.GetTask();
		ending->Side(0).PlayerConcede();
	}
	// This match is destroyed while its rewards are still pending, so the timeout below must not
	// touch it.
	abandoned.reset();

	// The two steps add up to 10.1 seconds and so enclose the limit.
	StepFor(9900ms);
	EXPECT_EQ(match.Count<EndMatchRewardsEvent>(), 0);
	StepFor(200ms);
	EXPECT_EQ(match.Events<EndMatchRewardsEvent>().at(1).endGameXp, EndGameXp::EmptyEndGameXp);
}

TEST(Staleness, NeedsTenMinutesOfAgeAndFiveOfSilence)
{
	TestMatch match;
	match.services.now = 302;
	EXPECT_FALSE(match.sim.IsStale());
	// The emote at 302 restarts the silence: at 601 it has lasted 299 seconds, just under five
	// minutes, and at 603 it is 301.
	match.Side(0).PlayEmote(1, 2, 3);
	match.services.now = 601;
	EXPECT_FALSE(match.sim.IsStale());
	match.services.now = 603;
	EXPECT_TRUE(match.sim.IsStale());
}

} // namespace
