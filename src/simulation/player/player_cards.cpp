// How a side draws cards, and gets them from nowhere.

#include "common/basics/debug.h"
#include "data/all_data.h"
#include "simbridge/events/hand_events.h"
#include "simulation/match.h"

namespace Simulation {
namespace {

// A new card that the bus has heard of; null when the catalogue lacks it.
Card* Conjure(Player& player, CardId cardId)
{
	const CardData* data = AllData::Get().allCardsData.allCards.Find(cardId);
	if (!data) {
		EngineLog::ErrorOnce("Can't find card data with ID " + ToString(cardId));
		return nullptr;
	}
	Card& card = player.CreateCard(*data);
	player.sim.onCardCreatedActions.Fire(card);
	return &card;
}

} // namespace

// A hand above the limit counts as full too, so lowering MaxHandSize during a match needs no
// special case.
bool Player::IsHandFull() const
{
	return hero->GetInt(VariableId::CurrentHandCount) >= hero->GetInt(VariableId::MaxHandSize);
}

bool Player::CanDraw() const
{
	return deck->CanDraw() && !IsHandFull();
}

// Two different failures end up without a card. If the deck still says it can draw, what is left
// is on offer in a preview and Deck::DrawCard skipped it, so the draw is kept for
// MakeWaitingDraws. Otherwise the side is told why nothing came.
void Player::DrawCard(bool canDraw, DrawOptions options)
{
	Card* card = canDraw ? deck->DrawCard() : nullptr;
	if (!card) {
		if (canDraw && deck->CanDraw())
			waitingDraws.push_back(options);
		else
			SendCannotDraw();
		return;
	}

	hand->AddCard(*card, options.instant);
	if (!options.silent)
		sim.onDrawCardActions.Fire(*card);

	if (deck->cards.size() == kWarningAtDeckCount)
		sim.AddSimEvent(PlayerDeckNearingEmptyEvent{playerIndex, playerIndex});
	else if (deck->cards.empty())
		sim.AddSimEvent(PlayerDeckEmptyEvent{playerIndex, playerIndex});
}

void Player::MakeWaitingDraws()
{
	// The list is emptied before the loop, so a draw that has to wait again goes into a fresh list
	// and not into the one being walked. CanDraw is asked anew for each, because the draw before
	// it may have filled the hand.
	for (const DrawOptions& options : std::exchange(waitingDraws, {}))
		DrawCard(CanDraw(), options);
}

// Takes one particular card, even one on offer, and never queues. An id that is not in the deck
// ends the call without an event.
void Player::DrawCard(ObjectId cardObjectId)
{
	if (!CanDraw()) {
		SendCannotDraw();
		return;
	}
	Card* card = deck->DrawCard(cardObjectId);
	if (!card)
		return;

	hand->AddCard(*card);
	sim.onDrawCardActions.Fire(*card);
	sim.RunChecks();

	// The deck is measured after the checks have run, so the event reflects whatever they did to
	// it.
	if (deck->cards.empty())
		sim.AddSimEvent(PlayerDeckEmptyEvent{playerIndex, playerIndex});
	else if (deck->cards.size() <= kWarningAtDeckCount)
		sim.AddSimEvent(PlayerDeckNearingEmptyEvent{playerIndex, playerIndex});
}

// A full hand is reported first, so it hides an empty deck when both are true.
void Player::SendCannotDraw()
{
	if (IsHandFull())
		sim.AddSimEvent(PlayerHandFullEvent{playerIndex, playerIndex});
	else
		sim.AddSimEvent(PlayerDeckEmptyEvent{playerIndex, playerIndex});
}

// The card belongs to no zone yet and nobody has been told of it; both are left to the caller.
Card& Player::CreateCard(const CardData& data)
{
	Card& card = sim.Create<Card>(*this, hero->GetCardBackCosmeticIds());
	card.SetData(data);
	return card;
}

void Player::AddCardToHand(CardId cardId)
{
	// The hand is checked before the card is made, so a full hand leaves no stray card behind.
	if (IsHandFull())
		SendCannotDraw();
	else if (Card* card = Conjure(*this, cardId))
		hand->AddCard(*card);
}

void Player::AddCardToDeck(CardId cardId, int multiCardIndex, int multiCardTotal)
{
	if (Card* card = Conjure(*this, cardId))
		deck->AddCardInRandomPosition(*card, multiCardIndex, multiCardTotal);
}

void Player::AddCardToDeck(CardId cardId, int position)
{
	// An index past the end is only logged. Deck::InsertCard clamps it, so position 9 in a deck of
	// 5 puts the card last, at index 5.
	if (position >= std::ssize(deck->cards))
		QMDebug::LogErrorFormat("Error: ReplaceCardInDeck, index {} larger than deck size", position);
	if (Card* card = Conjure(*this, cardId))
		deck->InsertCard(*card, position);
}

void Player::AddCardToHand(Card& card)
{
	if (CanDraw())
		hand->AddCard(card);
}

void Player::ReturnCardToHand(Card& card)
{
	if (IsHandFull())
		SendCannotDraw();
	else
		hand->AddCard(card);
}

void Player::PlayerDiscardHand()
{
	// The hand is empty before the count is reported, so that a card drawn in answer to that is kept.
	const std::vector<Card*> discarded = std::exchange(hand->cards, {});
	for (const Card* card : discarded)
		sim.AddSimEvent(RemoveCardFromHandEvent{playerIndex, card->id});
	hero->SetValue(VariableId::CurrentHandCount, 0);
}

} // namespace Simulation
