/*
 * Derives an event's map from its id and the settings. The id gives the seed of one Random, which
 * first draws the kinds of relics and then places banners and relics, over and over, until they
 * lie central enough and no team is favoured too much. Last, the tiles get their rules, and the
 * relic tiles take the drawn kinds in map order. The start areas hold pointers into the map's
 * tiles, so no tile may be added or moved while they are in use.
 */
#include "orvel/territory/map/ct_map_generator.h"

#include "orvel/territory/map/random_extensions.h"
#include "orvel/territory/settings/ct_settings.h"
#include "orvel/utils/extensions.h"

namespace Orvel::CtMapGenerator {
namespace {

using Extensions::RandomExtensions::GetRandomItem;
using Tiles = std::vector<CtTile>;
using RelicKinds = std::vector<TerritoryContestRelicType>;

// What a banner or a relic is worth to a team, by the ring of its start area.
constexpr std::pair<int32_t, int32_t> StartingAreaTileValues[] = {{1, 5}, {2, 2}, {3, 1}};

// The tiles around a team's start. Ring n is n + 1 steps away: the first captures belong to no ring.
struct StartAreaTiles {
	std::map<int32_t, std::vector<const CtTile*>> RangedTiles;
};

// The tiles that can still take a banner or a relic, in the map's order and with their weights.
struct EmptyTiles {
	std::vector<std::pair<CtTile*, float>> chances;
	double total = 0;
};

void CheckSettings(const HexfallCtSettings& settings)
{
	if (!settings.MapGenerationSettings)
		throw std::invalid_argument("MapGenerationSettings are missing");
	// Each team needs a corner of its own in kCornerSteps: CreateStartingAreas dereferences the
	// starting tile without a null check.
	if (settings.MaxGuilds < 1 || settings.MaxGuilds > std::ssize(kCornerSteps))
		throw std::invalid_argument(fmt::format("MaxGuilds must be 1 to {}, not {}", kCornerSteps.size(), settings.MaxGuilds));
	if (settings.MapSize < 0 || settings.MapSize > kLargestMapSize)
		throw std::invalid_argument(fmt::format("MapSize must be 0 to {}, not {}", kLargestMapSize, settings.MapSize));
}

bool IsOnMap(int32_t x, int32_t y, int32_t mapSize)
{
	// A step changes x + y by 2, 0 or -2, so an odd sum is no tile. With a size of 1, the centre
	// and its six neighbours remain.
	return (x + y) % 2 == 0 && DistanceToCenter(x, y) <= mapSize;
}

bool IsRandomised(const CtTile* tile)
{
	return tile->TileType == CtTileType::Banner || tile->TileType == CtTileType::Relic;
}

Tiles GenerateAllTiles(int32_t mapSize)
{
	Tiles tiles;
	for (int32_t x = -mapSize; x <= mapSize; ++x) {
		for (int32_t y = -2 * mapSize; y <= 2 * mapSize; ++y) {
			if (!IsOnMap(x, y, mapSize))
				continue;
			CtTile& tile = tiles.emplace_back();
			tile.Id = ConvertCoordinatesToId(x, y);
			tile.X = x;
			tile.Y = y;
		}
	}
	return tiles;
}

CtNeighbourIds ListNeighbours(const Tiles& tiles, int32_t mapSize)
{
	CtNeighbourIds neighbours;
	for (const CtTile& tile : tiles) {
		// Makes an entry even for a tile without neighbours, as on a map of size 0. On larger maps
		// a corner lists three.
		std::vector<int32_t>& ids = neighbours[tile.Id];
		for (const auto [x, y] : kNeighbourSteps) {
			if (IsOnMap(tile.X + x, tile.Y + y, mapSize))
				ids.push_back(ConvertCoordinatesToId(tile.X + x, tile.Y + y));
		}
	}
	return neighbours;
}

// The map has no holes, so the steps between two tiles are their distance.
StartAreaTiles CacheStartAreaTiles(int32_t range, const CtTile& start, const Tiles& tiles)
{
	StartAreaTiles area;
	for (const CtTile& tile : tiles) {
		// A tile 2 steps from the start is in ring 1, so a range of 3 takes in steps 2 to 4.
		const int32_t ring = DistanceToCenter(tile.X - start.X, tile.Y - start.Y) - 1;
		if (ring >= 1 && ring <= range)
			area.RangedTiles[ring].push_back(&tile);
	}
	return area;
}

std::vector<StartAreaTiles> CreateStartingAreas(const HexfallCtSettings& settings, CtMap<>& map)
{
	std::vector<StartAreaTiles> areas;
	for (int32_t team = 0; team < settings.MaxGuilds; ++team) {
		map.teams.push_back({.PositionIndex = team});
		CtTile& start = *FindTeamIndexStartingTile(team, map.tiles, settings.MapSize);
		start.TileType = CtTileType::TeamStart;
		start.TeamIndex = team;

		// On a smaller map, two teams would share a first capture.
		if (settings.MapSize > 2) {
			// At size 2, the tile (1, 3) is one step from both starts (0, 4) and (2, 2).
			for (CtTile* neighbour : GetNeighbours(start, map.tiles))
				neighbour->TileType = CtTileType::TeamFirstCapture;
		}
		areas.push_back(CacheStartAreaTiles(settings.MapGenerationSettings->TeamStartAreaRange, start, map.tiles));
	}
	return areas;
}

// Distinct kinds in the order first drawn. A repeat costs a draw.
RelicKinds GetRandomRelicKnowledge(Random& random, int32_t wanted)
{
	const RelicKinds& base = CtRelics::BaseRelics();
	RelicKinds kinds;
	// Stops at the number of base relics when more are wanted; RollBaseTileValues then throws for
	// want of kinds.
	while (std::ssize(kinds) < wanted && kinds.size() < base.size()) {
		const TerritoryContestRelicType kind = GetRandomItem(random, base);
		if (std::ranges::count(kinds, kind) == 0)
			kinds.push_back(kind);
	}
	return kinds;
}

// Takes back the banners and relics of the attempt before.
EmptyTiles ClearPlacement(Tiles& tiles)
{
	EmptyTiles empty;
	for (CtTile& tile : tiles) {
		// Done before the test below, so that a freed tile can be drawn again. Team starts and
		// first captures keep their type and are never drawn.
		if (IsRandomised(&tile))
			tile.TileType = CtTileType::Regular;
		if (tile.TileType == CtTileType::Regular)
			empty.total += empty.chances.emplace_back(&tile, tile.Probability()).second;
	}
	return empty;
}

void AllocateTiles(int32_t count, CtTileType type, Random& random, EmptyTiles& empty)
{
	for (int32_t placed = 0; placed < count; ++placed) {
		CtTile* tile = GetRandomItem(random, empty.chances, empty.total);
		tile->TileType = type;
		// Erasing keeps the order of the rest, which the next draw depends on; swapping in the
		// last tile could give another map.
		empty.chances.erase(std::ranges::find(empty.chances, tile, &std::pair<CtTile*, float>::first));
		empty.total -= tile->Probability();
	}
}

bool IsCentralEnough(const Tiles& tiles, const HexfallCtSettings& settings)
{
	const CtMapGenerationSettings& generation = *settings.MapGenerationSettings;
	// A proportion of 0.5 on a map of size 7 gives 3.5, so tiles up to 3 steps from the centre
	// count.
	const float centralRange = generation.MapCentralAreaProportion * static_cast<float>(settings.MapSize);
	int32_t placed = 0;
	int32_t central = 0;
	for (const CtTile& tile : tiles) {
		if (!IsRandomised(&tile))
			continue;
		++placed;
		if (static_cast<float>(tile.DistanceToCenter()) <= centralRange)
			++central;
	}
	// With nothing placed there is no share to work out, and the map passes.
	return placed == 0 || generation.MinTileProportionInCenter <= static_cast<float>(central) / static_cast<float>(placed);
}

int32_t GetTeamProximityScore(const StartAreaTiles& area)
{
	int32_t score = 0;
	// One banner in ring 1 and two relics in ring 2 make 5 + 2 * 2 = 9. All three rings must
	// exist, so TeamStartAreaRange has to be at least 3.
	for (const auto& [ring, weight] : StartingAreaTileValues) {
		const auto found = area.RangedTiles.find(ring);
		if (found == area.RangedTiles.end())
			throw std::out_of_range(fmt::format("A start area has no ring {}: TeamStartAreaRange or MapSize is too small", ring));
		score += weight * static_cast<int32_t>(std::ranges::count_if(found->second, IsRandomised));
	}
	return score;
}

bool IsValidMap(const Tiles& tiles, const HexfallCtSettings& settings, const std::vector<StartAreaTiles>& startAreas)
{
	if (!IsCentralEnough(tiles, settings))
		return false;
	// Needs at least one area, which CheckSettings ensures by refusing fewer than one guild.
	// Scores of 9, 7 and 12 lie 5 apart.
	const auto [lowest, highest] = std::ranges::minmax(startAreas | std::views::transform(GetTeamProximityScore));
	return highest - lowest <= settings.MapGenerationSettings->MaxTeamScoreSeparation;
}

void PlaceFairly(Tiles& tiles, const HexfallCtSettings& settings, const std::vector<StartAreaTiles>& startAreas, Random& random)
{
	for (int32_t attempt = 0; attempt < kMostAttempts; ++attempt) {
		// Random is not reset between attempts: each goes on from the draws of the one before, so
		// the number of attempts shapes the map.
		EmptyTiles empty = ClearPlacement(tiles);
		AllocateTiles(settings.MapGenerationSettings->BannerTileCount, CtTileType::Banner, random, empty);
		AllocateTiles(settings.MapGenerationSettings->RelicTileCount, CtTileType::Relic, random, empty);
		if (IsValidMap(tiles, settings, startAreas))
			return;
	}
	throw std::runtime_error(fmt::format("No fair map was found in {} attempts", kMostAttempts));
}

void RollBaseTileValues(Tiles& tiles, const RelicKinds& relicKinds, int32_t seed, const CtMapGenerationSettings& settings)
{
	auto nextRelic = relicKinds.begin();
	for (CtTile& tile : tiles) {
		if (tile.TileType == CtTileType::TeamStart)
			continue;
		// The sum is used only if it stays below INT32_MAX: for tile 10, a seed of 2147483637 is
		// already too large, and the id alone serves.
		tile.RandomiserSeed = seed < INT32_MAX - tile.Id ? tile.Id + seed : tile.Id;
		tile.GenerateBaseRules(settings);
		if (tile.TileType != CtTileType::Relic)
			continue;
		if (nextRelic == relicKinds.end())
			throw std::out_of_range("Not enough relics to select from!");
		tile.RelicType = *nextRelic++;
	}
}

} // namespace

CtMap<> GenerateMap(std::string_view eventId, const HexfallCtSettings& ctSettings, bool generateTilesNeighbours)
{
	CheckSettings(ctSettings);
	const int32_t seed = RandomSeeds::Get(eventId);
	Random random(seed);

	CtMap<> map = {.tiles = GenerateAllTiles(ctSettings.MapSize)};
	if (generateTilesNeighbours)
		map.neighbours = ListNeighbours(map.tiles, ctSettings.MapSize);
	const std::vector<StartAreaTiles> startAreas = CreateStartingAreas(ctSettings, map);
	// Drawn before the placement from the same Random; swapping the two would shift the draws and
	// change the map.
	const RelicKinds relicKinds = GetRandomRelicKnowledge(random, ctSettings.MapGenerationSettings->RelicTileCount);
	PlaceFairly(map.tiles, ctSettings, startAreas, random);
	RollBaseTileValues(map.tiles, relicKinds, seed, *ctSettings.MapGenerationSettings);
	return map;
}

} // namespace Orvel::CtMapGenerator
