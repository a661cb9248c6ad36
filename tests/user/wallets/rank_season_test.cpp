/*
 * Checks how a player's ranked season standing is read from the RankSeason wallet, which rewards
 * of a tier can be claimed, and when the wallet is fetched again. The fixture installs tier
 * settings and a season event. The earlier tests put a wallet straight into the manager's cache
 * and question it against that event. The later ones go through the bank behind the test wire, to
 * cover refreshes, an opponent's wallet and a failed request.
 */
#include "data/card_id.h"
#include "settings/document/sku_settings.h"
#include "support/player/wallet_test.h"
#include "user/wallets/rank_season_manager.h"

using namespace User;
using Orvel::RewardTable;

namespace {

Orvel::RewardLines Coins(int32_t quantity)
{
	return {{.WalletId = "Currencies", .ItemId = "DuziviRudid", .Quantity = quantity}};
}

// Season 7 has three tiers with steps at 100 and 50 points. The last gives no bonus for a streak.
class RankSeasonTest : public WalletTest {
protected:
	void SetUp() override
	{
		WalletTest::SetUp();
		ChangeSettings([](Sku& sku) {
			Orvel::RankedSeasonTierSettings tier = {
				.StepRewards = {{100, Coins(10)}, {50, Coins(5)}}, .CompletionRewards = Coins(99)};
			sku.RankedSeason = {.WinStreak = 3, .TierSettings = {{"default", {{0, tier}, {1, tier}, {2, tier}}}}};
			sku.RankedSeason->TierSettings["default"][2].HasWinStreakBonus = false;
		});
		season.id = "7";
		// The wallets below match on the id 7. A lookup that took this differing number instead
		// would make them fail.
		season.metadata.seasonNumber = 1;
	}

	PlayerRankSeasonManager& Ranks() const { return *player->PlayerRankSeasonManager; }

	RankedSeasonEvent season;
};

TEST_F(RankSeasonTest, AnotherSeasonsWalletCountsAsNothing)
{
	// A reward tier packs two values into one number, the tier times 1'000'000 plus the points, so
	// 1'000'040 is tier 1 with 40 points. The wallet has no WinStreak, which must read as no value
	// rather than 0.
	Wallet wallet = {{"SeasonId", 7}, {"Tier", 1}, {"Points", 40}, {"AvailableRewardTier", 1'000'040}};
	Ranks().SetRankSeasonCache(wallet);
	EXPECT_EQ(Ranks().GetCachedActiveSeasonTier(season), 1);
	EXPECT_EQ(Ranks().GetCachedActiveSeasonPoints(season), 40);
	EXPECT_EQ(Ranks().TryGetCachedActiveSeasonWinStreak(season), std::nullopt);
	EXPECT_TRUE(Ranks().HasRewardsToClaim(season));

	// Not the same season, though its lower half is.
	wallet["SeasonId"] = 7 + (int64_t{1} << 32);
	Ranks().SetRankSeasonCache(wallet);
	EXPECT_EQ(Ranks().TryGetCachedActiveSeasonTier(season), std::nullopt);
	EXPECT_EQ(Ranks().GetCachedActiveSeasonPoints(season), 0);
	EXPECT_FALSE(Ranks().HasRewardsToClaim(season));
}

TEST_F(RankSeasonTest, RewardsBetweenClaimedAndAvailableCanBeClaimed)
{
	struct Case {
		int64_t claimed;
		int64_t available;

		// Of tier 2's two steps and its completion: claimed (x), claimable (!) or neither (-).
		std::string states;
	};
	// Tier 2 starts at 2'000'000, and its completion is reached at 3'000'000. In the second row
	// the step at 50 is claimed, the step at 100 lies above the claimed mark but within the
	// available one, and the completion is still out of reach. The settings list 100 before 50,
	// yet the states come in rising order.
	const Case cases[] = {
		{2'000'000, 2'000'049, "---"},
		{2'000'050, 2'000'100, "x!-"},
		{2'000'100, 3'000'000, "xx!"},
		{3'000'000, 3'000'000, "xxx"},
	};
	// The two flags form an index in which claimed adds 2 and claimable adds 1. Both together
	// would give '?', which no row expects.
	const auto mark = [](bool hasClaimed, bool canClaim) { return "-!x?"[hasClaimed * 2 + canClaim]; };

	for (const auto& [claimed, available, states] : cases) {
		Ranks().SetRankSeasonCache({{"SeasonId", 7}, {"ClaimedRewardTier", claimed}, {"AvailableRewardTier", available}});
		const TierRewardStatus status = Ranks().GetTierRewardStatus(season, 2);

		std::string found;
		for (const TierStepRewardStatus& step : status.StepRewards)
			found += mark(step.HasClaimed, step.CanClaim);
		found += mark(status.HasClaimedCompletionRewards, status.CanClaimCompletionRewards);
		EXPECT_EQ(found, states);
		EXPECT_EQ(Ranks().HasRewardsToClaim(season), states.find('!') != std::string::npos) << states;
		EXPECT_EQ(status.CompletionRewards, (RewardTable{{"Currencies", {{"DuziviRudid", 99}}}}));
	}
}

TEST(StepRewards, OnlyTheFirstStepOfEqualPointsAndOnlyNamedItemsAreListed)
{
	Orvel::RewardLines withRandom = Coins(1);
	withRandom.push_back({.RandomRewardKey = "RandomRareCard", .Quantity = 1});
	const LogCapture log;

	// Both steps ask for 100 points, so the second is dropped with a log entry. The random line
	// has neither a wallet nor an item id, so it has no place in a table keyed by them.
	const auto steps = PlayerRankSeasonManager::ParseStepRewards({{100, withRandom}, {100, Coins(2)}}, 0, 0, 0);

	ASSERT_EQ(steps.size(), 1);
	EXPECT_EQ(steps[0].Rewards, (RewardTable{{"Currencies", {{"DuziviRudid", 1}}}}));
	EXPECT_EQ(log.Count("single step with RequiredPoints 100"), 1);
}

TEST_F(RankSeasonTest, AStreakCountsWhenItIsLongEnoughAndTheTierGivesABonus)
{
	const auto isOnStreak = [&](int64_t tier, int64_t wins) {
		Ranks().SetRankSeasonCache({{"SeasonId", 7}, {"Tier", tier}, {"WinStreak", wins}});
		return Ranks().IsOnWinStreakForActiveSeason(season);
	};

	// Two wins fall short of the WinStreak of 3. Three are enough in tier 1 but not in tier 2,
	// where HasWinStreakBonus is off.
	EXPECT_FALSE(isOnStreak(1, 2));
	EXPECT_TRUE(isOnStreak(1, 3));
	EXPECT_FALSE(isOnStreak(2, 3));
}

TEST_F(RankSeasonTest, WhatTheFirstMatchOfASeasonPaysForTheLastOneIsRead)
{
	Give("RankSeason", {{"SeasonId", 7}});
	PutInBank(account, "Cards", {{"Lookout", 20}});
	Await(player->RefreshStatsAndXp(GameType::RankedSeason));
	EXPECT_NE(player->GetCardCount(CardId::Lookout), 20);

	// The cards in the bank are picked up only when the season id changes: the refresh within
	// season 7 left the 20 Lookouts unseen, and the step from 7 to 8 brings them in.
	PutInBank(account, "RankSeason", {{"SeasonId", 8}});
	Await(player->RefreshStatsAndXp(GameType::RankedSeason));
	EXPECT_EQ(player->GetCardCount(CardId::Lookout), 20);
}

TEST_F(RankSeasonTest, AnOpponentsStandingIsReadWithoutTouchingOurs)
{
	const TestAccount rival = SignUp("Rival");
	const auto standingWith = [&](const Wallet& amounts) {
		PutInBank(rival, "RankSeason", amounts);
		return Await(Ranks().TryGetOpponentRankedStats(season, rival.id));
	};

	// Amounts put in the rival's bank join those already there, so each line builds on the one
	// before. Season and tier alone do not count as found, since points are needed too. With
	// season 6 the remaining tier and points are ignored.
	EXPECT_EQ(standingWith({{"SeasonId", 7}}), OpponentRankedStats());
	EXPECT_EQ(standingWith({{"Tier", 2}}), (OpponentRankedStats{.tier = 2}));
	EXPECT_EQ(standingWith({{"Points", 30}}), (OpponentRankedStats{.found = true, .tier = 2, .points = 30}));
	EXPECT_EQ(standingWith({{"SeasonId", 6}}), OpponentRankedStats());
	EXPECT_EQ(Ranks().CachedRankSeason(), nullptr);
}

TEST_F(RankSeasonTest, AFailedRefreshLeavesItDirtyUntilAWalletComes)
{
	const LogCapture log;
	wire->Fail(kBalances);
	EXPECT_FALSE(Await(Ranks().TryRefresh()));
	EXPECT_TRUE(Ranks().IsDirty);

	// Even an empty wallet clears the flag, because it is an answer for RankSeason.
	player->UpdateWalletCaches(Wallets{{"RankSeason", {}}});
	EXPECT_FALSE(Ranks().IsDirty);
}

} // namespace
