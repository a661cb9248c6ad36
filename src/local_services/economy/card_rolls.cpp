/*
 * Turns the cards that players can own into tables of weights, and draws from such tables. A card
 * roll has one table for each kind of draw, in which every rarity's share is split evenly among
 * its cards, so that a rarity with many cards is no likelier for it. Drawing several cards looks
 * up the table of each rarity and counts the names that come out.
 */
#include "local_services/economy/card_rolls.h"

#include "common/random/weighted_chance.h"
#include "data/cards.h"
#include "settings/remote/bank_catalogue.h"

namespace Local {
namespace {

using Orvel::ZuvCardRarity;

// The share of each rarity in a draw.
using Shares = std::vector<std::pair<Rarity, int32_t>>;

bool IsIn(CardSet set, const CardData& card)
{
	return card.availableToPlayer && (set == CardSet::None || card.cardSet == set);
}

std::vector<CardId> CardsOf(CardSet set, Rarity rarity, const AllCardsData& cards)
{
	std::vector<CardId> found;
	for (const CardData* card : cards.allCards) {
		if (IsIn(set, *card) && card->cardRarity == rarity)
			found.push_back(card->DataId);
	}
	return found;
}

Weights WeightsOf(CardSet set, const Shares& shares, const AllCardsData& cards)
{
	Weights weights;
	for (const auto& [rarity, share] : shares) {
		// Left out rather than entered with weight 0, so that a table without any possible card
		// stays empty and is noticed below.
		if (share <= 0)
			continue;
		const std::vector<CardId> alike = CardsOf(set, rarity, cards);
		// A share of 70 over 35 cards gives each a weight of 2.
		for (const CardId card : alike)
			weights[ToString(card)] = static_cast<float>(share) / alike.size();
	}
	// Only a wholly empty table falls back: a set with Rare cards but no Ultra Rare ones keeps its
	// own. The second call has no set, so it cannot repeat itself.
	return weights.empty() && set != CardSet::None ? WeightsOf(CardSet::None, shares, cards) : weights;
}

} // namespace

bool HasCards(CardSet set, const AllCardsData& cards)
{
	return std::ranges::any_of(cards.allCards, [set](const CardData* card) { return IsIn(set, *card); });
}

CardRoll CardRollOf(CardSet set, const std::vector<int32_t>& rareChances, const AllCardsData& cards)
{
	constexpr int32_t kAll = 100;
	// The list must hold at least three chances, or this throws.
	const Shares rare = {
		{Rarity::Rare, rareChances.at(0)}, {Rarity::SuperRare, rareChances.at(1)}, {Rarity::UltraRare, rareChances.at(2)}};
	return {{ZuvCardRarity::Common, WeightsOf(set, {{Rarity::Common, kAll}}, cards)},
		{ZuvCardRarity::UnCommon, WeightsOf(set, {{Rarity::UnCommon, kAll}}, cards)},
		{ZuvCardRarity::Rare, WeightsOf(set, rare, cards)}};
}

Weights CardProductsOf(Rarity rarity, const AllCardsData& cards)
{
	Weights weights;
	for (const CardId card : CardsOf(CardSet::None, rarity, cards))
		weights[ProductIds::Card(card)] = 1;
	return weights;
}

std::string Draw(const Weights& weights, Random& random)
{
	std::vector<WeightedChanceValue<std::string>> chances;
	for (const auto& [name, weight] : weights)
		chances.push_back({weight, name});
	return WeightedChance::Execute(random, chances);
}

Vessa::Wallet DrawCards(const CardRoll& roll, const Orvel::CardsByRarity& counts, Random& random)
{
	Vessa::Wallet cards;
	for (const auto& [rarity, count] : counts) {
		// Drawn cards stay in the table, so one may come several times. The roll needs a table for
		// each rarity whose count is above 0.
		for (int32_t drawn = 0; drawn < count; ++drawn)
			++cards[Draw(*roll.Find(rarity), random)];
	}
	return cards;
}

} // namespace Local
