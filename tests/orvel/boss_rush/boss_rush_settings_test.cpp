/*
 * Reads boss rush settings and leaderboard rewards from JSON and reward texts, and pins down what
 * happens where the input is partial, too long or malformed. Gaps in the settings are filled while
 * usable values stay. Figures are looked up from the stage override to the boss's own value to a
 * general fallback, and rewards are reduced to trophies, a badge and a position.
 */
#include "orvel/boss_rush/boss_rush_settings.h"
#include "orvel/boss_rush/leaderboard_reward.h"
#include "support/support.h"

#include <algorithm>

using namespace Orvel;

namespace {

BossRushSettings Read(std::string_view document)
{
	return Vessa::JsonValue::Parse(document).As<BossRushSettings>();
}

TEST(BossRushSettings, StagesAndSlotsAreFilledInAndCut)
{
	// A null section counts as absent. Rewards are padded with empty entries to the number of
	// stage scores, five here, so the valid indexes are 0 to 4.
	const BossRushSettings usual = Read(R"({"TicketSettings":null,"RandomSettings":null,"BalanceSettings":null})");
	EXPECT_EQ(usual.StageScores, (std::vector{500, 600, 900, 1000, 2000}));
	EXPECT_EQ(usual.StageRewards, std::vector<Vessa::MaybeText>(5));
	EXPECT_EQ(usual.DailyScoreSlots, 1);
	EXPECT_EQ(usual.GetRequiredScore(4), 2000);
	EXPECT_FALSE(usual.GetRequiredScore(5) || usual.GetRequiredScore(-1));

	// Ten scores are cut to eight, the rewards follow that length, and seven slots come down to
	// four.
	const BossRushSettings cut = Read(R"({"StageScores":[1,2,3,4,5,6,7,8,9,10],"DailyScoreSlots":7})");
	EXPECT_EQ(cut.StageScores, (std::vector{1, 2, 3, 4, 5, 6, 7, 8}));
	EXPECT_EQ(cut.StageRewards->size(), 8u);
	EXPECT_EQ(cut.DailyScoreSlots, 4);

	const BossRushSettings rewarded = Read(R"({"StageRewards":[null,"gold"]})");
	EXPECT_EQ(rewarded.GetStageRewards(1), "gold");
	EXPECT_FALSE(rewarded.GetStageRewards(-1) || rewarded.GetStageRewards(0) || rewarded.GetStageRewards(2));
}

TEST(BossRushSettings, TheRandomiserGetsOnlyWhatItLacks)
{
	const BossRushRandomizerSettings usual = Read("{}").RandomSettings;
	const auto towersWith = [&](bool BossRushTowerSettings::* trait) {
		return std::ranges::count_if(usual.TowerSettings.value(), [&](const auto& tower) { return tower.second.*trait; });
	};
	using Tower = BossRushTowerSettings;
	EXPECT_EQ((std::vector{towersWith(&Tower::isBoostedByWaterMap), towersWith(&Tower::canPopMetal),
				  towersWith(&Tower::canPopCamo), towersWith(&Tower::canRevealCamo), towersWith(&Tower::isCheapTower)}),
		(std::vector<ptrdiff_t>{2, 20, 7, 5, 13}));
	EXPECT_EQ(
		ToJsonText(usual.MapDifficultyChances->at(3)), R"({"Beginner":1.0,"Intermediate":2.0,"Advanced":2.0,"Expert":0.0})");
	EXPECT_EQ(usual.RelicChances->size(), 35u);
	ASSERT_EQ(usual.AvailableBosses->size(), 3u);
	EXPECT_TRUE(usual.BossSpecialTowers->contains(usual.AvailableBosses->back()));

	// Filling in works by whole member: the empty HeroChances and the single relic stay as given,
	// and the absent TowerSettings gets all 22 towers.
	const BossRushRandomizerSettings given =
		Read(R"({"RandomSettings":{"HeroChances":{},"RelicChances":{"3":1}}})").RandomSettings;
	EXPECT_TRUE(given.HeroChances->empty());
	EXPECT_EQ(given.RelicChances->size(), 1u);
	EXPECT_EQ(given.TowerSettings->size(), 22u);
}

TEST(BossRushSettings, AFigureIsTheOverrideThenTheBosssThenTheFallback)
{
	const BossRushSettings settings = Read(R"({"Overrides":{"StageBossHealth":[900],"StageStartingCash":[1,2]},
		"BalanceSettings":{"InitialHealths":{"Own":70},"StartingCash":{"Own":50},"BossSpeeds":null,
		"MapKillCashMultiplier":{"X":2}}})");
	const std::string boss = settings.RandomSettings.AvailableBosses->at(1);
	// StageBossHealth has one entry, so stage 0 gives 900 and stage 1 falls through to the boss:
	// 200 for a known one, though InitialHealths names just Own, and 400 for Nobody. Kill cash
	// multipliers are scaled by 1.0225, so X gives 2 * 1.0225 = 2.045 and the unlisted Y counts as
	// 1.
	const std::pair<float, float> cases[] = {
		{settings.GetInitialHealth(boss, 0), 900},
		{settings.GetInitialHealth(boss, 1), 200},
		{settings.GetInitialHealth("Own", 1), 70},
		{settings.GetInitialHealth("Nobody", 1), 400},
		{Read("{}").GetInitialHealth(boss, -1), 200},
		{settings.GetStartingCash("Own", 1), 2},
		{settings.GetStartingCash("Own", 2), 50},
		{settings.GetStartingCash("Nobody", 2), 2000},
		{settings.GetBossHealthMultiplier(boss), 1},
		{settings.GetBossHealthMultiplier("Nobody"), 0.5f},
		{settings.GetBossSpeedMultiplier(boss), 0.5f},
		{settings.GetBossShield(boss), 0},
		{settings.GetBossShield("Nobody"), 100},
		{settings.GetKillCash(boss), 1000},
		{settings.GetKillCash("Nobody"), 2000},
		{settings.GetKillCashMultiplier("X"), 2.045f},
		{settings.GetKillCashMultiplier("Y"), 1.0225f},
	};
	for (const auto& test : cases)
		EXPECT_EQ(test.first, test.second) << "case " << &test - cases;
	// A negative stage throws here because an override list exists; without one, as in the earlier
	// case, it gives 200.
	EXPECT_THROW(settings.GetInitialHealth(boss, -1), std::out_of_range);
}

TEST(LeaderboardReward, TrophiesAddUpAndTheLastSoundBadgeCounts)
{
	// Entries are split at #, and unusable ones add nothing: 50 + 25 = 75. The number 2147483648
	// is one above the int32_t maximum and is dropped, while a sum beyond it stops at INT32_MAX.
	// Tin with three fields is no sound badge, which leaves Gold standing; true gives Global and
	// yes gives Local.
	const std::tuple<Vessa::MaybeText, int32_t, Vessa::MaybeText> cases[] = {
		{std::nullopt, 0, {}},
		{"TeamTrophy:50##Coins:9#TeamTrophy:25", 75, {}},
		{"TeamTrophy:abc#TeamTrophyX:1#TeamTrophy:1:2#TeamTrophy:2147483648", 0, {}},
		{"TeamTrophy:2147483647#TeamTrophy:1", INT32_MAX, {}},
		{"CTLeaderboardBadge:Gold,1,TRUE,0#CTLeaderboardBadge:Tin,1,true", 0, "Global_Gold"},
		{"CTLeaderboardBadge:Gold,1,true,0#CTLeaderboardBadges:Tin,1,yes,0", 0, "Local_Tin"},
	};
	for (const auto& [text, trophies, badge] : cases) {
		const LeaderboardReward reward("1", text);
		EXPECT_EQ(std::tuple(reward.RawRewards(), reward.TeamTrophies(), reward.TeamBadge()), std::tuple(text, trophies, badge));
	}
}

TEST(LeaderboardReward, APositionIsAPlaceOrAShare)
{
	// The share is the number before the percent sign divided by 100, and text after the sign is
	// ignored. Whatever is neither a whole number nor a percentage leaves both values at -1, yet
	// the reward beside it is still read.
	const std::tuple<std::string, int32_t, float> cases[] = {{R"("10")", 10, -1}, {"7", 7, -1}, {R"("5%")", -1, 0.05f},
		{R"("12.5% or so")", -1, 0.125f}, {R"("%")", -1, -1}, {R"("nan%")", -1, -1}, {R"("1.5")", -1, -1}, {"null", -1, -1}};
	for (const auto& [position, place, share] : cases) {
		const auto reward =
			Vessa::JsonValue::Parse(R"({"Reward":"TeamTrophy:3","position":)" + position + "}").As<LeaderboardReward>();
		EXPECT_EQ(std::tuple(reward.Place(), reward.Perc(), reward.TeamTrophies()), std::tuple(place, share, 3)) << position;
	}
}

} // namespace
