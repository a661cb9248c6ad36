/*
 * Gives the action kinds their common steps: working out amounts, writing variables, preparing
 * cards and queueing events. Single variables are written with SetValue, except in
 * TakeOverVariables, which fills the variable table directly. What the screens are to show goes to
 * the simulator through AddSimEvent.
 */
#include "simulation/behaviours/game_actions/shared_steps.h"

#include "data/all_data.h"
#include "data/card_id.h"
#include "simbridge/events/presentation_events.h"
#include "simulation/behaviours/expression.h"

#include <cmath>

namespace GameActions {

int CountSteps(int value, int step, bool roundUp)
{
	if (step == 0)
		return 0;
	// Dividing as float lets negative values round by direction instead of towards zero: -7 in
	// steps of 2 is -3.5, which gives -4 by default and -3 with roundUp.
	const float quotient = static_cast<float>(value) / static_cast<float>(step);
	return SaturateToInt(roundUp ? std::ceil(quotient) : std::floor(quotient));
}

int ValueOfParty(VariableOwner party, const VariableNameObject* variable, GameAction& action, VariableObject& target,
	const ActionParameterPackage& parameters)
{
	return ValueOf(GetVariableObject(party, action.owner, &target, parameters), variable);
}

void SetValues(VariableObject& object, const VariableMap& values)
{
	for (const auto& [variable, value] : values)
		object.SetValue(variable, value);
}

void CopyInto(VariableObject& object, const CopyVariables& copies, const VariableObject& source)
{
	// Each pair is read just before it is written, so when source and object are the same, a later
	// pair sees what an earlier one wrote.
	for (const CopyVariable& copy : copies)
		object.SetValue(IdOf(copy.toOverride), ValueOf(source, copy.toCopy));
}

void GiveOneCharge(VariableObject& object)
{
	object.SetValue(VariableId::CardPlayCharges, 1);
	object.SetValue(VariableId::MaxCardPlayCharges, 1);
}

void TakeOverVariables(VariableObject& object, const VariableObject& source)
{
	for (const VariableTable::Entry& entry : source.variableLookup)
		object.variableLookup.Set(entry.variable, entry.baseValue, entry.value);
}

void ForfeitGold(Plimp& plimp)
{
	if (plimp.data->DataId != CardId::GoldenPlimp)
		return;
	plimp.SetValue(VariableId::TriggerCount, 1);
	plimp.SetValue(VariableId::GoldAmount, 0);
}

void ForfeitGold(Monkey& monkey)
{
	if (monkey.data->DataId == CardId::EvenMoreSpikes || monkey.data->DataId == CardId::ExtraStrongMonkey)
		monkey.SetValue(VariableId::GoldAmount, 0);
}

Cosmetics CosmeticsOr(const CosmeticList& enabledCosmetics, const VariableObject& other)
{
	if (enabledCosmetics.empty())
		return other.GetCardBackCosmeticIds();

	Cosmetics ids;
	for (const CosmeticObject* cosmetic : enabledCosmetics)
		ids.push_back(Need(cosmetic, "a cosmetic").cosmeticId);
	return ids;
}

const CardData& CatalogueCard(CardId id)
{
	const CardData* data = AllData::Get().allCardsData.allCards.Find(id);
	if (!data)
		throw ContentError("there is no card " + ToString(id));
	return *data;
}

Card& CreateTokenCard(
	const CardData& data, Player& player, Cosmetics cosmetics, const CopyVariables& copies, const VariableObject& source)
{
	Card& card = CreateFrom<Card>(data, player, std::move(cosmetics));
	// The single charge comes before the copies, so a copied charge count replaces it. The card is
	// announced last, so listeners find its finished values.
	GiveOneCharge(card);
	CopyInto(card, copies, source);
	card.sim.onCardCreatedActions.Fire(card);
	return card;
}

void Discard(Plimp& plimp)
{
	// Dying or expiring is left to the caller beforehand; a Plimp that changes sides does neither.
	plimp.player.playField->RemovePlimp(plimp);
	plimp.Destroy();
}

void SendDelay(MatchSimulator& sim, float seconds)
{
	// Rounding up keeps a tiny pause from becoming none: 0.0004 seconds is 0.4 milliseconds and is
	// sent as 1.
	sim.AddSimEvent(DelayEvent{.delayMilliseconds = SaturateToInt(std::ceil(seconds * 1000))});
}

void PlayEffectOn(VariableObject& object, const EffectData* effect)
{
	if (effect)
		object.sim.AddSimEvent(TargetPlayEffectEvent{.id = object.id, .effectId = effect->uniqueId});
}

void PlayAnimationOn(VariableObject& object, const AnimationObject* animation)
{
	if (animation)
		object.sim.AddSimEvent(TargetPlayAnimationEvent{.id = object.id, .animationKey = animation->uniqueId});
}

} // namespace GameActions
