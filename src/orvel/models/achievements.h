#pragma once

#include "orvel/models/rewards.h"

namespace Orvel {

// The game calls an achievement a feat.
struct AchievementDetails {
	static constexpr const char* kDefaultScreen = "Default";

	bool HasRewards() const { return !Rewards.empty() || !BankItemRewards.empty(); }

	// In any case. "all" and "any" show on every screen.
	bool CanShowOnScreen(std::string_view screenName) const;

	// Each may hold one "*".
	Texts StatKeys;
	int32_t RequiredScore = 0;
	RewardTable Rewards;
	Texts BankItemRewards;
	std::string DisplayScreen = kDefaultScreen;

	FIELDS(StatKeys, RequiredScore, Rewards, BankItemRewards, DisplayScreen)
};

struct AchievementProgress {
	int32_t RequiredScore = 0;
	int64_t CurrentScore = 0;
	RewardTable Rewards;
};

struct AchievementsSettings {
	// The wallet in which the server notes what was claimed.
	static constexpr const char* kAchievementsWalletId = "ClaimedAchievements";

	static bool IsMatchingStatKey(std::string_view pattern, std::string_view statKey);

	const AchievementDetails* TryGetAchievementDetails(std::string_view achievementId) const;

	// A statistic counts once, however many patterns it matches. The wallet may be null.
	std::optional<AchievementProgress> TryGetAchievementProgress(std::string_view achievementId, const Wallet* statsWallet) const;

	bool IsEnabled = false;
	OrderedMap<std::string, std::optional<AchievementDetails>> Achievements;

	FIELDS(IsEnabled, Achievements)
};

} // namespace Orvel
