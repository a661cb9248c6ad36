#pragma once

// What a match is made of besides cards and heroes. Look-ups in these catalogues give null when there
// is no such record.

#include "data/art.h"
#include "data/trigger_object_data.h"

// Rules and variables that are attached to another object. Ids of storms travel in 16 bits, hence the bound.
struct ChildObjectData : Numbered<int32_t, TriggerObjectData, INT16_MAX> {};

// A child of a hero that changes the rules of a whole match.
struct MatchEffectData : ChildObjectData {
	bool showToPlayer = true;
	const MatchEffectArtData* artData = nullptr;

	FIELDS_WITH_BASE(ChildObjectData, showToPlayer, artData)
};

// A match effect that belongs to one phase of a boss.
struct PhaseEffectData : MatchEffectData {};

// The child that runs one round of the storm.
struct StormChildObjectData : ChildObjectData {
	// Empty without art.
	std::string GetDescription() const;

	// The storm passes by a hero who does not meet them all.
	ConditionList conditions;
	const StormArtData* stormArtData = nullptr;

	FIELDS_WITH_BASE(ChildObjectData, conditions, stormArtData)
};

// Something on a player's belt that is used up.
struct ConsumableData : Numbered<int32_t, TriggerObjectData> {
	const ConsumableArtData* artData = nullptr;

	FIELDS_WITH_BASE(Numbered, artData)
};

// Something that waits on the track.
struct TrapData : Numbered<int32_t, TriggerObjectData> {
	const TrapArtData* trapArtData = nullptr;

	FIELDS_WITH_BASE(Numbered, trapArtData)
};

// A way to win other than by defeating the hero.
struct VictoryConditionData : Numbered<int32_t, TriggerObjectData> {
	// All must hold for it to progress.
	ConditionList progressLimiters;
	const VictoryConditionArtData* artData = nullptr;

	FIELDS_WITH_BASE(Numbered, progressLimiters, artData)
};

// Something that takes up a place on the board.
struct BlockerData : Numbered<int64_t> {
	const BlockerArtData* artData = nullptr;

	FIELDS_WITH_BASE(Numbered, artData)
};

// Where a match is played. Its id travels in 16 bits.
struct MapData : Numbered<int32_t, DataAsset, INT16_MAX> {
	bool availableToPlayer = true;
	const MapArtData* mapArtData = nullptr;
	const AudioMapData* mapAudioData = nullptr;

	// Given to each hero when the map is set.
	const ChildObjectData* mapEffectData = nullptr;

	FIELDS_WITH_BASE(Numbered, availableToPlayer, mapArtData, mapAudioData, mapEffectData)
};

struct AllChildrenData {
	const ChildObjectData* GetChildWithId(int id) const { return allChildren.Find(id); }
	const ChildObjectData* GetChildWithName(std::string_view name) const { return allChildren.Find(name); }

	Catalogue<ChildObjectData> allChildren;
};

struct AllConsumableData {
	const ConsumableData* GetConsumableWithId(int id) const { return allConsumables.Find(id); }
	const ConsumableData* GetConsumableWithName(std::string_view name) const { return allConsumables.Find(name); }

	Catalogue<ConsumableData> allConsumables;
};

struct AllTrapsData {
	const TrapData* GetTrapWithId(int id) const { return allTraps.Find(id); }
	const TrapData* GetTrapWithName(std::string_view name) const { return allTraps.Find(name); }

	Catalogue<TrapData> allTraps;
};

struct AllVictoryConditionsData {
	const VictoryConditionData* GetVictoryConditionWithId(int id) const { return allVictoryConditions.Find(id); }
	const VictoryConditionData* GetVictoryConditionWithName(std::string_view name) const
	{
		return allVictoryConditions.Find(name);
	}

	Catalogue<VictoryConditionData> allVictoryConditions;
};

struct AllBlockerData {
	const BlockerData* GetDataWithId(int64_t id) const { return allBlockerData.Find(id); }
	const BlockerData* GetDataWithName(std::string_view name) const { return allBlockerData.Find(name); }

	Catalogue<BlockerData> allBlockerData;
};

struct AllMapData {
	const MapData* GetMapById(int id) const { return allMaps.Find(id); }
	const MapData* GetMapByName(std::string_view name) const { return allMaps.Find(name); }

	// The maps that a match may draw.
	std::vector<const MapData*> GetPlayerFacingMaps() const;

	Catalogue<MapData> allMaps;
};
