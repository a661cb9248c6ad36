#pragma once

// Questions to the legal-actions record. The screen never decides what is allowed; it only reads the last answer.

#include "simbridge/model/available_actions.h"

namespace ActionChecks {

// Each gives the entry of something that may be done now, or null.
const PlayCard* CanPlayCard(const AvailableActions& actions, ObjectId card);
const AttackWithMonkey* CanAttackWithMonkey(const AvailableActions& actions, ObjectId monkey);
const UseHeroAbility* CanUseHeroPower(const AvailableActions& actions, int abilityIndex);
const UseConsumable* CanUseConsumable(const AvailableActions& actions, ObjectId consumable);

// Whether the ability needs no target or has one, be it usable or not.
bool AbilityHasTarget(const AvailableActions& actions, int abilityIndex);

// Whether an attack, a card or an ability is left that the AI would think worth using.
bool HasGoodActions(const AvailableActions& actions);

} // namespace ActionChecks
