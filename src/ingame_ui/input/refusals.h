#pragma once

// The legal actions say only that something cannot be done. The likeliest reason is worked out from what is shown.

#include "data/card_enums.h"
#include "data/variables.h"
#include "simbridge/model/available_actions.h"

struct HeroAbility;

// The text of each is under "Refusal." and its name.
// clang-format off
NAMED_ENUM(Refusal, uint8_t,
	NotYourTurn, ChooseFirst, NoGold, NoRoom, NoTarget, NoAmmo, Stunned, Frozen, CannotAttack, NoPlimptonium, Passive, NotNow,
	PressIt, DragToBoard, DragToTarget);
// clang-format on

namespace Refusals {

Refusal OfCard(const AvailableActions& actions, ObjectId id, CardType type, const VariableMap& card, const VariableMap& hero);
Refusal OfMonkey(const VariableMap& monkey);
Refusal OfAbility(const AvailableActions& actions, int abilityIndex, const HeroAbility& ability, const VariableMap& hero);
Refusal OfConsumable(const AvailableActions& actions, ObjectId id);

} // namespace Refusals
