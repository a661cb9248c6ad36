/*
 * Checks how duel records become a rank and how the Stats wallet is cached. The rank is a plain
 * function of wins, draws and losses, tested on its own with a table. The manager tests then feed
 * it through the cache and the bank, and check that objectives read the same statistics.
 */
#include "settings/document/sections.h"
#include "support/player/wallet_test.h"
#include "user/stats/objectives.h"
#include "user/wallets/stats_manager.h"

using namespace User;

namespace {

TEST(DuelRank, ComesFromNetWinsOrElseFromExperience)
{
	// Ten wins against ten losses give rank 1, and one draw more lifts that to 2. From a net win
	// of 1 the rank is at least 3, and it rises in steps, such as 7 at a net 14 and 8 at 15, up to
	// 14.
	const std::pair<RankedRecord, int> cases[] = {
		{{.draws = 5}, 0},
		{{.draws = 3, .losses = 4}, 1},
		{{.wins = 10, .losses = 10}, 1},
		{{.wins = 10, .draws = 1, .losses = 10}, 2},
		{{.wins = 31, .losses = 30}, 3},
		{{.wins = 14}, 7},
		{{.wins = 15}, 8},
		{{.wins = 38}, 11},
		{{.wins = 39}, 12},
		{{.wins = 63}, 14},
		{{.wins = INT64_MAX}, 14},
	};
	for (const auto& [record, rank] : cases)
		EXPECT_EQ(DuelRankOf(record, {}), rank) << record.wins << " wins, " << record.losses << " losses";

	// A net 50 wins would rank at least 12 by score, as 39 already does, so the 2 can only come
	// from the other way of ranking.
	EXPECT_EQ(DuelRankOf({.wins = 55, .losses = 5}, {.useScores = false}), 2);
}

TEST(DuelRank, MalformedStepsGiveTheLowestWinningRank)
{
	using Steps = std::vector<std::vector<int>>;
	// One bad step spoils the whole table, even after a good one.
	for (const Steps& steps : {Steps(), Steps{{0, 3}, {5}}, Steps{{0, 0}}, Steps{{0, 3}, {5, -1}}}) {
		const LogCapture log;
		EXPECT_EQ(DuelRankOf({.wins = 50}, {.scoreSteps = steps}), 3);
		EXPECT_EQ(log.Count("Invalid score steps @ duel sku settings!"), 1);
	}
}

using StatsManagerTest = WalletTest;

TEST_F(StatsManagerTest, StatisticsKeepTheirWidthAndFeedTheObjectives)
{
	PlayerStatsManager& stats = *player->PlayerStatsManager;
	stats.SetStatsCache({{"PopPlimp", 3'000'000'000}, {"NoSuchStat", 1}, {"WinGameWithHero:1", 4}});

	EXPECT_EQ(stats.GetCachedStat(StatType::PopPlimp), 3'000'000'000);
	EXPECT_EQ(stats.GetHeroCachedStat(StatType::WinGameWithHero, HeroId::Harrow), 4);
	// The raw cache keeps the unknown name, while the wrappers hold just the two that could be
	// parsed. Progress is an int, so 3'000'000'000 is capped at INT32_MAX.
	EXPECT_EQ(stats.CachedServerStats().size(), 3);
	EXPECT_EQ(stats.StatWrappers().size(), 2);
	EXPECT_EQ(PopPlimpObjective().GetProgress(), INT32_MAX);

	LogOut();
	EXPECT_EQ(PopPlimpObjective().GetProgress(), 0);
}

TEST_F(StatsManagerTest, TheDuelRankIsFromFreshStatisticsOrNotAtAll)
{
	PlayerStatsManager& stats = *player->PlayerStatsManager;
	PutInBank(account, "Stats", {{"RankedWin", 20}, {"RankedLoss", 5}});
	EXPECT_FALSE(stats.HasValidCache());
	// Net 15 wins give rank 8, as in the table above.
	EXPECT_EQ(Await(stats.GetDuelRank()), 8);
	EXPECT_TRUE(stats.HasValidCache());

	const LogCapture log;
	wire->Fail(kBalances);
	// A cached rank is at hand, yet a failed refresh throws rather than returning it.
	EXPECT_THROW(Await(stats.GetDuelRank()), Vessa::NetworkException);
	Await(stats.TryRefreshAllStats());
	EXPECT_FALSE(stats.HasValidCache());
}

} // namespace
