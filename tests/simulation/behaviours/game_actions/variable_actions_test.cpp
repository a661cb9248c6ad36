/*
 * Checks actions that raise, lower or copy variables, along with the events that report the
 * change. Those events carry what really changed after any cap, not what was asked for, so a cap
 * shows up in both the board and the events. The last test takes one variable apart into base
 * value, stored change and status, which the rows cannot tell from each other.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// 8 + 5 stops at 10, so the inflicted amount is 2. A cap also pulls down a value already above it:
// 5 + 1 with a maximum of 3 becomes 3, told as -2. From the RadCounter, two full threes at 2 each
// give 4: the first Puffling goes from 2 to 6, the second has room for 1, and the third goes from
// 2 to 3. A threshold of 0 adds nothing but still sends the gold event. capAtMax without a maximum
// is an error and changes nothing.
TEST(VariableActions, Raising)
{
	// clang-format off
	ExpectCases({
		{"hero: Harrow(CurrentGold=8 MaxGold=10 GoldAmount=5)",
			R"({"kind": "IncreaseVariableValue", "variableToIncrease": "CurrentGold",
				"variableIncreaseAmount": "GoldAmount", "capAtMax": true, "variableMaxAmount": "MaxGold"})",
			"hero: Harrow(CurrentGold=10 MaxGold=10 GoldAmount=5)",
			"gold Harrow 10, inflicted Harrow Harrow CurrentGold 2 true"},
		{"hero: Harrow(CurrentPlimptonium=5)",
			R"({"kind": "IncreaseVariableValue", "variableToIncrease": "CurrentPlimptonium",
				"variableIncreaseAmount": "ConstantValueOne", "capAtMax": true, "variableMaxAmount": "ConstantValueThree"})",
			"hero: Harrow(CurrentPlimptonium=3)", "plimptonium Harrow 3 -2"},
		{"hand: Lookout(owner)",
			R"({"kind": "IncreaseVariableValue", "variableOwner": "Owner", "variableToIncrease": "CostToPlayCard",
				"variableIncreaseAmount": "ConstantValueOne"})",
			"hand: Lookout(CostToPlayCard=2)", ""},
		{"row: Puffling(CurrentDelay=0) Hailstone Puffling(CurrentDelay=12)",
			R"({"kind": "IncreaseVariableValue", "targetGatherer": "@Plimps", "variableOwner": "Target",
				"variableToIncrease": "CurrentDelay", "variableIncreaseAmount": "ConstantValueTwo"})",
			"row: Puffling(CurrentDelay=2) Hailstone Puffling(CurrentDelay=12)", "inflicted"},
		{"",
			R"({"kind": "IncreaseVariableValue", "variableToIncrease": "CurrentGold",
				"variableIncreaseAmount": "ConstantValueOne", "capAtMax": true})",
			"", "error Harrow: a rule needs a variable"},
		// 7 holds 3 twice. What the second Plimp's maximum leaves is all that the third gets.
		{"hero: Harrow(RadCounter=7); row: Puffling(MaxHealth=9) Puffling(MaxHealth=3) Puffling(MaxHealth=9)",
			R"({"kind": "IncreaseVariableFromHeroVariable", "targetGatherer": "@Plimps",
				"variableToIncrease": "CurrentHealth", "heroCountThreshold": "RadCounter",
				"countThreshold": "ConstantValueThree", "variableIncreaseAmount": "ConstantValueTwo", "capAtMax": true,
				"variableMaxAmount": "MaxHealth"})",
			"row: Puffling(CurrentHealth=6 MaxHealth=9) Puffling(CurrentHealth=3 MaxHealth=3) "
			"Puffling(CurrentHealth=3 MaxHealth=9)",
			""},
		{"",
			R"({"kind": "IncreaseVariableFromHeroVariable", "variableToIncrease": "CurrentGold",
				"heroCountThreshold": "MaxHealth", "countThreshold": "ConstantValueZero",
				"variableIncreaseAmount": "ConstantValueTwo"})",
			"", "gold Harrow 0"},
	});
	// clang-format on
}

// Modifiers are in ten-thousandths, so 15000 means 1.5. The bonus comes from GoldAmount of the
// target, as increaseVariableOwner asks. In the capped case 9 + 3 stops at the 10 of
// ThirdAbilityPlimptoniumCap. In the last case the Plimp's own modifier is 0, and the penalty of 1
// neither takes plimptonium away nor sends an event.
TEST(VariableActions, PlimptoniumForAPlimp)
{
	// clang-format off
	ExpectCases({
		// 3 at 1.5 is 4, with a bonus of 2 and a penalty of 1.
		{"hero: Harrow(PlimptoniumModifier=15000); row: Puffling(target CostToPlayCard=3)",
			R"({"kind": "IncreasePlimptoniumFromPlimpCost", "increaseVariableOwner": "Target",
				"increaseVariableName": "GoldAmount", "reduceVariableName": "ConstantValueOne"})",
			"hero: Harrow(CurrentPlimptonium=5 PlimptoniumModifier=15000)",
			"HeroGainedPlimptonium 0 Puffling, inflicted Harrow Harrow CurrentPlimptonium 5 true"},
		{"hero: Harrow(CurrentPlimptonium=9 PlimptoniumModifier=10000 ThirdAbilityPlimptoniumCap=10); "
			"row: Puffling(target CostToPlayCard=3)",
			R"({"kind": "IncreasePlimptoniumFromPlimpCost", "capAtMax": true})",
			"hero: Harrow(CurrentPlimptonium=10 PlimptoniumModifier=10000 ThirdAbilityPlimptoniumCap=10)",
			"HeroGainedPlimptonium, inflicted"},
		{"hero: Harrow(PlimptoniumModifier=10000); row: Puffling(target PlimptoniumModifier=0)",
			R"({"kind": "IncreasePlimptoniumFromPlimpCost", "reduceVariableName": "ConstantValueOne"})",
			"", ""},
	});
	// clang-format on
}

// Losing more than there is reports the 2 that were lost, and the last word of the inflicted event
// is false for a loss. capBaseAtZero leaves a card that costs 0 as it is, yet one that costs 1
// goes to 1 - 3 = -2. CopyVariableModifier takes the change of -3, not the current 5, and is
// refused without such details. RemoveStun frees a Monkey that has StunFlag set, and with "force"
// one that has not.
TEST(VariableActions, LoweringAndCopying)
{
	// clang-format off
	ExpectCases({
		{"hero: Harrow(CurrentPlimptonium=2)",
			R"({"kind": "ReduceVariableValue", "variableToReduce": "CurrentPlimptonium",
				"variableReduceAmount": "MaxHealth", "capAtZero": true})",
			"hero: Harrow(CurrentPlimptonium=0)",
			"plimptonium Harrow 0 -2, inflicted Harrow Harrow CurrentPlimptonium 2 false"},
		{"row: Puffling Hailstone Puffling(CurrentDelay=12)",
			R"({"kind": "ReduceVariableValue", "targetGatherer": "@Plimps", "variableOwner": "Target",
				"variableToReduce": "CurrentDelay", "variableReduceAmount": "ConstantValueOne"})",
			"row: Puffling(CurrentDelay=0) Hailstone Puffling(CurrentDelay=12)", "inflicted"},
		{"hand: Lookout Puffling(CostToPlayCard=0)",
			R"({"kind": "ReduceBaseVariableValue", "targetGatherer": "@Hand", "variableOwner": "Target",
				"variableToReduce": "CostToPlayCard", "variableReduceAmount": "ConstantValueThree", "capBaseAtZero": true})",
			"hand: Lookout(CostToPlayCard=-2) Puffling(CostToPlayCard=0)", ""},
		{"row: Hailstone",
			R"({"kind": "CopyVariableFromAnother", "targetGatherer": "@Plimps", "variableToCopy": "CurrentDelay",
				"variableToCopyOwner": "Target", "variableToCopyInto": "CurrentGold"})",
			"hero: Harrow(CurrentGold=4)", ""},
		{"",
			R"({"kind": "CopyVariableModifier", "variableToCopyInto": "CurrentGold"})",
			"hero: Harrow(CurrentGold=-3)", "", VariableTypeParameterMetaData{.current = 5, .change = -3}},
		{"", R"({"kind": "CopyVariableModifier", "variableToCopyInto": "CurrentGold"})", "", "refused"},
		{"slots: Lookout(IsStunned=1 StunFlag=1) Lookout(IsStunned=1)",
			R"({"kind": "RemoveStun", "targetGatherer": "@Monkeys"})",
			"slots: Lookout@0(IsStunned=0 StunFlag=0) Lookout@1(IsStunned=1)", ""},
		{"row: Puffling(owner IsStunned=1)", R"({"kind": "RemoveStun", "force": true})", "row: Puffling(IsStunned=0)", ""},
	});
	// clang-format on
}

TEST(VariableActions, BaseAndStoredValuesAreToldFromStatuses)
{
	// The gold is made of three parts: a base of 5, a status of +10 and a stored change of +1, 16
	// in all.
	ActionBoard board("hero: Harrow(CurrentGold=5)");
	board.AddStatus(*board.owner, R"({"kind": "IncreaseFlatValueStatus", "variableName": "CurrentGold", "increase": 10})");
	board.owner->AddValue(VariableId::CurrentGold, 1);

	GameAction& lowerBase = board.Attach(
		R"({"kind": "ReduceBaseVariableValue", "variableToReduce": "CurrentGold",
			"variableReduceAmount": "ConstantValueTwo"})");
	lowerBase.PerformAction({});
	// Lowering the base by 2 leaves the other parts alone: the base is 3, and 3 + 1 + 10 is 14.
	EXPECT_EQ(board.owner->GetBaseValue(VariableId::CurrentGold), 3);
	EXPECT_EQ(board.owner->GetInt(VariableId::CurrentGold), 14);

	// With useBaseValue the cap looks at the 3 + 1 that are stored and leaves out the status. The
	// reduction therefore stops at 4, and the 10 from the status remain.
	GameAction& drain = board.Attach(
		R"({"kind": "ReduceVariableValue", "variableToReduce": "CurrentGold", "variableReduceAmount": "MaxHealth",
			"capAtZero": true, "useBaseValue": true})");
	drain.PerformAction({});
	EXPECT_EQ(board.owner->GetInt(VariableId::CurrentGold), 10);
}

} // namespace
