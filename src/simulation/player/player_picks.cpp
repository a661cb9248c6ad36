// A side's part in the choices that an action may ask for: targets on the board, or one of a few cards.

#include "data/cards.h"
#include "simbridge/events/choice_events.h"
#include "simulation/match.h"

#include <fmt/core.h>

namespace Simulation {

// Keeps the whole offer, weights included, so that ResolvePickedTargets can check the answer
// against it. The event carries only the ids, in the same order and with repeats kept.
void Player::StartTargetPicking(const PickEvent& pick, std::vector<WeightedTarget> targets, ObjectId source)
{
	pickEvent = pick;
	selectableTargets = std::move(targets);

	std::vector<ObjectId> ids;
	for (const WeightedTarget& target : selectableTargets)
		ids.push_back(target.id);
	sim.AddSimEvent(PlayerStartPickingTargets{playerIndex, std::move(ids), source, pick.targetCount, pick.upto, playerIndex});
}

void Player::StopTargetPicking()
{
	selectableTargets.clear();
	pickEvent = {};
	sim.AddSimEvent(PlayerStopPickingTargets{playerIndex, playerIndex});
}

bool Player::PlayerPickTargets(std::span<const ObjectId> objectIds)
{
	const std::optional<Targets> targets = ResolvePickedTargets(objectIds);
	if (!targets)
		return false;

	// The pick is closed before the answer is passed on, because the answer may open the next
	// pick, which clearing afterwards would wipe out.
	pickEvent = {};
	selectableTargets.clear();
	sim.OnTargetsPicked(*targets, false);
	FinishCommand();
	return true;
}

bool Player::SendNewTargetPicked(std::span<const ObjectId> objectIds)
{
	const std::optional<Targets> targets = ResolvePickedTargets(objectIds);
	if (!targets)
		return false;

	// The choice so far replaces the earlier one and is not added to it. The pick stays open and
	// the offer stays whole, so further changes can follow until PlayerPickTargets closes it.
	pickEvent.currentTargets = std::vector(objectIds.begin(), objectIds.end());
	sim.OnNewTargetsPicked(*targets, false);
	FinishCommand();
	return true;
}

// All or nothing: one unknown or unoffered id refuses the whole answer, and no state is changed
// either way.
std::optional<Targets> Player::ResolvePickedTargets(std::span<const ObjectId> objectIds)
{
	const auto refuse = [&](std::string_view message) {
		LogTag("PlayerPickTargets", message);
		return std::nullopt;
	};

	Targets targets;
	for (ObjectId objectId : objectIds) {
		targets.push_back(sim.FindObject<PlayFieldObject>(objectId));
		if (!targets.back())
			return refuse(fmt::format("Target {} does not exist!", objectId.value));
	}
	if (!pickEvent.IsOpen() || sim.matchEnded)
		return refuse("No targets are being picked!");

	for (ObjectId objectId : objectIds) {
		// Counts are compared, so a target may be picked as often as it was offered. With 7, 7 and
		// 9 on offer, picking 7 twice passes (2 against 2), and picking 9 twice is refused (2
		// against 1).
		if (std::ranges::count(objectIds, objectId) > std::ranges::count(selectableTargets, objectId, &WeightedTarget::id))
			return refuse(fmt::format("Target {} was not offered!", objectId.value));
	}
	return targets;
}

// The card stays in the deck while it is on offer; previewCards remembers it, and ordinary draws
// pass over cards on offer.
ObjectId Player::DrawPreviewCardFromDeck(int index)
{
	Card* card = deck->PreviewCard(index);
	if (!card)
		return ObjectId::Default;
	previewCards.push_back(card);
	return OfferCard(*card);
}

// The graveyard keeps only card data, so a new card is made to be shown. It is not in the deck and
// so does not go into previewCards.
ObjectId Player::DrawPreviewCardFromGraveyard(int index)
{
	const CardData* data = graveyard->GetCardData(index);
	return data ? OfferCard(CreateCard(*data)) : ObjectId::Default;
}

// The owner is sent the card's data and variables, the opponent only its id and cosmetics, so the
// offer reveals that there is a card but not which one.
ObjectId Player::OfferCard(Card& card)
{
	offeredCards.push_back(card.id);
	sim.AddSimEvent(GivePlayerPreviewCardEvent{
		playerIndex, card.id, card.data->DataId, card.GetModifiedVariables(), card.activeCosmetics, playerIndex});
	sim.AddSimEvent(GiveOpponentPreviewCardEvent{playerIndex, card.id, card.activeCosmetics, Opponent().playerIndex});
	return card.id;
}

void Player::RemovePreviewCard(std::span<const ObjectId> ids)
{
	// A withdrawn card can no longer be picked, so it must not hold up the turn either.
	for (ObjectId withdrawn : ids) {
		std::erase(offeredCards, withdrawn);
		// An offered card from the graveyard is not in this list. The lookup then gives null, and
		// nothing is erased.
		std::erase(previewCards, FindById(previewCards, withdrawn));
	}
	sim.AddSimEvent(RemovePreviewCardEvent{playerIndex, {ids.begin(), ids.end()}});
}

bool Player::PlayerPickPreviewCard(ObjectId cardObjectId, bool silent)
{
	const auto refuse = [&](std::string_view message) {
		LogTag("PlayerPickPreviewCard", message);
		return false;
	};

	Card* card = sim.FindObject<Card>(cardObjectId);
	if (!card)
		return refuse("Card doesn't exist!");
	if (std::ranges::count(offeredCards, cardObjectId) == 0 || sim.matchEnded)
		return refuse("Card was not offered!");

	// First, because the answer may bring the next row.
	previewCards.clear();
	// A silent pick ends the preview without reporting a choice, and the id stays among the
	// offered cards.
	if (!silent) {
		std::erase(offeredCards, cardObjectId);
		sim.OnCardPicked(*card, false);
	}
	FinishCommand();
	return true;
}

// Takes the offered card by its id, which works although plain draws skip it. A card that is no
// longer in the deck is ignored.
void Player::DrawCardFromPreview(ObjectId cardObjectId)
{
	Card* card = FindById(deck->cards, cardObjectId);
	if (!card)
		return;
	deck->DrawCard(cardObjectId);
	std::erase(offeredCards, cardObjectId);
	hand->AddCardFromPreview(*card);
	sim.onDrawCardActions.Fire(*card);
	sim.RunChecks();
}

// The record is read but not removed, so the graveyard keeps its entry and the hand gets a new
// card.
void Player::DrawCardFromGraveyard(const CardData& data)
{
	if (!graveyard->DoesCardExist(data))
		return;
	Card& card = CreateCard(data);
	sim.onCardCreatedActions.Fire(card);
	hand->AddCard(card);
}

} // namespace Simulation
