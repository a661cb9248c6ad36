/*
 * Checks how monkeys get into slots, spend and regain ammunition, and attack. All cases are
 * ExpectCases rows, some with metadata as a fifth value that names the slot. Expected happenings
 * may be shortened, so "EndMonkeyAttack" and "EndMonkeyAttack 0" describe the same kind of event.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// Metadata puts the monkey in slot 3; without it the first free slot is taken, so an occupied or
// blocked slot 0 leads to slot 1. Creating from a card carries over its BasicDamage of 4 and takes
// the card from the hand, while cloning yields a plain Lookout and leaves the card. MonkeyLimit is
// applied silently: with a limit of 1, the second of two tokens is not placed and no error is
// logged.
TEST(MonkeyActions, Placing)
{
	// clang-format off
	ExpectCases({
		{"hand: Lookout(owner BasicDamage=4)",
			R"("CreateMonkey")",
			"slots: Lookout@3(BasicDamage=4)", "AddMonkeyToPlayField", PlayfieldIndexParameterMetaData{3, 77}},
		{"slots: EvenMoreSpikes@0; hand: Lookout(owner)",
			R"("CreateMonkey")",
			"slots: EvenMoreSpikes@0 Lookout@1", "AddMonkeyToPlayField"},
		{"blocked slots: Crate@0; hand: Lookout(BasicDamage=4)",
			R"({"kind": "CreateMonkeyFromCard", "targetGatherer": "@Hand"})",
			"slots: Lookout@1(CardPlayCharges=0 BasicDamage=4); hand: -", "RemoveCardFromHand, AddMonkeyToPlayField"},
		// The Plimp card is logged and skipped; the next target still counts.
		{"hand: Puffling Lookout(BasicDamage=4)",
			R"({"kind": "CloneMonkeyFromCard", "targetGatherer": "@Hand"})",
			"slots: Lookout@0", "AddMonkeyToPlayField, error Harrow: a rule needs a monkey card"},
		{"hero: Harrow(MonkeyLimit=0); hand: Lookout", R"({"kind": "CreateMonkeyFromCard", "targetGatherer": "@Hand"})", "", ""},
		{"their hero: Pyralis(MonkeyLimit=1)",
			R"({"kind": "CreateMonkeyToken", "targetGatherer": "TargetOpponentHero", "monkeyData": "Lookout",
				"monkeyCount": "ConstantValueTwo"})",
			"their slots: Lookout@0", "AddMonkeyToPlayField 1"},
	});
	// clang-format on
}

// TempAmmo goes first: a cost of 2 takes the 1 there and then 1 from CurrentAmmo. Lowering the
// delay by 1 refills an empty monkey when the delay runs out, which also restores the delay to 2;
// the Lookout still waiting keeps 0 ammo, and the loaded one is untouched.
TEST(MonkeyActions, Ammunition)
{
	// clang-format off
	ExpectCases({
		{"slots: Lookout(owner TempAmmo=1)",
			R"({"kind": "SpendAmmo", "ammoAmountOwner": "Owner", "ammoAmount": "MaxAmmo"})",
			"slots: Lookout@0(CurrentAmmo=1 TempAmmo=0)",
			"inflicted Lookout Lookout TempAmmo 1, inflicted Lookout Lookout CurrentAmmo 1"},
		{"row: Puffling(owner)",
			R"({"kind": "SpendAmmo", "ammoAmount": "ConstantValueOne"})",
			"", "error Puffling: a rule needs a monkey"},
		{"slots: Lookout(CurrentAmmo=0) EvenMoreSpikes",
			R"({"kind": "ReloadMonkey", "targetGatherer": "@Monkeys"})",
			"slots: Lookout@0(CurrentAmmo=2) EvenMoreSpikes@1", "inflicted Lookout"},
		{"slots: Lookout(CurrentAmmo=0) Lookout(CurrentAmmo=0 CurrentReloadDelay=1) Lookout",
			R"({"kind": "DecreaseAmmoDelay", "targetGatherer": "@Monkeys", "variableReduceAmount": "ConstantValueOne"})",
			"slots: Lookout@0(CurrentAmmo=0 CurrentReloadDelay=1) Lookout@1(CurrentAmmo=2 CurrentReloadDelay=2) Lookout@2",
			"inflicted"},
	});
	// clang-format on
}

// MakeOtherMonkeyAttack makes one attack per Plimp target. With ammoFree, two attacks leave the
// monkey with a TempAmmo of 2 and its CurrentAmmo unchanged. A hero as attack target logs an error
// before any attack starts.
TEST(MonkeyActions, Attacks)
{
	// clang-format off
	ExpectCases({
		{"slots: Lookout(owner); their row: Puffling",
			R"({"kind": "PerformMonkeyAttack", "targetGatherer": "@TheirPlimps"})",
			"", "StartMonkeyAttack 0 Lookout Puffling, attack Lookout Puffling, EndMonkeyAttack"},
		{"their slots: Lookout(target); their row: Puffling Hailstone",
			R"({"kind": "MakeOtherMonkeyAttack", "targetGatherer": "TargetSelected", "plimpTargets": "@TheirPlimps",
				"ammoFree": true})",
			"their slots: Lookout@0(TempAmmo=2)",
			"StartMonkeyAttack 0 Lookout Puffling, attack, EndMonkeyAttack 0, StartMonkeyAttack 0 Lookout Hailstone, "
			"attack, EndMonkeyAttack 0"},
		{"slots: Lookout(owner)",
			R"({"kind": "MakeOtherMonkeyAttack", "plimpTargets": "TargetOpponentHero"})",
			"", "error Lookout: a rule needs a Plimp"},
	});
	// clang-format on
}

} // namespace
