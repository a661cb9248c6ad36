#pragma once

#include "simbridge/model/deck_save_data.h"

// Challenges the decks with decks of one kind of card, and with the best that a search finds for each of their heroes
// by swapping cards. Prints how often those win. The search plays that many matches in all: the more, the stronger.
void PrintChallengers(const std::vector<DeckSaveData>& decks, int matches, int firstSeed);
