#include "programs/match/worth.h"

#include "common/random/random.h"
#include "data/all_data.h"
#include "programs/match/search/match_batch.h"
#include "programs/match/search/match_results.h"

#include <fmt/core.h>
#include <map>

namespace {

int CostOf(const CardData& card)
{
	return card.StartingValue(VariableId::CostToPlayCard);
}

// The deck must hold the card. An entry that reaches zero is erased.
void TakeOut(DeckSaveData& deck, CardId card)
{
	if (--deck.Cards[card] == 0)
		deck.Cards.erase(card);
}

// A card of another kind is further away than any of the same kind.
int Distance(const CardData& one, const CardData& other)
{
	// Costs of 3 and 5 are 2 apart within a kind, but 102 across kinds.
	constexpr int kOtherKind = 100;
	return std::abs(CostOf(one) - CostOf(other)) + (one.Type() == other.Type() ? 0 : kOtherKind);
}

// Equal distances share a key, so counting the first key gives the number of ties to draw from.
// The map must not be empty.
CardId AnyOfTheNearest(const std::multimap<int, CardId>& byDistance, Random& random)
{
	const auto nearest = static_cast<int>(byDistance.count(byDistance.begin()->first));
	return std::next(byDistance.begin(), random.Next(nearest))->second;
}

// The card itself if the deck holds it, or else a copy that is most like it.
CardId ChoosePlace(const CardData& card, const DeckSaveData& deck, Random& random)
{
	std::multimap<int, CardId> byDistance;
	for (const auto& [id, copies] : deck.Cards) {
		// Each copy has an entry of its own, so a card held twice is twice as likely among ties.
		// The -1 sorts the card itself before all others.
		for (int copy = 0; copy < copies; ++copy)
			byDistance.emplace(id == card.DataId ? -1 : Distance(card, *AllData::Get().allCardsData.GetCardWithId(id)), id);
	}
	return AnyOfTheNearest(byDistance, random);
}

// Any other card of the kind and cost of what has left the deck.
CardId ChooseStandIn(const CardData& card, CardId removed, const DeckSaveData& deck, Random& random)
{
	const AllCardsData& cards = AllData::Get().allCardsData;
	std::multimap<int, CardId> byDistance;
	for (const CardData* other : cards.allCards) {
		const int* copies = deck.Cards.Find(other->DataId);
		const bool hasRoom = !copies || *copies < other->MaxOwneable();
		// The removed card is at distance 0 and has room again, so it may itself come back.
		if (other != &card && other->availableToPlayer && other->IsUsableBy(deck.heroId) && hasRoom)
			byDistance.emplace(Distance(*cards.GetCardWithId(removed), *other), other->DataId);
	}
	return AnyOfTheNearest(byDistance, random);
}

} // namespace

void PrintWorth(const std::vector<DeckSaveData>& decks, const CardData& card, int matches, int firstSeed)
{
	std::vector<DeckSaveData> usable;
	std::ranges::copy_if(
		decks, std::back_inserter(usable), [&](const DeckSaveData& deck) { return card.IsUsableBy(deck.heroId); });

	Random random(firstSeed);
	std::vector<Duel> duels;
	for (int match = 0; match < matches; ++match) {
		// Two matches in a row use the same deck; their seeds differ by one, so the card's side
		// sits first in one and second in the other.
		DeckSaveData with = usable.at(match / 2 % usable.size());
		DeckSaveData without = with;
		for (int copy = 0; copy < card.MaxOwneable(); ++copy) {
			const CardId removed = ChoosePlace(card, with, random);
			TakeOut(with, removed);
			TakeOut(without, removed);
			++without.Cards[ChooseStandIn(card, removed, without, random)];
		}
		// The deck's own copies of the card were taken out first, so none is left here and the
		// deck keeps its size.
		with.Cards[card.DataId] = card.MaxOwneable();

		duels.push_back({std::move(with), std::move(without), SeedOfMatch(firstSeed, match)});
	}

	std::vector<ExhibitionResult> results = PlayAll(duels);
	// Draws would otherwise count as losses of the card's side.
	std::erase_if(results, [](const ExhibitionResult& match) { return match.winner == EndMatchWinner::Draw; });
	fmt::print("{:<24}{:>8}\n", ToString(card.DataId), ShareOf(results, IsWon).Text());
	std::fflush(stdout);
}
