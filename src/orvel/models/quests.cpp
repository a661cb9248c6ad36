#include "orvel/models/quests.h"

#include "orvel/config.h"

#include <algorithm>

namespace Orvel {
namespace {

constexpr int32_t kCompletion = 100;

ItemCounts Flatten(const RewardTable& table)
{
	ItemCounts items;
	for (const auto& wallet : table) {
		for (const auto& [itemId, count] : wallet.second) {
			if (items.contains(itemId))
				throw std::invalid_argument("The reward " + itemId + " stands in two wallets");
			items[itemId] = count;
		}
	}
	return items;
}

} // namespace

void QuestDetails::AfterRead(JsonReader& reader) const
{
	if (!Rewards && !MilestoneRewards)
		reader.Fail("QuestDetails must contain rewards!");
	else if (!Rewards && !MilestoneRewards->contains(kCompletion))
		reader.Fail("QuestDetails.MilestoneRewards must contain rewards for quest completion with key 100!");
	else if (Rewards && MilestoneRewards)
		reader.Fail("QuestDetails can only contain Rewards or MilestoneRewards but not both!");
	else if (RequiredStatIncrement < 1)
		reader.Fail("QuestDetails must have a positive RequiredStatIncrement!");
}

const QuestDetails* QuestSettings::GetQuestDetails(std::string_view questId) const
{
	for (const QuestTypeSettings* kind : {&Daily, &Weekly}) {
		if (const auto* details = kind->Quests.Find(questId); details && *details)
			return &**details;
	}
	return nullptr;
}

void QuestSettings::AfterRead(JsonReader& reader) const
{
	if (std::ranges::any_of(Daily.Quests, [&](const auto& quest) { return Weekly.Quests.contains(quest.first); }))
		reader.Fail("Can't have the same quest ID on both Daily and Weekly quests!");
}

float ActiveQuest::GetProgress(int32_t requiredStatIncrement, int32_t currentScore)
{
	return requiredStatIncrement < 1 || currentScore < 1 ? 0 : static_cast<float>(currentScore) / requiredStatIncrement;
}

int32_t ActiveQuest::GetCurrentScore(const Wallet* playerStats, const Texts& statKeys) const
{
	if (statKeys.empty())
		return -1;
	const auto counts = [&](const std::string& key) { return std::ranges::count(statKeys, key) > 0; };
	return std::clamp<int64_t>(SumOfStats(playerStats, counts, StartStatScore), INT32_MIN, INT32_MAX);
}

bool ActiveQuest::CanReroll(
	const ActiveQuests& activeQuests, DateTime now, QuestPeriod period, const QuestSettings& questSettings) const
{
	if (Config::Current().Environment == Vessa::Environments::STAGING && questSettings.CanStagingInfiniteReroll)
		return true;
	const bool isDaily = period == QuestPeriod::Daily;
	const DateTime periodStart = isDaily ? activeQuests.DailyQuestStartTime : activeQuests.WeeklyQuestStartTime;
	return StartTime < periodStart || periodStart + std::chrono::days(isDaily ? 1 : 7) < now;
}

ActiveQuestStatus ActiveQuest::GetActiveQuestStatus(const Wallet* playerStats, const ActiveQuests& activeQuests,
	const QuestSettings& questSettings, DateTime now, QuestPeriod period) const
{
	const QuestDetails* known = questSettings.GetQuestDetails(Id);
	const QuestDetails details = known ? *known : QuestDetails();
	const int32_t score = GetCurrentScore(playerStats, details.StatKeys);
	const float progress = GetProgress(details.RequiredStatIncrement, score);

	ActiveQuestStatus status = {.Progress = progress,
		.CurrentScore = score,
		.TargetScore = details.RequiredStatIncrement,
		.IsCompleted = progress > 0 && score >= details.RequiredStatIncrement,
		.Rewards = Flatten(details.Rewards.value_or(RewardTable())),
		.RandomRewardKeys = details.RandomRewards,
		.CanReroll = CanReroll(activeQuests, now, period, questSettings)};
	if (details.MilestoneRewards) {
		for (const auto& [percentage, rewards] : *details.MilestoneRewards)
			status.MilestoneRewards[percentage] = Flatten(rewards);
	}

	// This object may be older than the last claim.
	if (const ActiveQuest* latest = activeQuests.Find(Id))
		status.ClaimedPercentages = latest->ClaimedPercentages;
	return status;
}

const ActiveQuest* ActiveQuests::Find(std::string_view questId) const
{
	for (const auto* quests : {&DailyQuests, &WeeklyQuests}) {
		if (const auto quest = std::ranges::find(*quests, questId, &ActiveQuest::Id); quest != quests->end())
			return &*quest;
	}
	return nullptr;
}

} // namespace Orvel
