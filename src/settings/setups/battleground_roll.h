#pragma once

#include "simbridge/model/player_info.h"

struct CampaignStepData;

// The opponent of one step of a battleground run, and where and how it is met.
struct RandomStepData {
	SimBridge::PlayerInfo Opponent() const;

	DeckSaveData deckInfo;

	// -1 when the step lists no map.
	int mapId = -1;
	std::vector<MatchEffectId> playerEffects;
	std::vector<MatchEffectId> opponentEffects;

	// The opponent's.
	std::vector<CosmeticId> activeCosmetics;
	VariableMap playerVariableOverrides;
	VariableMap opponentVariableOverrides;
};

// The same step and seed give the same, but for the deck's id: the order and number of the draws are rules. A step of no
// battleground gives no hero, cards or effects.
RandomStepData GetMinionDeckData(const CampaignStepData* stepData, int seed);

// The variable that gives a minion the colour of its portrait.
VariableMap GetPlimpColourIndex(CosmeticId cosmeticId);
