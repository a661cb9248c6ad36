/*
 * Answers questions about a ranked season from a cached wallet that holds the numbers of one
 * season. The player's reads are checked against the season id of the event, so numbers left from
 * another season read as absent instead of being shown for the wrong one. Rewards carry no flags
 * of their own: tier and points are turned into one rising number, which is compared with the two
 * marks that the wallet keeps. An opponent's standing is not cached but requested, and the reply
 * passes the same season check.
 */
#include "user/wallets/rank_season_manager.h"

#include "common/basics/debug.h"
#include "common/basics/saturate.h"
#include "settings/document/sku_settings.h"
#include "user/zuv_player.h"

namespace User {
namespace {

using Manager = PlayerRankSeasonManager;

// Rewards are numbered in the order in which a season reaches them, and the wallet says how far they were reached and claimed.
struct RewardProgress {
	// With claimed 5 and available 8, the ids 6 to 8 can be claimed, 5 and below are claimed
	// already, and 9 is neither.
	bool CanClaim(int64_t rewardId) const { return claimed < rewardId && rewardId <= available; }
	bool HasClaimed(int64_t rewardId) const { return rewardId <= claimed; }

	int64_t available = 0;
	int64_t claimed = 0;
};

int64_t RewardId(int64_t tier, int32_t points)
{
	// Ids rise by tier first and by points second, but only while points stay below the
	// multiplier. Beyond that a step would be numbered into the next tier.
	return tier * Manager::TierRewardIdMultiplier + points;
}

// Random rewards name no item, and are not listed.
Orvel::RewardTable ItemsOf(const Orvel::RewardLines& lines)
{
	Orvel::RewardTable table;
	for (const Orvel::WalletRewardGroup& line : lines) {
		// A later line for the same wallet and item replaces the quantity of the earlier one.
		if (!line.WalletId.empty() && !line.ItemId.empty())
			table[line.WalletId][line.ItemId] = line.Quantity;
	}
	return table;
}

// The parameters are values because the coroutine may outlive the call that started it.
Task<OpponentRankedStats> StandingIn(Task<Wallet> request, int64_t seasonId)
{
	const Wallet wallet = co_await request;
	const int64_t* season = wallet.Find(Manager::SeasonIdKey);
	const int64_t* tier = wallet.Find(Manager::TierKey);
	const int64_t* points = wallet.Find(Manager::PointsKey);
	// A reply for another season, or one without a tier, gives the default result: not found, with
	// -1 for both numbers.
	if (!season || *season != seasonId || !tier)
		co_return {};
	// A tier without points still fills in the tier, but leaves found false and points at -1.
	co_return {.found = points != nullptr, .tier = Saturate<int32_t>(*tier), .points = points ? Saturate<int32_t>(*points) : -1};
}

} // namespace

const TierRewardStatus TierRewardStatus::Empty;

PlayerRankSeasonManager::PlayerRankSeasonManager(ZuvPlayer& player)
	: CachedWallet(player, WalletId, "Error retrieving rank season wallet: ({0})")
{}

bool PlayerRankSeasonManager::IsCacheForEvent(const RankedSeasonEvent& event) const
{
	// A missing key is an empty optional, which equals no season id, so nothing matches before a
	// wallet is known.
	return Find(SeasonIdKey) == event.SeasonId();
}

std::optional<int32_t> PlayerRankSeasonManager::FindForEvent(const RankedSeasonEvent& event, const char* key) const
{
	const std::optional<int64_t> value = Find(key);
	// A negative number counts as unknown, so the getters that fall back turn a stored -1 into 0.
	if (!IsCacheForEvent(event) || !value || *value < 0)
		return std::nullopt;
	return Saturate<int32_t>(*value);
}

std::optional<int32_t> PlayerRankSeasonManager::TryGetCachedActiveSeasonTier(const RankedSeasonEvent& event) const
{
	return FindForEvent(event, TierKey);
}

std::optional<int32_t> PlayerRankSeasonManager::TryGetCachedActiveSeasonPoints(const RankedSeasonEvent& event) const
{
	return FindForEvent(event, PointsKey);
}

std::optional<int32_t> PlayerRankSeasonManager::TryGetCachedActiveSeasonWinStreak(const RankedSeasonEvent& event) const
{
	return FindForEvent(event, WinStreakKey);
}

int32_t PlayerRankSeasonManager::GetCachedActiveSeasonTier(const RankedSeasonEvent& event) const
{
	return TryGetCachedActiveSeasonTier(event).value_or(0);
}

int32_t PlayerRankSeasonManager::GetCachedActiveSeasonPoints(const RankedSeasonEvent& event) const
{
	return TryGetCachedActiveSeasonPoints(event).value_or(0);
}

int32_t PlayerRankSeasonManager::GetCachedActiveSeasonWinStreak(const RankedSeasonEvent& event) const
{
	return TryGetCachedActiveSeasonWinStreak(event).value_or(0);
}

bool PlayerRankSeasonManager::IsOnWinStreakForActiveSeason(const RankedSeasonEvent& event) const
{
	const auto& settings = SkuSettings::Current().RankedSeason;
	// An unknown streak reads as 0. If the settings ask for 3, a streak of 2 ends here and 3 goes
	// on to the tier's own switch.
	if (!settings || GetCachedActiveSeasonWinStreak(event) < settings->WinStreak)
		return false;
	const Orvel::RankedSeasonTierSettings* tier = event.GetTierSettings(GetCachedActiveSeasonTier(event));
	return tier && tier->HasWinStreakBonus;
}

TierRewardStatus PlayerRankSeasonManager::GetTierRewardStatus(const RankedSeasonEvent& event, int32_t tier) const
{
	const Orvel::RankedSeasonTierSettings* settings = event.GetTierSettings(tier);
	if (!settings)
		return TierRewardStatus::Empty;

	// Both marks stay 0 for another season: the rewards are still listed, but no id above 0 can be
	// claimed.
	RewardProgress progress;
	if (IsCacheForEvent(event))
		progress = {.available = Find(AvailableRewardTierKey).value_or(0), .claimed = Find(ClaimedRewardTierKey).value_or(0)};

	// Completing a tier is numbered as entering the next one with 0 points. For tier 2 that is 3
	// times the multiplier, just behind the last possible step of tier 2.
	const int64_t completionId = RewardId(int64_t{tier} + 1, 0);
	return {
		.CanClaimCompletionRewards = progress.CanClaim(completionId),
		.HasClaimedCompletionRewards = progress.HasClaimed(completionId),
		.CompletionRewards = SkuExtensions::ParseRewards(settings->CompletionRewards.value_or(Orvel::RewardLines())),
		.StepRewards = ParseStepRewards(settings->StepRewards, tier, progress.available, progress.claimed),
	};
}

bool PlayerRankSeasonManager::HasRewardsToClaim(const RankedSeasonEvent& event) const
{
	const RankedSeasonEvent::Tiers* tiers = event.GetTiersSettings();
	// The index in the list serves as the tier number. The null check must stand before the size
	// is read.
	for (int32_t tier = 0; tiers && tier < std::ssize(*tiers); tier++) {
		const TierRewardStatus status = GetTierRewardStatus(event, tier);
		if (status.CanClaimCompletionRewards || std::ranges::any_of(status.StepRewards, &TierStepRewardStatus::CanClaim))
			return true;
	}
	return false;
}

std::vector<TierStepRewardStatus> PlayerRankSeasonManager::ParseStepRewards(
	std::vector<Orvel::RankedSeasonStepRewards> stepRewards, int32_t tier, int64_t availableRewardId, int64_t claimedRewardId)
{
	const RewardProgress progress = {.available = availableRewardId, .claimed = claimedRewardId};
	// Stable, so that among steps with equal points the one configured first stays in front and is
	// the one kept.
	std::ranges::stable_sort(stepRewards, {}, &Orvel::RankedSeasonStepRewards::RequiredPoints);

	std::vector<TierStepRewardStatus> steps;
	for (const auto& [points, rewards] : stepRewards) {
		// Sorting has put equal points side by side, so a look at the last kept step is enough. Of
		// 10, 20, 20 the second 20 is logged and dropped.
		if (!steps.empty() && steps.back().RequiredPoints == points) {
			QMDebug::LogErrorFormat("Invalid step rewards! Should only contain a single step with RequiredPoints {}", points);
			continue;
		}
		const int64_t id = RewardId(tier, points);
		steps.push_back({
			.RequiredPoints = points,
			.CanClaim = progress.CanClaim(id),
			.HasClaimed = progress.HasClaimed(id),
			.Rewards = ItemsOf(rewards),
		});
	}
	return steps;
}

Task<OpponentRankedStats> PlayerRankSeasonManager::TryGetOpponentRankedStats(
	const RankedSeasonEvent& event, const std::string& opponentId) const
{
	// The season id is read here, before any waiting, so the event need not live until the reply
	// comes.
	return StandingIn(player.GetVessa().bank_GetWallet.Call(opponentId, walletName), event.SeasonId());
}

} // namespace User
