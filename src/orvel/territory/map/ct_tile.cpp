/*
 * Turns a tile's seed into the game played on it. GenerateBaseRules finds the games offered for
 * the tile's reward type, and the rules' constructor seeds its own generator and makes the first
 * draw from it. The same seed and settings therefore give the same game, and further rolls must
 * continue from that generator in a fixed order.
 */
#include "orvel/territory/map/ct_tile.h"

#include "orvel/territory/map/random_extensions.h"

namespace Orvel {

using Extensions::RandomExtensions::GetRandomItem;

namespace {

template <class T>
const T* AddressOf(const std::optional<T>& section)
{
	return section ? &*section : nullptr;
}

} // namespace

CtGameTypes::value_type CtRandomExtensions::GetRandomGameType(Random& random, const CtGameTypes& gameTypes)
{
	// Pointers spare a copy of each candidate's settings; only the winner is copied, on return.
	std::vector<std::pair<const CtGameTypes::value_type*, float>> chances;
	for (const auto& entry : gameTypes)
		chances.emplace_back(&entry, entry.second.proportion);
	return *GetRandomItem(random, chances);
}

MaybeRangeLimit CtRandomExtensions::GetRandomRange(Random& random, std::span<const CTGameSettingRangeLimitProportion> ranges)
{
	std::vector<std::pair<MaybeRangeLimit, float>> chances;
	for (const auto& entry : ranges)
		chances.emplace_back(entry.range, entry.proportion);
	return GetRandomItem(random, chances);
}

TerritoryContestMapMode CtRandomExtensions::GetRandomMapMode(
	Random& random, const OrderedMap<TerritoryContestMapMode, float>& proportions)
{
	return GetRandomItem(random, proportions);
}

TerritoryContestIslandTileRulesBase::TerritoryContestIslandTileRulesBase(
	int32_t tileRandomiserSeed, const CtGameTypes& availableTileSettings, const CtMapGenerationSettings& mapGenerationSettings)
	: Randomiser(tileRandomiserSeed), TowerSettings(AddressOf(mapGenerationSettings.TowerSettings)),
	  MapSettings(AddressOf(mapGenerationSettings.MapSettings)),
	  InjectedSettings(AddressOf(mapGenerationSettings.InjectedSettings))
{
	// Throws std::invalid_argument when no game on offer has a proportion above 0.
	std::tie(GameType, GameSettings) = CtRandomExtensions::GetRandomGameType(Randomiser, availableTileSettings);
}

std::string CtTile::Code() const
{
	const std::string* code = CtMapGenerator::TileCodes().Find(Id);
	return code ? *code : "ZZZ";
}

void CtTile::GenerateBaseRules(const CtMapGenerationSettings& mapGenerationSettings)
{
	const auto& byTileType = mapGenerationSettings.GameSettings;
	const TerritoryContestTileGameSettings* games = byTileType ? byTileType->Find(RewardTileType()) : nullptr;
	if (!games)
		throw std::invalid_argument("NO_TILE_GAME_SETTINGS");

	// A copy, because the erase below must not reach the settings that other tiles use.
	CtGameTypes offered = games->tileSettings;
	if (TileType == CtTileType::TeamFirstCapture)
		offered.erase(TerritoryContestGameType::Race);
	// A second call replaces the rules and starts again from the seed.
	baseRules.emplace(RandomiserSeed, offered, mapGenerationSettings);
}

} // namespace Orvel
