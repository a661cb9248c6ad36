#pragma once

// A board to start a match from instead of a fresh deal. Cards are named by the text of their CardId.

#include "simbridge/model/game_info.h"

// A child object, by the id of its data record.
struct ChildrenState {
	int childDataId = 0;
	VariableMap modifiedVariables;

	FIELDS(childDataId, modifiedVariables)
};

struct HeroState {
	HeroId heroDataId = {};
	VariableMap modifiedVariables;
	std::vector<CosmeticId> cosmetics;
	std::vector<ChildrenState> childrenSaveStateDatas;

	FIELDS(heroDataId, modifiedVariables, cosmetics, childrenSaveStateDatas)
};

struct CardState {
	std::string cardDataId;
	VariableMap modifiedVariables;
	std::vector<CosmeticId> cosmetics;
	std::vector<ChildrenState> childrenSaveStateDatas;

	FIELDS(cardDataId, modifiedVariables, cosmetics, childrenSaveStateDatas)
};

struct MonkeyState {
	std::string monkeyDataId;
	int boardPosition = 0;
	std::vector<CosmeticId> cosmetics;
	VariableMap modifiedVariables;
	std::vector<ChildrenState> childrenSaveStateDatas;

	FIELDS(monkeyDataId, boardPosition, cosmetics, modifiedVariables, childrenSaveStateDatas)
};

struct PlimpState {
	std::string plimpDataId;
	std::vector<CosmeticId> cosmetics;
	VariableMap modifiedVariables;
	std::vector<ChildrenState> childrenSaveStateDatas;

	FIELDS(plimpDataId, cosmetics, modifiedVariables, childrenSaveStateDatas)
};

struct HandState {
	std::vector<CardState> cardsInHand;

	FIELDS(cardsInHand)
};

struct DeckState {
	std::vector<CardState> cardsInDeck;

	FIELDS(cardsInDeck)
};

struct GraveyardState {
	std::vector<std::string> monkeyDataIds;
	std::vector<std::string> plimpDataIds;
	std::vector<std::string> powerDataIds;

	FIELDS(monkeyDataIds, plimpDataIds, powerDataIds)
};

// One side of a stored board.
struct PlayerState {
	std::vector<CosmeticId> cosmetics;
	int vetoCount = 0;
	HeroState heroSaveStateData;
	HandState handSaveStateData;
	DeckState deckSaveStateData;
	GraveyardState graveyardSaveStateData;
	std::vector<MonkeyState> monkeySaveStateDatas;
	std::vector<PlimpState> plimpSaveStateDatas;

	FIELDS(cosmetics, vetoCount, heroSaveStateData, handSaveStateData, deckSaveStateData, graveyardSaveStateData,
		monkeySaveStateDatas, plimpSaveStateDatas)
};

struct MapState {
	int mapId = 0;

	FIELDS(mapId)
};

// The whole stored board. With fixed maps, the choice of the map starts as soon as it is loaded.
struct GameState {
	int currentPlayerTurn = -1;
	int currentRound = -1;
	bool turnTimeDisabled = false;
	bool mapTimeDisabled = false;
	bool mulliganTimeDisabled = false;
	bool stormDisabled = false;
	int startingPlayer = -1;
	std::vector<int> fixedMaps;
	std::vector<StormInfo> stormIds;
	int vetoMax = 0;
	bool allowVeto = false;
	MapState mapSaveStateData;
	PlayerState playerOneSaveData;
	PlayerState playerTwoSaveData;

	FIELDS(currentPlayerTurn, currentRound, turnTimeDisabled, mapTimeDisabled, mulliganTimeDisabled, stormDisabled,
		startingPlayer, fixedMaps, stormIds, vetoMax, allowVeto, mapSaveStateData, playerOneSaveData, playerTwoSaveData)
};
