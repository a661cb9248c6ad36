#pragma once

#include "orvel/territory/map/ct_tile.h"

#include <algorithm>
#include <map>

namespace Orvel {

struct HexfallCtSettings;

// The ids of each tile's neighbours, by the tile's id.
using CtNeighbourIds = std::map<int32_t, std::vector<int32_t>>;

template <std::derived_from<CtTile> Tile = CtTile, std::derived_from<CtTeam> Team = CtTeam>
struct CtMap {
	// Column by column, with x and y ascending.
	std::vector<Tile> tiles;
	std::vector<Team> teams;
	std::optional<CtNeighbourIds> neighbours;
};

// Every client derives an event's map by itself, and all must arrive at the same one. So the order of the tiles, the order of the
// draws and the width of each number are rules.
namespace CtMapGenerator {

// For hosts to seat guilds by. On the map, team t always starts at position t.
constexpr std::array TeamStartingIndexes = {0, 2, 4, 1, 5, 3};

// The default settings take about 700.
constexpr int32_t kMostAttempts = 1'000'000;

// The tiles' rules point into the settings, which must outlive the map. Throws when the settings allow no map.
CtMap<> GenerateMap(std::string_view eventId, const HexfallCtSettings& ctSettings, bool generateTilesNeighbours);
template <class...>
void GenerateMap(std::string_view, const HexfallCtSettings&&, bool) = delete;

// The same in the host's own classes.
template <class Tile, class Team>
CtMap<Tile, Team> GenerateMap(std::string_view eventId, const HexfallCtSettings& ctSettings, bool generateTilesNeighbours)
{
	CtMap<> plain = GenerateMap(eventId, ctSettings, generateTilesNeighbours);
	CtMap<Tile, Team> map = {.neighbours = std::move(plain.neighbours)};
	for (CtTile& tile : plain.tiles)
		static_cast<CtTile&>(map.tiles.emplace_back()) = std::move(tile);
	for (const CtTeam& team : plain.teams)
		static_cast<CtTeam&>(map.teams.emplace_back()) = team;
	return map;
}

constexpr std::array<HexCoordinates, 6> kNeighbourSteps = {{{0, 2}, {0, -2}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}}};

// From the centre towards the corner of each team position.
constexpr std::array<HexCoordinates, 6> kCornerSteps = {{{0, 2}, {1, 1}, {1, -1}, {0, -2}, {-1, -1}, {-1, 1}}};

// Null when there is none.
auto* FindTile(std::ranges::forward_range auto& tiles, int32_t x, int32_t y)
{
	const auto found = std::ranges::find_if(tiles, [=](const CtTile& tile) { return tile.X == x && tile.Y == y; });
	return found == std::ranges::end(tiles) ? nullptr : &*found;
}

// Null for a position without a corner.
auto* FindTeamIndexStartingTile(int32_t teamIndex, std::ranges::forward_range auto& tiles, int32_t mapSize)
{
	const bool hasCorner = teamIndex >= 0 && teamIndex < std::ssize(kCornerSteps);
	return hasCorner ? FindTile(tiles, kCornerSteps[teamIndex].x * mapSize, kCornerSteps[teamIndex].y * mapSize) : nullptr;
}

auto GetNeighbours(const CtTile& source, std::ranges::forward_range auto& tiles, const std::vector<const CtTile*>& excluded = {})
{
	std::vector<decltype(FindTile(tiles, 0, 0))> neighbours;
	for (const auto [x, y] : kNeighbourSteps) {
		auto* tile = FindTile(tiles, source.X + x, source.Y + y);
		if (tile && std::ranges::count(excluded, tile) == 0)
			neighbours.push_back(tile);
	}
	return neighbours;
}

} // namespace CtMapGenerator
} // namespace Orvel
