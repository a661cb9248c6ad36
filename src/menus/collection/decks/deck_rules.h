#pragma once

#include "data/card_enums.h"
#include "engine/core/task.h"
#include "simbridge/model/deck_save_data.h"

class ZuvPlayer;
struct CardData;

// What may go into a deck, and what a deck amounts to.
namespace DeckRules {

// Why a deck takes no further copy of a card. "Collection.Refused." and a member's name is the text that tells the player.
NAMED_ENUM(Refusal, uint8_t, None, NotOwned, AllIn, Unique, Limit);

// A deck may outgrow its size. It then only cannot be played.
Refusal RefusalOf(const ZuvPlayer& player, const DeckSaveData& deck, const CardData& card);

// Whoever has at most one complete deck keeps it, and the last deck stays in any case.
bool CanDelete(const ZuvPlayer& player, const DeckSaveData& deck);

// Without a slot in the wallet there is no room.
bool HasFreeSlot(const ZuvPlayer& player);

// Whether the bank sells this player one more slot.
Task<bool> CanBuySlot(std::shared_ptr<const ZuvPlayer> player);

// Missing copies, or those too many as a negative number.
int MissingCards(const DeckSaveData& deck);

// Copies that cost up to 2, 5, 8 and 11 gold, and those that cost more.
std::array<int, 5> CostGroups(const DeckSaveData& deck);

int CopiesOf(const DeckSaveData& deck, CardType type);

} // namespace DeckRules
