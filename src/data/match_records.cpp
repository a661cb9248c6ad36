/*
 * Registers the record kinds of a match and holds the two look-ups that take more than a catalogue
 * search: a storm's converted text and the maps open to players.
 */
#include "data/match_records.h"

#include "data/card_text_converter.h"
#include "data/challenges.h"

REGISTER_KINDS(ChildObjectData, MatchEffectData, PhaseEffectData, StormChildObjectData, ConsumableData, TrapData,
	VictoryConditionData, BlockerData, MapData, DailyChallengeData, BossBattleData);

std::string StormChildObjectData::GetDescription() const
{
	return stormArtData ? CardTextConverter::ConvertDescription(stormArtData->stormDescription, AllVariables()) : "";
}

std::vector<const MapData*> AllMapData::GetPlayerFacingMaps() const
{
	// The filter works on a copy of the pointers, so the catalogue keeps its hidden maps.
	std::vector<const MapData*> maps(allMaps.begin(), allMaps.end());
	std::erase_if(maps, [](const MapData* map) { return !map->availableToPlayer; });
	return maps;
}
