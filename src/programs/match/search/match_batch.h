#pragma once

#include "local_services/host/exhibition_match.h"

// Plays so many matches on all cores, and gives their results in order. They don't depend on the number of cores.
std::vector<ExhibitionResult> PlayAll(int matches, const std::function<ExhibitionMatch(int match)>& matchOf);

// A deck against a rival. Whether the seed is even says who sits first.
struct Duel {
	DeckSaveData deck;
	DeckSaveData rival;
	int seed = 0;
};

// In these results the deck is Player0, wherever it sat.
std::vector<ExhibitionResult> PlayAll(const std::vector<Duel>& duels);

// Seeds may run over the end of their range.
int SeedOfMatch(int firstSeed, int match);
