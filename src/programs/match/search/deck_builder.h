#pragma once

#include "common/random/random.h"
#include "data/cards.h"
#include "programs/match/search/card_worths.h"

#include <optional>

// Builds valid decks for a hero from all the cards that a player may own. It chooses at random: the more a card is worth, the
// likelier, and the keener the builder, the more that counts.
class DeckBuilder {
public:
	// The hero and the cosmetics are those of the deck. One kind of card may be left out.
	DeckBuilder(DeckSaveData deck, std::optional<CardType> without, Random& random);

	DeckSaveData Build(const CardWorths& worths, double keenness);

	// Takes a few cards out for others.
	DeckSaveData Vary(DeckSaveData deck, const CardWorths& worths, double keenness);

private:
	void TakeSomeOut(DeckSaveData& deck, const CardWorths& worths, double keenness);
	void Fill(DeckSaveData& deck, const CardWorths& worths, double keenness);
	size_t Draw(const std::vector<double>& odds);

	DeckSaveData empty;
	std::vector<const CardData*> cards;
	Random& random;
};
