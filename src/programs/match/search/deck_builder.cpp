/*
 * Makes decks by weighted chance. The constructor narrows the card list once to what the hero may
 * use; Build then fills an empty deck from it, while Vary first thins out a given one. Both finish
 * in Fill, and each choice of a card goes through Draw.
 */
#include "programs/match/search/deck_builder.h"

#include "data/all_data.h"

#include <cmath>
#include <numeric>

namespace {

constexpr int kMostCardsChanged = 4;

} // namespace

DeckBuilder::DeckBuilder(DeckSaveData deck, std::optional<CardType> without, Random& random)
	: empty(std::move(deck)), random(random)
{
	empty.Cards.clear();
	// If `without` is empty, the last test holds for every kind of card.
	std::ranges::copy_if(AllData::Get().allCardsData.allCards, std::back_inserter(cards), [&](const CardData* card) {
		return card->availableToPlayer && card->IsUsableBy(empty.heroId) && card->Type() != without;
	});
}

DeckSaveData DeckBuilder::Build(const CardWorths& worths, double keenness)
{
	DeckSaveData deck = empty;
	Fill(deck, worths, keenness);
	return deck;
}

DeckSaveData DeckBuilder::Vary(DeckSaveData deck, const CardWorths& worths, double keenness)
{
	for (int changes = 1 + random.Next(kMostCardsChanged); changes > 0; --changes)
		TakeSomeOut(deck, worths, keenness);
	Fill(deck, worths, keenness);
	return deck;
}

// All copies of a card or only one, of those that are worth least.
void DeckBuilder::TakeSomeOut(DeckSaveData& deck, const CardWorths& worths, double keenness)
{
	std::vector<double> odds;
	for (const auto& [card, copies] : deck.Cards)
		odds.push_back(std::exp(-keenness * worths.Of(card)));
	auto& [card, copies] = *std::next(deck.Cards.begin(), Draw(odds));
	// Two times in three all copies go at once.
	if (copies == 1 || random.Next(3) > 0)
		deck.Cards.erase(CardId{card});
	else
		--copies;
}

// Mostly with all copies that a player may own.
void DeckBuilder::Fill(DeckSaveData& deck, const CardWorths& worths, double keenness)
{
	std::vector<double> odds;
	// A card still in the deck gets no chance, so one that TakeSomeOut cut down to a single copy
	// stays at that.
	for (const CardData* card : cards)
		odds.push_back(deck.Cards.contains(card->DataId) ? 0 : std::exp(keenness * worths.Of(card->DataId)));
	for (int room = AllData::Get().deckData.deckSize - deck.GetCardCount(); room > 0;) {
		const size_t chosen = Draw(odds);
		odds[chosen] = 0;
		const int wanted = random.Next(10) < 7 ? room : 1 + random.Next(2);
		const int copies = std::min({wanted, room, cards[chosen]->MaxOwneable()});
		deck.Cards[cards[chosen]->DataId] = copies;
		room -= copies;
	}
}

size_t DeckBuilder::Draw(const std::vector<double>& odds)
{
	// Odds of {1, 3, 0} add up to 4: a random 0.5 starts at 2, falls to 1 and then to -2, which
	// draws index 1. The bound keeps the index valid if rounding leaves a remainder.
	double left = random.NextDouble() * std::accumulate(odds.begin(), odds.end(), 0.0);
	size_t drawn = 0;
	while ((left -= odds[drawn]) >= 0 && drawn + 1 < odds.size())
		++drawn;
	return drawn;
}
