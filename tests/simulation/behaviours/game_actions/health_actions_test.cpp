/*
 * Checks how damage and healing move the health, shield and protection of Plimps, heroes and
 * monkeys, and which events report it. The first test sets the numbers on the owner and the target
 * by hand and performs one hit per case; the others are ExpectCases tables. A hit that gets as far
 * as its target is framed by "before" and "after", even if it does no harm.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// The owner's DamageAmount, on the target of the event.
constexpr const char* kHit =
	R"({"kind": "DoDamage", "targetGatherer": "TargetSelected", "damageVariable": "DamageAmount", "source": "Power",
		"damageEffect": "Spark"})";

// Shield absorbs first, then armour, and health takes the rest: 5 against shield 2 and armour 1
// leaves 2, so health goes from 4 to 2. Health may fall below zero, as in 3 - 10 = -7. The last
// number of "damaged" is the health really lost, so that hit reports 3, and a target already at -1
// reports 0. A negative amount counts as no damage and does not heal. "broken" appears when the
// shield reaches exactly 0, not when 5 drops to 2.
TEST(HealthActions, DamagePassesShieldThenArmour)
{
	const struct {
		int amount, shield, armour, health, shieldAfter, healthAfter;
		const char* happenings;
	} cases[] = {
		{5, 2, 1, 4, 0, 2, "broken, TargetPlayEffect Hailstone 11, damaged Hailstone Harrow 2 false Power 2, PlayAudio 62"},
		{10, 0, 0, 3, 0, -7, "damaged Hailstone Harrow 10 true Power 3"},
		{3, 0, 0, 3, 0, 0, "damaged Hailstone Harrow 3 true Power 3"},
		{3, 0, 0, -1, 0, -4, "damaged Hailstone Harrow 3 true Power 0"},
		{3, 5, 0, 4, 2, 4, "damaged Hailstone Harrow 0 false Power 0, PlayAudio 61"},
		{4, 4, 0, 4, 0, 4, "broken, damaged Hailstone Harrow 0 false Power 0, PlayAudio 61"},
		{2, 0, 3, 4, 0, 4, "damaged Hailstone Harrow 0 false Power 0, PlayAudio 62"},
		{-2, 1, 0, 4, 1, 4, "damaged Hailstone Harrow 0 false Power 0, PlayAudio 61"},
	};
	using enum VariableId;
	for (const auto& hit : cases) {
		SCOPED_TRACE(hit.amount);
		ActionBoard board("their row: Hailstone(target)");
		VariableObject& plimp = *board.parameters.target;
		// The amount is read from the owner, while the defences below belong to the target.
		SetVariables(*board.owner, {{DamageAmount, hit.amount}});
		SetVariables(plimp, {{CurrentShield, hit.shield}, {CurrentArmor, hit.armour}, {CurrentHealth, hit.health}});

		board.Attach(kHit).PerformAction(board.parameters);
		EXPECT_EQ(plimp.GetInt(CurrentShield), hit.shieldAfter);
		EXPECT_EQ(plimp.GetInt(CurrentHealth), hit.healthAfter);
		ExpectHappenings(board.TakeHappenings(), std::string("before, ") + hit.happenings + ", after");
	}
}

// An invulnerable hero takes no damage. Protection on a hero stops a hit from a Plimp and is used
// up by it, but a monkey's hit passes through and leaves it in place. Protection on a monkey stops
// nothing: health still goes from 3 to 2 and an error is logged. If the variable is to come from
// TriggerFrom and there is none, the action fails before the hit begins.
TEST(HealthActions, DamageToHeroesAndMonkeys)
{
	// clang-format off
	ExpectCases({
		{"hero: RomanLegionaryPlimp(IsInvulnerable=1)",
			R"({"kind": "DoDamage", "damageVariable": "ConstantValueThree"})",
			"", "before, PlayAudio 64, after"},
		{"hero: RomanLegionaryPlimp(IsProtected=1); their row: Puffling(from)",
			R"({"kind": "DoDamage", "damageVariable": "ConstantValueThree"})",
			"hero: RomanLegionaryPlimp(IsProtected=0)", "before RomanLegionaryPlimp Puffling, PlayAudio 64, after"},
		{"hero: RomanLegionaryPlimp(IsProtected=1); their slots: Lookout(from)",
			R"({"kind": "DoDamage", "damageVariable": "ConstantValueThree"})",
			"hero: RomanLegionaryPlimp(CurrentHealth=3 CurrentShield=0 IsProtected=1)",
			"before, broken, PlayAudio 63, PlayAudio 61, damaged, PlayAudio 65, after"},
		{"hero: RomanLegionaryPlimp(CurrentShield=3)",
			R"({"kind": "DoDamage", "damageVariable": "ConstantValueOne"})",
			"hero: RomanLegionaryPlimp(CurrentShield=2)", "before, PlayAudio 62, damaged, PlayAudio 65, after"},
		{"hero: RomanLegionaryPlimp(CurrentShield=0)",
			R"({"kind": "DoDamage", "damageVariable": "CurrentHealth"})",
			"hero: RomanLegionaryPlimp(CurrentHealth=0 CurrentShield=0)",
			"before, PlayAudio 61, damaged, PlayAudio 65, PlayAudio 66, after"},
		{"slots: Lookout(owner CurrentHealth=3 IsProtected=1)",
			R"({"kind": "DoDamage", "damageVariable": "BasicDamage"})",
			"slots: Lookout@0(CurrentHealth=2 IsProtected=1)", "before, after, error Protection is not set up for non heroes"},
		{"", R"({"kind": "DoDamage", "variableOwner": "TriggerFrom", "damageVariable": "BasicDamage"})", "", "error Harrow:"},
	});
	// clang-format on
}

// Healing ends at MaxHealth, which is 2 for a plain Puffling: 1 + 3 gives 2 and reports 1, and a
// health of 5 is pulled down to 2 and reports -3. The increases add the same amount to both
// values, so doubling 3 of 5 gives 6 of 8.
TEST(HealthActions, Healing)
{
	// clang-format off
	ExpectCases({
		{"row: Puffling(CurrentHealth=1 MaxHealth=9) Puffling(CurrentHealth=1) Puffling(CurrentHealth=5)",
			R"({"kind": "HealTarget", "targetGatherer": "@Plimps", "healVariable": "ConstantValueThree"})",
			"row: Puffling(CurrentHealth=4 MaxHealth=9) Puffling(CurrentHealth=2) Puffling(CurrentHealth=2)",
			"inflicted Puffling Harrow CurrentHealth 3 true, inflicted Puffling Harrow CurrentHealth 1, "
			"inflicted Puffling Harrow CurrentHealth -3"},
		{"row: Puffling(owner CurrentHealth=3 MaxHealth=5)",
			R"("DoublePlimpHealth")",
			"row: Puffling(CurrentHealth=6 MaxHealth=8)", ""},
		{"row: Puffling(owner CurrentHealth=1)",
			R"({"kind": "IncreasePlimpHealthFlat", "increaseAmount": 4})",
			"row: Puffling(CurrentHealth=5 MaxHealth=6)", ""},
		{"row: Hailstone",
			R"({"kind": "IncreasePlimpHealth", "targetGatherer": "@Plimps", "variableIncreaseOwner": "Target",
				"increaseAmount": "CurrentDelay"})",
			"row: Hailstone(CurrentHealth=7 MaxHealth=7)", ""},
	});
	// clang-format on
}

} // namespace
