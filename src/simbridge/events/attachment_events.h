#pragma once

// Things attached to a player's objects: infos that explain a status, consumables on the belt, and objectives.

#include "simbridge/events/sim_event.h"

// An object gains an explanation.
struct AddInfoEvent {
	int playerNumber = 0;
	ObjectId targetObjectId;
	ObjectId infoObjectId;
	int64_t infoDataId = 0;

	static constexpr auto kType = SimEventType::AddInfo;
	FIELDS(AsPlayer(playerNumber), targetObjectId, infoObjectId, infoDataId)
};

// An object loses an explanation.
struct RemoveInfoEvent {
	int playerNumber = 0;
	ObjectId targetObjectId;
	ObjectId infoObjectId;

	static constexpr auto kType = SimEventType::RemoveInfo;
	FIELDS(AsPlayer(playerNumber), targetObjectId, infoObjectId)
};

// A consumable joins the belt; cosmeticDataId is the id of its data record.
struct AddConsumableToPlayerBeltEvent {
	int playerNumber = 0;
	ObjectId consumableObjectId;
	int cosmeticDataId = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::AddConsumableToPlayerBelt;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), consumableObjectId, cosmeticDataId, Unsent(sendtoPlayerId))
};

// A consumable leaves the belt.
struct RemoveConsumableFromPlayerBeltEvent {
	int playerNumber = 0;
	ObjectId consumableObjectId;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::RemoveConsumableFromPlayerBelt;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), consumableObjectId, Unsent(sendtoPlayerId))
};

// The player gets an objective, with the variables that override its record.
struct AddVictoryConditionToPlayerEvent {
	int playerNumber = 0;
	ObjectId victoryConditionObjectId;
	int victoryConditionDataId = 0;
	VariableMap variables;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::AddVictoryConditionToPlayer;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), victoryConditionObjectId, victoryConditionDataId, variables, Unsent(sendtoPlayerId))
};

// The player loses an objective.
struct RemoveVictoryConditionFromPlayerEvent {
	int playerNumber = 0;
	ObjectId victoryConditionObjectId;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::RemoveVictoryConditionFromPlayer;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), victoryConditionObjectId, Unsent(sendtoPlayerId))
};

// The player loses every objective.
struct RemoveAllVictoryConditionsFromPlayerEvent {
	int playerNumber = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::RemoveAllVictoryConditionsFromPlayer;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), Unsent(sendtoPlayerId))
};
