#pragma once

#include "orvel/models/rewards.h"

namespace Orvel {

struct RankedSeasonStepRewards {
	int32_t RequiredPoints = 0;
	RewardLines Rewards;

	FIELDS(RequiredPoints, Rewards)
};

struct RankedSeasonTierSettings {
	struct InnerTier {
		bool operator==(const InnerTier&) const = default;

		int32_t tier = 0;
		int32_t pointsLeft = 0;
	};

	// How many inner tiers these points fill. A step below 1 ends the climb.
	InnerTier GetInnerTier(int32_t points) const;

	int32_t VictoryPoints = 0;
	int32_t DefeatPoints = 0;
	int32_t CompletionPoints = 0;
	std::vector<int32_t> InnerTiersStepPoints;

	// The last step repeats.
	bool HasEndlessInnerTiers = false;
	std::vector<RankedSeasonStepRewards> StepRewards;
	std::optional<RewardLines> CompletionRewards;
	bool HasWinStreakBonus = true;

	FIELDS(VictoryPoints, DefeatPoints, CompletionPoints, InnerTiersStepPoints, HasEndlessInnerTiers, StepRewards,
		CompletionRewards, HasWinStreakBonus)
};

struct RankedSeasonSettings {
	// A reward's id is its tier times this, plus its points.
	static constexpr int32_t kTierRewardIdMultiplier = 1'000'000;

	struct WalletKeys {
		static constexpr const char* WalletId = "RankSeason";
		static constexpr const char* SeasonId = "SeasonId";
		static constexpr const char* Tier = "Tier";
		static constexpr const char* Points = "Points";
		static constexpr const char* AvailableRewardTier = "AvailableRewardTier";
		static constexpr const char* ClaimedRewardTier = "ClaimedRewardTier";
		static constexpr const char* WinStreak = "WinStreak";
		static constexpr const char* SeenEndScreen = "SeenEndScreen";
	};

	// For the win that makes a streak of that length.
	int64_t PointsForWin(const RankedSeasonTierSettings& tier, int64_t winStreak) const;

	int32_t WinStreak = 3;
	float WinStreakMultiplier = 2;

	// By the key that a season names, then by tier.
	OrderedMap<std::string, OrderedMap<int32_t, RankedSeasonTierSettings>> TierSettings;

	FIELDS(WinStreak, WinStreakMultiplier, TierSettings)
};

} // namespace Orvel
