/*
 * Performs composite and counting game actions on a test board and checks what they changed and
 * which events came out. Table rows go through ExpectCases and hold the board to set up, the
 * action as JSON, the expected state changes and the expected happenings. The tests below the
 * table drive an ActionBoard themselves, since they perform an action repeatedly or look at its
 * return value. They use @Pause as a probe: a run of it adds a DelayEvent, so the event count
 * tells how often the children ran.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// An ActionGroup is refused when its conditions fail, its group target is missing or all its
// children refuse; one child that goes through is enough. RunFirstValidAction stops at the first
// child that accepts, hence one Delay from two Pauses. With performActionForEachTarget the whole
// child list runs for one target before the next; without it @Mark reaches Puffling but not
// Hailstone. A CurrentGold of 2 drops to 1, then 0, where @HasGold fails and the loop ends after
// two passes.
TEST(ControlFlowActions, Composites)
{
	// clang-format off
	ExpectCases({
		{"hero: Harrow(CurrentGold=1)", R"({"kind": "EmptyAction", "conditions": ["@HasGold"]})", "", ""},
		{"", R"({"kind": "ActionGroup", "actions": ["@Pause", "@Refuse"]})", "", "Delay"},
		{"", R"({"kind": "ActionGroup", "actions": ["@Refuse", "@Refuse"]})", "", "refused"},
		{"", R"({"kind": "ActionGroup", "conditions": ["@HasGold"], "actions": ["@Pause"]})", "", "refused"},
		{"",
			R"({"kind": "ActionGroup", "targetGatherer": "@Plimps", "useGroupTarget": true, "actions": ["@Pause"]})",
			"", "refused"},
		{"row: Puffling Hailstone",
			R"({"kind": "ActionGroup", "targetGatherer": "@Plimps", "useGroupTarget": true, "actions": ["@Mark"]})",
			"", "TargetPlayEffect Puffling"},
		{"row: Puffling Hailstone",
			R"({"kind": "ActionGroup", "targetGatherer": "@Plimps", "useGroupTarget": true,
				"performActionForEachTarget": true, "actions": ["@Mark", "@Pause"]})",
			"", "TargetPlayEffect Puffling, Delay, TargetPlayEffect Hailstone, Delay"},
		{"", R"({"kind": "RunFirstValidAction", "actions": ["@Refuse", "@Pause", "@Pause"]})", "", "Delay"},
		{"", R"({"kind": "RunFirstValidAction", "actions": ["@Refuse"]})", "", ""},
		{"hero: Harrow(RepeatCount=-1)",
			R"({"kind": "RepeatAction", "repeatVariable": "RepeatCount", "actions": ["@Pause"]})",
			"", ""},
		// The count is read once.
		{"hero: Harrow(RepeatCount=2)",
			R"({"kind": "RepeatAction", "repeatVariable": "RepeatCount", "actions": ["@Pause",
				{"kind": "SetValueBasedOnDamage", "resultVariable": "RepeatCount"}]})",
			"hero: Harrow(RepeatCount=0)", "Delay, Delay"},
		{"row: Puffling Hailstone",
			R"({"kind": "RepeatAction", "repeatVariable": "ConstantValueThree", "targetGatherer": "@Plimps",
				"newTargetForEach": true, "actions": [{"kind": "ExpirePlimp", "targetGatherer": "TargetSelected"}]})",
			"row: -; graveyard: Puffling", "Expired 0 Puffling, Removed, Expired 0 Hailstone, Removed"},
		{"hero: Harrow(CurrentGold=2)",
			R"({"kind": "RepeatActionFromCondition", "repeatConditions": ["@HasGold"],
				"actions": [{"kind": "ReduceVariableValue", "variableToReduce": "CurrentGold",
				"variableReduceAmount": "ConstantValueOne"}]})",
			"hero: Harrow(CurrentGold=0)", "gold Harrow 1, inflicted, gold Harrow 0, inflicted"},
		{"slots: Lookout(owner)",
			R"({"kind": "RepeatActionFromCondition", "actions": ["@Pause", "DestroyMonkey"]})",
			"slots: -; graveyard: Lookout", "Delay, Died, Removed"},
		{"row: Puffling(owner CurrentHealth=0)", R"({"kind": "RepeatActionFromCondition", "actions": ["@Pause"]})", "", ""},
		{"",
			R"({"kind": "TriggerOwnedActionAsCurrentHero", "conditions": ["@HasGold"], "actions": ["HideMarkers"]})",
			"", "HideMarkers 0 Harrow, HideMarkers 1 Pyralis"},
		{"their row: Puffling(owner)",
			R"({"kind": "TriggerOwnedActionAsCurrentHero", "triggerOnlyForCurrentPlayer": true, "actions": ["HideMarkers"]})",
			"", "HideMarkers 0 Harrow"},
		// Inside a composite these three never build their children.
		{"",
			R"({"kind": "ActionGroup", "actions": [{"kind": "TriggerActionAfterCount", "triggerCount": "ConstantValueOne",
				"actionToTrigger": "@Pause"}, {"kind": "TriggerActionAfterDamageCount", "damageCount": "CurrentGold",
				"damageCountThreshold": "CurrentGold", "actionToTrigger": "@Pause"},
				{"kind": "TriggerOwnedActionAsCurrentHero", "actions": ["@Pause"]}]})",
			"", "refused"},
	});
	// clang-format on
}

// Without repeatConditions, and with an owner that stays alive, nothing but the cap ends this
// loop. Pass 201 is the one stopped, and its number is recorded once, while the action still
// returns true.
TEST(ControlFlowActions, AnEndlessLoopStopsAfter200Passes)
{
	ActionBoard board;
	EXPECT_TRUE(board.Attach(R"({"kind": "RepeatActionFromCondition", "actions": ["@Pause"]})").PerformAction({}));
	EXPECT_EQ(board.Count<DelayEvent>(), 200);
	EXPECT_EQ(board.services.escapedLoopLimits, std::vector{201});
}

// A digit is the running number of Delays after one more perform. With a threshold of three and
// repeat on, performs 3, 6 and 9 fire; with repeat off, perform 3 fires and the later ones add
// nothing.
TEST(ControlFlowActions, CountsPerforms)
{
	for (const auto& [repeat, expected] : {std::pair{"true", "001112223"}, {"false", "001111111"}}) {
		ActionBoard board;
		const std::string fields = R"("triggerCount": "ConstantValueThree", "actionToTrigger": "@Pause", "repeat": )";
		GameAction& action = board.Attach(R"({"kind": "TriggerActionAfterCount", )" + fields + repeat + "}");
		std::string firings;
		for (int i = 0; i < 9; ++i) {
			action.PerformAction({});
			firings += std::to_string(board.Count<DelayEvent>());
		}
		EXPECT_EQ(firings, expected);
	}
}

// The sum is kept in the owner's TriggerCount: 2, then 4, then 4 + 3 = 7 passes the threshold of
// 5, fires and resets to 0, dropping the excess of 2.
TEST(ControlFlowActions, CountsDamageInAVariable)
{
	ActionBoard board("hero: Harrow(TriggerCount=0 TriggerMax=5)");
	GameAction& action = board.Attach(
		R"({"kind": "TriggerActionAfterDamageCount", "damageCount": "TriggerCount", "damageCountThreshold": "TriggerMax",
			"triggerOnce": true, "actionToTrigger": "@Pause"})");
	for (const auto& [damage, total] : {std::pair{2, 2}, {2, 4}, {3, 0}}) {
		EXPECT_TRUE(action.PerformAction({.metaData = DestroyedParameterMetaData{.damage = damage}}));
		EXPECT_EQ(board.owner->GetInt(VariableId::TriggerCount), total);
	}
	// A damage of 9 would pass the threshold by itself, so this refusal comes from triggerOnce.
	EXPECT_FALSE(action.PerformAction({.metaData = DestroyedParameterMetaData{.damage = 9}}));
	EXPECT_EQ(board.Count<DelayEvent>(), 1);
}

// RemoveTriggerAfterCount stands before @Pause, so on the second firing the trigger is already
// being removed when @Pause is due. The second Delay shows that the rest of the list still runs;
// the third Fire adds none.
TEST(ControlFlowActions, ATriggerThatRemovesItselfFinishesItsFiring)
{
	ActionBoard board;
	board.AddTriggers(board.HeroOf(0),
		R"([{"kind": "TurnStartTrigger", "actions": [{"kind": "RemoveTriggerAfterCount", "triggerCount": 2}, "@Pause"]}])");
	for (int i = 0; i < 3; ++i)
		board.sim.onTurnStartActions.Fire(board.Side(0));
	EXPECT_EQ(board.Count<DelayEvent>(), 2);
	EXPECT_TRUE(board.HeroOf(0).customTriggers.empty());
}

} // namespace
