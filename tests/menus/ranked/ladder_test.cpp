/*
 * Checks the arithmetic behind the ranked ladder: which rungs a season has, how far the player is
 * on each, and how the inner tiers of a paragon tier are numbered. Seasons are built by hand with
 * small round tiers, so that the results can be worked out on paper. The first test reads the
 * player's standing from the rank season manager and therefore boots the game; the second passes
 * tier and points directly.
 */
#include "menus/ranked/ladder.h"

#include "settings/document/sku_settings.h"
#include "support/game/game_test.h"
#include "support/game/season_standing.h"
#include "user/wallets/rank_season_manager.h"
#include "user/zuv_player.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

using Tier = Orvel::RankedSeasonTierSettings;

Tier Regular(std::vector<int> stepPoints)
{
	Tier tier = {.CompletionPoints = 100, .CompletionRewards = Orvel::RewardLines()};
	for (const int points : stepPoints)
		tier.StepRewards.push_back({.RequiredPoints = points});
	return tier;
}

class Ladder : public GameTest {
protected:
	// A season keeps the tiers that it finds first.
	RankedSeasonEvent SeasonOf(RankedSeasonEvent::Tiers tiers)
	{
		Sku sku;
		sku.RankedSeason.emplace().TierSettings["default"] = std::move(tiers);
		RankedSeasonEvent season;
		season.id = "test";
		season.metadata.seasonNumber = 1;
		season.GetTiersSettings(sku);
		return season;
	}

	// "0:50 100%", with a "!" when it can be claimed and a ">" before the one that the player is heading for.
	static std::vector<std::string> Described(const RankedSeasonEvent& season)
	{
		std::vector<std::string> lines;
		for (const Rung& rung : RungsOf(season, *Player().PlayerRankSeasonManager)) {
			lines.push_back(fmt::format("{}{}:{} {:.0f}%{}", rung.isNext ? ">" : "", rung.tier, rung.requiredPoints,
				rung.progress * 100, rung.canClaim ? "!" : ""));
		}
		return lines;
	}
};

TEST_F(Ladder, StepsGoByTheirPointsAndATierMayHaveNone)
{
	BootToMainMenu();
	const RankedSeasonEvent season = SeasonOf({{0, Regular({80, 50})}, {1, Regular({})}, {2, Tier()}});
	// The steps were given as 80, 50 and come out sorted. With 65 points the first is done and the
	// second is half way: (65 - 50) / (80 - 50) = 50%.
	Give(StandingIn(season, 0, 65));
	EXPECT_THAT(Described(season), ElementsAre("0:50 100%!", ">0:80 50%", "0:100 0%", "1:100 0%"));

	// Amounts are added to the standing: 65 - 40 leaves 25 points, now in tier 1, hence 25%. The
	// rung at 50 counts as claimed and loses its "!".
	Give({{"RankSeason", {{"Tier", 1}, {"Points", -40}, {"AvailableRewardTier", 1'000'000 - 65}, {"ClaimedRewardTier", 50}}}});
	EXPECT_THAT(Described(season), ElementsAre("0:50 100%", "0:80 100%!", "0:100 100%!", ">1:100 25%"));

	const LogCapture log;
	// With tier 1 absent the list ends early and the gap is logged.
	EXPECT_THAT(Described(SeasonOf({{0, Regular({50})}, {2, Tier()}})), ElementsAre("0:50 100%"));
	EXPECT_EQ(log.Count("Can't load rewards for currentTier 1!"), 1);
}

TEST_F(Ladder, AParagonTierIsCountedInInnerTiers)
{
	struct Case {
		bool endless;
		int points, number, next;
		// Empty when there is no further inner tier to reach.
		std::optional<int> missing;
	};
	for (const Case& c : {Case{false, 0, 1, 2, 10}, Case{false, 35, 3, 4, 25}, Case{false, 500, 4, 4, {}},
			 Case{true, 35, 3, 3, 25}, Case{true, 100, 5, 5, 20}}) {
		// The steps add up to 10, 30 and 60. So 35 points are 5 into the third inner tier and lack
		// 25. Endless tiers repeat the last step: 100 is 10 past 90, in the fifth, and lacks 20.
		// Without that, 500 points stop at 4.
		SCOPED_TRACE(fmt::format("{} points, endless: {}", c.points, c.endless));
		const Tier paragon = {.InnerTiersStepPoints = {10, 20, 30}, .HasEndlessInnerTiers = c.endless};
		const RankedSeasonEvent season = SeasonOf({{0, Regular({})}, {1, Regular({})}, {2, paragon}});
		const Rank rank = Rank::Of(season, 2, c.points);
		EXPECT_EQ(rank.Number(), c.number);
		EXPECT_EQ(NextRankNumber(season, rank), c.next);
		EXPECT_EQ(PointsToNextInnerTier(paragon, c.points), c.missing);
		EXPECT_EQ(NextRankNumber(season, {.tier = 1}), 1) << "the first level of the paragon tier";
	}
}

} // namespace
