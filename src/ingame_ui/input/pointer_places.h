#pragma once

// Where a player would put the pointer to reach the things of the open match screen. Each throws ScriptError when the
// thing is missing, or so covered that no point reaches it.

#include "data/ids.h"
#include "engine/app/script.h"

namespace PointerPlaces {

Vector2 On(const SceneObject& view);
Vector2 OnTarget(ObjectId id);
Vector2 OnHandCard(ObjectId id);
Vector2 OnAbility(int abilityIndex);
Vector2 OnMonkeySlot(int slot);
Vector2 OnBoard();

} // namespace PointerPlaces

// Presses there, and carries what it took to the other point without letting go.
void TakeAndCarry(ScriptedPlayer& player, Vector2 from, Vector2 to);
