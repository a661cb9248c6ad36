/*
 * Checks the number that a calculator, given as JSON text, returns for a fixed small board. Each
 * test builds the board anew through the fixture, and Weight parses the text, notes the kind and
 * hands both sides, the asker, a target and a slot index to Weigh. Expected values therefore hang
 * on the variables set on the fixture's monkeys and Plimps, so changing one of those shifts
 * several cases at once. The first test also compares the noted kinds with the registered ones,
 * while the others cover an enemy side without pieces, lists of several factors and unsuitable
 * targets.
 */
#include "simulation/behaviours/evaluation.h"
#include "support/match/test_match.h"
#include "support/support.h"

#include <set>

using enum VariableId;

namespace {

// The asker stands in slot 2 with a weak friend to its right, and faces one monkey and three Plimps.
struct Calculators : testing::Test {
	float Weight(std::string_view calculator, VariableObject* target = nullptr, int index = 0)
	{
		// The text must yield at least one calculator, since at(0) throws on an empty list. Only
		// the first entry is noted as asked, so a kind that stands later in a list doesn't count
		// as covered.
		const auto& list = match.Parse<CalculatorList>(calculator);
		kindsAsked.insert(Kinds::NameOf(*list.at(0)));
		return Weigh(list, match.Side(0), match.Side(1), asker, target, index);
	}

	// Must stay the first member: the references below are initialised from it, and members are
	// initialised in the order of declaration. Drizzlet brings its own formula, in which the Plimp
	// is the Owner and the asker the Target: 5 health * 10 + 3 damage gives the 53 expected for
	// back. Being Rare, it is also the one Plimp that the rarity case counts.
	TestMatch match{R"({"Drizzlet": {"kind": "PlimpCard", "cardRarity": "Rare", "variables": {"CurrentDelay": 0},
		"attackCalulators": {"kind": "BasedOnVariables", "variables": ["Owner.CurrentHealth", "Target.BasicDamage"],
			"expressionString": "X1 * 10 + X2"}}})"};
	// The damage of 3 goes into many results, such as 8.f / 3 for the hand size divided by it.
	Simulation::Monkey& asker = match.PlaceMonkey(0, "Lookout", 2, {{BasicDamage, 3}, {AdjacencyDistance, 1}, {IsDefender, 1}});
	Simulation::Monkey& friendly = match.PlaceMonkey(0, "Lookout", 3);
	Simulation::Monkey& hostile = match.PlaceMonkey(1, "Lookout", 0, {{CostToPlayCard, 4}});
	Simulation::Plimp& front = match.PlacePlimp(1, "Puffling");
	Simulation::Plimp& middle = match.PlacePlimp(1, "Puffling", {{CurrentHealth, 3}, {MaxHealth, 4}, {CurrentDelay, 1}});
	// The armour of 3 equals the asker's damage, and the damage calculator is expected to give 0
	// for this target.
	Simulation::Plimp& back =
		match.PlacePlimp(1, "Drizzlet", {{CurrentHealth, 5}, {CurrentDelay, 2}, {CurrentArmor, 3}, {MaxAttackCount, 2}});
	std::set<std::string_view> kindsAsked;
};

// Left without its closing brace, so that a case can add fields before closing it. With
// defenderKey added, the second term expected for middle falls from 0.6 to 0.15.
const std::string kDamage =
	R"({"kind": "BasedOnDamage", "damageKey": "BasicDamage", "healthKey": "CurrentHealth", "maxHealthKey": "MaxHealth")";
// Ends right after a key, so a case has to supply both the direction and the closing brace.
const std::string kAdjacent = R"({"kind": "BasedOnAdjacent", "adjacencyValue": "Owner.AdjacencyDistance", "direction": )";
const std::string kSecondAbility = R"({"kind": "BasedOnDreadplimpBoardA2", "plimpVariable": "CurrentHealth", "plimpWeight": 0.25,
	"cashVariable": "CurrentGold", "abilityVariable": "ConstantValueThree", "currentPhaseVariable": "ConstantValueOne"})";
const std::string kThirdAbility = R"({"kind": "BasedOnDreadplimpBoardA3", "monkeyCostVariable": "CostToPlayCard",
	"monkeyWeight": 0.5, "plimpVariable": "CurrentHealth", "plimpWeight": 0.25})";
const std::string kDelays = R"({"kind": "BasedOnNocturnaBoardDelay", "expressionString": "X + 1"})";

TEST_F(Calculators, EachKindWeighsTheBoard)
{
	struct Case {
		std::string calculator;
		VariableObject* target;
		float expected;
		// Counts slots from zero: index 3 in the monkeySlot list 1 to 5 expects 4. Calculators
		// that don't look at a slot leave it at 0.
		int index = 0;
	};
	// The tail of an object, shared by three kinds so that only their reading of X differs. For
	// back, with 5 health, the plain variable gives 1 - 5 * 2 = -9, while the boolean takes X as 1
	// and gives -1.
	const std::string ofTarget = R"("variableOwner": "Target", "variableKey": "CurrentHealth", "expressionString": "1 - X * 2"})";
	const std::string neighbours = R"({"kind": "BasedOnNeighbourPlacement", "expressionString": "X")";
	const std::string strong = R"({"kind": "CompareVariableToValue", "actualVariableOwner": "TriggerTarget",
		"actualVariableName": "BasicDamage", "valueCondition": "GreaterThan", "targetValue": 1})";
	// Where a result mixes several inputs, the factors keep them apart. In the board state case
	// 2538 is 2 monkeys * 1000, a limit of 5 * 100, 3 Plimps * 10 and a limit of 8, so a mistaken
	// count shows in its own digit.
	const Case cases[] = {
		{R"({"kind": "BasedOnVariable", )" + ofTarget, &back, -9},
		{R"({"kind": "BasedOnBoolean", )" + ofTarget, &back, -1},
		{R"({"kind": "BasedOnVariableLast", )" + ofTarget, &back, -11},
		{R"({"kind": "BasedOnVariables", "variables": ["TargetHero.MaxHandSize", "Owner.BasicDamage"], "expressionString": "X1 / X2"})",
			&back, 8.f / 3},
		{R"({"kind": "BasedOnCondition", "conditions": ["OnlySelf", "IgnoreSelf"], "expressionString": "X1 + 2 * X2"})", &back,
			2},
		// No Plimp of the asker's side attacks, and the first of the enemy's is no danger.
		{R"({"kind": "BasedOnCondition", "conditions": "IgnoreSelf", "variables": "Owner.BasicDamage",
			"expressionString": "X1 * (Shortfall - Attackers - Danger >= Y1 * 10) + Y1"})",
			&back, 4},
		{R"({"kind": "BasedOnAllTargetsVariableSum", "targetTypes": "OpponentPlimp", "variable": "CurrentHealth",
			"expressionString": "X"})",
			nullptr, 10},
		{R"({"kind": "BasedOnTargetCondition", "targetTypes": ["PlayerMonkey", "OpponentMonkey"], "expressionString": "X"})",
			nullptr, 3},
		{R"({"kind": "BasedOnTargetCondition", "targetTypes": "PlayerMonkey", "variables": ["BasicDamage", "CostToPlayCard"],
			"conditionals": "IgnoreSelf", "expressionString": "X"})",
			nullptr, 3},
		{R"({"kind": "BasedOnAOEDamage", "damageVariableOwner": "Owner", "damageKey": "BasicDamage", "healthKey": "CurrentHealth",
			"expressionString": "X"})",
			nullptr, 2.75f},
		{R"({"kind": "BasedOnBoardState", "expressionString":
			"PlayerMonkeyCount * 1000 + OpponentMonkeyLimit * 100 + OpponentPlimpCount * 10 + PlayerPlimpLimit"})",
			nullptr, 2538},
		{R"({"kind": "BasedOnBoardType", "type": "OpponentPlimps", "rarity": "Rare", "expressionString": "X"})", nullptr, 1},
		{R"({"kind": "BasedOnBoardType", "type": "PlayerMonkeys", "expressionString": "X"})", nullptr, 2},
		{R"({"kind": "BasedOnBoardVariableCondition", "type": "OpponentPlimps", "variable": "CurrentHealth",
			"condition": "GreaterThan", "compareValue": 2, "expressionString": "X"})",
			nullptr, 2},
		{R"({"kind": "BasedOnFriendly", "friendlyValue": 2, "enemyValue": 3})", &friendly, 2},
		{R"({"kind": "BasedOnFriendly", "friendlyValue": 2, "enemyValue": 3})", &hostile, 3},
		{kAdjacent + R"("Both"})", &front, 0.5f},
		{kAdjacent + R"("Right"})", &front, 1},
		{kAdjacent + R"("Right"})", &back, 0.5f},
		{R"("BasedOnPlimpCalculator")", &back, 53},
		{R"("BasedOnPlimpCalculator")", &hostile, 1},
		{R"("BasedOnPlimpTargetThreat")", &back, 0.801f},
		{R"({"kind": "BasedOnPlimpTargetThreat", "buff": true})", &back, 1.599f},
		{kDamage + "}", &front, 0.5f + 0.3f + 0.66f},
		{kDamage + "}", &middle, 0.5f + 0.6f + 0.3f + 0.1f},
		{kDamage + R"(, "defenderKey": "IsDefender"})", &middle, 0.5f + 0.15f + 0.3f + 0.1f},
		{kDamage + "}", &back, 0},
		{R"({"kind": "BasedOnIndexPlacement", "monkeySlot": [1, 2, 3, 4, 5]})", &asker, 4, 3},
		{neighbours + "}", &asker, 0, 0},
		{neighbours + "}", &asker, 1, 4},
		{neighbours + R"(, "conditionals": )" + strong + "}", &asker, 0, 4},
		{neighbours + R"(, "conditionals": )" + strong + "}", &asker, 1, 1},
		{kSecondAbility, nullptr, 0.5f},
		{kThirdAbility, nullptr, 2.25f},
		{kDelays, nullptr, 4},
	};
	for (const Case& c : cases)
		EXPECT_FLOAT_EQ(Weight(c.calculator, c.target, c.index), c.expected) << c.calculator;
	// Has to follow the loop, which fills the set. A newly registered calculator kind fails here
	// until it gets a case above, and cases in other tests don't help, because each test has a
	// fixture of its own.
	for (const std::string_view kind : Kinds::Names(IsA<IAICalculator>))
		EXPECT_TRUE(kindsAsked.contains(kind)) << "no case for " << kind;
}

TEST_F(Calculators, AbilitiesOfSingleHeroesWeighAnEmptyBoardAnotherWay)
{
	// Walks over a list of its own and not over the field's, so removing a Plimp can't disturb the
	// iteration.
	for (Simulation::Plimp* plimp : {&front, &middle, &back})
		match.FieldOf(1).RemovePlimp(*plimp);
	match.FieldOf(1).RemoveMonkey(hostile);
	match.PlacePlimp(0, "Puffling");

	// Not the 1 that "X + 1" would give for an X of 0: with no enemy Plimp left the expected
	// weight is nothing at all.
	EXPECT_EQ(Weight(kDelays), 0);
	EXPECT_EQ(Weight(kThirdAbility), 1.5f);
	EXPECT_EQ(Weight(kSecondAbility), 0);
	// The gold of the opposing hero is all that changes between the two weighings, so it alone
	// must lift the result from 0 to 0.55.
	match.HeroOf(1).SetValue(CurrentGold, 2);
	EXPECT_FLOAT_EQ(Weight(kSecondAbility), 0.55f);
}

TEST_F(Calculators, OneFactorBelowZeroMakesTheWholeWorthless)
{
	const std::string factor =
		R"({"kind": "BasedOnVariable", "variableOwner": "Owner", "variableKey": "BasicDamage", "expressionString": )";
	// With a damage of 3 the factors are -2 and -1. Their plain product would be 2, so the signs
	// must not cancel out. In the next line -2 meets 0, and the result must be 0, not something
	// negative.
	EXPECT_LT(Weight("[" + factor + R"("X - 5"}, )" + factor + R"("X - 4"}])"), 0);
	EXPECT_EQ(Weight("[" + factor + R"("X - 5"}, )" + factor + R"("X - 3"}])"), 0);
}

TEST_F(Calculators, AWrongTargetWeighsNothingAndIsLoggedOnce)
{
	const std::tuple<std::string, VariableObject*, std::string> cases[] = {
		{kAdjacent + R"("Left"})", &hostile, "Lookout: Error in adjacency check: "},
		{R"({"kind": "BasedOnVariables", "variables": "Target.CurrentHealth", "expressionString": "X1"})", nullptr,
			"Lookout: Error in expression: X1 - "},
		{kDamage + "}", nullptr, "What?"},
		{R"("BasedOnPlimpTargetThreat")", nullptr, "Lookout"},
	};
	for (const auto& [calculator, target, message] : cases) {
		// Made anew for each case, so the count covers just the two weighings below. Both must
		// return 0, but only the first may add the message.
		const LogCapture log;
		EXPECT_EQ(Weight(calculator, target), 0);
		EXPECT_EQ(Weight(calculator, target), 0);
		EXPECT_EQ(log.Count(message), 1) << calculator;
	}
}

} // namespace
