#pragma once

// The spine of a match: the phases before the first turn, the turns, and the end.

#include "simbridge/events/sim_event.h"
#include "simbridge/model/available_actions.h"
#include "simbridge/model/game_info.h"

NAMED_ENUM(EndMatchWinner, uint8_t, Player0, Player1, Draw);

// The experience that a match earned, for the player's account and for the hero played.
struct EndGameXp {
	int playerXp = 0;
	int heroXp = 0;

	static const EndGameXp EmptyEndGameXp;
	bool operator==(const EndGameXp&) const = default;
	FIELDS(playerXp, heroXp)
};

inline const EndGameXp EndGameXp::EmptyEndGameXp;

// A map is on offer. The counts are the vetoes that each player has left.
struct WaitingForMapConfirmationEvent {
	int playerOneMapVetoCount = 0;
	int playerTwoMapVetoCount = 0;
	int mapId = 0;
	int mapVetoMax = 0;
	bool allowVetos = false;

	static constexpr auto kType = SimEventType::WaitingForMapConfirmation;
	FIELDS(AsCheckedInt16(playerOneMapVetoCount), AsCheckedInt16(playerTwoMapVetoCount), AsCheckedInt16(mapId),
		AsCheckedInt16(mapVetoMax), allowVetos)
};

// The map is settled: the lobby hands over to the match screen.
struct MoveToInGameEvent {
	static constexpr auto kType = SimEventType::MoveToInGame;
};

// The map to play on, for fresh and restored matches alike.
struct LoadMapEvent {
	int activeMap = 0;

	static constexpr auto kType = SimEventType::LoadMap;
	FIELDS(activeMap)
};

// One player's hero as a match begins.
struct StartMatchPlayerValues {
	HeroId heroId = {};
	ObjectId heroUniqueId;
	std::vector<CosmeticId> activeCosmetics;
	VariableMap variables;

	FIELDS(heroId, heroUniqueId, activeCosmetics, variables)
};

// A fresh match begins.
struct StartMatchEvent {
	std::array<StartMatchPlayerValues, 2> playerStartingValues;
	int activeMap = 0;
	int firstPlayerIndex = 0;
	bool localMatch = false;
	bool stormDisabled = false;
	std::vector<StormInfo> stormIds;

	static constexpr auto kType = SimEventType::StartMatch;
	FIELDS(playerStartingValues, activeMap, Within(0, 1, firstPlayerIndex), localMatch, stormDisabled, stormIds)
};

// The player may swap cards of the opening hand.
struct WaitingForHandConfirmationEvent {
	int playerNumber = 0;
	int mulliganCount = 0;
	int mulliganMax = 0;
	bool hasConfirmed = false;

	static constexpr auto kType = SimEventType::WaitingForHandConfirmation;
	int SendToPlayerId() const { return playerNumber; }
	FIELDS(AsPlayer(playerNumber), mulliganCount, mulliganMax, hasConfirmed)
};

// The answer to one swap of the opening hand.
struct MulliganCardEvent {
	int playerNumber = 0;
	CardId cardDataId = {};
	int mulligansUsed = 0;
	int mulligansMax = 0;
	bool valid = false;

	static constexpr auto kType = SimEventType::MulliganCard;
	int SendToPlayerId() const { return playerNumber; }
	FIELDS(AsPlayer(playerNumber), cardDataId, mulligansUsed, mulligansMax, valid)
};

// Both hands are confirmed and the turns begin.
struct PlayersReadyEvent {
	static constexpr auto kType = SimEventType::PlayersReady;
};

// A player's turn begins.
struct StartTurnEvent {
	int playerNumber = 0;
	int currentRound = 0;

	static constexpr auto kType = SimEventType::StartTurn;
	FIELDS(AsPlayer(playerNumber), AsCheckedInt16(currentRound))
};

// What the player may do from now on.
struct UpdateActionsEvent {
	int playerNumber = 0;
	AvailableActions availableActions;

	static constexpr auto kType = SimEventType::UpdateActions;
	int SendToPlayerId() const { return playerNumber; }
	FIELDS(AsPlayer(playerNumber), availableActions)
};

// A turn ends, or the wish to end it was refused.
struct EndTurnEvent {
	int playerNumber = 0;
	bool actionDenied = false;

	static constexpr auto kType = SimEventType::EndTurn;
	FIELDS(AsPlayer(playerNumber), actionDenied)
};

// Asks both clients to confirm that they have shown the turn to its end.
struct PingEndTurnEvent {
	static constexpr auto kType = SimEventType::PingEndTurn;
};

// The result.
struct EndMatchEvent {
	EndMatchWinner endMatchWinner = {};
	GameInfo gameInfo;
	bool hasConceded = false;
	bool wasDeckOut = false;
	bool wasDisconnect = false;

	static constexpr auto kType = SimEventType::EndMatch;
	FIELDS(Within(0, 2, endMatchWinner), gameInfo, hasConceded, wasDeckOut, wasDisconnect)
};

// What one player earned; the last record of a match.
struct EndMatchRewardsEvent {
	int playerNumber = 0;
	EndMatchWinner endMatchWinner = {};
	GameInfo gameInfo;
	EndGameXp endGameXp;

	static constexpr auto kType = SimEventType::EndMatchRewards;
	int SendToPlayerId() const { return playerNumber; }
	FIELDS(Unsent(playerNumber), Within(0, 2, endMatchWinner), gameInfo, endGameXp)
};
