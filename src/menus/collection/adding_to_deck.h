#pragma once

#include <string_view>

class ZuvPlayer;
struct CardData;
struct DeckSaveData;

// The key of a text that tells why the deck cannot take another copy of the card. Empty when it can: a deck may grow too large.
std::string_view ReasonAgainstAdding(const DeckSaveData& deck, const CardData& card, const ZuvPlayer& player);
