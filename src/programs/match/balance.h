#pragma once

#include "simbridge/model/deck_save_data.h"

// Plays AI matches between all pairs of different decks in turn, each pair in both seats and each match with the
// next seed, and prints how often each deck won and how long the matches took.
void PrintBalance(const std::vector<DeckSaveData>& decks, int matches, int firstSeed);
