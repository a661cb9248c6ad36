#pragma once

#include "menus/common/open_records.h"

// What the lobby is opened with. The record's class, not its game type, decides how the match is found. The bases and the
// tutorial's record, which the title needs too, are in open_records.h.

struct GameState;
struct RankedSeasonEvent;

// Against another player, who is searched for.

struct RankedLobbyMenuData : LobbyMenuData {
	using LobbyMenuData::LobbyMenuData;
};

struct RankedSeasonLobbyMenuData : LobbyMenuData {
	RankedSeasonLobbyMenuData(SimBridge::PlayerInfo playerOne, std::shared_ptr<const RankedSeasonEvent> event, GameInfo gameInfo)
		: LobbyMenuData(std::move(playerOne), std::move(gameInfo)), rankedSeasonEvent(std::move(event))
	{}

	std::shared_ptr<const RankedSeasonEvent> rankedSeasonEvent;
};

// Against a friend, who is given a code.

struct CreatePrivateLobbyMenuData : LobbyMenuData {
	using LobbyMenuData::LobbyMenuData;
};

struct JoinPrivateLobbyMenuData : LobbyMenuData {
	JoinPrivateLobbyMenuData(SimBridge::PlayerInfo playerOne, std::string matchCode, GameInfo gameInfo)
		: LobbyMenuData(std::move(playerOne), std::move(gameInfo)), matchCode(std::move(matchCode))
	{}

	std::string matchCode;
};

// Against an AI that a game server supplies.

struct FakeRankedDuelLobbyMenuData : LobbyMenuData {
	using LobbyMenuData::LobbyMenuData;
};

struct AdventureLobbyMenuData : LobbyMenuData {
	using LobbyMenuData::LobbyMenuData;
};

struct DailyChallengeLobbyMenuData : LobbyMenuData {
	using LobbyMenuData::LobbyMenuData;
};

struct BossBattleLobbyMenuData : TwoPlayerLobbyMenuData {
	using TwoPlayerLobbyMenuData::TwoPlayerLobbyMenuData;

	// Plays it in this process instead, for no score.
	bool localGame = false;

	// Chooses among the boss's pictures; the first is 0.
	int bossStage = 0;
};

// Against an AI in this process.

struct TrainingLobbyMenuData : TwoPlayerLobbyMenuData {
	using TwoPlayerLobbyMenuData::TwoPlayerLobbyMenuData;
};

struct OfflineAdventureLobbyMenuData : TwoPlayerLobbyMenuData {
	using TwoPlayerLobbyMenuData::TwoPlayerLobbyMenuData;
};

struct OfflineTutorialLobbyMenuData : TutorialLobbyMenuData {
	using TutorialLobbyMenuData::TutorialLobbyMenuData;
};

// A stored board to go on from. The lobby refuses it.
struct SaveGameLobbyMenuData : TwoPlayerLobbyMenuData {
	SaveGameLobbyMenuData(SimBridge::PlayerInfo playerOne, SimBridge::PlayerInfo playerTwo, GameInfo gameInfo,
		std::shared_ptr<const GameState> gameState)
		: TwoPlayerLobbyMenuData(std::move(playerOne), std::move(playerTwo), std::move(gameInfo)), gameState(std::move(gameState))
	{}

	std::shared_ptr<const GameState> gameState;
};

// The signed-in player with a copy of one of their decks, wearing its cosmetics and then their own. Vetoes choose the map.
SimBridge::PlayerInfo PlayerWithDeck(const DeckSaveData& deck);
