/*
 * Checks what statuses do to a variable as it is read, while the stored value stays underneath. A
 * status is parsed from JSON, put on a carrier and computed with amounts from the object it came
 * from; taking it off brings the stored value back. The first test runs a table of kinds over one
 * board. The others cover the order among several statuses and two ways in which a trigger gives
 * them: a new one at each firing, or a single one that is counted again.
 */
#include "simulation/behaviours/named_board.h"

namespace {

using enum VariableId;

class StatusKinds : public testing::Test, public NamedBoard {
protected:
	// Returns the number by which RemoveStatus takes the status off again. Amounts such as
	// GenericAmount are looked up on the object it comes from, which may be the carrier itself.
	int Apply(VariableObject& carrier, const std::string& fields, const VariableObject& from)
	{
		return carrier.AddStatus(*Parse<std::shared_ptr<const StatusData>>("{" + fields + "}"), from);
	}
};

TEST_F(StatusKinds, RewriteTheirVariableAndNoOther)
{
	// Three Lookouts, one of them dead, and two Plimps stand against a Hexer and four Plimps, one of them dead.
	auto& carrier = PlaceMonkey(0, "Lookout");
	PlaceMonkey(0, "Lookout");
	PlaceMonkey(0, "Lookout").died = true;
	PlacePlimp(0, "Puffling");
	PlacePlimp(0, "Puffling");
	// A HealthModifier of 15000 multiplies by 1.5, so 3 becomes 4.5 and reads as 5. With INT32_MAX
	// as the factor, 100000 leaves the range and stops at INT32_MAX.
	auto& applier = PlaceMonkey(1, "Hexer", 0, {{GenericAmount, 5}, {HealthModifier, 15000}, {CustomValueOne, INT32_MAX}});
	for (int health = 0; health < 4; ++health)
		PlacePlimp(1, "Puffling", {{CurrentHealth, health}});
	// Seven gold hold the threshold of two three times, which gives 1 + 3 * 5 = 16.
	SetVariables(HeroOf(1), {{CurrentGold, 7}});

	// Starts with a comma because it continues a kind, while times and steps below stop just
	// before a value that each case supplies.
	const std::string damage = R"(, "valueToIncrease": "BasicDamage", "valueIncreaseAmount": "GenericAmount")";
	const std::string reduce =
		R"("kind": "ReduceValueStatus", "valueToReduce": "BasicDamage", "valueReduceAmount": "GenericAmount")";
	const std::string times = R"("kind": "MultiplyValueStatus", "valueToIncrease": "BasicDamage", "valueMultiplyAmount": )";
	// Sets three for each step that fits into the value: 7 holds 3 steps of two and gives 9, or 4
	// steps and 12 with ceil. Without ceil it rounds down, so -1 counts as -1 step and gives -3. A
	// step of zero gives 0 instead of a division.
	const std::string steps = R"("kind": "SetValueBasedOnStepsStatus", "valueToSet": "BasicDamage",
		"valueStepIncreaseAmount": "ConstantValueThree", "valueStepAmount": )";
	// The dead Lookout does not count, so the two living ones give 1 + 2 * 5 = 11. Once a type is
	// named too, a monkey counts if either its class or its type fits: with the Hexer that makes
	// three, and 16.
	const std::string monkeys =
		R"("kind": "IncreaseValueBasedOnMonkeyCount", "monkeyCountThreshold": "ConstantValueOne", "monkeyClass": "Watch")" +
		damage;
	const std::string plimps = R"("kind": "IncreaseValueBasedOnPlimpCount", "plimpCountThreshold": "ConstantValueTwo")" + damage;
	// Adding 1 to INT32_MAX wraps around to INT32_MIN, unlike the multiplication, which stops at
	// the end of the range.
	const struct {
		std::string fields;
		int stored;
		int reads;
		VariableId variable = BasicDamage;
	} cases[] = {
		{R"("kind": "FrozenStatus")", 0, 1, IsFrozen},
		{R"("kind": "StunnedStatus")", 4, 1, IsStunned},
		{R"("kind": "IncreaseFlatValueStatus", "variableName": "BasicDamage", "increase": 2)", 3, 5},
		{R"("kind": "IncreaseFlatValueStatus", "variableName": "BasicDamage", "increase": 1)", INT32_MAX, INT32_MIN},
		{R"("kind": "ReduceFlatValueStatus", "variableName": "BasicDamage", "reduce": 4)", 3, -1},
		{R"("kind": "SetFlatValueStatus", "variableName": "BasicDamage", "value": 9)", 3, 9},
		{R"("kind": "IncreaseValueStatus")" + damage, 3, 8},
		{R"("kind": "IncreaseMaxHealthStatus", "healthIncrease": "GenericAmount")", 2, 7, MaxHealth},
		{reduce, 3, -2},
		{reduce + R"(, "clampAtZero": true)", 3, 0},
		{times + R"("HealthModifier")", 3, 5},
		{times + R"("CustomValueOne")", 100000, INT32_MAX},
		{steps + R"("ConstantValueTwo")", 7, 9},
		{steps + R"("ConstantValueTwo")", -1, -3},
		{steps + R"("ConstantValueTwo", "ceil": true)", 7, 12},
		{steps + R"("ConstantValueZero")", 7, 0},
		{R"("kind": "IncreaseValueBasedOnHeroVariable", "heroCountThreshold": "CurrentGold",
			"countThreshold": "ConstantValueTwo")" +
				damage,
			1, 16},
		{monkeys, 1, 11},
		{monkeys + R"(, "enemyMonkeys": true)", 1, 1},
		{monkeys + R"(, "allMonkeys": true, "monkeyType": "Magic")", 1, 16},
		{plimps, 1, 6},
		{plimps + R"(, "enemyPlimps": true)", 1, 11},
		{plimps + R"(, "allPlimps": true)", 1, 16},
	};
	for (const auto& [fields, stored, reads, variable] : cases) {
		SetVariables(carrier, {{variable, stored}});
		const int status = Apply(carrier, fields, applier);
		EXPECT_EQ(carrier.GetInt(variable), reads) << fields;
		EXPECT_EQ(carrier.GetInt(MaxAmmo), 1) << fields;
		// The cases share one carrier, so a status left on it would spoil the next.
		carrier.RemoveStatus(status);
		EXPECT_EQ(carrier.GetInt(variable), stored) << fields;
	}
}

TEST_F(StatusKinds, ApplyByPriorityAndThenByAge)
{
	// With high priority the multiplication goes first: 4.5 reads as 5, and 2 more make 7. By age
	// the increase goes first: 5 * 1.5 is 7.5, which reads as 8.
	for (const auto& [priority, reads] : {std::pair(R"(, "priority": "HighPriority")", 7), std::pair("", 8)}) {
		auto& monkey = PlaceMonkey(0, "Lookout", -1, {{HealthModifier, 15000}});
		Apply(monkey, R"("kind": "IncreaseFlatValueStatus", "variableName": "BasicDamage", "increase": 2)", monkey);
		Apply(monkey,
			R"("kind": "MultiplyValueStatus", "valueToIncrease": "BasicDamage", "valueMultiplyAmount": "HealthModifier")" +
				std::string(priority),
			monkey);
		EXPECT_EQ(monkey.GetInt(BasicDamage), reads);
	}
}

TEST_F(StatusKinds, AppliedOnesPileUpWithTheAmountOfTheirMoment)
{
	auto& target = PlaceMonkey(0, "Lookout");
	auto& giver = GiveChild(target, "Charm", {{GenericAmount, 1}});
	AddTriggers(
		giver, R"({"kind": "TurnEndTrigger", "actions": {"kind": "ApplyStatusToTarget", "targetGatherer": "TargetOwnerParent",
		"status": {"kind": "IncreaseValueStatus", "valueToIncrease": "BasicDamage", "valueIncreaseAmount": "GenericAmount"}}})");

	PassTurn();
	// The status of the first turn keeps its 1. If the amount were read anew, the sum would be 3 +
	// 10 + 10.
	giver.SetValue(GenericAmount, 10);
	PassTurn();
	giver.Destroy();
	EXPECT_EQ(target.GetInt(BasicDamage), 3 + 1 + 10);
}

TEST_F(StatusKinds, AKeptOneCountsAgainAtEachFiringAndGoesWithItsTrigger)
{
	auto& leader = PlaceMonkey(0, "Lookout");
	PlaceMonkey(0, "Lookout");
	PlaceMonkey(0, "Lookout");
	AddTriggers(leader, R"({"kind": "TurnEndTrigger", "actions": {"kind": "ApplyStatusAndUpdate", "status": {
		"kind": "IncreaseValueBasedOnMonkeyCount", "valueToIncrease": "BasicDamage", "valueIncreaseAmount": "ConstantValueOne",
		"monkeyCountThreshold": "ConstantValueTwo", "monkeyType": "Primary"}}})");
	// Arrives after the status was counted. Three Lookouts hold the threshold of two once, so the
	// damage stays at 4 until the next firing.
	PlaceMonkey(0, "Lookout");
	EXPECT_EQ(leader.GetInt(BasicDamage), 4);

	PassTurn();
	// Four Lookouts hold it twice, and the new count replaces the old one: 3 + 2, not 3 + 1 + 2.
	EXPECT_EQ(leader.GetInt(BasicDamage), 5);

	leader.RemoveCustomTrigger(*leader.customTriggers.front());
	EXPECT_EQ(leader.GetInt(BasicDamage), 3);
}

} // namespace
