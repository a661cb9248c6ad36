#pragma once

#include "simbridge/model/deck_save_data.h"

// A deck as the save holds it: by names, so that it outlives a change of the cards. Reading logs and drops a card that does not
// exist, and keeps the copies within the limit. A match gets a copy of the plain deck.
struct SavedDeck : DeckSaveData {
	static constexpr const char* kNoId = "00000000-0000-0000-0000-000000000000";

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;
};

// Copies of cards in the form that a save holds them.
using CardsByName = OrderedMap<std::string, std::optional<int>>;

CardsByName NameCards(const OrderedMap<CardId, int>& cards);

// No count exceeds a deck's limit. A name that is no card is dropped, and logged with the place given.
OrderedMap<CardId, int> ParseCards(const CardsByName& named, std::string_view place);
