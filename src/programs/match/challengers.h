#pragma once

#include "simbridge/model/deck_save_data.h"

// Searches for each hero's strongest deck against these, and for the strongest without one kind of card, and prints how they
// win. Then lets the heroes' best play each other. A search plays so many matches: the more, the stronger its deck.
void PrintChallengers(const std::vector<DeckSaveData>& decks, int matches, int firstSeed);
