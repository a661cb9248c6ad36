/*
 * Keeps a side's deck, hand and graveyard, and mirrors their sizes in counters on the hero, which
 * other rules read instead of the lists. Cards in the deck and hand are live objects, while the
 * graveyard stores only pointers to card data. A draw goes through Deck::Take, which removes the
 * card and lowers the count; the caller then passes it to the hand, which sends its events and
 * counts itself afresh. Events about cards come in pairs, and the opponent's half leaves out the
 * card's data. Loading a saved state fills the lists but leaves the counters alone, so the hero's
 * state must supply them.
 */
#include "simulation/player/zones.h"

#include "common/basics/debug.h"
#include "common/random/random_sequences.h"
#include "data/all_data.h"
#include "simbridge/events/hand_events.h"
#include "simbridge/events/stored_board_events.h"
#include "simulation/match.h"
#include "simulation/objects/card_records.h"

using Simulation::Card;

namespace {

Card& RestoreCard(Simulation::Player& player, const CardState& saved)
{
	const CardData& data = StoredCard(saved.cardDataId);
	Card& card = player.sim.Create<Card>(player, saved.cosmetics);
	card.SetData(data);
	// Goes after SetData, so that the saved changes have the last word over the values from the
	// card's data.
	card.LoadVariables(saved.modifiedVariables);
	return card;
}

template <class Data>
void RestoreRecords(std::vector<const Data*>& records, const std::vector<std::string>& cardIdNames)
{
	for (const std::string& name : cardIdNames)
		records.push_back(&StoredCard<Data>(name));
}

// Compares addresses and not contents, so it must be asked with the very data object that the
// records point to.
bool Holds(const auto& records, const CardData& data)
{
	return std::find(records.begin(), records.end(), &data) != records.end();
}

// Removes a single record even if the same data occurs more often: taking A from A, B, A leaves B,
// A.
bool EraseFirst(auto& records, const CardData& data)
{
	const auto found = std::find(records.begin(), records.end(), &data);
	if (found == records.end())
		return false;
	records.erase(found);
	return true;
}

} // namespace

Deck::Deck(Simulation::Player& player, OrderedMap<CardId, int> cardsSaveData)
	: PlayerObject(player, ObjectKind::Deck), cardsSaveData(std::move(cardsSaveData))
{}

// Each card is announced while the deck is still in list order and the count not yet written; the
// closing Shuffle settles both. An unknown id throws, but only if at least one copy of it is
// wanted.
void Deck::CreateCards()
{
	for (const auto& [cardId, copies] : cardsSaveData) {
		const CardData* data = AllData::Get().allCardsData.allCards.Find(cardId);
		for (int copy = 0; copy < copies; ++copy) {
			if (!data)
				throw MatchError(fmt::format("Can't find card data with ID {} @ i {}", ToString(cardId), copy));
			Card& card = player.CreateCard(*data);
			cards.push_back(&card);
			sim.onCardCreatedActions.Fire(card);
		}
	}
	Shuffle();
}

// The saved order is the draw order, so there must be no shuffle here.
void Deck::LoadSaveState(const DeckState& saveState)
{
	for (const CardState& saved : saveState.cardsInDeck)
		cards.push_back(&RestoreCard(player, saved));
}

void Deck::Shuffle()
{
	ShuffleInPlace(cards, sim.random);
	UpdateCount();
}

// The front of the list is the top. Cards on offer are passed over: with A on offer in A, B, C,
// the draw takes B. If all of them are on offer the result is null although the deck is not empty,
// and Player::DrawCard then makes the draw wait.
Card* Deck::DrawCard()
{
	const auto top = std::ranges::find_if_not(cards, [&](const Card* card) { return player.IsOnOffer(card->id); });
	return Take(top == cards.end() ? nullptr : *top);
}

Card* Deck::DrawCard(ObjectId cardObjectId)
{
	return Take(FindById(cards, cardObjectId));
}

// A null card erases nothing and comes back as null. The count falls only when a card really left
// the list, and the error is logged only for an empty deck.
Card* Deck::Take(Card* card)
{
	if (cards.empty())
		QMDebug::LogError("Deck: Cannot draw card!");
	if (std::erase(cards, card) > 0)
		player.hero->SubtractValue(VariableId::CurrentDeckCount, 1);
	return card;
}

Card* Deck::PreviewCard(int index) const
{
	if (CanPreview(index))
		return cards[index];
	QMDebug::LogError("Deck: Cannot preview card!");
	return nullptr;
}

void Deck::AddCardInRandomPosition(Card& card, int multiCardIndex, int multiCardTotal)
{
	cards.insert(cards.begin() + sim.random.Next(static_cast<int>(cards.size())), &card);

	const int side = player.playerIndex;
	// The owner's event names the card and its variables; the opponent's has only the id,
	// cosmetics and place in the batch.
	sim.AddSimEvent(AddCardToPlayerDeckEvent{side, card.id, card.data->DataId, card.GetModifiedVariables(), card.activeCosmetics,
		multiCardIndex, multiCardTotal, side});
	sim.AddSimEvent(AddCardToOpponentDeckEvent{
		side, card.id, multiCardIndex, multiCardTotal, card.activeCosmetics, player.Opponent().playerIndex});
	UpdateCount();
}

void Deck::InsertCard(Card& card, int position)
{
	// Any position is accepted. In a deck of 5, position -1 becomes 0, the top, and 9 becomes 5,
	// the bottom.
	cards.insert(cards.begin() + std::clamp<ptrdiff_t>(position, 0, std::ssize(cards)), &card);
	UpdateCount();
}

void Deck::CardToBottom(ObjectId cardObjectId)
{
	const auto card = std::ranges::find(cards, cardObjectId, &Card::id);
	// Moves one card to the end and keeps the order of the rest: sending B down in A, B, C, D
	// gives A, C, D, B. The size is the same, so no recount is needed, and an unknown id changes
	// nothing.
	if (card != cards.end())
		std::rotate(card, card + 1, cards.end());
}

void Deck::UpdateCount()
{
	player.hero->SetValue(VariableId::CurrentDeckCount, static_cast<int>(cards.size()));
}

// Restored cards use their own load events and skip AnnounceArrival, so neither the sound nor the
// rules for a card being added run again.
void Hand::LoadSaveState(const HandState& saveState)
{
	const int side = player.playerIndex;
	for (const CardState& saved : saveState.cardsInHand) {
		Card& card = RestoreCard(player, saved);
		cards.push_back(&card);
		sim.AddSimEvent(
			LoadCardInPlayerHandEvent{side, card.id, card.data->DataId, card.GetModifiedVariables(), card.activeCosmetics, side});
		sim.AddSimEvent(LoadCardInOpponentHandEvent{side, card.id, card.activeCosmetics, player.Opponent().playerIndex});
	}
}

void Hand::AddCard(Card& card, bool instant)
{
	cards.push_back(&card);

	const int side = player.playerIndex;
	// A drawn card has already left the deck by now, so this is the number after the draw.
	const int remaining = static_cast<int>(player.deck->cards.size());
	sim.AddSimEvent(AddCardToPlayerHandEvent{
		side, card.id, card.data->DataId, remaining, instant, card.GetModifiedVariables(), card.activeCosmetics, side});
	sim.AddSimEvent(AddCardToOpponentHandEvent{side, card.id, card.activeCosmetics, player.Opponent().playerIndex});
	AnnounceArrival(card);
}

void Hand::AddCardFromPreview(Card& card)
{
	cards.push_back(&card);

	const int side = player.playerIndex;
	// No card data is sent, as OfferCard has already given the owner this card under the same id.
	sim.AddSimEvent(AddPreviewCardToPlayerHandEvent{side, card.id, side});
	sim.AddSimEvent(AddPreviewCardToOpponentHandEvent{side, card.id, player.Opponent().playerIndex});
	AnnounceArrival(card);
}

void Hand::AnnounceArrival(Card& card)
{
	PlayCardSound(sim, *card.data, &AudioCardData::selectCardData);
	sim.onCardAddedToHandActions.Fire(*player.hero, card);
	Recount();
}

// Not one up or down: a rule may take a card out of the hand while it is arriving, before it was counted.
void Hand::Recount()
{
	const int counted = player.hero->GetInt(VariableId::CurrentHandCount, false);
	// Adds the difference between list and counter. With 4 counted and 5 held it adds 1. If the
	// new card was removed during its arrival, that removal recounts 4 against 4 and adds 0, and
	// so does the recount after it.
	player.hero->AddValue(VariableId::CurrentHandCount, static_cast<int>(cards.size()) - counted);
}

// A card that is not in the hand is logged and otherwise ignored, so no event goes out and the
// count stays right.
void Hand::RemoveCard(Card& card)
{
	if (std::erase(cards, &card) == 0) {
		QMDebug::LogError("Sim: Hand told to remove card that wasn't in the hand! " + ToString(card.data->DataId));
		return;
	}
	sim.AddSimEvent(RemoveCardFromHandEvent{player.playerIndex, card.id});
	Recount();
}

void Graveyard::LoadSaveState(const GraveyardState& saveState)
{
	RestoreRecords(monkeys, saveState.monkeyDataIds);
	RestoreRecords(plimps, saveState.plimpDataIds);
	RestoreRecords(powers, saveState.powerDataIds);
}

void Graveyard::AddMonkey(const Simulation::Monkey& monkey)
{
	// The data pointer is kept and not the unit, so the record does not depend on the unit living
	// on.
	monkeys.push_back(monkey.data);
	player.hero->AddValue(VariableId::CurrentMonkeyGraveyardCount, 1);
}

void Graveyard::AddPlimp(const Simulation::Plimp& plimp)
{
	plimps.push_back(plimp.data);
	player.hero->AddValue(VariableId::CurrentPlimpGraveyardCount, 1);
}

void Graveyard::AddPower(const PowerCardData& powerData)
{
	powers.push_back(&powerData);
	player.hero->AddValue(VariableId::CurrentPowersGraveyardCount, 1);
}

void Graveyard::RemoveMonkey(const MonkeyCardData& data)
{
	// The counter goes down only if a record was found, so removing something absent cannot push
	// it below the real number.
	if (Erase(data))
		player.hero->SubtractValue(VariableId::CurrentMonkeyGraveyardCount, 1);
}

void Graveyard::RemovePlimp(const PlimpCardData& data)
{
	if (Erase(data))
		player.hero->SubtractValue(VariableId::CurrentPlimpGraveyardCount, 1);
}

void Graveyard::RemovePower(const PowerCardData& data)
{
	if (Erase(data))
		player.hero->SubtractValue(VariableId::CurrentPowersGraveyardCount, 1);
}

void Graveyard::RemoveCard(const CardData& data)
{
	Erase(data);
}

bool Graveyard::Erase(const CardData& data)
{
	// The search stops at the first list with a match, so at most one record goes per call.
	return EraseFirst(monkeys, data) || EraseFirst(plimps, data) || EraseFirst(powers, data);
}

bool Graveyard::DoesCardExist(const CardData& data) const
{
	return Holds(monkeys, data) || Holds(plimps, data) || Holds(powers, data);
}

int Graveyard::GetGraveyardSize() const
{
	return static_cast<int>(monkeys.size() + plimps.size() + powers.size());
}

// Treats the three lists as one row: monkeys, plimps, then powers. With 3 monkeys and 2 plimps,
// index 4 becomes 4 - 3 = 1, the second plimp. A negative index turns into a huge unsigned number
// and, like one past the end, gives null.
const CardData* Graveyard::GetCardData(int index) const
{
	auto place = static_cast<size_t>(index);
	if (place < monkeys.size())
		return monkeys[place];
	place -= monkeys.size();
	if (place < plimps.size())
		return plimps[place];
	place -= plimps.size();
	return place < powers.size() ? powers[place] : nullptr;
}
