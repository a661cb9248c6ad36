#pragma once

#include "data/ids.h"
#include "simbridge/model/wire_forms.h"

// A hero, three cosmetics and the copies of each card. Its id and its name stay on the player's device.
struct DeckSaveData {
	std::string deckUniqueId;
	std::string deckName;
	HeroId heroId = {};
	CosmeticId cardBackId = {};
	CosmeticId heroPlatformId = {};
	CosmeticId heroPetId = {};
	OrderedMap<CardId, int> Cards;

	bool HasValidHero() const;
	bool HasValidCardBack() const;
	bool HasValidHeroPlatform() const;
	bool HasValidHeroPet() const;
	int GetCardCount() const;

	// These add their checks to the field list: only cards that exist, and no more copies than a byte holds.
	void ReadBinary(BinaryReader& reader);
	void WriteBinary(BinaryWriter& writer) const;

	bool operator==(const DeckSaveData&) const = default;
	FIELDS(Unsent(deckUniqueId), Unsent(deckName), heroId, cardBackId, heroPlatformId, heroPetId, AsByte(ByteCount(Cards)))
};
