#pragma once

#include "orvel/models/rewards.h"

namespace Orvel {

// The settings lack what an event needs.
struct BossSettingsError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

struct BossStageSettings {
	std::string BossId;
	int32_t CompletionScore = 0;

	// By skull level, from 0.
	OrderedMap<int32_t, Texts> SkullEffects;
	Texts MatchEffects;

	FIELDS(BossId, CompletionScore, SkullEffects, MatchEffects)
};

struct BossSettings {
	// What to put for the placeholders in the ids of rewards.
	Vessa::TextMap GetItemIdReplacements() const;

	OrderedMap<int32_t, BossStageSettings> Stages;
	ItemCounts CardLimits;
	Texts BannedCards;
	std::string BossName;

	FIELDS(Stages, CardLimits, BannedCards, BossName)
};

// What the best of an event get: the first places ("10"), or a share of all players ("5%"). The other is -1.
struct WalletLeaderboardReward {
	void AfterRead(JsonReader&);

	Vessa::LooseText position;
	std::optional<RewardLines> Rewards;
	int32_t Place = -1;
	float Perc = -1;

	FIELDS(position, Named("rewards", Rewards))
};

// Which of the brackets, the narrowest first, a rank falls into: the best 5% of 100 players are the ranks 0 to 4. A negative rank
// earns nothing. Null for none.
const WalletLeaderboardReward* EarnedBracket(
	const std::vector<WalletLeaderboardReward>& brackets, int64_t playerRank, int64_t totalPlayers);

struct BossRewards {
	// A later line for the same item replaces an earlier one.
	static RewardTable ParseBossRewards(const RewardLines& bossRewards);

	// Places before shares, the narrowest first.
	std::vector<WalletLeaderboardReward> GetSortedFinalRewards() const;

	// Those of the earned bracket.
	RewardLines GetLeaderboardRewards(int32_t playerRank, int32_t totalPlayers) const;

	OrderedMap<int32_t, RewardLines> StageIdRewards;
	std::optional<std::vector<WalletLeaderboardReward>> FinalRewards;

	FIELDS(StageIdRewards, FinalRewards)
};

struct BossEventSettings {
	static std::string GetLeaderboardId(const std::string& eventId) { return "boss_" + eventId; }
	static std::string GetGlobalLeaderboardId(const std::string& eventId) { return "boss_global_" + eventId; }
	static std::string GetDailyLeaderboardId(const std::string& eventId, int32_t dayIndex)
	{
		return GetLeaderboardId(eventId) + '_' + std::to_string(dayIndex);
	}

	// Both by the key that an event names.
	OrderedMap<std::string, BossRewards> Rewards;
	OrderedMap<std::string, BossSettings> Settings;
	TimeSpan MaxRewardClaimTime = std::chrono::days(30);

	FIELDS(Rewards, Settings, MaxRewardClaimTime)
};

} // namespace Orvel
