#pragma once

#include "common/random/random.h"
#include "orvel/territory/map/hex_grid.h"
#include "orvel/territory/settings/map_generation_settings.h"
#include "orvel/territory/settings/relics.h"

namespace Orvel {

// Weighted picks of one draw each.
namespace CtRandomExtensions {

CtGameTypes::value_type GetRandomGameType(Random& random, const CtGameTypes& gameTypes);
MaybeRangeLimit GetRandomRange(Random& random, std::span<const CTGameSettingRangeLimitProportion> ranges);
TerritoryContestMapMode GetRandomMapMode(Random& random, const OrderedMap<TerritoryContestMapMode, float>& proportions);

} // namespace CtRandomExtensions

// The game type that a tile's seed picks, and what the host needs to roll the rest of that game.
struct TerritoryContestIslandTileRulesBase {
	TerritoryContestIslandTileRulesBase(int32_t tileRandomiserSeed, const CtGameTypes& availableTileSettings,
		const CtMapGenerationSettings& mapGenerationSettings);

	// Has made one draw, for the game type.
	Random Randomiser;
	TerritoryContestGameType GameType;
	TerritoryContestGameSettings GameSettings;

	// These point into the map's settings, which must outlive the rules. Null where the settings have none.
	const CtTowerSettings* TowerSettings;
	const TerritoryContestMapSettings* MapSettings;
	const TerritoryContestInjectedSettings* InjectedSettings;
};

// One hexagon of a territory map.
struct CtTile {
	int32_t DistanceToCenter() const { return CtMapGenerator::DistanceToCenter(X, Y); }

	// Its weight when banners and relics are placed.
	float Probability() const { return CtMapGenerator::GetZipfProbability(DistanceToCenter() + 1); }

	// "ZZZ" for a tile that has none.
	std::string Code() const;
	CtTileType RewardTileType() const { return CtTileTypeExtensions::GetRewardTileType(TileType); }

	// Throws when the settings offer this tile no game. A team's first capture is never a race.
	void GenerateBaseRules(const CtMapGenerationSettings& mapGenerationSettings);

	// Null until they were generated.
	const TerritoryContestIslandTileRulesBase* BaseRules() const { return baseRules ? &*baseRules : nullptr; }
	TerritoryContestIslandTileRulesBase* BaseRules() { return baseRules ? &*baseRules : nullptr; }

	int32_t Id = 0;
	int32_t X = 0;
	int32_t Y = 0;
	CtTileType TileType = CtTileType::Regular;
	TerritoryContestRelicType RelicType = TerritoryContestRelicType::None;

	// The team that starts here.
	int32_t TeamIndex = -1;
	int32_t RandomiserSeed = 0;

private:
	std::optional<TerritoryContestIslandTileRulesBase> baseRules;
};

struct CtTeam {
	// Which corner the team starts from.
	int32_t PositionIndex = 0;
};

} // namespace Orvel
