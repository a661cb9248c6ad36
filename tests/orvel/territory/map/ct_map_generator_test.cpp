/*
 * Pins down how a territory map is generated from an event id and settings, and how its tiles are
 * numbered, named and linked. The same input must give the same map, so the results are compared
 * with fixed values for types, games, relics and seeds. Later tests check hosts' own tile and team
 * classes, the smallest map, settings that must be refused, and the codes of tiles.
 */
#include "orvel/territory/map/ct_map_generator.h"

#include "orvel/territory/settings/ct_settings.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

namespace Orvel {
namespace {

using namespace CtMapGenerator;
using testing::ElementsAre;

// An empty document leaves the default settings; a test names only what it changes.
HexfallCtSettings Settings(std::string_view document = "{}")
{
	return FromJsonText<HexfallCtSettings>(document);
}

// Other clients arrive at these values too: if this fails, players no longer see the same map.
TEST(TerritoryMap, AnEventAlwaysGivesTheSameMap)
{
	const HexfallCtSettings settings = Settings();
	const CtMap<> map = GenerateMap("e1", settings, false);

	std::string types;
	std::string games;
	std::vector<int> relics;
	for (const CtTile& tile : map.tiles) {
		// One letter for each tile in map order, picked by the number of its type. The games below
		// line up with it, with "-" for a tile without rules.
		types += "SfBR."[static_cast<int>(tile.TileType)];
		games += tile.BaseRules() ? std::to_string(static_cast<int>(tile.BaseRules()->GameType)) : "-";
		if (tile.RelicType != TerritoryContestRelicType::None)
			relics.push_back(static_cast<int>(tile.RelicType));
	}
	EXPECT_EQ(types,
		"Sf....fSff.....ff.B....B..B.B.R.BB..R.RR..R.R.B..B.RBB.BB.B...Rf..R...RRBRB.fSf..R..R"
		"B.R..fSf.B.BR..RR...f.....BRRR......B.....R..B.......BB...R.....R..ffB....ffSf....fS");
	EXPECT_EQ(games,
		"-211201-222211111002221212211110332232221111300000233322010111110002221222222-1100002"
		"222222-123232211111122222120000111111111223200100001222222322211111222100011-111222-");
	ASSERT_EQ(relics.size(), 24u);
	EXPECT_THAT(std::span(relics).first(5), ElementsAre(19, 39, 26, 12, 7));
	EXPECT_EQ(FindTile(map.tiles, 7, -7)->TeamIndex, 2);
	// The tile points into the settings and holds no copy, so the settings must outlive the map.
	EXPECT_EQ(FindTile(map.tiles, 0, 0)->BaseRules()->TowerSettings, &*settings.MapGenerationSettings->TowerSettings);
	EXPECT_FALSE(map.neighbours);
}

TEST(TerritoryMap, ATilesSeedIsItsIdAloneWhereTheSumWouldNotFit)
{
	const HexfallCtSettings settings = Settings();
	const CtMap<> small = GenerateMap("2n9c", settings, false); // 123456
	// The event id is read in base 36 and the tile's id is added: (3, -5) has id 31005, and 123456
	// + 31005 = 154461. The corner tile at (0, 14) keeps 0.
	EXPECT_EQ(FindTile(small.tiles, 3, -5)->RandomiserSeed, 154461);
	EXPECT_EQ(FindTile(small.tiles, 0, 14)->RandomiserSeed, 0);

	const CtMap<> large = GenerateMap("zik0zh", settings, false); // 2 below the largest
	EXPECT_EQ(FindTile(large.tiles, 0, 0)->RandomiserSeed, INT32_MAX - 2);
	// Adding id 2 would give exactly INT32_MAX, which already counts as not fitting, so the seed
	// is the id alone.
	EXPECT_EQ(FindTile(large.tiles, 0, 2)->RandomiserSeed, 2);
}

TEST(TerritoryMap, HostsGetTheirOwnClassesAndTheNeighbours)
{
	struct Tile : CtTile {};
	struct Team : CtTeam {};
	const HexfallCtSettings settings = Settings(R"({"MaxGuilds": 2})");
	const CtMap<Tile, Team> map = GenerateMap<Tile, Team>("", settings, true);

	ASSERT_EQ(map.teams.size(), 2u);
	EXPECT_EQ(map.teams[1].PositionIndex, 1);
	// An id is 10000 times x plus y, both without sign, with 1000 added for a negative y and
	// 10000000 for a negative x. So 10011001 is (-1, -1).
	EXPECT_THAT(map.neighbours->at(0), ElementsAre(2, 1002, 10001, 11001, 10010001, 10011001));
	EXPECT_THAT(map.neighbours->at(14), ElementsAre(12, 10013, 10010013));
	// The tiles in the last argument are left out, here the neighbour at (0, 12).
	EXPECT_THAT(GetNeighbours(*FindTile(map.tiles, 0, 14), map.tiles, {FindTile(map.tiles, 0, 12)}),
		ElementsAre(FindTile(map.tiles, 1, 13), FindTile(map.tiles, -1, 13)));
	EXPECT_EQ(FindTeamIndexStartingTile(6, map.tiles, 7), nullptr);
	for (const Tile& tile : map.tiles) {
		EXPECT_EQ(ConvertIdToCoordinates(tile.Id), (HexCoordinates{tile.X, tile.Y}));
		EXPECT_NE(tile.Code(), "ZZZ");
	}
}

TEST(TerritoryMap, TheSmallestMapHasNoFirstCaptures)
{
	const HexfallCtSettings settings =
		Settings(R"({"MapSize": 2, "MapGenerationSettings": {"BannerTileCount": 0, "RelicTileCount": 0}})");
	// Size 2 has 1 + 6 + 12 = 19 tiles. Six are starting tiles, and without banners or relics the
	// other 13 must be Regular.
	EXPECT_EQ(std::ranges::count(GenerateMap("e1", settings, false).tiles, CtTileType::Regular, &CtTile::TileType), 13);
}

TEST(TerritoryMap, SettingsThatAllowNoMapAreRefused)
{
	// Each document departs from the defaults just enough to fail, and the second text need only
	// be part of the message. In the last row, a share of 2 in the centre is more than a map can
	// have, so generation must end with an error.
	const std::pair<const char*, const char*> cases[] = {
		{R"({"MaxGuilds": 7})", "MaxGuilds"},
		{R"({"MaxGuilds": 0})", "MaxGuilds"},
		{R"({"MapSize": -1})", "MapSize"},
		{R"({"MapSize": 500})", "MapSize"},
		{R"({"MapSize": 3})", "itemChances must contain"},
		{R"({"MapGenerationSettings": {"TeamStartAreaRange": 2}})", "no ring 3"},
		{R"({"MaxGuilds": 1, "MapGenerationSettings": {"RelicTileCount": 36}})", "Not enough relics to select from!"},
		{R"({"MapGenerationSettings": {"GameSettings": {}}})", "NO_TILE_GAME_SETTINGS"},
		{R"({"MapGenerationSettings": {"GameSettings": {"Regular": {}}}})", "itemChances must contain"},
		{R"({"MapSize": 1, "MapGenerationSettings": {"BannerTileCount": 1, "RelicTileCount": 0, "MinTileProportionInCenter": 2}})",
			"No fair map"},
	};
	for (const auto& [document, message] : cases) {
		const HexfallCtSettings settings = Settings(document);
		EXPECT_THAT(
			[&] { GenerateMap("e1", settings, false); }, testing::ThrowsMessage<std::exception>(testing::HasSubstr(message)))
			<< document;
	}
}

TEST(TerritoryMap, TilesAreKnownByTheirCodes)
{
	// The first letter follows the nearest corner, A to F, with M for the centre. The third counts
	// rings inwards from the edge: ring 7 gives A and ring 1 gives G, as at (0, -2), but (-1, -1)
	// has H. A tile outside the map, like (8, 0), gets ZZZ.
	const std::tuple<int, int, const char*> cases[] = {{0, 0, "MRX"}, {0, -14, "AAA"}, {0, -2, "AAG"}, {1, -13, "ABA"},
		{-3, -11, "AGA"}, {7, -7, "BAA"}, {2, 0, "BBF"}, {7, 7, "CAA"}, {0, 14, "DAA"}, {-7, 7, "EAA"}, {-7, -1, "FGA"},
		{-1, -1, "FAH"}, {8, 0, "ZZZ"}};
	for (const auto& [x, y, code] : cases) {
		CtTile tile;
		tile.Id = ConvertCoordinatesToId(x, y);
		EXPECT_EQ(tile.Code(), code);
	}
}

} // namespace
} // namespace Orvel
