#pragma once

#include "data/cards.h"
#include "simbridge/model/deck_save_data.h"

// Prints how often a deck with all copies of a card beats the same deck without it. The decks are these; in the places of the
// copies most like the card, one side holds the card, and the other any cards of the same kinds and costs.
void PrintWorth(const std::vector<DeckSaveData>& decks, const CardData& card, int matches, int firstSeed);
