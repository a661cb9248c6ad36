#pragma once

// The frame of a fight: aim, travel and pace. The damage travels as changed variables. In all of these,
// playerNumber owns the unit that acts.

#include "simbridge/events/sim_event.h"

// A monkey takes aim.
struct StartMonkeyAttackEvent {
	int playerNumber = 0;
	ObjectId uniqueMonkeyId;
	ObjectId targetId;
	int actionIndex = 0;

	static constexpr auto kType = SimEventType::StartMonkeyAttack;
	FIELDS(AsPlayer(playerNumber), uniqueMonkeyId, targetId, actionIndex)
};

// The monkey's attack is over.
struct EndMonkeyAttackEvent {
	int playerNumber = 0;
	ObjectId uniqueMonkeyId;
	ObjectId targetId;

	static constexpr auto kType = SimEventType::EndMonkeyAttack;
	FIELDS(AsPlayer(playerNumber), uniqueMonkeyId, targetId)
};

// The command to attack was refused.
struct CancelAttackEvent {
	int playerNumber = 0;
	ObjectId uniqueMonkeyId;
	ObjectId targetId;

	static constexpr auto kType = SimEventType::CancelAttack;
	FIELDS(AsPlayer(playerNumber), uniqueMonkeyId, targetId)
};

// A monkey takes aim at an attacking Plimp.
struct StartMonkeyDefendEvent {
	int playerNumber = 0;
	ObjectId uniqueMonkeyId;
	ObjectId targetId;
	int actionIndex = 0;

	static constexpr auto kType = SimEventType::StartMonkeyDefend;
	FIELDS(AsPlayer(playerNumber), uniqueMonkeyId, targetId, actionIndex)
};

// The monkey's defence is over.
struct EndMonkeyDefendEvent {
	int playerNumber = 0;
	ObjectId uniqueMonkeyId;
	ObjectId targetId;

	static constexpr auto kType = SimEventType::EndMonkeyDefend;
	FIELDS(AsPlayer(playerNumber), uniqueMonkeyId, targetId)
};

// A Plimp attacks the opposing hero.
struct PlimpStartAttackEvent {
	int playerNumber = 0;
	ObjectId plimpId;
	ObjectId heroId;
	int actionIndex = 0;

	static constexpr auto kType = SimEventType::PlimpStartAttack;
	FIELDS(AsPlayer(playerNumber), plimpId, heroId, actionIndex)
};

// The Plimp sets out; the defences happen on its way.
struct PlimpTransitionToStagingEvent {
	int playerNumber = 0;
	ObjectId plimpId;
	ObjectId heroId;

	static constexpr auto kType = SimEventType::PlimpTransitionToStaging;
	FIELDS(AsPlayer(playerNumber), plimpId, heroId)
};

// The Plimp got through and reaches the hero.
struct PlimpTransitionToTargetEvent {
	int playerNumber = 0;
	ObjectId plimpId;
	ObjectId heroId;

	static constexpr auto kType = SimEventType::PlimpTransitionToTarget;
	FIELDS(AsPlayer(playerNumber), plimpId, heroId)
};

// The Plimp's attack is over.
struct PlimpEndAttackEvent {
	int playerNumber = 0;
	ObjectId plimpId;
	ObjectId heroId;

	static constexpr auto kType = SimEventType::PlimpEndAttack;
	FIELDS(AsPlayer(playerNumber), plimpId, heroId)
};

// A projectile flies; without a target, to the middle of the board.
struct CreateProjectileEvent {
	int playerNumber = 0;
	ObjectId fromId;
	ObjectId targetId;
	int64_t projectileId = 0;

	static constexpr auto kType = SimEventType::CreateProjectile;
	FIELDS(AsPlayer(playerNumber), fromId, targetId, projectileId)
};
