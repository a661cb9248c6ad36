#pragma once

#include "data/behaviour_records.h"

#include <span>
#include <variant>

// A hit on a Plimp or a hero.
struct DestroyedParameterMetaData {
	bool destroyed = false;

	// What got through shield and armour, and how much of that the remaining health could absorb.
	int damage = 0;
	int clampedDamageDealt = 0;
};

struct VictoryConditionChangedMetaData {
	int current = 0;
	int max = 0;
	bool completed = false;
};

// Closes a pending pick: because the turn ends, or because the player picked a card.
struct TurnOverParameterMetaData {
	bool turnEnded = false;
};

// What a player picked. The list belongs to the event and lasts for one firing.
struct TargetPickingMetaData {
	std::span<VariableObject* const> targets;
};

// Where a played card was dropped, and the placeholder that the screen showed there.
struct PlayfieldIndexParameterMetaData {
	int playfieldIndex = 0;
	int placeholderId = 0;
};

struct VariableTypeParameterMetaData {
	VariableId variableId = {};
	int current = 0;
	int change = 0;
};

struct BossPhaseParameterMetaData {
	int phase = 0;
};

using ActionParameterMetaData =
	std::variant<std::monostate, DestroyedParameterMetaData, VictoryConditionChangedMetaData, TurnOverParameterMetaData,
		TargetPickingMetaData, PlayfieldIndexParameterMetaData, VariableTypeParameterMetaData, BossPhaseParameterMetaData>;

// What an event tells the conditions, gatherers and actions of a trigger. Any member may be absent.
struct ActionParameterPackage {
	// The details, or null when they are of another kind.
	template <class MetaData>
	const MetaData* Meta() const
	{
		return std::get_if<MetaData>(&metaData);
	}

	ActionParameterPackage WithTarget(VariableObject* other) const { return {other, from, metaData}; }

	// The object that the event is about, and the one that caused it.
	VariableObject* target = nullptr;
	VariableObject* from = nullptr;
	ActionParameterMetaData metaData = {};
};
