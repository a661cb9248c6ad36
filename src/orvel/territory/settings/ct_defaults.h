/*
 * Every function returns its section by value, so a caller can change the result without touching
 * the defaults. The Validate methods of HexfallCtSettings and CtMapGenerationSettings call the
 * GetDefault functions, and only for sections that are empty.
 */
#pragma once

#include "orvel/territory/settings/ct_settings.h"

// The sections that a territory event's document may leave out. The towers' are in "towers.h".
namespace Orvel::CtDefaults {

ByTileType<TerritoryContestRewardSettings> GetDefaultRewardSettings();
ByTileType<ScoringSettings> GetDefaultTileTypeScoring();
TerritoryContestMapSettings GetDefaultMapSettings();
TerritoryContestInjectedSettings GetDefaultInjectedSettings();
CtMapGenerationSettings::NamesByGameType GetDefaultBannedHeroes();

TerritoryContestTileGameSettings GetDefaultRegularTileGameSettings();
TerritoryContestTileGameSettings GetDefaultBannerTileGameSettings();
TerritoryContestTileGameSettings GetDefaultRelicTileGameSettings();

// One function for each pair of tile type and game type, three times four. The three functions
// above gather them into the settings of a tile type.
TerritoryContestGameSettings BANNER_Race();
TerritoryContestGameSettings BANNER_LeastCash();
TerritoryContestGameSettings BANNER_LeastTiers();
TerritoryContestGameSettings BANNER_Boss();
TerritoryContestGameSettings REGULAR_Race();
TerritoryContestGameSettings REGULAR_LeastCash();
TerritoryContestGameSettings REGULAR_LeastTiers();
TerritoryContestGameSettings REGULAR_Boss();
TerritoryContestGameSettings RELIC_Race();
TerritoryContestGameSettings RELIC_LeastCash();
TerritoryContestGameSettings RELIC_LeastTiers();
TerritoryContestGameSettings RELIC_Boss();

} // namespace Orvel::CtDefaults
