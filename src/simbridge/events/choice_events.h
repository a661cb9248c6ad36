#pragma once

// A choice that a card asks of a player. In all of these, playerNumber is the one who chooses.

#include "simbridge/events/sim_event.h"

// Replaces the set of locked inputs, one bit each; 1 locks nothing.
struct LockPlayerInputsEvent {
	int playerNumber = 0;
	int inputLock = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::LockPlayerInputs;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), inputLock, Unsent(sendtoPlayerId))
};

// A card to choose from.
struct GivePlayerPreviewCardEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	CardId cardId = {};
	VariableMap variables;
	std::vector<CosmeticId> cosmetics;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::GivePlayerPreviewCard;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, cardId, variables, cosmetics, Unsent(sendtoPlayerId))
};

// A card that the opponent may choose, face down.
struct GiveOpponentPreviewCardEvent {
	int playerNumber = 0;
	ObjectId cardObjectId;
	std::vector<CosmeticId> cosmetics;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::GiveOpponentPreviewCard;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardObjectId, LongCount(cosmetics), Unsent(sendtoPlayerId))
};

// These preview cards go back to the deck.
struct RemovePreviewCardEvent {
	int playerNumber = 0;
	std::vector<ObjectId> cardId;

	static constexpr auto kType = SimEventType::RemovePreviewCard;
	FIELDS(AsPlayer(playerNumber), cardId)
};

// Asks for maxTargetCount of the targets; upto allows fewer.
struct PlayerStartPickingTargets {
	int playerNumber = 0;
	std::vector<ObjectId> availableTargets;
	ObjectId pickerSource;
	int maxTargetCount = 0;
	bool upto = false;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::PlayerPickingTargets;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), availableTargets, pickerSource, maxTargetCount, upto, Unsent(sendtoPlayerId))
};

// The pick is over.
struct PlayerStopPickingTargets {
	int playerNumber = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::PlayerStopPickingTargets;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), Unsent(sendtoPlayerId))
};
