/*
 * Searches for decks that beat the given ones and prints a table row for each as it is found. For
 * each hero among the decks, PrintChallengers runs one free search and one for each restriction,
 * then plays the found deck against the given decks and against the strong decks. The results of
 * the free searches are kept, and they play each other in PrintBalance at the end.
 */
#include "programs/match/challengers.h"

#include "data/all_data.h"
#include "programs/match/balance.h"
#include "programs/match/search/deck_search.h"
#include "programs/match/search/match_results.h"

#include <fmt/core.h>

namespace {

// One kind of card that a deck goes without, or none.
struct Restriction {
	std::string_view name;
	std::optional<CardType> without;
};

constexpr Restriction kRestrictions[] = {
	{"", {}},
	{"without Plimps", CardType::Plimp},
	{"without monkeys", CardType::Monkey},
	{"without powers", CardType::Power},
};

std::vector<DeckSaveData> OneOfEachHero(const std::vector<DeckSaveData>& decks)
{
	std::vector<DeckSaveData> chosen;
	for (const DeckSaveData& deck : decks) {
		// The first deck of a hero stands for it; later ones of the same hero are passed over.
		if (std::ranges::count(chosen, deck.heroId, &DeckSaveData::heroId) == 0)
			chosen.push_back(deck);
	}
	return chosen;
}

// As the records of decks have them.
std::string ListCards(const DeckSaveData& deck)
{
	std::string list;
	for (const auto& [card, copies] : deck.Cards)
		list += fmt::format("{}\"{}\": {}", list.empty() ? "" : ", ", ToString(card), copies);
	return list;
}

std::vector<DeckSaveData> StrongDecksOf(HeroId hero)
{
	std::vector<DeckSaveData> decks = MakeCopies(AllData::Get().strongDecksData.decks);
	std::erase_if(decks, [&](const DeckSaveData& deck) { return deck.heroId != hero; });
	return decks;
}

int CountShared(const DeckSaveData& deck, const DeckSaveData& other)
{
	int shared = 0;
	for (const auto& [card, copies] : deck.Cards) {
		// Only copies that both decks hold count: three in one and two in the other make two.
		if (const int* others = other.Cards.Find(card))
			shared += std::min(copies, *others);
	}
	return shared;
}

void PrintShared(const std::vector<DeckSaveData>& decks)
{
	fmt::print("\nCards that they share\n");
	for (size_t deck = 0; deck < decks.size(); ++deck) {
		fmt::print("{:<3}{:<52}", deck + 1, ToString(decks[deck].heroId));
		for (const DeckSaveData& other : decks)
			fmt::print("{:>7}", CountShared(decks[deck], other));
		fmt::print("\n");
	}
}

void PrintFound(const DeckSaveData& deck, std::string_view restriction, const std::vector<ExhibitionResult>& results,
	const std::vector<ExhibitionResult>& againstStrongDecks)
{
	fmt::print("{:<18}{:<17}{:>8}{:>11}{:>15}{:>8}{:>9}   {}\n", ToString(deck.heroId), restriction,
		ShareOf(results, IsWon).Text(), ShareOf(againstStrongDecks, IsWon).Text(), ShareOf(results, IsWonByEmptyDeck).Text(),
		MiddleOfRounds(results), ShareOf(results, IsTooLong).Text(), ListCards(deck));
	// A search can take long, so each row is pushed out at once even when the output is buffered.
	std::fflush(stdout);
}

} // namespace

void PrintChallengers(const std::vector<DeckSaveData>& decks, int matches, int firstSeed)
{
	// A fiftieth of the matches, but at least one: 1000 give 20, and 30 give 1 instead of 0.
	const int sample = std::max(1, matches / 50);
	Gauntlet gauntlet(decks, firstSeed);
	Gauntlet strongDecks(MakeCopies(AllData::Get().strongDecksData.decks), firstSeed);
	Random random(firstSeed);
	std::vector<DeckSaveData> best;

	fmt::print("\nThe strongest decks that a search finds against these\n"
			   "Wanted: about 85% wins, and at most 68% against the strong decks, or half without one kind of card;\n"
			   "few wins because the other deck is empty; at most 5% of the matches over {} rounds\n"
			   "{:<35}{:>8}{:>11}{:>15}{:>8}{:>9}\n",
		kMostRoundsWanted, "", "wins", "vs strong", "by empty deck", "rounds", fmt::format("over {}", kMostRoundsWanted));
	for (const DeckSaveData& ofHero : OneOfEachHero(decks)) {
		for (const auto& [name, without] : kRestrictions) {
			DeckBuilder builder(ofHero, without, random);
			// The free search gets all the matches and the hero's strong decks besides; a
			// restricted one gets a third, 100 of 300.
			const DeckSaveData found = without ? FindBestDeck(gauntlet, builder, matches / 3)
											   : FindBestDeck(gauntlet, builder, matches, StrongDecksOf(ofHero.heroId));
			// One deck goes in, so its results are the first entry.
			PrintFound(found, name, gauntlet.Run({found}, sample)[0], strongDecks.Run({found}, sample)[0]);
			if (!without)
				best.push_back(found);
		}
	}

	fmt::print("\nThe best of each hero against each other. Wanted: 40 to 60% wins each, and fewer than 15 cards shared\n");
	for (DeckSaveData& deck : best)
		deck.deckName = "Best found";
	// PrintBalance throws for fewer than two decks, so the given decks must cover at least two
	// heroes.
	PrintBalance(best, std::max(1, matches / 4), firstSeed);
	PrintShared(best);
}
