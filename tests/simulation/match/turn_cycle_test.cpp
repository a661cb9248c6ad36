/*
 * Ends turns and checks what follows: the steps at a turn's end, the shots of monkeys at plimps,
 * the hand-over to the other side and the storm. The fixture supplies the effect of a shot and
 * remembers who fired. A turn passes in two steps: PlayerEndTurn runs the end, and the other
 * side's turn begins once both screens have reported or a wait has run out. How long that wait
 * lasts depends on how promptly a side reported before.
 */
#include "data/card_id.h"
#include "simulation/match/storm.h"
#include "support/match/test_match.h"
#include "support/support.h"

namespace {

using enum VariableId;
using Simulation::Monkey;
using Simulation::Plimp;

constexpr auto kStorms = R"({
	"CreateYellowPlimp": {"kind": "StormChildObject", "uniqueId": 40},
	"CreateCustomPlimp": {"kind": "StormChildObject", "uniqueId": 41}
})";

// A match in which every shot does one damage and spends one round of ammunition.
struct Turns : testing::Test {
	Turns()
	{
		const auto shoot = [this](Monkey& monkey, VariableObject& target) {
			shooters.push_back(&monkey);
			target.SubtractValue(CurrentHealth, 1);
			monkey.SpendAmmo(1);
		};
		sim.onMonkeyAttackActions.Add({}, shoot);
		sim.onMonkeyDefendActions.Add({}, shoot);
		sim.canAttackWithMonkey.Add([](Monkey&, VariableObject& target) { return target.Is<Plimp>(); });
	}

	std::string TraceOfEndTurn()
	{
		match.Clear();
		sim.GetCurrentPlayer().PlayerEndTurn();
		return match.Trace();
	}

	TestMatch match{kStorms};
	MatchSimulator& sim = match.sim;
	std::vector<Monkey*> shooters;
};

TEST_F(Turns, TheEndRunsItsStepsInOrder)
{
	SetVariables(match.HeroOf(0), {{IsAutoAttacking, 1}, {EnableStorm, 1}});
	sim.currentRound = 4;
	match.PlaceMonkey(0, "Lookout", 0, {{IsAttacker, 1}});
	match.PlacePlimp(0, "Puffling", {{CurrentHealth, 9}});
	match.PlaceMonkey(1, "Lookout", 0, {{IsDefender, 1}});

	// A marker shows among the records where the event fired.
	const auto mark = [&](auto&&...) { sim.AddSimEvent(CameraShakeEvent{}); };
	sim.onPreTurnEndActions.Add({}, mark);
	sim.onTurnEndActions.Add({}, mark);
	sim.onPlimpLeakedActions.Add({}, mark);
	sim.onStormIncreasesActions.Add({}, mark);

	// The four marks are, in order, the handlers before the turn's end, at its end, at the leak
	// and at the rise of the storm. Automatic attacks therefore come before the end handlers,
	// plimps move after them, and the storm rises after EndTurn.
	EXPECT_EQ(TraceOfEndTurn(),
		"CameraShake StartMonkeyAttack EndMonkeyAttack CameraShake MessageAnnouncement "
		"PlimpStartAttack PlimpTransitionToStaging StartMonkeyDefend EndMonkeyDefend PlimpTransitionToTarget CameraShake "
		"Expired Removed PlimpEndAttack Delay EndTurn StormIncreasesStart CameraShake StormIncreasesEnd PingEndTurn");
	EXPECT_EQ(match.Events<MessageAnnouncementEvent>().at(0).locsKey, "PlimpsAttack");
	EXPECT_TRUE(match.Events<StormIncreasesStartEvent>().at(0).firstTime);

	match.AcknowledgeHandOver();
	EXPECT_EQ(TraceOfEndTurn(), "CameraShake CameraShake EndTurn PingEndTurn") << "this hero does not raise the storm";
}

TEST_F(Turns, OnlyPlimpsThatCanMoveAreAnnounced)
{
	sim.canAttackWithPlimp.Add([](Plimp&, Hero&) { return false; });
	match.PlacePlimp(0, "Puffling", {{Immobile, 1}});
	match.PlacePlimp(1, "Puffling");
	// The immobile plimp is passed over in silence. The plimp of side 1 may move but not attack,
	// which makes its announcement PlimpsAdvance and not PlimpsAttack.
	EXPECT_EQ(TraceOfEndTurn(), "EndTurn PingEndTurn");

	match.AcknowledgeHandOver();
	EXPECT_EQ(TraceOfEndTurn(), "MessageAnnouncement Delay EndTurn PingEndTurn");
	EXPECT_EQ(match.Events<MessageAnnouncementEvent>().at(0).locsKey, "PlimpsAdvance");
}

TEST_F(Turns, TheCheapestDefendFirstAndAPlimpThatIsShotDownDoesNotLeak)
{
	match.PlacePlimp(0, "Puffling", {{CurrentHealth, 4}});
	Monkey& dear = match.PlaceMonkey(1, "Lookout", 0, {{IsDefender, 1}, {CostToPlayCard, 5}, {CurrentAmmo, 3}});
	Monkey& older = match.PlaceMonkey(1, "Lookout", 4, {{IsDefender, 1}, {CurrentAmmo, 2}});
	Monkey& newer = match.PlaceMonkey(1, "Lookout", 1, {{IsDefender, 1}});
	match.PlaceMonkey(1, "Lookout", 2, {{IsDefender, 1}, {IsStunned, 1}});

	match.PassTurn();
	// Cost decides first, then age, and not the board position: older stands at 4 but fires before
	// newer at 1. A monkey uses up its ammunition before the next one fires, so the 4 health go 2
	// to older, 1 to newer and 1 to dear, which has 2 rounds left when the plimp dies.
	EXPECT_EQ(shooters, (std::vector{&older, &older, &newer, &dear}));
	EXPECT_EQ(match.Count<PlimpTransitionToTargetEvent>(), 0);
	EXPECT_EQ(match.Count<DiedEvent>(), 1);
}

TEST_F(Turns, MonkeysThatNeverRunOutAreStopped)
{
	SetVariables(match.HeroOf(0), {{IsAutoAttacking, 1}});
	match.PlacePlimp(0, "Puffling", {{CurrentHealth, 9999}});
	match.PlaceMonkey(0, "Lookout", 0, {{IsAttacker, 1}, {CurrentAmmo, 9999}});
	match.PlaceMonkey(1, "Lookout", 0, {{IsDefender, 1}, {CurrentAmmo, 9999}});

	match.PassTurn();
	// Health and ammunition outlast both loops, so it is the limits that end them. The number
	// reported is one above the shots fired: 50 for 49, and 501 for 500.
	EXPECT_EQ(match.Count<StartMonkeyAttackEvent>(), 49);
	EXPECT_EQ(match.Count<StartMonkeyDefendEvent>(), 500);
	EXPECT_EQ(match.services.escapedLoopLimits, (std::vector{50, 501}));
}

// Weighs a target at its GenericAmount, a fraction.
struct ByGenericAmount : IAICalculator {
	float Calculate(Simulation::Player&, Simulation::Player&, VariableObject&, VariableObject* target, int) const override
	{
		return target->GetFloat(GenericAmount);
	}
};

TEST_F(Turns, AnAutomaticAttackTakesTheFirstOfTheHeaviestTargetsFromAQuarterUp)
{
	SetVariables(match.HeroOf(0), {{IsAutoAttacking, 1}});
	auto& record = sim.Create<MonkeyCardData>(match.data.store.Get<MonkeyCardData>("Lookout"));
	record.attackCalulators = {std::make_shared<ByGenericAmount>()};
	match.PlaceMonkey(0, "Lookout").SetData(record, {{IsAttacker, 1}, {CurrentAmmo, 9}});

	std::vector<ObjectId> plimps;
	// A fraction is stored in ten-thousandths, so the weights are 0.2499, 0.25, 0.7 and 0.7. One
	// shot kills a plimp, and with 9 rounds for 4 targets it is the weight, not a lack of
	// ammunition, that spares the first.
	for (int weight : {2499, 2500, 7000, 7000})
		plimps.push_back(match.PlacePlimp(1, "Puffling", {{CurrentHealth, 1}, {GenericAmount, weight}}).id);
	TraceOfEndTurn();

	std::vector<ObjectId> attacked;
	for (const auto& attack : match.Events<StartMonkeyAttackEvent>())
		attacked.push_back(attack.targetId);
	EXPECT_EQ(attacked, (std::vector{plimps[2], plimps[3], plimps[1]}));
}

TEST_F(Turns, TheHandOverWaitsForBothScreensAndIgnoresLateReports)
{
	match.Side(0).PlayerEndTurn();
	match.Side(0).PlayerTransitionReady(1, 0);
	// A repeated report does not stand in for the other side, nor does one that names another
	// round.
	match.Side(0).PlayerTransitionReady(1, 0);
	match.Side(1).PlayerTransitionReady(2, 0);
	EXPECT_FALSE(match.Side(0).IsPlayerTurn() || match.Side(1).IsPlayerTurn());

	match.Side(1).PlayerTransitionReady(1, 0);
	for (Simulation::Player* late : sim.players)
		late->PlayerTransitionReady(1, 0);
	EXPECT_TRUE(match.Side(1).IsPlayerTurn());
	EXPECT_EQ(sim.currentRound, 1);

	sim.PlayerDisconnected(0);
	match.Side(1).PlayerEndTurn();
	match.Side(1).PlayerTransitionReady(1, 1);
	EXPECT_TRUE(match.Side(0).IsPlayerTurn());
	EXPECT_EQ(sim.currentRound, 2);
}

TEST_F(Turns, TheHandOverIsForcedAfterTwoMinutesInWhichTheTurnTimerStands)
{
	match.Tick(10);
	match.Side(0).PlayerEndTurn();
	match.Tick(119);
	// The turn's 60 seconds less the 10 played. The hand-over has its own limit of 120 seconds,
	// during which this timer does not run.
	EXPECT_EQ(sim.turnTimer, 50);
	EXPECT_EQ(sim.playerTurn, 0);
	match.Tick(1);
	EXPECT_TRUE(match.Side(1).IsPlayerTurn());
}

TEST_F(Turns, WhoeverHasSeenTheTurnWaitsLessForTheOtherEachTime)
{
	// Side 1 does not report in these turns, so the wait for it is halved from 45 to 22.5 and then
	// 11.25 seconds, where it stays.
	for (const float seconds : {45.0f, 22.5f, 11.25f, 11.25f}) {
		const int round = sim.currentRound, turn = sim.playerTurn;
		match.Side(turn).PlayerEndTurn();
		match.Side(0).PlayerTransitionReady(round, turn);
		match.Tick(seconds - 1);
		EXPECT_EQ(sim.playerTurn, turn);
		match.Tick(1);
		EXPECT_NE(sim.playerTurn, turn) << seconds;
	}
}

TEST_F(Turns, AReportLongAfterTheOthersCountsAsNoneUntilThreeInTimeMakeUpForIt)
{
	// Side 0 reports at once and side 1 after the given seconds. The tick is cut off at the
	// longest wait, so that a later report arrives right after the forced hand-over, before the
	// next turn's timer has run.
	const auto waitForSide1 = [&](float longest, float reportsAfter) {
		const int round = sim.currentRound, turn = sim.playerTurn;
		match.Side(turn).PlayerEndTurn();
		match.Side(0).PlayerTransitionReady(round, turn);
		EXPECT_EQ(sim.endTurnTimer, longest);
		match.Tick(std::min(longest, reportsAfter));
		EXPECT_EQ(sim.playerTurn == turn, reportsAfter < longest) << longest;
		match.Side(1).PlayerTransitionReady(round, turn);
		EXPECT_NE(sim.playerTurn, turn);
	};
	for (int slow = 0; slow < 3; ++slow)
		waitForSide1(45, 8);
	// Reports after 8 seconds left the wait at 45. One after 44 still completes the hand-over, but
	// it halves the next wait, and so does one after 22 of 22.5 seconds.
	waitForSide1(45, 44);
	waitForSide1(22.5f, 1);
	waitForSide1(22.5f, 22);
	waitForSide1(11.25f, 44);
	// Three prompt reports in a row double the wait, from 11.25 to 22.5 and then to 45; the single
	// one further up was not enough.
	for (const float longest : {11.25f, 11.25f, 11.25f, 22.5f, 22.5f, 22.5f, 45.0f})
		waitForSide1(longest, 1);
	waitForSide1(45, 44);
}

TEST_F(Turns, AnIdleTimeOutShortensTheNextTurn)
{
	// Lets side 0's turn run out and returns the time it gets for its next one. The hover inside
	// falls in side 1's turn and does not count; the one before the third call falls in side 0's
	// own turn, which brings back the full 60 seconds.
	const auto timeOutAndComeRound = [&] {
		match.Tick(sim.turnTimer);
		match.AcknowledgeHandOver();
		EXPECT_EQ(sim.turnTimer, 60);
		match.Side(0).HoveredOverCard({});
		match.PassTurn();
		return sim.turnTimer;
	};
	EXPECT_EQ(timeOutAndComeRound(), 15);
	EXPECT_EQ(timeOutAndComeRound(), 15) << "what it does in the other side's turn does not count";
	match.Side(0).HoveredOverCard({});
	EXPECT_EQ(timeOutAndComeRound(), 60);
}

TEST_F(Turns, TheStormTableIsIndexedByRoundAndItsLastEntryLasts)
{
	LogCapture log;
	// Rounds 2 to 4 name an unknown object, leave out the count or give one that is no number, and
	// become blank entries. Round -1 gets no entry, and the table ends at the highest round, 5.
	sim.stormIds = BuildStormIds({{5, "CreateCustomPlimp:Puffling:3"}, {1, "CreateYellowPlimp"}, {2, "Unheard"},
		{3, "CreateCustomPlimp:Puffling"}, {4, "CreateCustomPlimp:Puffling:x"}, {-1, "CreateYellowPlimp"}});
	const StormInfo custom{41, CardId::Puffling, 3};
	EXPECT_EQ(sim.stormIds, (std::vector<StormInfo>{{}, {40}, {}, {}, {}, custom}));
	// Entry 0 is blank, yet round 0 is answered with entry 1.
	EXPECT_EQ(sim.GetStormId(0), StormInfo{40});
	EXPECT_EQ(sim.GetStormId(99), custom);
}

TEST(Storms, ABossBattleHasNone)
{
	TestMatch match(kStorms, {.gameInfo = {.GameType = GameType::BossBattle}, .stage = MatchOptions::Stage::Constructed});
	EXPECT_TRUE(match.sim.stormDisabled);
	EXPECT_EQ(match.sim.GetStormId(4), StormInfo{});
}

TEST(Storms, AreChosenByGameTypeAndActiveEvents)
{
	struct Case {
		GameType type;
		std::string season, event;
		std::string expected;
		int errors = 0;
	};
	// A ranked season prefers its own set to the event's, Adventure looks at the event alone, and
	// Training at neither. An unlisted id or an empty set leads to the set named default, and the
	// empty one is logged as well.
	const Case cases[] = {
		{GameType::RankedSeason, "hail", "fog", "Hail"},
		{GameType::RankedSeason, "", "fog", "Fog"},
		{GameType::Adventure, "hail", "fog", "Fog"},
		{GameType::Adventure, "hail", "", "CreateYellowPlimp"},
		{GameType::Training, "hail", "fog", "CreateYellowPlimp"},
		{GameType::RankedDuel, "", "unlisted", "Usual"},
		{GameType::RankedDuel, "", "blank", "Usual", 1},
	};
	FakeMatchServices services;
	services.stormSets = {
		{"hail", Storm{{4, "Hail"}}}, {"fog", Storm{{4, "Fog"}}}, {"default", Storm{{4, "Usual"}}}, {"blank", {}}};
	for (const Case& test : cases) {
		LogCapture log;
		services.rankedSeasonStormId = test.season;
		services.eventStormId = test.event;
		EXPECT_EQ(*ChooseStorm(test.type, services).Find(4), test.expected);
		EXPECT_EQ(log.Count("Loading default storm..."), test.errors);
	}

	LogCapture log;
	// The event's id is still the one from the last case, which is why the message names it.
	services.stormSets.reset();
	EXPECT_EQ(ChooseStorm(GameType::Adventure, services), DefaultStorm());
	EXPECT_EQ(log.Count("SKU stormSets is null! Storm ID 'blank' override ignored."), 1);
}

} // namespace
