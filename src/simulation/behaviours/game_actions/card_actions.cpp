// Actions that move cards into and out of decks and hands. A count is a variable of the action's owner; unless it is taken
// before the loop, an effect that changes it also changes how often the effect repeats.

#include "data/all_data.h"
#include "simbridge/events/hand_events.h"
#include "simbridge/events/play_events.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

namespace GameActions {
namespace {

void SendHandFull(Player& player)
{
	player.sim.AddSimEvent(PlayerHandFullEvent{.playerNumber = player.playerIndex, .sendtoPlayerId = player.playerIndex});
}

void ShuffleIn(Player& player, const CardData& card, int copies)
{
	for (int i = 0; i < copies; ++i)
		player.AddCardToDeck(card.DataId, i, copies);
}

// The target's side draws from the top of its deck.
struct DrawCardData : EachTargetActionData {
	const VariableNameObject* cardVariable = nullptr;
	bool instant = false;
	bool silent = false;

	FIELDS_WITH_BASE(GameActionData, Required(cardVariable), instant, silent)

	const VariableNameObject* OwnAmount() const override { return cardVariable; }

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		Player& player = target.player;
		action.sim.onPreDrawCardActions.Fire(*player.hero);
		for (int i = 0; i < ValueOf(action.owner, cardVariable); ++i)
			player.DrawCard(player.CanDraw(), {.instant = instant, .silent = silent});
	}
};

// The owner's side draws the first few targets out of its deck, but for those that lie before it to be chosen from.
struct DrawSearchedCardData : GameActionData {
	const VariableNameObject* cardVariable = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(cardVariable))

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		Player& player = action.owner.player;
		int drawn = 0;
		for (const VariableObject* card : action.GetTargets(parameters)) {
			if (!player.IsOnOffer(card->id) && drawn++ < ValueOf(action.owner, cardVariable))
				player.DrawCard(card->id);
		}
		return true;
	}
};

// The target's side gets random cards of one type from the catalogue.
struct DrawRandomTypedCardData : EachTargetActionData {
	const VariableNameObject* cardVariable = nullptr;
	CardType cardType = CardType::None;

	// Only cards that the owner's hero may use.
	bool checkHeroType = false;
	bool playerFacingOnly = false;

	FIELDS_WITH_BASE(GameActionData, Required(cardVariable), cardType, checkHeroType, playerFacingOnly)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		if (cardType == CardType::None)
			return;

		const HeroId hero = checkHeroType ? action.owner.player.hero->data->heroId : HeroId::None;
		for (int i = 0; i < ValueOf(action.owner, cardVariable); ++i) {
			if (const auto id = AllData::Get().allCardsData.GetRandomCard(cardType, action.sim.random, hero, playerFacingOnly))
				target.player.AddCardToHand(*id);
		}
	}
};

// The target's side gets new cards, which may start with values of the owner.
struct AddCardToHandData : EachTargetActionData {
	CardId cardId = {};
	const VariableNameObject* countVariable = nullptr;
	bool instant = false;
	CopyVariables overrideVariableLookup;

	FIELDS_WITH_BASE(GameActionData, Required(cardId), Required(countVariable), instant, overrideVariableLookup)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		Player& player = target.player;
		for (int i = 0; i < ValueOf(action.owner, countVariable); ++i) {
			if (player.IsHandFull()) {
				SendHandFull(player);
				continue;
			}
			Card& card = player.CreateCard(CatalogueCard(cardId));
			CopyInto(card, overrideVariableLookup, action.owner);
			action.sim.onCardCreatedActions.Fire(card);
			player.hand->AddCard(card, instant);
		}
	}
};

// The target's side gets new cards with fixed values, but only while it could also draw one.
struct GiveCardData : EachTargetActionData {
	const VariableNameObject* cardVariable = nullptr;
	const CardData* card = nullptr;
	VariableValues overideVariableLookup;
	CosmeticList enabledCosmetics;

	FIELDS_WITH_BASE(GameActionData, Required(cardVariable), Required(card), overideVariableLookup, enabledCosmetics)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		Player& player = target.player;
		for (int i = 0; i < ValueOf(action.owner, cardVariable); ++i) {
			if (player.CanDraw()) {
				Card& gift = CreateFrom<Card>(Need(card, "a card"), player, CosmeticsOr(enabledCosmetics, target));
				SetValues(gift, overideVariableLookup);
				player.AddCardToHand(gift);
				action.sim.onCardCreatedActions.Fire(gift);
			} else if (player.IsHandFull()) {
				SendHandFull(player);
			}
		}
	}
};

// Shuffles new cards into the deck of the target's side.
struct AddCardToDeckData : EachTargetActionData {
	CardId cardId = {};
	const VariableNameObject* countVariable = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(cardId), Required(countVariable))

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		ShuffleIn(target.player, CatalogueCard(cardId), ValueOf(action.owner, countVariable));
	}
};

// Shuffles fresh copies of a card into its side's deck.
struct AddCopyOfCardToDeckData : EachTargetActionData {
	const VariableNameObject* countVariable = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(countVariable))

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		if (const Card* card = target.As<Card>())
			ShuffleIn(card->player, *card->data, ValueOf(action.owner, countVariable));
	}
};

// Puts new cards into the deck of the target's side at the multiples of a position, as far as the deck reaches.
struct AddCardToDeckAtPositionData : EachTargetActionData {
	CardId cardId = {};
	const VariableNameObject* repeatCount = nullptr;
	const VariableNameObject* indexPosition = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(cardId), Required(repeatCount), Required(indexPosition))

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		for (int64_t i = 0; i < ValueOf(action.owner, repeatCount); ++i) {
			const int64_t position = (i + 1) * ValueOf(action.owner, indexPosition);
			if (position < 0)
				throw ContentError("a position in the deck is negative");
			if (position >= std::ssize(target.player.deck->cards))
				return;
			target.player.AddCardToDeck(CatalogueCard(cardId).DataId, static_cast<int>(position));
		}
	}
};

// The target's side discards its hand.
struct ClearHandData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		target.player.PlayerDiscardHand();
	}
};

// Takes a card out of its hand and out of the match.
struct DestroyCardData : EachTargetActionData {
	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		Card& card = Expect<Card>(target, "a card");

		// One in a deck, or on its way to a hand, would arrive there as a card that cannot be played.
		if (!card.player.hand->HasCard(card.id))
			ThrowMissing("a card in a hand");
		card.player.hand->RemoveCard(card);
		card.Destroy();
	}
};

// Puts the card of a monkey or Plimp into its side's hand. The unit stays.
struct CreateCardFromDataData : EachTargetActionData {
	CopyVariables overrideVariableLookup;

	FIELDS_WITH_BASE(GameActionData, overrideVariableLookup)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		const auto giveCard = [&](const CardData& data) {
			Player& player = target.player;
			player.ReturnCardToHand(CreateTokenCard(data, player, target.activeCosmetics, overrideVariableLookup, action.owner));
		};
		if (const Monkey* monkey = target.As<Monkey>())
			giveCard(*monkey->data);
		else if (const Plimp* plimp = target.As<Plimp>())
			giveCard(*plimp->data);
	}
};

// Turns a monkey or Plimp back into a card. With a full hand the unit is simply gone.
struct ReturnCardToHandData : EachTargetActionData {
	// It goes to the other side's hand.
	bool toOpponent = false;

	FIELDS_WITH_BASE(GameActionData, toOpponent)

	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		Player& receiver = toOpponent ? target.player.Opponent() : target.player;
		if (Monkey* monkey = target.As<Monkey>())
			Return(*monkey, receiver);
		else if (Plimp* plimp = target.As<Plimp>())
			Return(*plimp, receiver);
	}

private:
	static void Return(Monkey& monkey, Player& receiver)
	{
		monkey.player.playField->RemoveMonkey(monkey);
		Card& card = CreateFrom<Card>(*monkey.data, receiver, monkey.activeCosmetics);
		monkey.sim.onCardCreatedActions.Fire(card);
		receiver.ReturnCardToHand(card);
		GiveOneCharge(card);
	}

	static void Return(Plimp& plimp, Player& receiver)
	{
		plimp.player.playField->RemovePlimp(plimp);
		Card& card = CreateFrom<Card>(*plimp.data, receiver, plimp.activeCosmetics);

		// A Plimp that has come back to life already does not earn that again.
		if (card.GetBool(VariableId::Revive))
			card.SetValue(VariableId::Revive, plimp.GetInt(VariableId::Revive), true);
		GiveOneCharge(card);
		plimp.sim.onCardCreatedActions.Fire(card);
		receiver.ReturnCardToHand(card);
		plimp.Destroy();
	}
};

// Plays a new power card at once, on the first target if it needs one. Its side is given the gold that the play will take.
struct CreatePowerTokenData : GameActionData {
	const PowerCardData* powerData = nullptr;
	bool opponent = false;

	FIELDS_WITH_BASE(GameActionData, Required(powerData), opponent)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		Player& player = opponent ? action.owner.player.Opponent() : action.owner.player;
		Card& card = CreateFrom<Card>(Need(powerData, "a power card"), player, action.owner.GetCardBackCosmeticIds());
		action.sim.onCardCreatedActions.Fire(card);
		card.SetValue(VariableId::CardPlayCharges, 1);
		player.hand->AddCard(card, true);

		const int ownGold = player.hero->GetInt(VariableId::CurrentGold, false);
		player.SetPlayerGold(
			Wrapped(int64_t{player.hero->GetInt(VariableId::CurrentGold)} + card.GetInt(VariableId::CostToPlayCard)));

		if (!card.DoesPlayCardRequiresTarget()) {
			Play(card, nullptr);
		} else if (const Targets targets = action.GetTargets(parameters); !targets.empty()) {
			Play(card, targets.front());
		} else {
			player.SetPlayerGold(ownGold);
			player.hand->RemoveCard(card);
			card.Destroy();
			ThrowMissing("a target for its power token");
		}
		return true;
	}

private:
	// Unlike a player's own play, it leaves nothing in the graveyard.
	static void Play(Card& card, VariableObject* target)
	{
		MatchSimulator& sim = card.sim;
		const int side = card.player.playerIndex;
		sim.AddSimEvent(
			StartPlayCardEvent{.playerNumber = side, .cardObjectId = card.id, .actionIndex = sim.GetNextActionIndex()});
		sim.onPreCardPlayedActions.Fire(card, target);
		const int chargesRemaining = card.GetInt(VariableId::CardPlayCharges) - 1;
		sim.RunChecks();
		card.player.CompileAndSendAvailableActions();

		const PlayfieldIndexParameterMetaData drop = {.playfieldIndex = 0, .placeholderId = kRemotePlaceholderId};
		card.RevealAndSpendCharge(chargesRemaining, drop);
		card.player.hand->RemoveCard(card);
		card.PlayAsOftenAsDue(target, drop);
		sim.AddSimEvent(EndPlayCardEvent{.playerNumber = side, .cardObjectId = card.id});
		sim.RunChecks();
	}
};

REGISTER_KINDS(DrawCardData, DrawSearchedCardData, DrawRandomTypedCardData, AddCardToHandData, GiveCardData, AddCardToDeckData,
	AddCopyOfCardToDeckData, AddCardToDeckAtPositionData, ClearHandData, DestroyCardData, CreateCardFromDataData,
	ReturnCardToHandData, CreatePowerTokenData);

} // namespace
} // namespace GameActions
