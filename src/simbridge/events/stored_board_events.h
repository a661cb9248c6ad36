#pragma once

// A match that starts from a stored board sends one record for each restored piece.

#include "simbridge/events/sim_event.h"
#include "simbridge/model/game_info.h"

// A restored hero. It carries no cosmetics.
struct LoadHeroEvent {
	int playerNumber = 0;
	ObjectId heroObjectId;
	HeroId heroId = {};
	VariableMap variables;

	static constexpr auto kType = SimEventType::LoadHero;
	FIELDS(AsPlayer(playerNumber), heroObjectId, heroId, variables)
};

// A restored hand card as its owner sees it.
struct LoadCardInPlayerHandEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	CardId cardId = {};
	VariableMap variables;
	std::vector<CosmeticId> cosmetics;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::LoadCardInPlayerHand;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, cardId, variables, cosmetics, Unsent(sendtoPlayerId))
};

// A restored hand card, face down.
struct LoadCardInOpponentHandEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	std::vector<CosmeticId> cosmetics;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::LoadCardInOpponentHand;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, LongCount(cosmetics), Unsent(sendtoPlayerId))
};

// A restored monkey.
struct LoadMonkeyEvent {
	int playerNumber = 0;
	CardId uniqueDataId = {};
	ObjectId id;
	int playFieldPosition = 0;
	VariableMap variables;
	std::vector<CosmeticId> cosmetics;

	static constexpr auto kType = SimEventType::LoadMonkey;
	FIELDS(AsPlayer(playerNumber), uniqueDataId, id, AsByte(AsMonkeySlot(playFieldPosition)), variables, cosmetics)
};

// A restored Plimp.
struct LoadPlimpEvent {
	int playerNumber = 0;
	CardId cardId = {};
	ObjectId plimpId;
	VariableMap variables;
	std::vector<CosmeticId> cosmetics;

	static constexpr auto kType = SimEventType::LoadPlimp;
	FIELDS(AsPlayer(playerNumber), cardId, plimpId, variables, cosmetics)
};

// Follows the pieces of both players, in place of the start of a fresh match.
struct LoadMatchEvent {
	bool stormDisabled = false;
	int activePlayer = 0;
	std::vector<StormInfo> stormIds;

	static constexpr auto kType = SimEventType::LoadMatch;
	FIELDS(stormDisabled, AsInt16(Within(-1, 1, activePlayer)), stormIds)
};
