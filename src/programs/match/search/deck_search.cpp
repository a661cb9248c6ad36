#include "programs/match/search/deck_search.h"

#include "programs/match/search/match_results.h"

namespace {

// The steps of a search play the same number of matches each: the batches of all kinds of decks, a play-off, and then a batch
// and a play-off for each refinement.
constexpr int kBroadBatches = 8;
constexpr int kRefinements = 10;
constexpr int kSteps = kBroadBatches + 1 + 2 * kRefinements;

// How keen the builder is. Trying out takes chances, a play-off only the best ideas.
constexpr int kFirstKeenness = 60;
constexpr int kKeennessPerBatch = 30;
constexpr int kKeennessNearby = 80;
constexpr int kKeennessOfCandidates = 300;

constexpr int kMostCandidates = 54;
constexpr int kMatchesOfACandidate = 60;

class Search {
public:
	Search(Gauntlet& gauntlet, int matches)
		: gauntlet(gauntlet), matches(matches), candidates(std::clamp(matches / kMatchesOfACandidate, 1, kMostCandidates))
	{}

	// Learns what cards are worth from many decks that play once.
	template <class Build>
	void TryOut(Build build)
	{
		std::vector<DeckSaveData> decks;
		std::generate_n(std::back_inserter(decks), matches, build);
		std::vector<bool> wins;
		for (const std::vector<ExhibitionResult>& results : gauntlet.Run(decks, 1))
			wins.push_back(IsWon(results[0]));
		worths.Learn(decks, wins);
	}

	// Lets candidates play, then the better third of them, and so on until one is left.
	template <class Build>
	DeckSaveData PlayOff(std::vector<DeckSaveData> decks, Build build)
	{
		std::generate_n(std::back_inserter(decks), candidates - std::ssize(decks), build);
		while (decks.size() > 1)
			decks = BetterThird(decks);
		return decks[0];
	}

	CardWorths worths;

private:
	std::vector<DeckSaveData> BetterThird(const std::vector<DeckSaveData>& decks)
	{
		constexpr int kRounds = 4;
		const auto results = gauntlet.Run(decks, std::max(1, matches / kRounds / static_cast<int>(decks.size())));
		std::multimap<int, const DeckSaveData*, std::greater<>> byWins;
		for (size_t deck = 0; deck < decks.size(); ++deck)
			byWins.emplace(ShareOf(results[deck], IsWon).count, &decks[deck]);

		std::vector<DeckSaveData> better;
		for (const auto& [wins, deck] : byWins) {
			if (better.size() * 3 < decks.size())
				better.push_back(*deck);
		}
		return better;
	}

	Gauntlet& gauntlet;
	const int matches;
	const int candidates;
};

} // namespace

DeckSaveData FindBestDeck(Gauntlet& gauntlet, DeckBuilder& builder, int matches, std::vector<DeckSaveData> known)
{
	Search search(gauntlet, matches / kSteps);
	for (int batch = 0; batch < kBroadBatches; ++batch)
		search.TryOut([&] { return builder.Build(search.worths, kFirstKeenness + kKeennessPerBatch * batch); });
	DeckSaveData best = search.PlayOff(std::move(known), [&] { return builder.Build(search.worths, kKeennessOfCandidates); });
	for (int refinement = 0; refinement < kRefinements; ++refinement) {
		search.TryOut([&] { return builder.Vary(best, search.worths, kKeennessNearby); });
		best = search.PlayOff({best}, [&] { return builder.Vary(best, search.worths, kKeennessOfCandidates); });
	}
	return best;
}
