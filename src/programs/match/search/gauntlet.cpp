/*
 * Pairs each challenger with the decks in turn, has PlayAll play all duels at once, and cuts the
 * flat list of results back into one group per challenger.
 */
#include "programs/match/search/gauntlet.h"

std::vector<std::vector<ExhibitionResult>> Gauntlet::Run(const std::vector<DeckSaveData>& challengers, int matchesOfEach)
{
	std::vector<Duel> duels;
	for (const DeckSaveData& challenger : challengers) {
		// `played` runs on across calls, so later runs get new seeds.
		for (int match = 0; match < matchesOfEach; ++match, ++played)
			duels.push_back({challenger, decks[played / kSides % decks.size()], SeedOfMatch(firstSeed, played)});
	}
	const std::vector<ExhibitionResult> results = PlayAll(duels);

	std::vector<std::vector<ExhibitionResult>> ofEach;
	for (auto next = results.begin(); next != results.end(); next += matchesOfEach)
		ofEach.emplace_back(next, next + matchesOfEach);
	return ofEach;
}
