/*
 * Asks conditions, written as JSON, about a board with named objects and compares those they hold
 * for with a list of names. Most questions go through Holds, which also checks what the condition
 * declares about its basis: whether it draws random numbers and whether it depends on the event.
 * FillBoard sets up the objects, and Those puts them one after the other into the role of target,
 * source or owner. Results are gathered with Note and read with TakeNotes as one string, so the
 * order of asking is part of each expectation. Numeric conditions are tried on both sides of their
 * limit instead.
 */
#include "simulation/behaviours/evaluation.h"
#include "simulation/behaviours/named_board.h"

#include <fmt/core.h>

namespace {

using enum VariableId;

class ConditionKinds : public testing::Test, public NamedBoard {
protected:
	// Returns the first answer; the checks after it only compare. The random state is taken before
	// asking, so a condition that draws without saying so is caught in whichever test uses it.
	bool Holds(std::string_view condition, std::string_view owner, const ActionParameterPackage& parameters = {})
	{
		const auto conditions = Parse<ConditionList>(condition);
		const RandomState before = sim.random.MakeState();
		const bool hold = AllConditionsMet(conditions, (*this)[owner], parameters);

		// An ability relies on it, and asks no more often than it must.
		const Condition::Basis basis = BasisOf(conditions);
		EXPECT_TRUE(basis == Condition::Basis::Draw || sim.random.MakeState() == before) << condition;
		// A condition based on the match alone must answer the same with an empty package. It is
		// asked a second time only in this case, so one that draws isn't made to draw twice.
		if (basis == Condition::Basis::Match)
			EXPECT_EQ(AllConditionsMet(conditions, (*this)[owner], {}), hold) << condition;
		return hold;
	}

	// One object of every sort.
	void FillBoard()
	{
		// The monkey must be named before the child, which looks it up as its parent. The odd
		// variables and flags each single out an object for some condition: MaxAmmo 2 makes
		// foeMonkey the one that can reload, IsLarge makes foePlimp the gargant, and HasCamo hides
		// plimp.
		Name("monkey", PlaceMonkey(0, "Lookout"));
		Name("foeMonkey", PlaceMonkey(1, "Hexer", 0, {{MaxAmmo, 2}})).attacking = true;
		Name("plimp", PlacePlimp(0, "Puffling", {{HasCamo, 1}})).attacking = true;
		Name("foePlimp", PlacePlimp(1, "Hailstone", {{IsLarge, 1}}));
		Name("monkeyCard", GiveCard(0, "Lookout"));
		Name("plimpCard", GiveCard(0, "Hailstone"));
		Name("foePower", GiveCard(1, "PinPrick"));
		Name("child", GiveChild((*this)["monkey"], "Charm"));
		SetVariables(HeroOf(1), {{IsPlimpHero, 1}});
	}

	// Everything of that board, and "-" for nothing, that the condition holds for in the role.
	enum Role { AsTarget, AsSource, AsOwner };
	// The owner matters only for the roles of target and source; as owner, each object stands in
	// for itself. Expected strings must name the objects in the order of the loop.
	std::string Those(std::string_view condition, Role role, std::string_view owner)
	{
		for (const std::string_view name : {"hero", "foeHero", "monkey", "foeMonkey", "plimp", "foePlimp", "monkeyCard",
				 "plimpCard", "foePower", "child", "-"}) {
			// Null for "-", which is how a missing target or source gets tested.
			VariableObject* object = Find(name);
			// The target comes first and the source second, and the one that isn't being tried
			// stays null. A condition that reads the wrong one therefore sees nothing.
			const ActionParameterPackage parameters{role == AsTarget ? object : nullptr, role == AsSource ? object : nullptr};
			// An owner is dereferenced, so the empty entry is left out for that role.
			if ((object || role != AsOwner) && Holds(condition, role == AsOwner ? name : owner, parameters))
				Note(name);
		}
		return TakeNotes();
	}
};

TEST(ValueConditions, Operators)
{
	using enum ValueCondition;
	// The numbers are compared with 2, which the parity checks ignore. Neither parity list holds
	// -3; in C++ the remainder of -3 by 2 is -1, not 1. The value 99 is no enumerator and must let
	// nothing pass.
	const std::pair<ValueCondition, std::vector<int>> cases[] = {{LessThan, {-4, -3, 1}}, {GreaterThan, {3}},
		{LessThanOrEqual, {-4, -3, 1, 2}}, {GreaterThanOrEqual, {2, 3}}, {EqualTo, {2}}, {NotEqualTo, {-4, -3, 1, 3}},
		{IsEven, {-4, 2}}, {IsOdd, {1, 3}}, {ValueCondition{99}, {}}};
	for (const auto& [comparison, expected] : cases) {
		std::vector<int> passing = {-4, -3, 1, 2, 3};
		// The fixed 2 is the value to compare with and comes before the actual one: LessThan keeps
		// 1 because 1 < 2.
		std::erase_if(passing, [&](int actual) { return !ValueConditionMet(comparison, 2, actual); });
		EXPECT_EQ(passing, expected) << ToString(comparison);
	}
}

TEST_F(ConditionKinds, OnObjects)
{
	FillBoard();
	// Player and Opponent in the type names are seen from the owner, so the same three types pick
	// other objects once foeHero asks. OnlyParent with the monkey as owner expects nobody, not
	// even "-": a missing parent must not equal a missing target. An AndConditionGroup without
	// entries holds for everything, an OrConditionGroup without entries for nothing. Camo as a
	// keyword belongs to Lookout and its card, whereas plimp is only camouflaged by its variable.
	const struct {
		const char* condition;
		Role role;
		const char* expected;
		const char* owner = "monkey";
	} cases[] = {
		{R"({"kind": "TargetIsOfType", "types": ["PlayerMonkey", "OpponentPlimp", "PlayerHero"]})", AsTarget,
			"hero monkey foePlimp"},
		{R"({"kind": "TargetIsOfType", "types": ["PlayerMonkey", "OpponentPlimp", "PlayerHero"]})", AsTarget,
			"foeHero foeMonkey plimp", "foeHero"},
		{R"({"kind": "TargetIsOfType", "types": ["PlayerCardMonkey", "OpponentCardPower"]})", AsTarget, "monkeyCard foePower"},
		{R"({"kind": "TargetIsOfType", "types": ["PlayerCardPlimp", "PlayerCardPower"]})", AsTarget, "plimpCard"},
		{R"({"kind": "TargetIsOfType", "types": ["PlayerCard", "PlayField", "OpponentDeckCard"]})", AsTarget,
			"monkeyCard plimpCard"},
		{R"({"kind": "TargetIsOfType", "types": ["PlayerPlimpHero", "OpponentPlimpHero"]})", AsTarget, "foeHero"},
		{R"({"kind": "FromIsOfType", "types": ["OpponentPlimpHero", "OpponentMonkey", "OpponentCard"]})", AsSource,
			"foeMonkey foePower"},
		{R"("TargetIsGargant")", AsTarget, "foePlimp"},
		{R"({"kind": "TargetIsOfBaseClass", "className": "Watch"})", AsTarget, "monkey"},
		{R"({"kind": "TargetIsOfMonkeyType", "type": "Primary"})", AsTarget, "monkey monkeyCard"},
		{R"({"kind": "TargetIsOfPlimpType", "type": "Advanced"})", AsTarget, "foePlimp plimpCard"},
		{R"({"kind": "TargetIsOfRarity", "rarity": "Rare"})", AsTarget, "monkeyCard"},
		{R"({"kind": "TargetIsOfId", "cardId": "Lookout"})", AsTarget, "monkey monkeyCard"},
		{R"({"kind": "TargetIsOfId", "cardId": "Hailstone", "checkFrom": true})", AsSource, "foePlimp plimpCard"},
		{R"({"kind": "TargetHasKeyword", "keywordToCheck": "Camo"})", AsTarget, "monkey monkeyCard"},
		{R"({"kind": "TargetHasKeyword", "keywordToCheck": "Camo", "checkOwner": true})", AsOwner, "monkey monkeyCard"},
		{R"({"kind": "HeroIsOfType", "heroType": "Pyralis"})", AsOwner, "foeHero foeMonkey foePlimp foePower"},
		{R"("IsActivePlayer")", AsOwner, "hero monkey plimp monkeyCard plimpCard child"},
		{R"({"kind": "IsActivePlayer", "flip": true})", AsOwner, "foeHero foeMonkey foePlimp foePower"},
		{R"({"kind": "PlayerWentSecond", "variableOwner": "Owner"})", AsOwner, "foeHero foeMonkey foePlimp foePower"},
		{R"("IsAttacking")", AsTarget, "foeMonkey plimp monkeyCard plimpCard foePower child -"},
		{R"({"kind": "IsAttacking", "checkFrom": true})", AsOwner, "foeMonkey plimp monkeyCard plimpCard foePower child"},
		{R"("IsInHand")", AsOwner, "monkeyCard plimpCard foePower"},
		{R"("OnlySelf")", AsTarget, "monkey"},
		{R"({"kind": "IgnoreSelf", "checkFrom": true})", AsSource,
			"hero foeHero foeMonkey plimp foePlimp monkeyCard plimpCard foePower child -"},
		{R"("OnlyParent")", AsTarget, "monkey", "child"},
		{R"("OnlyParent")", AsTarget, ""},
		{R"("IgnoreParent")", AsTarget, "hero foeHero foeMonkey plimp foePlimp monkeyCard plimpCard foePower child -", "child"},
		{R"("TargetCanReload")", AsTarget, "foeMonkey"},
		{R"("TargetHasAmmo")", AsTarget, "monkey"},
		{R"({"kind": "TargetHasAmmo", "checkOwner": true, "checkEmpty": true})", AsOwner, "foeMonkey"},
		{R"("TargetIsNotCamo")", AsTarget, "hero foeHero foePlimp"},
		{R"({"kind": "AndConditionGroup", "andConditions": ["IsInHand", "IsActivePlayer"]})", AsOwner, "monkeyCard plimpCard"},
		{R"({"kind": "OrConditionGroup", "orConditions": ["OnlySelf", "AndConditionGroup", "Never"]})", AsSource,
			"hero foeHero monkey foeMonkey plimp foePlimp monkeyCard plimpCard foePower child -"},
		{R"("OrConditionGroup")", AsTarget, ""},
	};
	for (const auto& [condition, role, expected, owner] : cases)
		EXPECT_EQ(Those(condition, role, owner), expected) << condition;
}

TEST_F(ConditionKinds, AChildDiesWithItsParent)
{
	FillBoard();
	// Death shows in two ways here: through this flag, and through health of 0 for the Plimp and
	// the hero below. The cast is needed to reach the flag and is valid only while the name stands
	// for a monkey.
	static_cast<Simulation::Monkey&>((*this)["monkey"]).died = true;
	(*this)["plimp"].SetValue(CurrentHealth, 0);
	HeroOf(1).SetValue(CurrentHealth, 0);

	// The child itself is untouched and is missing from the list only because its parent has died.
	// The owner passed here is not used, since each object is asked as owner.
	EXPECT_EQ(Those(R"("IsAlive")", AsOwner, "-"), "hero foeMonkey foePlimp monkeyCard plimpCard foePower");
	// The dead monkey is the owner, which must not matter when the target is checked. A missing
	// target counts as alive.
	EXPECT_EQ(Those(R"({"kind": "IsAlive", "checkTarget": true})", AsTarget, "monkey"),
		"hero foeMonkey foePlimp monkeyCard plimpCard foePower -");
}

TEST_F(ConditionKinds, ACardCanBePlayedWhenItsRulesAllowAndItFindsATarget)
{
	FillBoard();
	// Three cards fail or pass for different reasons. The trigger's own condition forbids the
	// first. The second has a condition only on its action and gathers no targets, so it stays
	// playable. The third must select a target, and its action accepts none.
	AddTriggers((*this)["monkeyCard"], R"({"kind": "CardPlayedTrigger", "ownerOnly": true, "conditions": "Never"})");
	AddTriggers((*this)["plimpCard"],
		R"({"kind": "CardPlayedTrigger", "ownerOnly": true, "actions": {"kind": "Probe", "conditions": "Never"}})");
	AddTriggers((*this)["foePower"], R"({"kind": "CardPlayedTrigger", "ownerOnly": true, "targetGatherer": "TargetSelected",
		"actions": {"kind": "Probe", "conditions": "Never"}})");

	EXPECT_EQ(Those(R"("TargetCanBePlayed")", AsTarget, "hero"), "plimpCard");
	// The target is a monkey on the board and no card, yet the condition holds, thanks to the
	// playable card given as source. With checkFrom in the next line the source decides, although
	// the target would be playable.
	EXPECT_TRUE(Holds(R"("TargetCanBePlayed")", "hero", {Find("monkey"), Find("plimpCard")}));
	EXPECT_FALSE(Holds(R"({"kind": "TargetCanBePlayed", "checkFrom": true})", "hero", {Find("plimpCard"), Find("monkeyCard")}));
}

TEST_F(ConditionKinds, AVariableDiffersFromThatOfAnother)
{
	FillBoard();
	auto& other = PlacePlimp(1, "Puffling", {{CurrentHealth, 9}});
	// Doubled braces come out of fmt as single ones, and the lone pair takes the type to gather.
	const auto differs = [](const char* others) {
		return fmt::format(R"({{"kind": "TargetDiffersFrom", "variable": "CurrentHealth",
			"targetGatherer": {{"kind": "AllTargetsOfTypes", "targetTypes": "{}"}}}})",
			others);
	};
	EXPECT_TRUE(Holds(differs("OpponentPlimp"), "monkey", {&other}));
	// A Plimp with 9 health is among those gathered and this one has 5, and still the answer is
	// no: one that differs is not enough.
	EXPECT_FALSE(Holds(differs("OpponentPlimp"), "monkey", {FieldOf(1).plimps.front()}));
	EXPECT_FALSE(Holds(differs("PlayerCardPower"), "monkey", {FieldOf(1).plimps.front()})) << "nobody to compare with";
}

// Each number is tried just where the answer turns.
TEST_F(ConditionKinds, OnNumbers)
{
	FillBoard();
	PlacePlimp(1, "Puffling");
	// With health 0 it doesn't count for PlaySpaceCount, which stops at 2 of the three enemy
	// Plimps. HasTargetsOfType does count it: its 4 are the Plimps without camouflage on both
	// sides, including this one and the one added to the graveyard.
	PlacePlimp(1, "Puffling").SetValue(CurrentHealth, 0);
	Side(0).graveyard->AddPlimp(PlacePlimp(0, "Puffling"));
	// Splits the current value from the base: BasicDamage reads 4, its base stays 3.
	AddStatus((*this)["monkey"], R"({"kind": "IncreaseFlatValueStatus", "variableName": "BasicDamage", "increase": 1})");
	sim.currentRound = 7;

	// The last column is the greatest number for which the condition still holds. For the
	// graveyard each listed type must reach the count by itself: a Plimp lies there but no monkey,
	// so asking for both ends at 0. The unknown type 99 is passed over and doesn't spoil the
	// count. TargetFrom finds nobody because the package below carries only a target.
	const struct {
		const char* fields;
		const char* number;
		int last;
	} cases[] = {
		{R"("kind": "CompareVariableToValue", "actualVariableOwner": "Owner", "actualVariableName": "BasicDamage",
			"valueCondition": "GreaterThanOrEqual")",
			"targetValue", 4},
		{R"("kind": "CompareBaseVariableToValue", "actualVariableOwner": "Owner", "actualVariableName": "BasicDamage",
			"valueCondition": "GreaterThanOrEqual")",
			"targetValue", 3},
		{R"("kind": "TargetHealthValue", "valueCondition": "GreaterThan")", "number", 4},
		{R"("kind": "CurrentRound", "valueCondition": "GreaterThan")", "value", 6},
		{R"("kind": "PlaySpaceCount", "checkType": "OpponentPlimps", "condition": "GreaterThanOrEqual")", "compareValue", 2},
		{R"("kind": "PlaySpaceCount", "checkType": "PlayerMonkeys", "condition": "GreaterThanOrEqual")", "compareValue", 1},
		{R"("kind": "HasTargetInGraveyard", "checkTypes": [99, "PlayerPlimp"])", "count", 1},
		{R"("kind": "HasTargetInGraveyard", "checkTypes": ["PlayerMonkey", "PlayerPlimp"])", "count", 0},
		{R"("kind": "HasTargetInGraveyard", "checkTypes": ["OpponentPlimp"])", "count", 0},
		{R"("kind": "HasTargetsOfType", "checkTypes": ["PlayerPlimp", "OpponentPlimp"], "conditionals": "TargetIsNotCamo")",
			"count", 4},
		{R"("kind": "HasViableTarget", "targetGatherer": "TargetSelected", "valueCondition": "GreaterThanOrEqual")", "count", 1},
		{R"("kind": "HasViableTarget", "targetGatherer": "TargetFrom", "valueCondition": "GreaterThanOrEqual")", "count", 0},
	};
	for (const auto& [fields, number, last] : cases) {
		EXPECT_TRUE(Holds(fmt::format(R"({{{}, "{}": {}}})", fields, number, last), "monkey", {Find("foePlimp")})) << fields;
		// One more must tip the answer. Without this half, a condition that always holds would
		// pass.
		EXPECT_FALSE(Holds(fmt::format(R"({{{}, "{}": {}}})", fields, number, last + 1), "monkey", {Find("foePlimp")})) << fields;
	}
}

TEST_F(ConditionKinds, OnSeveralVariables)
{
	FillBoard();
	// The child owns the condition, and the monkey is both its parent and the source. So the two
	// conditions reach the same damage of 3 by different ways: against foePlimp's 5 health, 5 > 3
	// holds in the first, and 5 - 3 = 2 in the second.
	const char* survivesAHit =
		R"({"kind": "CompareVariables", "actualVariableOwner": "Target", "actualVariableName": "CurrentHealth",
		"valueCondition": "GreaterThan", "targetVariableOwner": "TriggerFrom", "targetVariableName": "BasicDamage"})";
	const char* leftWithTwo = R"({"kind": "SubtractThenCompareVariables", "baseVariableOwner": "TriggerTarget",
		"baseVariableName": "CurrentHealth", "reductionVariableOwner": "OwnerParent", "reductionVariableName": "BasicDamage",
		"valueCondition": "EqualTo", "compareVariableOwner": "OwnerHero", "compareVariableName": "ConstantValueTwo"})";
	for (const char* condition : {survivesAHit, leftWithTwo}) {
		EXPECT_TRUE(Holds(condition, "child", {Find("foePlimp"), Find("monkey")}));
		EXPECT_FALSE(Holds(condition, "child", {Find("plimp"), Find("monkey")}));
	}
}

TEST_F(ConditionKinds, OnSpaceAndProgress)
{
	// Closes one kind of space on each side, a different one for each, so mixing up either the
	// sides or the kinds changes the list.
	SetVariables(HeroOf(0), {{MonkeyLimit, 0}});
	SetVariables(HeroOf(1), {{PlimpLimit, 0}});
	for (const auto type : EnumValues<PlaySpaceCheckType>()) {
		if (Holds(fmt::format(R"({{"kind": "PlaySpaceAvailable", "checkType": "{}"}})", ToString(type)), "hero"))
			Note(ToString(type));
	}
	EXPECT_EQ(TakeNotes(), "PlayerPlimps OpponentMonkeys");

	// With no victory condition given, the demand counts as met. The one added next goes to side
	// 1, and it turns the answer for the hero of side 0.
	EXPECT_TRUE(Holds(R"("AllVictoryConditionsMet")", "hero"));
	GiveVictoryCondition(1, "Errand");
	EXPECT_FALSE(Holds(R"("AllVictoryConditionsMet")", "hero"));
}

TEST_F(ConditionKinds, ARollDrawsOnceWhateverTheChance)
{
	// A copy made before the first roll, so it yields the same numbers as the match. It has to
	// draw once for each question to keep in step.
	Random twin = sim.random;
	for (int chance = 0; chance <= 100; ++chance) {
		SetVariables(HeroOf(0), {{RandomChance, chance}});
		EXPECT_EQ(
			Holds(R"({"kind": "RollRandomChance", "chanceVariableName": "RandomChance"})", "hero"), twin.Next(100) < chance);
	}
	// Equal only if both generators have drawn equally often. A shortcut that skipped the draw at
	// a chance of 0 or 100 would leave the right answers there but show up here.
	EXPECT_EQ(sim.random.Next(), twin.Next());
}

TEST_F(ConditionKinds, OnTheDetailsOfTheEvent)
{
	SetVariables(HeroOf(0), {{GenericAmount, 10}});
	// The details hold the new value and the change, not the old value: going from 12 to 10 is
	// stored as 10 and -2.
	const auto gold = [](int before, int after) { return VariableTypeParameterMetaData{CurrentGold, after, after - before}; };
	// The gold events lie around the break point of 10 set above. Reaching it counts and leaving
	// it doesn't: upwards only 8-10 passes and not 10-12, downwards only 12-10 and neither 12-11
	// nor 10-9. The event "placed" has a value of 0 and no change, so it passes the test for a new
	// value below 10 but not the one for a change.
	const std::pair<const char*, ActionParameterMetaData> events[] = {{"none", {}}, {"blocked", DestroyedParameterMetaData{}},
		{"hurt", DestroyedParameterMetaData{false, 1, 1}}, {"killed", DestroyedParameterMetaData{true, 5, 2}},
		{"step", VictoryConditionChangedMetaData{1, 2, false}}, {"goal", VictoryConditionChangedMetaData{2, 2, true}},
		{"phase1", BossPhaseParameterMetaData{1}}, {"phase3", BossPhaseParameterMetaData{3}}, {"8-10", gold(8, 10)},
		{"10-12", gold(10, 12)}, {"12-10", gold(12, 10)}, {"12-11", gold(12, 11)}, {"10-9", gold(10, 9)},
		{"placed", VariableTypeParameterMetaData{UNDEFINED, 0, 0}}};
	const std::pair<const char*, const char*> cases[] = {
		{R"("CheckDamageAbsorbed")", "blocked"},
		{R"({"kind": "CheckDamageAbsorbed", "entityDamaged": true})", "hurt killed"},
		{R"("IsKillingBlow")", "killed"},
		{R"("IsVictoryConditionMet")", "goal"},
		{R"({"kind": "CheckPhaseChangeValue", "targetVariableName": "ConstantValueTwo", "valueCondition": "GreaterThan"})",
			"phase3"},
		{R"("CheckVariableChanged")", "8-10 10-12 12-10 12-11 10-9"},
		{R"("CheckVariableIncreased")", "8-10 10-12"},
		{R"({"kind": "CheckVariableNewValue", "valueCondition": "LessThan", "targetValue": 10})", "10-9 placed"},
		{R"({"kind": "CheckVariableType", "variableType": "CurrentGold"})", "8-10 10-12 12-10 12-11 10-9"},
		{R"({"kind": "CheckVariableIncreaseBreakPoint", "variableBreakPointName": "GenericAmount", "checkOnIncrease": true})",
			"8-10"},
		{R"({"kind": "CheckVariableIncreaseBreakPoint", "variableBreakPointName": "GenericAmount"})", "12-10"},
	};
	for (const auto& [condition, expected] : cases) {
		// Each condition meets each event, so it must also refuse details of a kind it isn't meant
		// for, and the event without details.
		for (const auto& [name, details] : events) {
			if (Holds(condition, "hero", {.metaData = details}))
				Note(name);
		}
		EXPECT_EQ(TakeNotes(), expected) << condition;
	}
}

TEST(Poppable, CamouflageAndMustPopDecideWhatMayBeHit)
{
	// A Plimp is plain (p), camouflaged (c), must be popped (m), or both (b). The hero comes last.
	const struct {
		// Camouflage protects only while something else can be hit: in "pc" the c is left out, in
		// "cc" both may be hit. One that must be popped shuts out the rest and the hero, as in
		// "pmc", unless it is camouflaged and not detected: "pb" then gives p and the hero, but b
		// alone once the monkey detects.
		std::string_view row;
		bool detects;
		const char* expected;
	} cases[] = {{"pc", false, "p hero"}, {"pc", true, "p c hero"}, {"cc", false, "c c hero"}, {"pmc", false, "m"},
		{"cb", false, "b hero"}, {"pb", false, "p hero"}, {"pb", true, "b"}};
	for (const auto& [row, detects, expected] : cases) {
		// A fresh board for each row, since Plimps left from the row before would change what may
		// be hit.
		NamedBoard board;
		auto& monkey = board.PlaceMonkey(0, "Lookout", 0, {{Detect, detects}});
		for (const char sort : row)
			board.PlacePlimp(1, "Puffling", {{HasCamo, sort == 'c' || sort == 'b'}, {MustPop, sort == 'm' || sort == 'b'}});

		const auto& poppable = board.Parse<ConditionList>(R"("TargetIsPoppable")");
		// Relies on the field keeping the Plimps in the order they were placed, so that the letter
		// and the Plimp at one index belong together.
		for (size_t index = 0; index < row.size(); ++index) {
			if (AllConditionsMet(poppable, monkey, {board.FieldOf(1).plimps[index]}))
				board.Note(row.substr(index, 1));
		}
		if (AllConditionsMet(poppable, monkey, {&board.HeroOf(1)}))
			board.Note("hero");
		EXPECT_EQ(board.TakeNotes(), expected) << row;
		// The monkey's own side is no target, whatever the row.
		EXPECT_FALSE(AllConditionsMet(poppable, monkey, {&monkey}));
	}
}

} // namespace
