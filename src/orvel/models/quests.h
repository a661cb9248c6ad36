#pragma once

#include "orvel/models/rewards.h"
#include "orvel/utils/unix_dates.h"

namespace Orvel {

// What a quest asks and pays. It has either rewards or milestones, and then one for 100 percent.
struct QuestDetails {
	bool HasMilestoneRewards() const { return MilestoneRewards.has_value(); }
	void AfterRead(JsonReader& reader) const;

	Texts StatKeys;
	int32_t RequiredStatIncrement = 0;
	Texts RandomRewards;
	std::optional<RewardTable> Rewards;
	std::optional<OrderedMap<int32_t, RewardTable>> MilestoneRewards;
	std::string LocalisationKey;

	FIELDS(StatKeys, RequiredStatIncrement, RandomRewards, Rewards, MilestoneRewards, LocalisationKey)
};

struct QuestTypeSettings {
	bool HasQuests() const { return Slots >= 1 && !Quests.empty(); }

	OrderedMap<std::string, std::optional<QuestDetails>> Quests;
	int32_t Slots = 3;

	FIELDS(Quests, Slots)
};

struct RandomRewards {
	std::string WalletId;
	int32_t Count = 0;
	Texts PossibleCurrencies;
	int32_t CurrencyPicks = 0;

	FIELDS(WalletId, Count, PossibleCurrencies, CurrencyPicks)
};

struct QuestSettings {
	// Null for an unknown quest.
	const QuestDetails* GetQuestDetails(std::string_view questId) const;
	void AfterRead(JsonReader& reader) const;

	bool IsEnabled = false;
	QuestTypeSettings Daily;
	QuestTypeSettings Weekly;
	OrderedMap<std::string, Orvel::RandomRewards> RandomRewards;
	TimeSpan DailyUtcOffset = 8h;
	bool CanStagingInfiniteReroll = false;

	FIELDS(IsEnabled, Daily, Weekly, RandomRewards, DailyUtcOffset, CanStagingInfiniteReroll)
};

// A quest as a screen shows it.
struct ActiveQuestStatus {
	// Goes beyond 1.
	float Progress = 0;
	int32_t CurrentScore = 0;
	int32_t TargetScore = 0;
	bool IsCompleted = false;
	ItemCounts Rewards;
	OrderedMap<int32_t, ItemCounts> MilestoneRewards;
	Texts RandomRewardKeys;
	bool CanReroll = false;
	std::vector<int32_t> ClaimedPercentages;
};

enum class QuestPeriod { Daily, Weekly };

struct ActiveQuests;

// A quest that the player was given. Its score is what the statistics have gained since.
struct ActiveQuest {
	static float GetProgress(int32_t requiredStatIncrement, int32_t currentScore);

	// -1 without keys. The statistics may be null.
	int32_t GetCurrentScore(const Wallet* playerStats, const Texts& statKeys) const;

	// Once its period is over; on staging, the settings may allow it always.
	bool CanReroll(const ActiveQuests& activeQuests, DateTime now, QuestPeriod period, const QuestSettings& questSettings) const;

	ActiveQuestStatus GetActiveQuestStatus(const Wallet* playerStats, const ActiveQuests& activeQuests,
		const QuestSettings& questSettings, DateTime now, QuestPeriod period) const;

	std::string Id;
	int64_t StartStatScore = 0;
	UnixDateTime StartTime;
	bool HasClaimedRewards = false;
	std::vector<int32_t> ClaimedPercentages;

	FIELDS(Id, StartStatScore, StartTime, HasClaimedRewards, ClaimedPercentages)
};

struct ActiveQuests {
	const ActiveQuest* Find(std::string_view questId) const;

	std::vector<ActiveQuest> DailyQuests;
	std::vector<ActiveQuest> WeeklyQuests;
	UnixDateTime DailyQuestStartTime;
	UnixDateTime WeeklyQuestStartTime;

	FIELDS(DailyQuests, WeeklyQuests, Named("DQST", DailyQuestStartTime), Named("WQST", WeeklyQuestStartTime))
};

} // namespace Orvel
