#pragma once

// What the families of game actions in this folder have in common.

#include "data/cards.h"
#include "simulation/behaviours/evaluation.h"
#include "simulation/behaviours/game_action.h"
#include "simulation/match.h"

namespace GameActions {

// For GameActionData::OwnAmount, in kinds that can read their amount from any party.
inline const VariableNameObject* IfOwn(VariableOwner party, const VariableNameObject* variable)
{
	return party == VariableOwner::Owner ? variable : nullptr;
}

using Simulation::Card;
using Simulation::Monkey;
using Simulation::Player;
using Simulation::Plimp;

using CopyVariables = std::vector<CopyVariable>;
using CosmeticList = std::vector<const CosmeticObject*>;

// For a Plimp that is placed without an effect, and for one that no player dragged there.
constexpr int kNoEffect = -1;
constexpr int kNoPlaceholder = -1;

// The object as the class that a step needs. Throws ContentError for any other.
template <class Class>
Class& Expect(VariableObject& object, const char* what)
{
	return Need(object.As<Class>(), what);
}

// The same for a record.
template <class Kind>
const Kind& ExpectData(const VariableObjectData* data, const char* what)
{
	return Need(dynamic_cast<const Kind*>(data), what);
}

// The id by which the screens know a record; -1 for none.
template <class Asset>
auto UniqueIdOrNone(const Asset* asset)
{
	return asset ? asset->uniqueId : -1;
}

// Variables are 32-bit two's complement, and what is worked out from them wraps as they do.
constexpr int Wrapped(int64_t value)
{
	return static_cast<int>(value);
}

// As much of the gain as stays within the maximum. Negative when the current value is above it already.
constexpr int CappedGain(int gain, int current, int maximum)
{
	return int64_t{current} + gain > maximum ? Wrapped(int64_t{maximum} - current) : gain;
}

// How many steps of that size fit into the value; none when the step is 0.
int CountSteps(int value, int step, bool roundUp = false);

// The variable of a party that a record names.
int ValueOfParty(VariableOwner party, const VariableNameObject* variable, GameAction& action, VariableObject& target,
	const ActionParameterPackage& parameters);

// Each of these writes variables one by one, and reports every write.
void SetValues(VariableObject& object, const VariableMap& values);
void CopyInto(VariableObject& object, const CopyVariables& copies, const VariableObject& source);
void GiveOneCharge(VariableObject& object);

// Gives the object the source's stored and base values in place of its own. Nobody is told.
void TakeOverVariables(VariableObject& object, const VariableObject& source);

// Some cards pay gold once. A unit that is a copy of one, or that changed sides, does not pay again.
void ForfeitGold(Plimp& plimp);
void ForfeitGold(Monkey& monkey);

// Those of the list, or the card backs of the other object when the list is empty.
Cosmetics CosmeticsOr(const CosmeticList& enabledCosmetics, const VariableObject& other);

// Throws ContentError when the catalogue has no such card.
const CardData& CatalogueCard(CardId id);

// A new card or unit of that side, set up from its record and not yet placed anywhere.
template <class Class, class Data>
Class& CreateFrom(const Data& data, Player& player, Cosmetics cosmetics)
{
	Class& object = player.sim.Create<Class>(player, std::move(cosmetics));
	object.SetData(data);
	return object;
}

// A card of one charge that the bus has heard of, but that lies in no zone.
Card& CreateTokenCard(
	const CardData& data, Player& player, Cosmetics cosmetics, const CopyVariables& copies, const VariableObject& source);

// Takes a Plimp that died, expired or lives on elsewhere off its track for good.
void Discard(Plimp& plimp);

// Makes the screens pause. The rules do not.
void SendDelay(MatchSimulator& sim, float seconds);

// Without a record, neither sends anything.
void PlayEffectOn(VariableObject& object, const EffectData* effect);
void PlayAnimationOn(VariableObject& object, const AnimationObject* animation);

} // namespace GameActions
