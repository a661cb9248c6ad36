#pragma once

// The towers and bosses that the territory contest and the boss rush share.

#include "vessa/utils/values.h"

namespace Orvel {

struct TowerLists {
	bool operator==(const TowerLists&) const = default;

	Vessa::Texts Primary;
	Vessa::Texts Military;
	Vessa::Texts Magic;
	Vessa::Texts Support;
	Vessa::Texts AllTowers;

	FIELDS(Primary, Military, Magic, Support, AllTowers)
};

struct TerritoryContestTowerSetting {
	float proportion = 0.16f;
	bool isAdjustedByMapWater = false;
	bool isOnMetalList = false;
	bool isOnCamoList = false;
	bool isOnCamoRevealList = false;
	bool isOnRequiredTowerList = false;

	FIELDS(proportion, isAdjustedByMapWater, isOnMetalList, isOnCamoList, isOnCamoRevealList, isOnRequiredTowerList)
};

using CtTowerSettings = OrderedMap<std::string, TerritoryContestTowerSetting>;
using TowerListsByBoss = OrderedMap<std::string, std::vector<TowerLists>>;

namespace CtDefaults {

constexpr std::array kBosses = {"Murkmaw", "Grindlehorn", "Vesperwing", "Oldcinder", "Thornwidow", "Hollowking"};

CtTowerSettings GetDefaultTowerSettings();

// For the second and the third of the bosses.
TowerListsByBoss GetDefaultBossSpecialTowers();

} // namespace CtDefaults
} // namespace Orvel
