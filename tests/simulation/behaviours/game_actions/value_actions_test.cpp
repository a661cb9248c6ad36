/*
 * Checks actions that work out a number and store it in a variable, be it from an expression, from
 * damage or from counted steps. The expected boards give the stored result, so each row pins down
 * rounding, overflow or a missing input. Steps have a table of their own, because they differ in a
 * few numbers and flags.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// Names are replaced by their numbers in the text before it is worked out: the five names run
// together read 2, 7, 1, 8, 1, and the Plimp with no health is not counted. Halves go to the even
// number, so 2.5 gives 2 and 3.5 gives 4, and 1 / 0 gives the largest int. Delay adds up along the
// row: Hailstone's is 1 + 4, and 5 * 10 + 3 is 53. X is the sum over the targets, so 2 and 3 give
// 5 * 5 = 25, not 4 + 9.
TEST(ValueActions, Expressions)
{
	// clang-format off
	ExpectCases({
		{"slots: Lookout Lookout Lookout",
			R"({"kind": "SetValueBasedOnMath", "resultVariable": "CurrentGold",
				"expressionString": "PlayerMonkeyCount * 2 + X1", "variables": ["Owner.ConstantValueOne"]})",
			"hero: Harrow(CurrentGold=7)", ""},
		{"hero: Harrow(MonkeyLimit=4); their slots: Lookout",
			R"({"kind": "SetValueBasedOnMath", "resultVariable": "CurrentGold",
				"expressionString": "PlayerMonkeyLimit * 100 + OpponentMonkeyCount * 10 + OpponentMonkeyLimit"})",
			"hero: Harrow(CurrentGold=415 MonkeyLimit=4)", ""},
		{"hero: Harrow(PlimpLimit=7); row: Puffling Puffling Puffling(CurrentHealth=0); their row: Puffling",
			R"({"kind": "SetValueBasedOnMath", "resultVariable": "CurrentGold",
				"expressionString": "PlayerPlimpCountPlayerPlimpLimitOpponentPlimpCountOpponentPlimpLimitCurrentRound"})",
			"hero: Harrow(CurrentGold=27181 PlimpLimit=7)", ""},
		{"row: Puffling(MaxHealth=5) Puffling(MaxHealth=7)",
			R"({"kind": "SetValueBasedOnMath", "targetGatherer": "@Plimps", "resultVariableOwner": "Target",
				"resultVariable": "CurrentDelay", "expressionString": "X1 / 2", "variables": ["Target.MaxHealth"]})",
			"row: Puffling(MaxHealth=5 CurrentDelay=2) Puffling(MaxHealth=7 CurrentDelay=4)", ""},
		{"",
			R"({"kind": "SetValueBasedOnMath", "resultVariable": "CurrentGold", "expressionString": "1 / 0"})",
			"hero: Harrow(CurrentGold=2147483647)", ""},
		{"",
			R"({"kind": "SetValueBasedOnMath", "resultVariable": "CurrentHealth", "expressionString": "X1 + 1",
				"variables": ["TriggerFrom.MaxHealth"]})",
			"hero: Harrow(CurrentHealth=0)", "error Harrow: Error in expression: X1 + 1 -"},
		{"row: Puffling Hailstone",
			R"({"kind": "SetValueBasedOnDelayMath", "targetGatherer": "@Plimps", "delayOwner": "Target",
				"resultVariableOwner": "Target", "resultVariable": "MaxHealth", "expressionString": "Delay * 10 + X1",
				"variables": ["Target.MaxHealth"]})",
			"row: Puffling(MaxHealth=12) Hailstone(MaxHealth=53)", ""},
		{"row: Puffling Hailstone",
			R"({"kind": "SetValueBasedOnTargets", "targets": "@Plimps", "variable": "Target.CurrentHealth",
				"resultVariable": "CurrentGold", "expressionString": "X * X"})",
			"hero: Harrow(CurrentGold=25)", ""},
	});
	// clang-format on
}

// Of a hit of 10 that took 3, the plain action stores 10 and the clamped one 3. Without details of
// a hit the result is still written, as 0.
TEST(ValueActions, Damage)
{
	// clang-format off
	ExpectCases({
		{"",
			R"({"kind": "SetValueBasedOnDamage", "resultVariable": "CurrentGold"})",
			"hero: Harrow(CurrentGold=10)", "", DestroyedParameterMetaData{true, 10, 3}},
		{"",
			R"({"kind": "SetValueBasedOnClampedDamage", "resultVariable": "CurrentGold"})",
			"hero: Harrow(CurrentGold=3)", "", DestroyedParameterMetaData{true, 10, 3}},
		{"",
			R"({"kind": "SetValueBasedOnClampedDamage", "resultVariable": "CurrentHealth"})",
			"hero: Harrow(CurrentHealth=0)", ""},
	});
	// clang-format on
}

// Whole steps are counted and each is worth 2, the value of ConstantValueTwo. 7 by 3 is two steps,
// or three with "ceil", and -1 by 3 rounds down to one step below zero, which gives -2. A step of
// 0 gives 0, and a product too large for an int stops at INT32_MAX.
TEST(ValueActions, Steps)
{
	const struct {
		int value, step;
		std::string flags;
		int expected;
	} cases[] = {
		{7, 3, "", 4},
		{7, 3, R"(, "ceil": true)", 6},
		{-1, 3, "", -2},
		{-1, 3, R"(, "capAtZero": true)", 0},
		{7, 0, "", 0},
		{2'000'000'000, 1, "", INT32_MAX},
	};
	// The closing brace is left off so that the flags of a case, which begin with a comma, can be
	// added before it.
	const std::string action = R"({"kind": "SetValueBasedOnSteps", "variable": "CustomValueOne", "stepAmount": "CustomValueTwo",
		"stepIncrease": "ConstantValueTwo", "resultVariable": "MaxHealth")";
	for (const auto& [value, step, flags, expected] : cases) {
		// A new board for each case keeps one result from reaching the next.
		ActionBoard board;
		SetVariables(*board.owner, {{VariableId::CustomValueOne, value}, {VariableId::CustomValueTwo, step}});
		board.Attach(action + flags + "}").PerformAction({});
		EXPECT_EQ(board.owner->GetInt(VariableId::MaxHealth), expected) << value << " by " << step << flags;
	}
}

} // namespace
