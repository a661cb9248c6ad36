#pragma once

#include "data/card_id.h"
#include "support/match/test_match.h"

// The bare records with decks of three cards, for tests of what goes on around a match.
struct SmallDecks {
	// A set-up that passes the check of decks.
	static SimBridge::PlayerInfo Person(std::string vessaId)
	{
		SimBridge::PlayerInfo setup = SetupOf(std::move(vessaId), HeroId::Harrow, {{CardId::Puffling, 3}});
		setup.deck.cardBackId = CosmeticId::CardBackDefault;
		return setup;
	}

	const GameData data{
		R"({"Rules": {"kind": "DeckData", "deckSize": 3}, "Pier": {"kind": "Map", "uniqueId": 5}})", BareRecords()};
};
