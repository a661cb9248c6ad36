// Actions that put Plimps on a track.

#include "data/all_data.h"
#include "data/card_id.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

namespace GameActions {
namespace {

// Unless it is to give Plimptonium, the Plimp's modifier reads 0 for the rules that hear of the step.
void WithPlimptoniumHeld(Plimp& plimp, bool givePlimptonium, auto step)
{
	const int modifier = plimp.GetInt(VariableId::PlimptoniumModifier);
	const bool held = !givePlimptonium && modifier > 0;
	if (held)
		plimp.SetValue(VariableId::PlimptoniumModifier, 0);
	step();
	if (held)
		plimp.SetValue(VariableId::PlimptoniumModifier, modifier);
}

void Place(Plimp& plimp, bool givePlimptonium, const EffectData* effect = nullptr, int placeholderId = kNoPlaceholder)
{
	WithPlimptoniumHeld(
		plimp, givePlimptonium, [&] { plimp.player.playField->AddPlimp(plimp, UniqueIdOrNone(effect), placeholderId); });
}

const PlimpCardData& PlimpDataOf(VariableObject& card)
{
	return ExpectData<PlimpCardData>(Expect<Card>(card, "a card").data, "a Plimp card");
}

// A Plimp with the looks and the stored values of a card or of another Plimp.
Plimp& CreateLike(const VariableObject& model, const PlimpCardData& data, Player& player)
{
	Plimp& plimp = CreateFrom<Plimp>(data, player, model.activeCosmetics);
	TakeOverVariables(plimp, model);
	return plimp;
}

// A Plimp that no player's card stands for. It is made by way of a card all the same, so that the rules that change new
// cards change it too.
Plimp& CreateToken(const PlimpCardData& data, Player& player, const Cosmetics& cosmetics, const CopyVariables& copies,
	const VariableObject& source)
{
	const Card& card = CreateTokenCard(data, player, cosmetics, copies, source);
	Plimp& plimp = CreateFrom<Plimp>(data, player, cosmetics);
	SetValues(plimp, card.GetModifiedVariables());
	return plimp;
}

// What playing a Plimp card does: places the Plimp of its owner, whether or not there is space.
struct CreatePlimpData : GameActionData {
	// In place of the card's own record.
	const PlimpCardData* startingPlimpData = nullptr;
	const EffectData* plimpPlacementEffect = nullptr;
	bool givePlimptonium = false;

	FIELDS_WITH_BASE(GameActionData, startingPlimpData, plimpPlacementEffect, givePlimptonium)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		VariableObject& owner = action.owner;
		const auto& data = startingPlimpData ? *startingPlimpData : PlimpDataOf(owner);
		Plimp& plimp = CreateLike(owner, data, owner.player);
		SetValues(plimp, owner.GetModifiedVariables());
		GiveOneCharge(plimp);

		const auto* drop = parameters.Meta<PlayfieldIndexParameterMetaData>();
		Place(plimp, givePlimptonium, plimpPlacementEffect, drop ? drop->placeholderId : kNoPlaceholder);
		return true;
	}
};

// Places the Plimp of a card in a hand on the owner's track. The card spends a charge, but does not count as played.
struct CreatePlimpFromCardData : EachTargetActionData {
	const EffectData* plimpPlacementEffect = nullptr;
	bool givePlimptonium = false;

	FIELDS_WITH_BASE(GameActionData, plimpPlacementEffect, givePlimptonium)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		Player& player = action.owner.player;
		if (!player.playField->HasSpaceForPlimps())
			return;

		const PlimpCardData& data = PlimpDataOf(target);
		Card& card = *target.As<Card>();
		const int charges = card.GetInt(VariableId::CardPlayCharges);
		card.RevealAndSpendCharge(charges - 1, {.playfieldIndex = -1, .placeholderId = kNoPlaceholder});
		if (charges <= 1)
			card.player.hand->RemoveCard(card);

		Plimp& plimp = CreateLike(card, data, player);
		GiveOneCharge(plimp);
		Place(plimp, givePlimptonium, plimpPlacementEffect);
	}
};

// Places tokens on the track of the target's side while there is space.
struct PlimpTokenActionData : EachTargetActionData {
	const VariableNameObject* plimpCount = nullptr;
	bool givePlimptonium = false;
	const EffectData* plimpPlacementEffect = nullptr;
	CopyVariables overrideVariableLookup;
	CosmeticList enabledCosmetics;

	FIELDS_WITH_BASE(
		GameActionData, Required(plimpCount), givePlimptonium, plimpPlacementEffect, overrideVariableLookup, enabledCosmetics)

	virtual const PlimpCardData& TokenData(const VariableObject& owner) const = 0;

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		VariableObject& owner = action.owner;
		for (int i = 0; i < ValueOf(owner, plimpCount) && target.player.playField->HasSpaceForPlimps(); ++i) {
			const Cosmetics cosmetics = CosmeticsOr(enabledCosmetics, target);
			Plimp& plimp = CreateToken(TokenData(owner), target.player, cosmetics, overrideVariableLookup, owner);
			Place(plimp, givePlimptonium, plimpPlacementEffect);
		}
	}
};

// Tokens of a fixed card.
struct CreatePlimpTokenData : PlimpTokenActionData {
	const PlimpCardData* plimpData = nullptr;

	FIELDS_WITH_BASE(PlimpTokenActionData, Required(plimpData))

	const PlimpCardData& TokenData(const VariableObject&) const override { return Need(plimpData, "a Plimp card"); }
};

// Tokens of the card whose id a variable of the owner holds.
struct CreatePlimpTokenFromPlimpIndexData : PlimpTokenActionData {
	const VariableNameObject* plimpIndex = nullptr;

	FIELDS_WITH_BASE(PlimpTokenActionData, Required(plimpIndex))

	const PlimpCardData& TokenData(const VariableObject& owner) const override
	{
		return ExpectData<PlimpCardData>(&CatalogueCard(static_cast<CardId>(ValueOf(owner, plimpIndex))), "a Plimp card");
	}
};

// Places copies of a Plimp, without its statuses, on the owner's track while there is space.
struct ClonePlimpData : EachTargetActionData {
	const VariableNameObject* plimpCount = nullptr;
	bool givePlimptonium = false;

	FIELDS_WITH_BASE(GameActionData, Required(plimpCount), givePlimptonium)

	const VariableNameObject* OwnAmount() const override { return plimpCount; }

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		const Plimp& model = Expect<Plimp>(target, "a Plimp");
		Player& player = action.owner.player;
		for (int i = 0; i < ValueOf(action.owner, plimpCount) && player.playField->HasSpaceForPlimps(); ++i) {
			Plimp& clone = CreateLike(model, *model.data, player);
			ForfeitGold(clone);
			Place(clone, givePlimptonium);
		}
	}
};

// Merges the latest Plimps of the owner's graveyard into one that has their summed health and delay.
struct CreatePlimpAmalgamData : GameActionData {
	static constexpr int kDelayOfImmobile = 2;

	const PlimpCardData* startingPlimpData = nullptr;
	const VariableNameObject* plimpCount = nullptr;
	const EffectData* plimpPlacementEffect = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(startingPlimpData), Required(plimpCount), plimpPlacementEffect)

	const VariableNameObject* OwnAmount() const override { return plimpCount; }

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		const PlimpCardData& data = Need(startingPlimpData, "a Plimp card");
		Player& player = action.owner.player;
		int health = 0;
		int delay = 0;
		for (int left = ValueOf(action.owner, plimpCount); left > 0 && !player.graveyard->plimps.empty(); --left) {
			const PlimpCardData& part = *player.graveyard->GetTopmostPlimpCard();
			health += part.StartingValue(VariableId::MaxHealth);
			delay +=
				part.StartingValue(VariableId::Immobile) > 0 ? kDelayOfImmobile : part.StartingValue(VariableId::CurrentDelay);
			player.graveyard->RemovePlimp(part);
		}

		Plimp& plimp = CreateFrom<Plimp>(data, player, action.owner.activeCosmetics);
		plimp.SetValue(VariableId::CurrentHealth, health, true);
		plimp.SetValue(VariableId::MaxHealth, health, true);
		plimp.SetValue(VariableId::CurrentDelay, delay, true);
		Place(plimp, true, plimpPlacementEffect);
		return true;
	}
};

// Brings random Plimps of the owner's graveyard back while there is space.
struct ResummonPlimpFromGraveyardData : GameActionData {
	const VariableNameObject* plimpCount = nullptr;
	bool turnPlimpUndead = false;
	bool givePlimptonium = false;

	FIELDS_WITH_BASE(GameActionData, Required(plimpCount), turnPlimpUndead, givePlimptonium)

	const VariableNameObject* OwnAmount() const override { return plimpCount; }

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		Player& player = action.owner.player;
		const auto& buried = player.graveyard->plimps;
		for (int i = 0; i < ValueOf(action.owner, plimpCount) && player.playField->HasSpaceForPlimps() && !buried.empty(); ++i) {
			const PlimpCardData& data = *buried[action.sim.random.Next(static_cast<int>(buried.size()))];
			player.graveyard->RemovePlimp(data);

			Plimp& plimp = CreateFrom<Plimp>(data, player, action.owner.activeCosmetics);
			GiveOneCharge(plimp);
			WithPlimptoniumHeld(plimp, givePlimptonium, [&] {
				if (turnPlimpUndead)
					plimp.SetValue(VariableId::IsUndead, 1);
				player.playField->AddPlimp(plimp, kNoEffect, kNoPlaceholder);
			});
		}
		return true;
	}
};

// The owner, a Plimp, comes back once: at full health, and as far along as it had got.
struct RevivePlimpData : GameActionData {
	const EffectData* plimpReviveEffect = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(plimpReviveEffect))

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		const Plimp& fallen = Expect<Plimp>(action.owner, "a Plimp as its owner");
		if (!fallen.player.playField->HasSpaceForPlimps())
			return true;

		Plimp& plimp = CreateToken(*fallen.data, fallen.player, fallen.activeCosmetics, {}, fallen);
		plimp.SetValue(VariableId::PlimptoniumModifier, 0);
		plimp.SetValue(VariableId::Revive, 0);
		plimp.SetValue(VariableId::CurrentDelay, fallen.GetInt(VariableId::CurrentDelay, false));
		plimp.SetValue(VariableId::CurrentHealth, plimp.GetInt(VariableId::MaxHealth, false), true);
		Place(plimp, true, plimpReviveEffect);
		return true;
	}
};

// Gives the owner's hero the storm child of this round, whose own rules spawn the Plimps. Refuses in a round without one.
struct CreateStormPlimpData : GameActionData {
	// Variables of the owner that scale and raise the number of Plimps.
	const VariableNameObject* stormMultiplier = nullptr;
	const VariableNameObject* stormAdditive = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(stormMultiplier), Required(stormAdditive))

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		const StormInfo storm = action.sim.GetStormId();
		if (storm.stormDataId == -1)
			return false;

		const auto& data = Need(AllData::Get().allChildrenData.GetChildWithId(storm.stormDataId), "the storm's child");
		const int64_t usual = storm.customCount > 0 ? storm.customCount : data.StartingValue(VariableId::SpawnAmount);
		ChildObject& child = action.owner.player.hero->AttachChild(data);
		const int amount = Wrapped(usual * ValueOf(action.owner, stormMultiplier) + ValueOf(action.owner, stormAdditive));
		child.SetValue(VariableId::SpawnAmount, amount, true);
		if (storm.customCardId != CardId{} && storm.customCardId != CardId::UNDEFINED)
			child.SetValue(VariableId::CardIndex, static_cast<int>(storm.customCardId));
		action.sim.onChildCreatedActions.Fire(child);
		return true;
	}
};

REGISTER_KINDS(CreatePlimpData, CreatePlimpFromCardData, CreatePlimpTokenData, CreatePlimpTokenFromPlimpIndexData, ClonePlimpData,
	CreatePlimpAmalgamData, ResummonPlimpFromGraveyardData, RevivePlimpData, CreateStormPlimpData);

} // namespace
} // namespace GameActions
