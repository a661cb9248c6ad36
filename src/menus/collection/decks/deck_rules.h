#pragma once

#include "data/card_enums.h"
#include "simbridge/model/deck_save_data.h"

class ZuvPlayer;

// What a deck amounts to, and how many there may be. What may go into one is in adding_to_deck.h.
namespace DeckRules {

// Whoever has at most one complete deck keeps it, and the last deck stays in any case.
bool CanDelete(const ZuvPlayer& player, const DeckSaveData& deck);

// Without a slot in the wallet there is no room.
bool HasFreeSlot(const ZuvPlayer& player);

// Missing copies, or those too many as a negative number.
int MissingCards(const DeckSaveData& deck);

// Copies that cost up to 2, 5, 8 and 11 gold, and those that cost more.
std::array<int, 5> CostGroups(const DeckSaveData& deck);

int CopiesOf(const DeckSaveData& deck, CardType type);

} // namespace DeckRules
