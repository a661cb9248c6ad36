/*
 * Checks how an object's variables are stored, changed by statuses and reported, and how its
 * children, triggers and ids behave. A read applies the statuses to the stored value, and a write
 * changes the stored value but reports what a read would now give. The fixture clears the records
 * of its own setup, so a test sees just the reports it causes itself.
 */
#include "support/match/test_match.h"
#include "support/support.h"

namespace {

using enum VariableId;

constexpr auto kPlusTwo = R"({"kind": "IncreaseFlatValueStatus", "variableName": "BasicDamage", "increase": 2})";

std::string SetDamageTo(int value, int priority)
{
	return R"({"kind": "SetFlatValueStatus", "variableName": "BasicDamage", "value": )" + std::to_string(value) +
		R"(, "priority": )" + std::to_string(priority) + "}";
}

struct Variables : testing::Test {
	Variables() { match.Clear(); }

	// The value and the change of each report so far.
	using Reports = std::vector<std::pair<int, int>>;
	Reports Reported() const
	{
		Reports reports;
		for (const auto& event : match.Events<TargetVariableChangedEvent>())
			reports.emplace_back(event.value, event.change);
		return reports;
	}

	TestMatch match{R"({"Charm": {"kind": "ChildObject", "variables": {"GenericAmount": 1}}})"};
	Simulation::Monkey& monkey = match.PlaceMonkey(0, "Lookout");
};

TEST_F(Variables, StatusesApplyByPriorityThenByAgeAndLeaveTheStoredValueAlone)
{
	match.AddStatus(monkey, kPlusTwo);
	const int early = match.AddStatus(monkey, SetDamageTo(10, 1000));
	EXPECT_EQ(monkey.GetInt(BasicDamage), 12);

	const int late = match.AddStatus(monkey, SetDamageTo(4, 500));
	monkey.RemoveStatus(early);
	EXPECT_EQ(monkey.GetInt(BasicDamage, false), 1);
	monkey.RemoveStatus(late);
	// Higher priorities apply first, and the +2 falls between the two others: 10 + 2 = 12, but
	// after the later status the 4 overwrites that sum. Removing the early status leaves the 4 as
	// it is and so makes no report; removing the late one leaves 1 + 2 = 3.
	EXPECT_EQ(Reported(), (Reports{{3, 2}, {12, 9}, {4, -8}, {3, -1}}));
}

TEST_F(Variables, WritesReportTheValueAsItReads)
{
	match.AddStatus(monkey, kPlusTwo);
	match.Clear();
	monkey.SetValue(BasicDamage, 5);
	monkey.AddValue(BasicDamage, 3);
	monkey.SubtractValue(BasicDamage, 11);
	monkey.SetValue(BasicDamage, 12500, true);
	// With the +2, the stored 5, 8 and -3 read as 7, 10 and -1. SetValue reports a change of 0,
	// and the last write, with true as its final argument, makes no report. Its 12500 reads as
	// 1.25, since fractions are stored in ten-thousandths.
	EXPECT_EQ(Reported(), (Reports{{7, 0}, {10, 3}, {-1, -11}}));
	EXPECT_EQ(monkey.GetFloat(BasicDamage, false), 1.25f);
}

TEST_F(Variables, OneThatIsNotHeldReadsZeroAndIgnoresWrites)
{
	Hero& hero = match.HeroOf(0);
	match.AddStatus(hero, kPlusTwo);
	for (VariableId variable : {BasicDamage, UNDEFINED, VariableId{30000}}) {
		hero.SetValue(variable, 5);
		hero.AddValue(variable, 5);
		EXPECT_EQ(hero.GetInt(variable), 0);
	}
	EXPECT_TRUE(match.events.empty());

	LogCapture log;
	hero.AddVariable(BasicDamage, 1);
	hero.AddVariable(BasicDamage, 7);
	// The status added while the variable was missing takes effect now, 1 + 2 = 3. The second
	// AddVariable is logged and changes nothing.
	EXPECT_EQ(hero.GetInt(BasicDamage), 3);
	EXPECT_EQ(match.Trace(), "TargetVariableAdded");
	EXPECT_EQ(log.Count("BasicDamage"), 1);
}

TEST_F(Variables, ACardsChangeReachesItsOwnerAlone)
{
	Simulation::Card& card = match.GiveCard(1, "PinPrick");
	match.Clear();
	card.AddValue(CostToPlayCard, 1);
	monkey.AddValue(CostToPlayCard, 1);
	EXPECT_EQ(match.events.at(0)->SendToPlayerId(), 1);
	EXPECT_EQ(match.events.at(1)->SendToPlayerId(), ISimEvent::SendToAllPlayersId);
}

TEST_F(Variables, AScreenIsSentAllThatDiffersFromTheRecordEvenWhenTheBaseMovedToo)
{
	EXPECT_EQ(monkey.GetModifiedVariables(), VariableMap());

	// Base and value are now equal, so a comparison of the two would find no difference; what
	// counts is the card's record.
	monkey.SetBaseValue(CurrentAmmo, 3);
	monkey.SetValue(CurrentAmmo, 3);
	match.AddStatus(monkey, kPlusTwo);
	EXPECT_EQ(monkey.GetModifiedVariables(), (VariableMap{{BasicDamage, 3}, {CurrentAmmo, 3}}));

	match.PlacePlimp(0, "Puffling", {{CurrentHealth, 5}, {CurrentArmor, 1}});
	EXPECT_EQ(match.Events<AddPlimpToPlayFieldEvent>().at(0).variables, (VariableMap{{CurrentHealth, 5}, {CurrentArmor, 1}}));
}

TEST_F(Variables, NewDataDropsStatusesAndTriggers)
{
	match.AddStatus(monkey, kPlusTwo);
	match.AddTriggers(monkey, R"([{"kind": "TurnEndTrigger", "actions": {"kind": "Delay", "delaySeconds": 1}}])");
	match.PassTurn();
	ASSERT_EQ(match.Count<DelayEvent>(), 1);

	monkey.SetData(*monkey.data);
	match.PassTurn();
	EXPECT_EQ(match.Count<DelayEvent>(), 1);
	EXPECT_EQ(monkey.GetInt(BasicDamage), 1);
}

TEST_F(Variables, AClonedChildKeepsItsValuesAndLeavesItsParentWhenDestroyed)
{
	ChildObject& child = match.GiveChild(match.HeroOf(1), "Charm", {{GenericAmount, 4}});
	child.AddValue(GenericAmount, 1);
	monkey.CloneAndAddChild(child);

	ChildObject& clone = *monkey.children.at(0);
	EXPECT_EQ(&clone.player, &monkey.player);
	// The clone takes over both numbers, the base of 4 and the current 4 + 1 = 5, but belongs to
	// the monkey's player.
	EXPECT_EQ(std::pair(clone.GetBaseValue(GenericAmount), clone.GetInt(GenericAmount)), std::pair(4, 5));

	clone.Destroy();
	EXPECT_TRUE(monkey.children.empty());
	EXPECT_EQ(match.sim.FindObject(clone.id), nullptr);

	ChildObject& last = match.GiveChild(monkey, "Charm");
	match.FieldOf(monkey.player.playerIndex).RemoveMonkey(monkey);
	EXPECT_TRUE(last.IsDestroyed()) << "with its parent";
}

TEST_F(Variables, AMatchFailsRatherThanUseAnIdTwice)
{
	// AddInfo uses up one id per call, so the condition does all the work and stops once the
	// highest id is taken.
	while (monkey.AddInfo(1).value < INT16_MAX) {
	}
	EXPECT_THROW(monkey.AddInfo(1), MatchError);
}

TEST_F(Variables, TemporaryAmmunitionIsSpentFirst)
{
	struct Case {
		int temp, current, spend;
		Reports left;
		std::vector<int> inflicted;
	};
	// A spend larger than a pool empties it and reports a change of 0, while the handler hears the
	// amount really taken. In the third case 2 rounds take 1 from the temporary and 1 from the
	// current ammunition; in the last, 3 of the 4 asked for are dropped.
	const Case cases[] = {
		{3, 2, 1, {{2, -1}}, {1}},
		{1, 0, 2, {{0, 0}}, {1}},
		{1, 3, 2, {{0, 0}, {2, -1}}, {1, 1}},
		{0, 1, 4, {{0, 0}}, {1}},
	};
	std::vector<int> inflicted;
	match.sim.onVariableInflictedActions.Add(
		{}, [&](auto&, auto&, VariableId, int change, bool) { inflicted.push_back(change); });
	for (const Case& test : cases) {
		SetVariables(monkey, {{TempAmmo, test.temp}, {CurrentAmmo, test.current}});
		match.Clear();
		monkey.SpendAmmo(test.spend);
		EXPECT_EQ(Reported(), test.left);
		EXPECT_EQ(std::exchange(inflicted, {}), test.inflicted);
	}
}

TEST_F(Variables, TargetsComeInTheOrderOfTheKindsAndPlimpsByPriority)
{
	auto& slow = match.PlacePlimp(1, "Puffling", {{CurrentDelay, 2}});
	auto& fast = match.PlacePlimp(1, "Puffling");
	auto& power = match.GiveCard(0, "PinPrick");
	match.GiveCard(0, "Lookout");
	auto& buried = match.PutOnDeck(1, "Lookout");

	using enum TargetType;
	const TargetType kinds[] = {PlayerHero, OpponentPlimp, PlayField, PlayerCardPower, OpponentPlimpHero, OpponentDeckCardMonkey,
		OpponentMonkey, PlayerMonkey};
	// The order of the kinds rules, whatever the order of creation. Among the plimps the one
	// without a delay comes first although it was placed second, and the Lookout in hand is left
	// out because it is no power.
	EXPECT_EQ(match.sim.GetValidTargets(kinds, {}, monkey), (Targets{&match.HeroOf(0), &fast, &slow, &power, &buried, &monkey}));
}

} // namespace
