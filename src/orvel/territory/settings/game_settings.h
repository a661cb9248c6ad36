/*
 * Describes how games are made for each type of tile. TerritoryContestTileGameSettings holds one
 * TerritoryContestGameSettings per game type, which in turn holds optional groups for heroes,
 * towers, rounds, bosses and more. The float members start at 0, and nothing here checks that a
 * set of them adds up to 1. An empty optional means that no value was given, which differs from a
 * group full of zeros.
 */
#pragma once

// What the game on a tile is rolled from. The map needs only the proportions of the game types; the rest is the host's to read.

#include "orvel/territory/settings/tile_types.h"
#include "vessa/utils/values.h"

namespace Orvel {

struct CTGameSettingRangeLimit {
	bool operator==(const CTGameSettingRangeLimit&) const = default;

	int32_t min = 0;
	int32_t max = 0;

	FIELDS(min, max)
};

using MaybeRangeLimit = std::optional<CTGameSettingRangeLimit>;

struct CTGameSettingRangeLimitProportion {
	CTGameSettingRangeLimitProportion() = default;
	// Takes the bounds flat: {1, 10, 0.5f} is the range 1 to 10 with the proportion 0.5. This
	// constructor always sets the range, while the default one leaves it empty.
	CTGameSettingRangeLimitProportion(int32_t min, int32_t max, float proportion) : range({min, max}), proportion(proportion) {}

	MaybeRangeLimit range;
	float proportion = 0;

	FIELDS(range, proportion)
};

struct CTGameSettingHeroes {
	float playerChosen = 0;
	float defined = 0;
	float none = 0;

	FIELDS(playerChosen, defined, none)
};

// Three ways to limit the towers, each a weight followed by its ranges.
struct CTGameSettingTowers {
	float regular = 0;
	MaybeRangeLimit regularTowerTypes;

	float perTowerCap = 0;
	MaybeRangeLimit perTowerCapTowerTypes;
	// The two counts are plain numbers, unlike the ranges around them, so one that was left out
	// cannot be told from 0.
	int32_t perTowerMinCount = 0;
	int32_t perTowerMaxCount = 0;
	MaybeRangeLimit perTowerCapMapTotal;

	float maxTowers = 0;
	MaybeRangeLimit maxTowersTowerTypes;
	MaybeRangeLimit maxTowersMapTotal;

	FIELDS(regular, regularTowerTypes, perTowerCap, perTowerCapTowerTypes, perTowerMinCount, perTowerMaxCount,
		perTowerCapMapTotal, maxTowers, maxTowersTowerTypes, maxTowersMapTotal)
};

struct CTGameSettingMapDifficulty {
	float beginner = 0;
	float intermediate = 0;
	float advanced = 0;

	FIELDS(beginner, intermediate, advanced)
};

struct CTGameSettingGameDifficulty {
	float easy = 0;
	float medium = 0;
	float hard = 0;

	FIELDS(easy, medium, hard)
};

struct CTGameSettingRounds {
	// Each entry pairs a range with its own proportion, so the start can be spread over several
	// ranges of rounds.
	std::optional<std::vector<CTGameSettingRangeLimitProportion>> startingRound;
	MaybeRangeLimit totalRounds;
	int32_t hardLimitMaxRound = 0;

	FIELDS(startingRound, totalRounds, hardLimitMaxRound)
};

struct CTGameSettingBosses {
	// These two functions only hand out defaults. They do not fill the members: checkpointRounds
	// and bossChances stay empty until something sets them.
	static std::vector<int32_t> kDefaultCheckpointRounds() { return {40, 60}; }
	static OrderedMap<std::string, float> kDefaultBossChances();

	std::optional<OrderedMap<std::string, float>> bossChances;
	float oneTier = 0;
	float twoTiers = 0;
	std::optional<std::vector<int32_t>> spawnRounds;
	std::optional<std::vector<int32_t>> checkpointRounds;

	FIELDS(bossChances, oneTier, twoTiers, spawnRounds, checkpointRounds)
};

struct CTGameSettingMapMode {
	TerritoryContestMapMode mapMode = TerritoryContestMapMode::None;
	float proportion = 0;

	FIELDS(mapMode, proportion)
};

struct CTGameSettingModifiers {
	// The one weight here without a range; each of the five below is followed by its own.
	float noModifiers = 0;
	float gargantSpeed = 0;
	MaybeRangeLimit gargantSpeedRange;
	float gargantHealth = 0;
	MaybeRangeLimit gargantHealthRange;
	float plimpSpeed = 0;
	MaybeRangeLimit plimpSpeedRange;
	float clayHealth = 0;
	MaybeRangeLimit clayHealthRange;
	float regrowRate = 0;
	MaybeRangeLimit regrowRateRange;

	FIELDS(noModifiers, gargantSpeed, gargantSpeedRange, gargantHealth, gargantHealthRange, plimpSpeed, plimpSpeedRange,
		clayHealth, clayHealthRange, regrowRate, regrowRateRange)
};

// One game type: how often it is picked, and how its games are made.
struct TerritoryContestGameSettings {
	float proportion = 0;
	std::optional<CTGameSettingHeroes> heroes;
	std::optional<CTGameSettingTowers> towers;
	std::optional<CTGameSettingMapDifficulty> mapDifficulty;
	std::optional<Vessa::Texts> mapBlacklist;
	std::optional<CTGameSettingGameDifficulty> gameDifficulty;
	std::optional<CTGameSettingRounds> rounds;
	std::optional<CTGameSettingBosses> bosses;
	std::optional<OrderedMap<TerritoryContestMapMode, float>> mapModeProportions;
	std::optional<CTGameSettingModifiers> modifiers;
	float noSellingFrequency = 0;

	FIELDS(proportion, heroes, towers, mapDifficulty, mapBlacklist, gameDifficulty, rounds, bosses, mapModeProportions, modifiers,
		noSellingFrequency)
};

// The order of the entries takes part in the pick.
using CtGameTypes = OrderedMap<TerritoryContestGameType, TerritoryContestGameSettings>;

// The defaults build this with designated initialisers, which C++ accepts only in declaration
// order, so tileType, knowledgeEnabled and tileSettings must keep this sequence.
struct TerritoryContestTileGameSettings {
	// Starts as zero, which is TeamStart and not Invalid, so a value that was never set looks like
	// a real type.
	CtTileType tileType{};
	bool knowledgeEnabled = false;
	bool powersEnabled = false;
	CtGameTypes tileSettings;

	FIELDS(tileType, knowledgeEnabled, powersEnabled, tileSettings)
};

} // namespace Orvel
