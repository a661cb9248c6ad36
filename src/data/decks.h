#pragma once

// Deck rules and premade decks. "simbridge/model/premade_setups.h" turns one into a deck for a match.

#include "data/cosmetics.h"
#include "data/stat_type.h"

// The copies of one card in a premade deck.
struct StarterCardData {
	CardId cardId = {};
	int cardCount = 0;

	FIELDS(cardId, cardCount)
};

// The cards of a premade deck, written as {"Puffling": 3, "Lookout": 2}.
struct StarterCards : std::vector<StarterCardData> {
	using vector::vector;

	int Total() const;

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;
};

// A deck that the content brings along.
struct StarterDeckData {
	std::string deckName;
	HeroId heroId = HeroId::None;
	StarterCards cards;

	FIELDS(deckName, heroId, cards)
};

// What makes a deck valid.
struct DeckData : DataAsset {
	int deckSize = 0;
	int individualCardLimit = 0;
	int monkeyCardMinimumLimit = 0;
	int plimpCardMinimumLimit = 0;
	std::vector<StarterDeckData> defaultDecks;

	FIELDS(deckSize, individualCardLimit, monkeyCardMinimumLimit, plimpCardMinimumLimit, defaultDecks)
};

// The decks of a new player. Harrow's also stands in for a deck that is not valid.
struct StartingData : DataAsset {
	StarterDeckData harrowStarterDeck;
	StarterDeckData pyrelStarterDeck;

	FIELDS(harrowStarterDeck, pyrelStarterDeck)
};

// The decks that the AI brings to a duel with a newcomer.
struct AITutorialDeckData : DataAsset {
	std::vector<StarterDeckData> decks;

	FIELDS(decks)
};

// The decks with which the AI meets whoever beats it with the others.
struct StrongDecksData : DataAsset {
	std::vector<StarterDeckData> decks;

	FIELDS(decks)
};

// A deck of the battleground, with the look of whoever plays it.
struct LancersBattlegroundDeckData : Numbered<int32_t> {
	std::string deckName;
	const CardBackCosmeticObject* deckCosmetics = nullptr;
	HeroId heroId = HeroId::None;
	StarterCards cards;
	const NameCosmeticObject* nameCosmetic = nullptr;
	const PortraitCosmeticObject* potraitCosmetic = nullptr;
	const OverlayCosmeticObject* overlayCosmetic = nullptr;

	FIELDS_WITH_BASE(Numbered, deckName, deckCosmetics, heroId, cards, nameCosmetic, potraitCosmetic, overlayCosmetic)
};

// A battleground deck that a player can start a run with, once a statistic has reached a count.
struct PlayableDeckData : LancersBattlegroundDeckData {
	bool DeckIsUnlocked() const;
	int GetProgress() const;

	// Set by the player's profile for as long as somebody is signed in; until then every count is 0.
	static inline std::function<int64_t(StatType)> playerStat;

	bool free = false;
	StatType statRequired = StatType::Unkown;
	std::string statExtra;
	int statRequiredAmount = 0;
	std::string unlockRequirementLocs;
	std::string rewardBankId;

	FIELDS_WITH_BASE(
		LancersBattlegroundDeckData, free, statRequired, statExtra, statRequiredAmount, unlockRequirementLocs, rewardBankId)
};
