/*
 * Answers what the player may do by searching the legal-actions record. Each question is a
 * condition given to First, which returns the first entry that meets it, or null. Those conditions
 * alone separate usable entries from invalid ones and from those that lack a target.
 */
#include "ingame_ui/input/action_checks.h"

namespace ActionChecks {
namespace {

template <class Entry>
const Entry* First(const std::vector<Entry>& entries, auto matches)
{
	const auto found = std::ranges::find_if(entries, matches);
	// Points into the record's own vector, so it must not be kept after that record is changed or
	// replaced.
	return found == entries.end() ? nullptr : &*found;
}

} // namespace

const PlayCard* CanPlayCard(const AvailableActions& actions, ObjectId card)
{
	return First(actions.playCards, [&](const PlayCard& entry) { return entry.valid && entry.id == card; });
}

const AttackWithMonkey* CanAttackWithMonkey(const AvailableActions& actions, ObjectId monkey)
{
	// Being listed is enough for an attack; unlike the other lookups, this one tests no valid
	// flag.
	return First(actions.canAttackWithMonkeys, [&](const AttackWithMonkey& entry) { return entry.id == monkey; });
}

const UseHeroAbility* CanUseHeroPower(const AvailableActions& actions, int abilityIndex)
{
	// A valid ability with nothing to aim at gives null here, and is what AbilityLacksOnlyTarget
	// finds instead.
	return First(actions.canUseHeroAbility,
		[&](const UseHeroAbility& entry) { return entry.valid && entry.abilityIndex == abilityIndex && !LacksTarget(&entry); });
}

const UseConsumable* CanUseConsumable(const AvailableActions& actions, ObjectId consumable)
{
	return First(actions.canUseConsumable,
		[&](const UseConsumable& entry) { return entry.valid && entry.id == consumable && !LacksTarget(&entry); });
}

const PlayCard* InvalidPlayCard(const AvailableActions& actions, ObjectId card)
{
	return First(actions.playCards, [&](const PlayCard& entry) { return !entry.valid && entry.id == card; });
}

const UseConsumable* InvalidUseConsumable(const AvailableActions& actions, ObjectId consumable)
{
	return First(actions.canUseConsumable, [&](const UseConsumable& entry) { return !entry.valid && entry.id == consumable; });
}

bool AbilityLacksOnlyTarget(const AvailableActions& actions, int abilityIndex)
{
	return First(actions.canUseHeroAbility,
		[&](const UseHeroAbility& entry) { return entry.valid && entry.abilityIndex == abilityIndex && LacksTarget(&entry); });
}

bool HasGoodActions(const AvailableActions& actions, bool monkeysAttackByThemselves)
{
	// An allowed action of weight 0 does not count, and consumables are not looked at.
	const auto isGoodAttack = [](const AttackWithMonkey& entry) { return entry.attackWeight > 0; };
	return (!monkeysAttackByThemselves && First(actions.canAttackWithMonkeys, isGoodAttack)) ||
		First(actions.playCards, [](const PlayCard& entry) { return entry.valid && entry.playWeight > 0; }) ||
		First(actions.canUseHeroAbility, [](const UseHeroAbility& entry) { return entry.valid && entry.abilityWeight > 0; });
}

} // namespace ActionChecks
