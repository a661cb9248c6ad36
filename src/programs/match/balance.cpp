/*
 * Plays AI matches between decks in a fixed rotation and prints each deck's share of wins and the
 * length of the matches. PrintBalance derives the seats from the match number alone, so it can
 * work them out again when it feeds the results to the Tally. Matches of each deck against itself
 * follow, which fill just the rounds column. The Tally needs one such entry for each deck, in the
 * order of the decks, before PrintWins.
 */
#include "programs/match/balance.h"

#include "programs/match/search/match_batch.h"
#include "programs/match/search/match_results.h"

#include <algorithm>
#include <fmt/core.h>

namespace {

std::string LabelOf(const DeckSaveData& deck)
{
	return fmt::format("{} ({})", deck.deckName, ToString(deck.heroId));
}

// The results so far. A draw counts as a match that neither deck won.
class Tally {
public:
	explicit Tally(size_t decks) : overall(decks), against(decks, std::vector<MatchShare>(decks)) {}

	void Add(size_t first, size_t second, const ExhibitionResult& match)
	{
		// Each match is counted once from either side; a draw adds a match without a win to both.
		CountFor(first, second, match.winner == EndMatchWinner::Player0);
		CountFor(second, first, match.winner == EndMatchWinner::Player1);
		results.push_back(match);
	}

	void AddMirror(const std::vector<ExhibitionResult>& matches) { roundsAgainstItself.push_back(MiddleOfRounds(matches)); }

	void PrintWins(const std::vector<DeckSaveData>& decks) const
	{
		fmt::print("   {:<34}{:>9}{:>9}", "deck", "wins", "rounds");
		for (size_t rival = 0; rival < decks.size(); ++rival)
			fmt::print("{:>7}", fmt::format("vs {}", rival + 1));
		for (size_t deck = 0; deck < decks.size(); ++deck) {
			fmt::print(
				"\n{:<3}{:<34}{:>9}{:>9}", deck + 1, LabelOf(decks[deck]), overall[deck].Text(), roundsAgainstItself[deck]);
			for (const MatchShare& share : against[deck])
				fmt::print("{:>7}", share.Text());
		}
		fmt::print("\n\n");
	}

	void PrintEnds() const
	{
		const auto isDraw = [](const ExhibitionResult& match) { return match.winner == EndMatchWinner::Draw; };
		fmt::print("first seat wins {}, draws {}, decks run out {}\n", ShareOf(results, IsWon).Text(),
			ShareOf(results, isDraw).Text(), ShareOf(results, &ExhibitionResult::wasDeckOut).Text());
		fmt::print("rounds: {} in the middle, {} take more than {}. The column shows each deck against itself\n",
			MiddleOfRounds(results), ShareOf(results, IsTooLong).Text(), kMostRoundsWanted);
	}

private:
	void CountFor(size_t deck, size_t rival, bool won)
	{
		overall[deck].Count(won);
		against[deck][rival].Count(won);
	}

	std::vector<MatchShare> overall;
	std::vector<std::vector<MatchShare>> against;
	std::vector<int> roundsAgainstItself;
	std::vector<ExhibitionResult> results;
};

} // namespace

void PrintBalance(const std::vector<DeckSaveData>& decks, int matches, int firstSeed)
{
	// A single deck would make count - 1 zero, and seatsOf divides by it.
	if (decks.size() < 2 || matches < 1)
		throw std::invalid_argument("Balancing takes at least two decks and one match");

	const size_t count = decks.size();
	const auto seatsOf = [&](size_t match) {
		const size_t first = match % count;
		// The offset runs from 1 to count - 1, so no deck meets itself. With three decks, matches
		// 0 to 2 seat 0-1, 1-2, 2-0 and matches 3 to 5 seat 0-2, 1-0, 2-1; match 6 starts over.
		return std::pair(first, (first + 1 + match / count % (count - 1)) % count);
	};
	const std::vector<ExhibitionResult> results = PlayAll(matches, [&](int match) {
		const auto [first, second] = seatsOf(match);
		return ExhibitionMatch{SeedOfMatch(firstSeed, match), {decks[first], decks[second]}};
	});

	Tally tally(count);
	for (int match = 0; match < matches; ++match) {
		const auto [first, second] = seatsOf(match);
		tally.Add(first, second, results[match]);
	}
	// At least one, so that a short run fills the rounds column too: 100 matches among 5 decks
	// give 1 + 100 / 25 = 5.
	const int mirrors = 1 + matches / static_cast<int>(count * count);
	for (const DeckSaveData& deck : decks) {
		const auto mirror = [&](int match) { return ExhibitionMatch{SeedOfMatch(firstSeed, match), {deck, deck}}; };
		tally.AddMirror(PlayAll(mirrors, mirror));
	}
	tally.PrintWins(decks);
	tally.PrintEnds();
}
