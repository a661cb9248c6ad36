/*
 * Keeps the player's active daily and weekly quests, and compares their scores between calls to
 * tell which have moved. Fetches share one running task, and a counter of local updates lets a
 * claim or reroll win over a reply that was requested earlier. A list marked invalid is not
 * dropped: it stays available until a new one replaces it. The scores of the last comparison are
 * the baseline for the next.
 */
#include "user/progress/quests_manager.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/basics/strings.h"
#include "orvel/endpoints.h"
#include "settings/days_ahead.h"
#include "settings/document/sku_settings.h"
#include "settings/game_time.h"
#include "user/wallets/stats_manager.h"
#include "user/zuv_player.h"

namespace User {
namespace {

// Its callers are coroutines, so the exception arrives through their task.
void CheckQuestId(const std::string& questId)
{
	if (Strings::IsBlank(questId))
		throw std::invalid_argument("'questId' cannot be null or whitespace.");
}

} // namespace

std::vector<QuestDisplayDetails> QuestDisplayDetails::ParseActiveQuests(const std::optional<Orvel::ActiveQuests>& activeQuests)
{
	if (!activeQuests)
		return {};

	std::vector<QuestDisplayDetails> rows;
	for (const Orvel::ActiveQuest& quest : activeQuests->DailyQuests)
		rows.push_back({.ActiveQuest = quest, .IsDaily = true});
	for (const Orvel::ActiveQuest& quest : activeQuests->WeeklyQuests)
		rows.push_back({.ActiveQuest = quest, .IsDaily = false});
	return rows;
}

Task<> PlayerQuestsManager::RefreshCache()
{
	// While a fetch is open, each caller gets that same task and shares its outcome, failure
	// included.
	if (refreshCacheTask.IsDone())
		refreshCacheTask = Fetch();
	return refreshCacheTask;
}

Task<> PlayerQuestsManager::Fetch()
{
	const auto owner = player.Shared();
	// If updates is 4 here and a claim raises it to 5 during the wait, the reply is dropped and
	// the claim's list stays.
	const int64_t updatesBefore = updates;
	const Orvel::GetQuestsResponse reply = co_await Orvel::QUESTS_Get(player);

	// A late reply would bring back a quest that was claimed or rerolled meanwhile.
	if (updates != updatesBefore)
		co_return;
	// A refused reply only marks the list invalid, so the next GetQuests asks again.
	isValidCache = reply.Success();
	if (isValidCache)
		cachedActiveQuests = reply.PlayerQuests;

	// The next match starts from the scores of the first fetch, whichever screen has asked for it.
	if (previousQuestProgress.empty())
		UpdateQuestProgress();
}

Task<bool> PlayerQuestsManager::TryRefreshCache()
{
	const auto owner = player.Shared();
	try {
		co_await RefreshCache();
	} catch (const Vessa::InternetException&) {
		if (!player.IsDeactivated())
			QMDebug::LogError("Failed refreshing quests cache! " + GetTypeAndMessage(std::current_exception()));
		isValidCache = false;
	} catch (const Vessa::InvalidOperationException&) {
		// A log-out refuses the requests that were still waiting for their turn.
		if (!player.IsDeactivated())
			throw;
		isValidCache = false;
	}
	co_return isValidCache;
}

Task<std::optional<Orvel::ActiveQuests>> PlayerQuestsManager::GetQuests()
{
	const auto owner = player.Shared();
	// A start time further ahead than the limit marks the list as unusable even when it is flagged
	// valid, and forces a fetch.
	const bool isOfAWrongClock = cachedActiveQuests &&
		cachedActiveQuests->DailyQuestStartTime > ZuvTimeUtil::OnlineTime() + std::chrono::days(kMostDaysAhead);
	if (!isValidCache || isOfAWrongClock)
		co_await TryRefreshCache();
	// After a failed refresh this is the old list, or nothing if there has never been one.
	co_return cachedActiveQuests;
}

std::vector<ProgressedQuest> PlayerQuestsManager::UpdateQuestProgress()
{
	if (!cachedActiveQuests)
		return {};

	const Wallet& stats = player.PlayerStatsManager->CachedServerStats();
	const Orvel::QuestSettings& settings = SkuSettings::Current().QuestSettings.value();
	// The baseline is emptied and rebuilt from the current rows, so quests that are gone drop out
	// of it.
	const auto previousScores = std::exchange(previousQuestProgress, {});

	std::vector<ProgressedQuest> progressed;
	for (const QuestDisplayDetails& row : QuestDisplayDetails::ParseActiveQuests(cachedActiveQuests)) {
		const Orvel::ActiveQuestStatus status =
			row.ActiveQuest.GetActiveQuestStatus(&stats, *cachedActiveQuests, settings, ZuvTimeUtil::OnlineTime(), row.Period());
		const int32_t* previous = previousScores.Find(row.ActiveQuest.Id);
		// With a target of 10, a move from 4 to 7 is reported with 4, and 7 to 10 with 7. From 10
		// to 12 is not, as the quest was complete before. A quest without an earlier score is only
		// recorded.
		if (previous && *previous != status.CurrentScore && *previous < status.TargetScore)
			progressed.push_back({.quest = row, .previousScore = *previous});
		previousQuestProgress[row.ActiveQuest.Id] = status.CurrentScore;
	}
	return progressed;
}

void PlayerQuestsManager::UpdateCachedActiveQuests(std::optional<Orvel::ActiveQuests> activeQuests)
{
	// Makes a fetch that is still open discard its reply.
	++updates;
	isValidCache = activeQuests.has_value();
	cachedActiveQuests = std::move(activeQuests);
}

Task<Orvel::ClaimQuestsResponse> PlayerQuestsManager::ClaimQuest(std::string questId)
{
	CheckQuestId(questId);
	const auto owner = player.Shared();
	const Orvel::ClaimQuestsResponse reply = co_await player.Collect(Orvel::QUESTS_Claim(player, questId));
	// A reply without a list leaves the cache as it was.
	if (reply.PlayerQuests)
		UpdateCachedActiveQuests(reply.PlayerQuests);
	co_return reply;
}

Task<Orvel::RerollQuestResponse> PlayerQuestsManager::RerollQuest(std::string questId)
{
	CheckQuestId(questId);
	const auto owner = player.Shared();
	const Orvel::RerollQuestResponse reply = co_await Orvel::QUESTS_Reroll(player, questId);
	if (reply.PlayerQuests) {
		UpdateCachedActiveQuests(reply.PlayerQuests);

		// The next match is to show what it brings for the new quest.
		UpdateQuestProgress();
		// Sent last, so receivers already find the new quest in the cache and its score in the
		// baseline.
		Messaging<QuestReplaced>::Send();
	}
	co_return reply;
}

} // namespace User
