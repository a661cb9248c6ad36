#include "programs/match/challengers.h"

#include "common/random/random.h"
#include "data/all_data.h"
#include "local_services/host/exhibition_match.h"

#include <fmt/core.h>
#include <map>
#include <numeric>

namespace {

constexpr int kCopies = 3;
constexpr int kCardsOfOneKind = 10;

// A deck with cards swapped plays on for as long as it keeps up with the best.
constexpr int kMatchesOfATrial[] = {40, 120, 440, 1000};

// Thirty common cards, three each of ten that lie evenly between the cheapest and the dearest.
DeckSaveData DeckOfOneKind(DeckSaveData deck, CardType type)
{
	std::multimap<int, CardId> byCost;
	for (const CardData* card : AllData::Get().allCardsData.allCards) {
		const bool isForAll = card->availableToPlayer && card->specificToHero.empty();
		if (isForAll && card->Type() == type && card->cardRarity == Rarity::Common)
			byCost.emplace(card->StartingValue(VariableId::CostToPlayCard), card->DataId);
	}
	deck.Cards.clear();
	for (int pick = 0; pick < kCardsOfOneKind; ++pick)
		deck.Cards[std::next(byCost.begin(), pick * (std::ssize(byCost) - 1) / (kCardsOfOneKind - 1))->second] = kCopies;
	return deck;
}

// Takes out one to three copies of a card for as many of another.
void SwapCards(DeckSaveData& deck, Random& random)
{
	const auto& cards = AllData::Get().allCardsData.allCards;
	const CardData* added = nullptr;
	while (!added || !added->availableToPlayer || !added->IsUsableBy(deck.heroId) || deck.Cards.contains(added->DataId))
		added = cards[random.Next(static_cast<int>(cards.size()))];

	auto& [removed, left] = *std::next(deck.Cards.begin(), random.Next(static_cast<int>(deck.Cards.size())));
	const int copies = std::min({1 + random.Next(kCopies), left, added->MaxOwneable()});
	left -= copies;
	if (left == 0)
		deck.Cards.erase(CardId{removed});
	deck.Cards[added->DataId] = copies;
}

class Challenge {
public:
	Challenge(const std::vector<DeckSaveData>& decks, int firstSeed) : decks(decks), random(firstSeed), firstSeed(firstSeed) {}

	// The share of the matches that the challenger wins.
	double WinsOf(const DeckSaveData& challenger, int matches)
	{
		return static_cast<double>(CountWins(challenger, matches)) / std::max(matches, 1);
	}

	// Swaps cards, and keeps what wins more often.
	DeckSaveData Improve(DeckSaveData best, int matches)
	{
		constexpr int kFullTrial = std::accumulate(std::begin(kMatchesOfATrial), std::end(kMatchesOfATrial), 0);
		const int end = played + matches;
		double share = WinsOf(best, std::min(matches, kFullTrial));
		while (played + kFullTrial <= end) {
			DeckSaveData trial = best;
			for (int swaps = 1 + random.Next(2); swaps > 0; --swaps)
				SwapCards(trial, random);
			const int start = played;
			int wins = 0;
			const bool isBetter = std::ranges::all_of(kMatchesOfATrial, [&](int more) {
				wins += CountWins(trial, more);
				return wins + 1 >= share * (played - start);
			});
			if (!isBetter)
				continue;
			// It was chosen for good luck, too, which only matches of its own leave out.
			best = std::move(trial);
			share = WinsOf(best, kFullTrial);
		}
		return best;
	}

private:
	// Against each deck in turn and in both seats.
	int CountWins(const DeckSaveData& challenger, int matches)
	{
		int wins = 0;
		for (const int end = played + matches; played < end; ++played) {
			const DeckSaveData& deck = decks[played / kSides % decks.size()];
			const bool isFirst = played % kSides == 0;
			const ZuvCollection<DeckSaveData> seats{isFirst ? challenger : deck, isFirst ? deck : challenger};
			const auto seed = static_cast<int>(int64_t{firstSeed} + played);
			const EndMatchWinner winner = ExhibitionMatch{seed, seats}.PlayInProcess().End().endMatchWinner;
			wins += winner == (isFirst ? EndMatchWinner::Player0 : EndMatchWinner::Player1);
		}
		return wins;
	}

	const std::vector<DeckSaveData>& decks;
	Random random;
	int firstSeed;
	int played = 0;
};

// As in "+2 Sundog -1 PinPrick -1 Gustling".
std::string Changes(const DeckSaveData& before, const DeckSaveData& after)
{
	const auto listMore = [](char sign, const DeckSaveData& deck, const DeckSaveData& other) {
		std::string list;
		for (const auto& [card, copies] : deck.Cards) {
			const int* others = other.Cards.Find(card);
			if (const int more = copies - (others ? *others : 0); more > 0)
				list += fmt::format(" {}{} {}", sign, more, ToString(card));
		}
		return list;
	};
	return listMore('+', after, before) + listMore('-', before, after);
}

} // namespace

void PrintChallengers(const std::vector<DeckSaveData>& decks, int matches, int firstSeed)
{
	Challenge challenge(decks, firstSeed);
	const int share = std::max(1, matches / static_cast<int>(decks.size()));
	const int sample = std::max(1, share / 10);

	fmt::print("\nWins against these decks\n  {:<20}{:>12}{:>12}{:>12}{:>12}   which is this deck with\n", "with", "all Plimps",
		"all monkeys", "all powers", "best found");
	for (const DeckSaveData& deck : decks) {
		fmt::print("  {:<20}", deck.deckName);
		for (const CardType type : {CardType::Plimp, CardType::Monkey, CardType::Power})
			fmt::print("{:>10.1f} %", 100 * challenge.WinsOf(DeckOfOneKind(deck, type), sample));
		const DeckSaveData found = challenge.Improve(deck, share);
		fmt::print("{:>10.1f} %  {}\n", 100 * challenge.WinsOf(found, sample), Changes(deck, found));
	}
}
