/*
 * Checks actions that attach something to a side or an object: blockers, traps, children, victory
 * conditions, infos and triggers. Most cases are table rows that ExpectCases runs on separate
 * boards, comparing the changed zones and the complete list of happenings. The tests with a loop
 * or a count use the board directly, because a random place or a number of traps is easier to
 * check on the field itself.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// An index of -1 picks a free place at random: with only slot 3 free there is still one draw,
// while with no slot free the blocker goes to 0 without a draw. The traps at 0, 2 and 3 follow
// side 0's limit of 4 and its blocked place 1, although they are laid on side 1.
TEST(AttachmentActions, BlockersAndTraps)
{
	// clang-format off
	ExpectCases({
		{"", R"({"kind": "CreatePlimpBlocker", "blockerData": "Crate", "index": 3})", "blocked row: Crate@3", "AddPlimpBlocker"},
		{"", R"({"kind": "CreateMonkeyBlocker", "blockerData": "Crate", "index": 5})", "", "error Harrow: a blocker's index"},
		{"their blocked slots: Crate@0 Crate@1 Crate@2 Crate@4",
			R"({"kind": "CreateMonkeyBlocker", "targetGatherer": "TargetOpponentHero", "blockerData": "Crate", "index": -1})",
			"their blocked slots: Crate@0 Crate@1 Crate@2 Crate@4 Crate@3", "AddMonkeyBlocker 1, draws 1"},
		{"blocked slots: Crate@0 Crate@1 Crate@2 Crate@3 Crate@4",
			R"({"kind": "CreateMonkeyBlocker", "blockerData": "Crate", "index": -1})",
			"blocked slots: Crate@0 Crate@1 Crate@2 Crate@3 Crate@4 Crate@0", "AddMonkeyBlocker"},
		{"hero: Harrow(PlimpLimit=4); blocked row: Crate@1",
			R"({"kind": "CreateTrap", "trapData": "Snare", "trapTargets": "OpponentPlimpSpaces"})",
			"their traps: Snare@0 Snare@2 Snare@3", "AddTrapToPlayField 1, AddTrapToPlayField 1, AddTrapToPlayField 1"},
		{"their row: Hailstone",
			R"({"kind": "CreateTrap", "targetGatherer": "@TheirPlimps", "trapData": "Snare",
				"overrideVariableLookup": [{"toCopy": "ConstantValueTwo", "toOverride": "DamageAmount"}]})",
			"their traps: Snare@7(DamageAmount=2)", "AddTrapToPlayField 1"},
		{"", R"({"kind": "CreateTrap", "trapData": "Snare"})", "", ""},
	});
	// clang-format on
}

TEST(AttachmentActions, ARandomBlockerDrawsAmongTheFreePositions)
{
	for (int seed = 0; seed < 8; ++seed) {
		ActionBoard board("blocked row: Crate@0 Crate@1 Crate@5");
		// Set just before the action, so that its choice is the first number drawn from this seed.
		board.sim.random = Random(seed);
		board.Attach(R"({"kind": "CreatePlimpBlocker", "blockerData": "Crate", "index": -1})").PerformAction({});
		// Places 0, 1 and 5 of the eight are taken, which leaves these five. The same seed gives
		// the index into them: a 3 means place 6.
		EXPECT_EQ(board.FieldOf(0).plimpBlockers.back()->boardIndex, (std::array{2, 3, 4, 6, 7}[Random(seed).Next(5)]));
	}
}

// A limit of 12 still gives only 8 traps, one for each place the row has.
TEST(AttachmentActions, NoTrapIsLaidBeyondTheRow)
{
	ActionBoard board("hero: Harrow(PlimpLimit=12)");
	board.Attach(R"({"kind": "CreateTrap", "trapData": "Snare", "trapTargets": "OpponentPlimpSpaces"})").PerformAction({});
	EXPECT_EQ(board.FieldOf(1).traps.size(), 8u);
}

// Overrides are looked up on the owner, not the target: SpawnAmount becomes 30 from the hero,
// although the Puffling's MaxHealth is 2. Progress is not capped, so 3 rises to 4 with a maximum
// of 3 and is reported as true. The trigger added to both targets goes off at once for the
// Puffling, but not for the card in the hand.
TEST(AttachmentActions, ChildrenGoalsAndRules)
{
	// clang-format off
	ExpectCases({
		{"their row: Puffling",
			R"({"kind": "CreateChild", "targetGatherer": "@TheirPlimps", "childData": "Curse",
				"overrideVariableLookup": [{"toCopy": "MaxHealth", "toOverride": "SpawnAmount"}]})",
			"their row: Puffling(+Curse(SpawnAmount=30))", "created Curse"},
		{"",
			R"({"kind": "CreateVictoryCondition", "victoryConditionData": "Harvest",
				"overrideVariableLookup": [{"toCopy": "ConstantValueTwo", "toOverride": "TriggerMax"}]})",
			"goals: Harvest(TriggerMax=2)", "AddVictoryConditionToPlayer, UpdateActions"},
		{"goals: Harvest(owner TriggerCount=1)",
			R"({"kind": "IncreaseVictoryCondition", "variableToIncrease": "TriggerCount",
				"variableIncreaseAmount": "ConstantValueOne", "variableMaxAmount": "TriggerMax"})",
			"goals: Harvest(TriggerCount=2)", "progress 0 2 3 false"},
		{"goals: Harvest(owner TriggerCount=3)",
			R"({"kind": "IncreaseVictoryCondition", "variableToIncrease": "TriggerCount",
				"variableIncreaseAmount": "ConstantValueOne", "variableMaxAmount": "TriggerMax"})",
			"goals: Harvest(TriggerCount=4)", "progress 0 4 3 true"},
		{"goals: Harvest Harvest",
			R"("RemoveAllVictoryConditions")",
			"goals: -", "RemoveAllVictoryConditionsFromPlayer, UpdateActions"},
		{"row: Puffling",
			R"({"kind": "AddInfoToTarget", "targetGatherer": "@Plimps", "infoObject": "Hint"})",
			"", "AddInfo 0 Puffling"},
		{"row: Puffling; hand: Lookout",
			R"({"kind": "AddTriggerToTarget", "targetGatherer": {"kind": "AllTargetsOfTypes", "targetTypes": ["PlayerCard",
				"PlayerPlimp"]}, "trigger": {"kind": "TurnStartTrigger", "triggerOnCreate": true,
				"actions": ["HideMarkers"]}})",
			"", "HideMarkers 0 Puffling"},
	});
	// clang-format on
}

} // namespace
