#pragma once

// An object's statistics or its data record change. A value has the active modifiers applied; change is the
// amount added, and 0 after a set.

#include "simbridge/events/sim_event.h"

// Any object gains a variable that it did not have.
struct TargetVariableAddedEvent {
	int playerNumber = 0;
	ObjectId id;
	VariableId variable = {};
	int value = 0;

	static constexpr auto kType = SimEventType::TargetVariableAdded;
	FIELDS(AsPlayer(playerNumber), id, variable, value)
};

// A hand card gains a variable. Our rules never say so, but a server may.
struct CardVariableAddedEvent {
	int playerNumber = 0;
	ObjectId id;
	VariableId variable = {};
	int value = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::CardVariableAdded;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), id, variable, value, Unsent(sendtoPlayerId))
};

// A variable of a hero or unit changes.
struct TargetVariableChangedEvent {
	int playerNumber = 0;
	ObjectId id;
	VariableId variable = {};
	int value = 0;
	int change = 0;

	static constexpr auto kType = SimEventType::TargetVariableChanged;
	FIELDS(AsPlayer(playerNumber), id, variable, value, change)
};

// A variable of a card, of a consumable on the belt or of an objective changes; only its owner hears of it.
template <SimEventType kCode>
struct OwnedVariableChangedEvent {
	int playerNumber = 0;
	ObjectId id;
	VariableId variable = {};
	int value = 0;
	int change = 0;
	int sendtoPlayerId = 0;

	static constexpr auto kType = kCode;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), id, variable, value, change, Unsent(sendtoPlayerId))
};

using CardVariableChangedEvent = OwnedVariableChangedEvent<SimEventType::CardVariableChanged>;
using ConsumableVariableChangedEvent = OwnedVariableChangedEvent<SimEventType::ConsumableVariableChanged>;
using VictoryConditionVariableChangedEvent = OwnedVariableChangedEvent<SimEventType::VictoryConditionVariableChanged>;

// A hero or unit becomes another; dataId is a HeroId or a CardId.
struct TargetDataChangedEvent {
	int playerNumber = 0;
	ObjectId id;
	int dataId = 0;
	bool actionDenied = false;

	static constexpr auto kType = SimEventType::TargetDataChanged;
	FIELDS(AsPlayer(playerNumber), id, dataId, actionDenied)
};

// A hand card becomes another. Our rules never say so, but a server may.
struct CardDataChangedEvent {
	int playerNumber = 0;
	ObjectId id;
	CardId dataId = {};
	bool actionDenied = false;
	int sendtoPlayerId = 0;

	static constexpr auto kType = SimEventType::CardDataChanged;
	int SendToPlayerId() const { return sendtoPlayerId; }
	FIELDS(AsPlayer(playerNumber), id, dataId, actionDenied, Unsent(sendtoPlayerId))
};
