/*
 * Reads territory settings from JSON and checks what the reader makes of them: sections that are
 * missing or null get their defaults, durations are brought within limits, and a score decay that
 * cannot be used gives way to the next one. The later tests go through the default tables
 * themselves, to see that weights add up and that names in one table exist in another. Read is the
 * way in for most of this.
 */
#include "orvel/territory/settings/ct_settings.h"

#include "orvel/territory/settings/ct_defaults.h"

#include <gtest/gtest.h>
#include <ranges>

namespace Orvel {
namespace {

using enum CtTileType;

HexfallCtSettings Read(std::string_view document)
{
	return Vessa::JsonValue::Parse(document).As<HexfallCtSettings>();
}

TEST(TerritorySettings, MissingSectionsAreFilledAndPresentOnesLeftAlone)
{
	const HexfallCtSettings settings =
		Read(R"({"Tickets": null, "MapGenerationSettings": {"MapSettings": {}, "TowerSettings": null,
		"GameSettings": {"2": {"tileSettings": {"Boss": {}, "0": {}}}}, "BossSpecialTowers": {"b": [{"Magic": null}]}}})");
	EXPECT_EQ(settings.Tickets.Start(), 3);
	EXPECT_EQ(settings.RewardSettings->Find(Regular)->value().FirstVictory, (CtRewardCounts{100, 2}));
	EXPECT_EQ(settings.TileTypeScoring->Find(Banner)->value().Hold, 40);

	const CtMapGenerationSettings& map = *settings.MapGenerationSettings;
	// A null section gets the whole default table, here 22 towers, while an empty MapSettings
	// stays empty and GameSettings keeps its single tile type.
	EXPECT_EQ(map.TowerSettings->size(), 22u);
	EXPECT_TRUE(map.MapSettings->waterTowerModifiers.empty());
	EXPECT_EQ(map.BossSpecialTowers->Find("b")->at(0), TowerLists{});
	ASSERT_EQ(map.GameSettings->size(), 1u);
	// The key "2" is read as Banner, so a tile type may be given by number. Boss comes first here
	// as it does in the document.
	EXPECT_EQ(map.GameSettings->Find(Banner)->tileSettings.begin()->first, TerritoryContestGameType::Boss);
}

TEST(TerritorySettings, DurationsAreKeptWithinTheirLimits)
{
	HexfallCtSettings settings = Read(R"({"Competitive": {"SignupPeriod": "10.00:00:00", "SignupCooldown": "01:00:00"},
		"TileTypeScoring": {"Regular": {"HoldInterval": "00:10:00"}, "Relic": null, "Banner": {"HoldInterval": "02:00:00"}}})");
	// Ten days are cut to six and one hour is raised to four; the two days further down lie within
	// the limits and stay.
	EXPECT_EQ(settings.Competitive.SignupPeriod, 144h);
	EXPECT_EQ(settings.Competitive.SignupCooldown, 4h);
	EXPECT_EQ(settings.TileTypeScoring->Find(Regular)->value().HoldInterval, 30min);
	EXPECT_EQ(settings.TileTypeScoring->Find(Banner)->value().HoldInterval, 2h);
	EXPECT_EQ(Read(R"({"Competitive": {"SignupCooldown": "2.00:00:00"}})").Competitive.SignupCooldown, 48h);
}

TEST(TerritorySettings, ATileFallsBackOnTheNextUsableDecay)
{
	HexfallCtSettings settings = Read(R"({"ScoreIncrements": {}, "TileScoreIncrements": {
		"Banner": {"DegradationMultipliers": []}, "TeamStart": {"DegradationIntervals": "00:00:00"},
		"Relic": {"DegradationMultipliers": [1, 0]}, "Regular": {"DegradationMultipliers": [1, 1, 1, 0]}}})");
	// The time held is the hours before the multiplier falls to zero: [1, 0] gives one hour, [1,
	// 1, 1, 0] gives three.
	EXPECT_EQ(settings.GetScoreIncrements(Relic)->GetMaxTileHeld(), 1h);
	// Banner has no multipliers, TeamStart has an interval of zero and the last has no type, so
	// all three use what Regular has.
	for (const auto type : {std::optional(Banner), std::optional(TeamStart), std::optional<CtTileType>()})
		EXPECT_EQ(settings.GetScoreIncrements(type)->GetMaxTileHeld(), 3h);

	settings.TileScoreIncrements->erase(Regular);
	ASSERT_TRUE(settings.ScoreIncrements);
	// Without Regular the general increments come next. The addresses are compared, since the
	// result points into the settings and is no copy.
	EXPECT_EQ(settings.GetScoreIncrements(Banner), &*settings.ScoreIncrements);
	EXPECT_EQ(Read(R"({"ScoreIncrements": {"DegradationMultipliers": []}})").GetScoreIncrements(Banner), nullptr);
}

TEST(TerritorySettings, TheGoldmereBonusRoundsHalvesToEvenAndIsAtLeastOne)
{
	// The results fit a quarter of the reward: 2.5 becomes 2, 3.5 becomes 4, and 0.25 would be 0
	// but is raised to 1.
	for (const auto& [reward, bonus] : {std::pair{10, 2}, {14, 4}, {1, 1}, {0, 1}})
		EXPECT_EQ(HexfallCtSettings().GetGoldmereBonusRewards(reward), bonus) << reward;
}

TEST(TerritorySettings, TheDefaultsSurviveBeingWrittenAndReadAgain)
{
	const std::string written = ToJsonText(Read("{}"));
	EXPECT_EQ(ToJsonText(Read(written)), written);
	EXPECT_EQ(ToJsonText(BaseGuildMetadata{GuildStance::Casual}), R"({"stance":"Casual"})");
}

TEST(TerritorySettings, TheDefaultWeightsOfEveryChoiceAddUpToOne)
{
	const auto expectWhole = [](std::ranges::input_range auto&& weights, const char* choice) {
		double sum = 0;
		for (const float weight : weights)
			sum += weight;
		EXPECT_NEAR(sum, 1, 1e-6) << choice;
	};
	const HexfallCtSettings settings = Read("{}");
	for (const auto& [tileType, tile] : *settings.MapGenerationSettings->GameSettings) {
		std::vector<float> proportions;
		for (const auto& [gameType, game] : tile.tileSettings) {
			SCOPED_TRACE(ToString(tileType) + " " + ToString(gameType));
			// A game type with no share still counts in the sum, but its other sections are not
			// looked at.
			if (proportions.emplace_back(game.proportion) == 0)
				continue;
			expectWhole(std::array{game.heroes->playerChosen, game.heroes->defined, game.heroes->none}, "heroes");
			expectWhole(std::array{game.towers->regular, game.towers->perTowerCap, game.towers->maxTowers}, "towers");
			expectWhole(std::array{game.mapDifficulty->beginner, game.mapDifficulty->intermediate, game.mapDifficulty->advanced},
				"mapDifficulty");
			expectWhole(
				std::array{game.gameDifficulty->easy, game.gameDifficulty->medium, game.gameDifficulty->hard}, "gameDifficulty");
			expectWhole(*game.mapModeProportions | std::views::values, "mapModeProportions");
			if (const auto& m = game.modifiers)
				expectWhole(
					std::array{m->noModifiers, m->gargantSpeed, m->gargantHealth, m->plimpSpeed, m->clayHealth, m->regrowRate},
					"modifiers");
		}
		expectWhole(proportions, "game types");
	}
}

TEST(TerritorySettings, TheDefaultTablesNameOnlyKnownMapsAndTowers)
{
	// The table of water tower modifiers serves as the list of known maps, as the tower settings
	// do for towers.
	const auto maps = CtDefaults::GetDefaultMapSettings().waterTowerModifiers;
	EXPECT_EQ(maps.size(), 61u);
	const auto [hard, easy] = CtDefaults::GetDefaultInjectedSettings();
	for (const Vessa::Texts& names : {hard, easy, *CtDefaults::RELIC_Boss().mapBlacklist}) {
		for (const std::string& name : names)
			EXPECT_TRUE(maps.contains(name)) << name;
	}

	const CtTowerSettings towers = CtDefaults::GetDefaultTowerSettings();
	for (const auto& [boss, records] : CtDefaults::GetDefaultBossSpecialTowers()) {
		for (const TowerLists& lists : records) {
			for (const Vessa::Texts& names : {lists.Primary, lists.Military, lists.Magic, lists.Support, lists.AllTowers}) {
				for (const std::string& name : names)
					EXPECT_TRUE(towers.contains(name)) << name;
			}
		}
	}
}

} // namespace
} // namespace Orvel
