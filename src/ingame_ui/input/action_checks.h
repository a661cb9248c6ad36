#pragma once

// Questions to the legal-actions record. The screen never decides what is allowed; it only reads the last answer.

#include "simbridge/model/available_actions.h"

#include <span>

namespace ActionChecks {

// Each gives the entry of something that may be done now, or null.
const PlayCard* CanPlayCard(const AvailableActions& actions, ObjectId card);
const AttackWithMonkey* CanAttackWithMonkey(const AvailableActions& actions, ObjectId monkey);
const UseHeroAbility* CanUseHeroPower(const AvailableActions& actions, int abilityIndex);
const UseConsumable* CanUseConsumable(const AvailableActions& actions, ObjectId consumable);

// Each gives the entry of something that the player has, but may not use now, or null.
const PlayCard* InvalidPlayCard(const AvailableActions& actions, ObjectId card);
const UseConsumable* InvalidUseConsumable(const AvailableActions& actions, ObjectId consumable);

// Whether the entry needs a target and has none. False for no entry.
bool LacksTarget(const auto* entry)
{
	return entry && entry->requiresATarget && entry->validTargets.empty();
}

// What the entry must be aimed at; nothing for one that needs no target, and for no entry.
std::span<const ObjectId> TargetsOf(const auto* entry)
{
	return entry && entry->requiresATarget ? std::span<const ObjectId>(entry->validTargets) : std::span<const ObjectId>();
}

// Whether the ability could be used if there were something to aim it at.
bool AbilityLacksOnlyTarget(const AvailableActions& actions, int abilityIndex);

// Whether an attack, a card or an ability is left for the player that the AI would think worth using.
bool HasGoodActions(const AvailableActions& actions, bool monkeysAttackByThemselves = false);

} // namespace ActionChecks
