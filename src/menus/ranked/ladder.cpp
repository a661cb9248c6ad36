/*
 * Works out a player's rank in a ranked season and lists the rewards along its tiers. RungsOf
 * walks the tiers upwards, takes the state of the rewards from the standing, and has Measure fill
 * in how far the player has come. Points count from zero within a tier, so a distance is measured
 * from the rung below in the same tier.
 */
#include "menus/ranked/ladder.h"

#include "common/basics/debug.h"
#include "settings/document/sku_settings.h"
#include "user/wallets/rank_season_manager.h"

namespace {

struct Place {
	int tier = 0;
	int points = 0;
};

// A rung from 100 to 300 with the player at 150 gives 50 / 200 = 0.25 and is next. The division is
// reached only with 0 < come < length, so never with a length of 0. A completion rung stays next
// even when full, as its tier has none above it.
void Measure(Rung& rung, int pointsBelow, Place player)
{
	if (rung.tier != player.tier) {
		rung.progress = rung.tier < player.tier ? 1 : 0;
		return;
	}
	const int come = player.points - pointsBelow;
	const int length = rung.requiredPoints - pointsBelow;
	rung.progress = come >= length ? 1 : come <= 0 ? 0 : float(come) / float(length);
	rung.isNext = come >= 0 && (come < length || rung.kind == Rung::Kind::Completion);
}

} // namespace

Rank Rank::Of(const RankedSeasonEvent& season, int tier, int points)
{
	const Orvel::RankedSeasonTierSettings* settings = season.GetTierSettings(tier);
	if (!settings || settings->CompletionRewards)
		return {.tier = tier};
	return {.tier = tier, .innerTier = settings->GetInnerTier(points).tier};
}

int NextRankNumber(const RankedSeasonEvent& season, const Rank& rank)
{
	if (!rank.IsParagon())
		return Rank::Of(season, rank.tier + 1, 0).Number();
	const Orvel::RankedSeasonTierSettings& settings = *season.GetTierSettings(rank.tier);
	// With 5 steps, inner tier 2 has the number 3 and gives 4, and beyond the list the result
	// stays 6. An endless tier gives the rank's own number, here 3.
	return settings.HasEndlessInnerTiers ? rank.Number() : std::min(rank.Number(), int(settings.InnerTiersStepPoints.size())) + 1;
}

std::optional<int> PointsToNextInnerTier(const Orvel::RankedSeasonTierSettings& settings, int points)
{
	const std::vector<int32_t>& steps = settings.InnerTiersStepPoints;
	const auto [reached, pointsLeft] = settings.GetInnerTier(points);
	// With steps of 100 and 200, inner tier 1 and 50 points left, 200 - 50 = 150 are missing.
	// Beyond the list an endless tier repeats its last step.
	if (reached < std::ssize(steps))
		return steps[reached] - pointsLeft;
	if (settings.HasEndlessInnerTiers && !steps.empty())
		return steps.back() - pointsLeft;
	return std::nullopt;
}

std::vector<Rung> RungsOf(const RankedSeasonEvent& season, const User::PlayerRankSeasonManager& standing)
{
	const RankedSeasonEvent::Tiers* tiers = season.GetTiersSettings();
	if (!tiers) {
		QMDebug::LogError("Can't load rewards with no ranked tier settings!");
		return {};
	}

	const Place player = {standing.GetCachedActiveSeasonTier(season), standing.GetCachedActiveSeasonPoints(season)};
	std::vector<Rung> rungs;
	for (int tier = 0; tier < std::ssize(*tiers); ++tier) {
		const Orvel::RankedSeasonTierSettings* settings = tiers->Find(tier);
		if (!settings) {
			QMDebug::LogErrorFormat(
				"Can't load rewards for currentTier {}! Invalid configuration for ranked event tierSettings key {}", tier,
				season.metadata.tierSettings);
			break;
		}

		int pointsBelow = 0;
		// pointsBelow hands the points of one rung on to the next: steps at 100 and 250 and a
		// completion at 400 give stretches of 100, 150 and 150. So the rungs of a tier have to be
		// added in rising order.
		const auto add = [&](Rung rung) {
			Measure(rung, std::exchange(pointsBelow, rung.requiredPoints), player);
			rungs.push_back(std::move(rung));
		};
		const User::TierRewardStatus status = standing.GetTierRewardStatus(season, tier);
		for (const User::TierStepRewardStatus& step : status.StepRewards) {
			add({.tier = tier,
				.requiredPoints = step.RequiredPoints,
				.rewards = step.Rewards,
				.canClaim = step.CanClaim,
				.hasClaimed = step.HasClaimed});
		}
		// The last tier, or one before a gap in the table, gets no completion rung.
		if (tiers->Find(tier + 1)) {
			add({.kind = Rung::Kind::Completion,
				.tier = tier,
				.requiredPoints = settings->CompletionPoints,
				.rewards = status.CompletionRewards,
				.canClaim = status.CanClaimCompletionRewards,
				.hasClaimed = status.HasClaimedCompletionRewards});
		}
	}
	return rungs;
}
