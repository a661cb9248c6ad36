#include "programs/match/balance.h"

#include "local_services/host/exhibition_match.h"

#include <algorithm>
#include <fmt/core.h>

namespace {

constexpr int kFewestRoundsWanted = 8;
constexpr int kMostRoundsWanted = 20;

std::string LabelOf(const DeckSaveData& deck)
{
	return fmt::format("{} ({})", deck.deckName, ToString(deck.heroId));
}

int MiddleOf(std::vector<int> numbers)
{
	const auto middle = numbers.begin() + std::ssize(numbers) / 2;
	std::ranges::nth_element(numbers, middle);
	return *middle;
}

struct Score {
	void Count(bool won)
	{
		++played;
		wins += won;
	}
	std::string Text() const { return played ? fmt::format("{:.1f}%", 100.0 * wins / played) : "-"; }

	int wins = 0;
	int played = 0;
};

// The results so far. A draw counts as a match that neither deck won.
class Tally {
public:
	explicit Tally(size_t decks) : overall(decks), against(decks, std::vector<Score>(decks)), roundsAgainstItself(decks) {}

	void Add(size_t first, size_t second, const MatchTranscript& match)
	{
		const EndMatchEvent& end = match.End();
		CountFor(first, second, end.endMatchWinner == EndMatchWinner::Player0);
		CountFor(second, first, end.endMatchWinner == EndMatchWinner::Player1);
		firstSeat.Count(end.endMatchWinner == EndMatchWinner::Player0);
		draws.Count(end.endMatchWinner == EndMatchWinner::Draw);
		deckOuts.Count(end.wasDeckOut);
		rounds.push_back(match.Rounds());
		wantedLength.Count(rounds.back() >= kFewestRoundsWanted && rounds.back() <= kMostRoundsWanted);
	}

	void AddMirror(size_t deck, const MatchTranscript& match) { roundsAgainstItself[deck].push_back(match.Rounds()); }

	void PrintWins(const std::vector<DeckSaveData>& decks) const
	{
		fmt::print("   {:<34}{:>9}{:>9}", "deck", "wins", "rounds");
		for (size_t rival = 0; rival < decks.size(); ++rival)
			fmt::print("{:>7}", fmt::format("vs {}", rival + 1));
		for (size_t deck = 0; deck < decks.size(); ++deck) {
			fmt::print("\n{:<3}{:<34}{:>9}{:>9}", deck + 1, LabelOf(decks[deck]), overall[deck].Text(),
				MiddleOf(roundsAgainstItself[deck]));
			for (const Score& score : against[deck])
				fmt::print("{:>7}", score.Text());
		}
		fmt::print("\n\nfirst seat wins {}, draws {}, decks run out {}\n", firstSeat.Text(), draws.Text(), deckOuts.Text());
	}

	void PrintRounds() const
	{
		const auto [fewest, most] = std::ranges::minmax(rounds);
		fmt::print("rounds: {} in the middle, from {} to {}; {} take {} to {}. The column shows each deck against itself\n",
			MiddleOf(rounds), fewest, most, wantedLength.Text(), kFewestRoundsWanted, kMostRoundsWanted);
	}

private:
	void CountFor(size_t deck, size_t rival, bool won)
	{
		overall[deck].Count(won);
		against[deck][rival].Count(won);
	}

	std::vector<Score> overall;
	std::vector<std::vector<Score>> against;
	Score firstSeat, draws, deckOuts, wantedLength;
	std::vector<int> rounds;
	std::vector<std::vector<int>> roundsAgainstItself;
};

} // namespace

void PrintBalance(const std::vector<DeckSaveData>& decks, int matches, int firstSeed)
{
	if (decks.size() < 2 || matches < 1)
		throw std::invalid_argument("Balancing takes at least two decks and one match");

	Tally tally(decks.size());
	for (int match = 0; match < matches; ++match) {
		const size_t first = match % decks.size();
		const size_t second = (first + 1 + match / decks.size() % (decks.size() - 1)) % decks.size();
		const auto seed = static_cast<int>(int64_t{firstSeed} + match);
		tally.Add(first, second, ExhibitionMatch{seed, {decks[first], decks[second]}}.PlayInProcess());
	}
	for (size_t deck = 0; deck < decks.size(); ++deck) {
		for (size_t match = 0; match <= matches / (decks.size() * decks.size()); ++match)
			tally.AddMirror(
				deck, ExhibitionMatch{firstSeed + static_cast<int>(match), {decks[deck], decks[deck]}}.PlayInProcess());
	}
	tally.PrintWins(decks);
	tally.PrintRounds();
}
