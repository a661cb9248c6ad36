/*
 * Tests the reasons against another copy one after the other, and the first that applies supplies
 * the key.
 */
#include "menus/collection/adding_to_deck.h"

#include "data/all_data.h"
#include "user/zuv_player.h"

std::string_view ReasonAgainstAdding(const DeckSaveData& deck, const CardData& card, const ZuvPlayer& player)
{
	const int owned = player.GetCardCount(card.DataId);
	const int* copies = deck.Cards.Find(card.DataId);
	if (owned == 0)
		return "Deck.Full.NotOwned";
	if (!copies)
		return "";
	if (card.MaxOwneable() == 1 && *copies > 0)
		return "Deck.Full.Unique";
	if (*copies >= AllData::Get().deckData.individualCardLimit)
		return "Deck.Full.Limit";
	// With 2 copies owned and 2 in the deck, none is left to add.
	return *copies >= owned ? "Deck.Full.AllIn" : "";
}
