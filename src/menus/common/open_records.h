#pragma once

#include "common/records/cosmetic_id.h"
#include "data/ids.h"
#include "engine/core/ordered_map.h"
#include "menus/framework/menu.h"
#include "simbridge/model/player_info.h"

// What screens are opened with, apart from the screens, so that one can lead to another without knowing it.

namespace Collection {
struct CardQuery;
}

struct BossBattleEvent;
struct CosmeticObject;
struct RankedSeasonEvent;
struct StarterCampaignLevelStepData;

struct MainMenuData : MenuData {
	// Goes straight to the emotes of the profile, once.
	mutable bool assigningEmotes = false;

	// Goes to the avatars, once, with this one chosen.
	mutable const CosmeticObject* showAvatar = nullptr;
};

struct GameModesMenuData : MenuData {
	explicit GameModesMenuData(GameType gameType) : gameType(gameType) {}

	// Chooses the tab. The screen notes here what was opened last, so that the way back ends on its tab.
	mutable GameType gameType;

	// Asks for a friend's code on arrival, once.
	mutable bool joinPrivateGame = false;
};

// The rest of this family is in menus/lobby/lobby_records.h.
struct LobbyMenuData : MenuData {
	LobbyMenuData(SimBridge::PlayerInfo playerOne, GameInfo gameInfo)
		: playerOne(std::move(playerOne)), gameInfo(std::move(gameInfo))
	{}

	SimBridge::PlayerInfo playerOne;
	GameInfo gameInfo;
};

// For a match whose opponent is known beforehand.
struct TwoPlayerLobbyMenuData : LobbyMenuData {
	TwoPlayerLobbyMenuData(SimBridge::PlayerInfo playerOne, SimBridge::PlayerInfo playerTwo, GameInfo gameInfo)
		: LobbyMenuData(std::move(playerOne), std::move(gameInfo)), playerTwo(std::move(playerTwo))
	{}

	SimBridge::PlayerInfo playerTwo;
};

struct TutorialLobbyMenuData : TwoPlayerLobbyMenuData {
	using TwoPlayerLobbyMenuData::TwoPlayerLobbyMenuData;

	const StarterCampaignLevelStepData* tutorialStepData = nullptr;

	// -1 for no cutscene.
	int dialogueId = -1;
};

struct RankedMenuData : MenuData {
	explicit RankedMenuData(std::shared_ptr<const RankedSeasonEvent> event) : rankedSeasonEvent(std::move(event))
	{
		if (!rankedSeasonEvent)
			throw std::invalid_argument("rankedSeasonEvent");
	}

	std::shared_ptr<const RankedSeasonEvent> rankedSeasonEvent;
};

// For a campaign's screen, on the way back from one of its matches.
struct AdventureMenuData : MenuData {
	explicit AdventureMenuData(bool win) : win(win) {}

	bool win;
};

struct BossBattleMenuData : MenuData {
	explicit BossBattleMenuData(std::shared_ptr<const BossBattleEvent> event) : bossBattleEvent(std::move(event))
	{
		if (!bossBattleEvent)
			throw std::invalid_argument("bossBattleEvent");
	}

	std::shared_ptr<const BossBattleEvent> bossBattleEvent;
};

// The last has no section of its own, and shows the deals.
enum class StoreTab { BestDeals, DailyItems, Heroes, DuziviRudid };

struct StoreMenuData : MenuData {
	explicit StoreMenuData(StoreTab storeTab) : storeTab(storeTab) {}

	// Shows the shelf that sells it.
	explicit StoreMenuData(CosmeticId cosmetic) : storeTab(StoreTab::BestDeals), cosmetic(cosmetic) {}

	StoreTab storeTab;
	CosmeticId cosmetic = CosmeticId::NoCosmetic;
};

enum class CardCollectionTab { Cards, Decks, Heroes, CardPacks };

// The screen notes here what it shows, so that the way back ends there.
struct CardCollectionMenuData : MenuData {
	// Empty for none.
	mutable std::string showDeckId;
	mutable std::optional<CardId> showCardId;
	mutable HeroId showHeroId = HeroId::None;
	mutable CardCollectionTab selectedTab = CardCollectionTab::Cards;
	mutable std::shared_ptr<const Collection::CardQuery> cardSearch;
	mutable int cardPage = 1;

	// What the player had when all cards were last on show.
	mutable OrderedMap<CardId, int> shownCards;
	std::vector<CardId> bannedCards;
	mutable bool canShowDeckCreation = false;
	mutable bool isEditingDeck = false;

	// What the open deck was to wear, when it was looked for in the store.
	mutable CosmeticId showCosmeticId = CosmeticId::NoCosmetic;

	// For whoever comes only for a deck: once it is edited, the way leads back.
	bool leavesWithDeck = false;
};
