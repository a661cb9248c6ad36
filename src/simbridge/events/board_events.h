#pragma once

// Units come onto a player's board, move on it and leave it.

#include "simbridge/events/sim_event.h"

// A monkey takes a slot; a silent one without sound or pause.
struct AddMonkeyToPlayFieldEvent {
	int playerNumber = 0;
	CardId uniqueDataId = {};
	ObjectId id;
	int playFieldPosition = 0;
	VariableMap variables;
	std::vector<CosmeticId> cosmetics;
	bool silent = false;

	static constexpr auto kType = SimEventType::AddMonkeyToPlayField;
	FIELDS(AsPlayer(playerNumber), uniqueDataId, id, AsByte(AsMonkeySlot(playFieldPosition)), variables, cosmetics, silent)
};

// A monkey gives way to a new one.
struct MoveMonkeyEvent {
	int playerNumber = 0;
	ObjectId id;
	int playfieldPosition = 0;

	static constexpr auto kType = SimEventType::MoveMonkey;
	FIELDS(AsPlayer(playerNumber), id, AsByte(AsMonkeySlot(playfieldPosition)))
};

// A monkey is about to be removed for a new one.
struct ReplaceMonkeyEvent {
	int playerNumber = 0;
	ObjectId id;

	static constexpr auto kType = SimEventType::ReplaceMonkey;
	FIELDS(AsPlayer(playerNumber), id)
};

// A Plimp joins the track. Each player gets a record with the placeholder on their own screen.
struct AddPlimpToPlayFieldEvent {
	int playerNumber = 0;
	CardId cardId = {};
	ObjectId plimpId;
	int placeholderId = 0;
	VariableMap variables;
	std::vector<CosmeticId> cosmetics;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::AddPlimpToPlayField;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), cardId, plimpId, placeholderId, variables, cosmetics, Unsent(sendtoPlayerId))
};

// A monkey slot is blocked.
struct AddMonkeyBlockerEvent {
	int playerNumber = 0;
	int64_t blockerDataId = 0;
	ObjectId blockerId;
	int index = 0;

	static constexpr auto kType = SimEventType::AddMonkeyBlocker;
	FIELDS(AsPlayer(playerNumber), blockerDataId, blockerId, AsMonkeySlot(index))
};

// A track position is blocked.
struct AddPlimpBlockerEvent {
	int playerNumber = 0;
	int64_t blockerDataId = 0;
	ObjectId blockerId;
	int index = 0;

	static constexpr auto kType = SimEventType::AddPlimpBlocker;
	FIELDS(AsPlayer(playerNumber), blockerDataId, blockerId, AsTrackPosition(index))
};

// A trap is laid on a track position.
struct AddTrapToPlayFieldEvent {
	int playerNumber = 0;
	ObjectId trapId;
	int trapDataId = 0;
	int playFieldIndex = 0;
	VariableMap variables;

	static constexpr auto kType = SimEventType::AddTrapToPlayField;
	FIELDS(AsPlayer(playerNumber), trapId, trapDataId, AsTrackPosition(playFieldIndex), variables)
};

// A trap is about to be removed for a new one.
struct ReplaceTrapEvent {
	int playerNumber = 0;
	ObjectId id;

	static constexpr auto kType = SimEventType::ReplaceTrap;
	FIELDS(AsPlayer(playerNumber), id)
};

// A unit's time has run out.
struct ExpiredEvent {
	int playerNumber = 0;
	ObjectId id;

	static constexpr auto kType = SimEventType::Expired;
	FIELDS(AsPlayer(playerNumber), id)
};

// A unit was destroyed.
struct DiedEvent {
	int playerNumber = 0;
	ObjectId id;

	static constexpr auto kType = SimEventType::Died;
	FIELDS(AsPlayer(playerNumber), id)
};

// A unit is taken off the board.
struct RemovedEvent {
	int playerNumber = 0;
	ObjectId id;

	static constexpr auto kType = SimEventType::Removed;
	FIELDS(AsPlayer(playerNumber), id)
};
