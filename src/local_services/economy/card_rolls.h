#pragma once

// The tables that random cards are drawn from, made from the cards that players can own.

#include "data/card_enums.h"
#include "orvel/models/sku_sections.h"

class Random;
struct AllCardsData;

namespace Local {

using Weights = Orvel::SkuSections::Weights;
using CardRoll = Orvel::SkuSections::WeightsByRarity;

// CardSet::None stands for all sets.
bool HasCards(CardSet set, const AllCardsData& cards);

// The three chances are those of Rare, Super Rare and Ultra Rare in a rare draw. A draw that the set has no card for is made
// from all sets.
CardRoll CardRollOf(CardSet set, const std::vector<int32_t>& rareChances, const AllCardsData& cards);

// The ids of the products of one rarity's cards, equally likely.
Weights CardProductsOf(Rarity rarity, const AllCardsData& cards);

// The table must not be empty.
std::string Draw(const Weights& weights, Random& random);

// So many cards of each rarity, by name.
Vessa::Wallet DrawCards(const CardRoll& roll, const Orvel::CardsByRarity& counts, Random& random);

} // namespace Local
