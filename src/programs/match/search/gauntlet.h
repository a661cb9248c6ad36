#pragma once

#include "programs/match/search/match_batch.h"

// Lets challengers play against the same decks, in turn and in both seats, each match with the next seed.
class Gauntlet {
public:
	Gauntlet(std::vector<DeckSaveData> decks, int firstSeed) : decks(std::move(decks)), firstSeed(firstSeed) {}

	// The results of each challenger's matches, in which it is Player0.
	std::vector<std::vector<ExhibitionResult>> Run(const std::vector<DeckSaveData>& challengers, int matchesOfEach);

private:
	const std::vector<DeckSaveData> decks;
	const int firstSeed;
	int played = 0;
};
