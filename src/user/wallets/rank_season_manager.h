#pragma once

#include "orvel/models/ranked.h"
#include "user/wallets/cached_wallet.h"

struct RankedSeasonEvent;

namespace User {

// A reward on the way through a tier.
struct TierStepRewardStatus {
	int32_t RequiredPoints = 0;
	bool CanClaim = false;
	bool HasClaimed = false;
	Orvel::RewardTable Rewards;
};

// The rewards of one tier, and where the player stands with each.
struct TierRewardStatus {
	static const TierRewardStatus Empty;

	bool CanClaimCompletionRewards = false;
	bool HasClaimedCompletionRewards = false;
	Orvel::RewardTable CompletionRewards;

	// The lowest first.
	std::vector<TierStepRewardStatus> StepRewards;
};

// Another player's standing. What is not known is -1.
struct OpponentRankedStats {
	bool operator==(const OpponentRankedStats&) const = default;

	bool found = false;
	int32_t tier = -1;
	int32_t points = -1;
};

// The player's standing in a ranked season. What the wallet holds of another season than the one asked about counts as nothing.
class PlayerRankSeasonManager : public CachedWallet<std::string, int64_t> {
	using Keys = Orvel::RankedSeasonSettings::WalletKeys;

public:
	static constexpr const char* WalletId = Keys::WalletId;
	static constexpr const char* SeasonIdKey = Keys::SeasonId;
	static constexpr const char* TierKey = Keys::Tier;
	static constexpr const char* PointsKey = Keys::Points;
	static constexpr const char* AvailableRewardTierKey = Keys::AvailableRewardTier;
	static constexpr const char* ClaimedRewardTierKey = Keys::ClaimedRewardTier;
	static constexpr const char* WinStreakKey = Keys::WinStreak;
	static constexpr const char* SeenEndScreen = Keys::SeenEndScreen;
	static constexpr int64_t TierRewardIdMultiplier = Orvel::RankedSeasonSettings::kTierRewardIdMultiplier;

	explicit PlayerRankSeasonManager(ZuvPlayer& player);

	const Table* CachedRankSeason() const { return Cached(); }
	void SetRankSeasonCache(const Wallet& serverRankSeason) { SetCache(serverRankSeason); }

	bool IsCacheForEvent(const RankedSeasonEvent& event) const;

	std::optional<int32_t> TryGetCachedActiveSeasonTier(const RankedSeasonEvent& event) const;
	std::optional<int32_t> TryGetCachedActiveSeasonPoints(const RankedSeasonEvent& event) const;
	std::optional<int32_t> TryGetCachedActiveSeasonWinStreak(const RankedSeasonEvent& event) const;

	// The same, or 0.
	int32_t GetCachedActiveSeasonTier(const RankedSeasonEvent& event) const;
	int32_t GetCachedActiveSeasonPoints(const RankedSeasonEvent& event) const;
	int32_t GetCachedActiveSeasonWinStreak(const RankedSeasonEvent& event) const;

	// The streak is long enough for a bonus, and the tier gives one.
	bool IsOnWinStreakForActiveSeason(const RankedSeasonEvent& event) const;

	TierRewardStatus GetTierRewardStatus(const RankedSeasonEvent& event, int32_t tier) const;

	// Whether a reward of any tier can be claimed.
	bool HasRewardsToClaim(const RankedSeasonEvent& event) const;

	// Of steps with equal points only the first counts.
	static std::vector<TierStepRewardStatus> ParseStepRewards(std::vector<Orvel::RankedSeasonStepRewards> stepRewards,
		int32_t tier, int64_t availableRewardId, int64_t claimedRewardId);

	// Fails as the request does.
	Task<OpponentRankedStats> TryGetOpponentRankedStats(const RankedSeasonEvent& event, const std::string& opponentId) const;

	// A refresh failed, and no wallet has come since.
	bool IsDirty = false;

private:
	void OnReplaced(const Table&) override { IsDirty = false; }
	void OnRefreshFailed() override { IsDirty = true; }

	std::optional<int32_t> FindForEvent(const RankedSeasonEvent& event, const char* key) const;
};

} // namespace User
