#pragma once

#include "simbridge/model/deck_save_data.h"

// Searches for each hero's strongest deck against these, and for the strongest without one kind of card, and prints how they
// win. Then lets the heroes' best play each other. The search for a hero plays so many matches, and those without a kind a third
// of that each: the more, the stronger their decks.
void PrintChallengers(const std::vector<DeckSaveData>& decks, int matches, int firstSeed);
