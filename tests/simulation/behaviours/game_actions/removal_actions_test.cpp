/*
 * Checks how objects leave the board, are replaced, take on other data or change sides. The rows
 * compare both the final board and the order of events, because a death, an expiry and a plain
 * removal can leave similar boards behind. Expected events may leave out their last arguments, as
 * "Removed" does beside "Removed 0 Hailstone". The nested case is built by hand, since it needs a
 * trigger on one of the targets.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// Removing something twice must count once: the repeated action in a group adds no second Died or
// Removed. The first removal also decides the kind, so ExpirePlimp before DestroyPlimp gives
// Expired and no Died. DestroyChild takes away its own Curse and leaves Fog, and a hero as owner
// is an error.
TEST(RemovalActions, Destroying)
{
	// clang-format off
	ExpectCases({
		{"row: Puffling(owner)", R"("DestroyPlimp")", "row: -; graveyard: Puffling", "Died, Removed"},
		{"row: Puffling(owner)",
			R"({"kind": "ActionGroup", "actions": ["ExpirePlimp", "DestroyPlimp", "ExpirePlimp"]})",
			"row: -; graveyard: Puffling", "Expired, Removed"},
		{"slots: Lookout(owner)",
			R"({"kind": "ActionGroup", "actions": ["DestroyMonkey", "DestroyMonkey"]})",
			"slots: -; graveyard: Lookout", "Died, Removed"},
		{"traps: Snare@1(owner)",
			R"({"kind": "ActionGroup", "actions": ["DestroyTrap", "DestroyTrap"]})",
			"traps: -", "Died, Removed"},
		{"effects: Fog Curse(owner)",
			R"({"kind": "ActionGroup", "actions": ["DestroyChild", "DestroyChild"]})",
			"effects: Fog", ""},
		{"", R"("DestroyChild")", "", "error Harrow: a rule needs a child"},
	});
	// clang-format on
}

// The first Puffling's death sets off a second DestroyPlimp over the whole row while the outer
// action still has targets to go. The outer action then comes to Plimps that are already gone and
// must pass over them.
TEST(RemovalActions, ATargetMayTakeTheLaterTargetsWithIt)
{
	ActionBoard board("row: Puffling GoldenPlimp Hailstone");
	board.AddTriggers(*board.FieldOf(0).plimps[0],
		R"([{"kind": "PlimpDestroyedTrigger", "ownerOnly": true, "actions": [{"kind": "DestroyPlimp",
			"targetGatherer": "@Plimps"}]}])");
	board.Attach(R"({"kind": "DestroyPlimp", "targetGatherer": "@Plimps"})").PerformAction({});
	// Three deaths and three removals for three Plimps show that none was handled twice, which the
	// board alone would not tell.
	EXPECT_EQ(board.Changes(), "row: -; graveyard: Puffling GoldenPlimp");
	EXPECT_EQ(board.Count<DiedEvent>(), 3);
	EXPECT_EQ(board.Count<RemovedEvent>(), 3);
}

// SwapPlimp removes the old Plimp without a death, whereas SwapMonkey lets the old Monkey die and
// puts the new one in the same slot, 3 here. OverrideData keeps the object and its place but not
// the CurrentHealth of 1 that Puffling had. A hero accepts the data of a hero and reports an error
// for a Plimp's.
TEST(RemovalActions, Replacing)
{
	// clang-format off
	ExpectCases({
		{"row: Hailstone(owner Revive=0)",
			R"({"kind": "SwapPlimp", "plimpData": "Puffling"})",
			"row: Puffling", "Removed 0 Hailstone, AddPlimpToPlayField, placed 10000"},
		{"slots: Lookout@3(owner)",
			R"({"kind": "SwapMonkey", "monkeyData": "EvenMoreSpikes"})",
			"slots: EvenMoreSpikes@3; graveyard: Lookout", "Died, Removed, AddMonkeyToPlayField"},
		{"row: Puffling(owner CurrentHealth=1)",
			R"({"kind": "OverrideData", "newData": "Hailstone"})",
			"row: Hailstone", "TargetDataChanged 0 Hailstone 33"},
		{"slots: Lookout@2(owner)",
			R"({"kind": "OverrideData", "newData": "EvenMoreSpikes"})",
			"slots: EvenMoreSpikes@2", "TargetDataChanged 0 EvenMoreSpikes 137"},
		{"",
			R"({"kind": "OverrideData", "newData": "RomanLegionaryPlimp"})",
			"hero: RomanLegionaryPlimp", "TargetDataChanged 0 RomanLegionaryPlimp 2004"},
		{"slots: Lookout@2(owner)",
			R"({"kind": "OverrideData", "newData": "Juggler"})",
			"slots: Juggler@2", "TargetDataChanged 0 Juggler, TargetPlayEffect Juggler"},
		{"", R"({"kind": "OverrideData", "newData": "Puffling"})", "", "error Harrow: a rule needs a hero"},
	});
	// clang-format on
}

// A swapped object keeps its state, such as CurrentHealth=1 or CurrentAmmo=1, and its Curse, but
// its GoldAmount becomes 0. A Monkey from slot 4 lands in slot 2 when 0 and 1 are taken. With a
// limit of 0 on the other side there is no room, so the object dies and the remove effect or
// animation plays in place of the swap ones.
TEST(RemovalActions, ChangingSides)
{
	// clang-format off
	ExpectCases({
		{"row: GoldenPlimp(owner CurrentHealth=1 +Curse)",
			R"({"kind": "SwapPlayerController", "swapOutEffect": "Spark", "swapInEffect": "Smoke",
				"swapInAnimationKey": "Wave"})",
			"row: -; their row: GoldenPlimp(GoldAmount=0 CurrentHealth=1 TriggerCount=1 +Curse)",
			"TargetPlayEffect GoldenPlimp 11, Removed 0, AddPlimpToPlayField 1, placed 0, created Curse, "
			"TargetPlayEffect GoldenPlimp 12"},
		{"row: Puffling(owner); their hero: Pyralis(PlimpLimit=0)",
			R"({"kind": "SwapPlayerController", "removeEffect": "Smoke"})",
			"row: -; graveyard: Puffling", "TargetPlayEffect Puffling 12, Died, Removed"},
		{"slots: EvenMoreSpikes@4(owner CurrentAmmo=1 +Curse); their slots: Lookout@0 Lookout@1",
			R"({"kind": "SwapPlayerController", "swapOutEffect": "Spark", "swapInAnimationKey": "Wave"})",
			"slots: -; their slots: Lookout@0 Lookout@1 EvenMoreSpikes@2(GoldAmount=0 CurrentAmmo=1 +Curse)",
			"TargetPlayEffect, Removed 0, AddMonkeyToPlayField 1, created Curse, TargetPlayAnimation"},
		{"slots: Lookout(owner); their hero: Pyralis(MonkeyLimit=0)",
			R"({"kind": "SwapPlayerController", "removeAnimationKey": "Wave"})",
			"slots: -; graveyard: Lookout", "TargetPlayAnimation Lookout 21, Died, Removed"},
	});
	// clang-format on
}

} // namespace
