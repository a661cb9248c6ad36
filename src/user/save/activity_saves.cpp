/*
 * Reads and changes the small records of the boss event, the daily reward and the games played
 * last. The changes are made in memory only.
 */
#include "user/save/activity_saves.h"

#include "common/basics/enum_text.h"
#include "settings/days_ahead.h"
#include "settings/game_time.h"

int BossBattleSaveData::GetLastCompletedStage(const std::string& eventId)
{
	// Asking can write: with stage 4 stored for one event, a question about another stores that
	// event with -1.
	if (bossEventId != eventId)
		SetLastCompletedStage(eventId, -1);
	return bossStage;
}

void BossBattleSaveData::SetLastCompletedStage(const std::string& eventId, int stage)
{
	bossEventId = eventId;
	bossStage = stage;
}

TimeSpan DailyRewardSaveData::GetTimeUntilNextClaim() const
{
	// The latest day that can hold one up is kMostDaysAhead from now, and the wait ends with that day.
	const TimeSpan wait = nextDailyRewardClaim - ZuvTimeUtil::OnlineTime();
	// A longer wait gives -1, which counts as ready, so a date too far ahead cannot block the
	// reward.
	return wait <= std::chrono::days(kMostDaysAhead + 1) ? wait : TimeSpan(-1);
}

PlayedGamesData::PlayedGame PlayedGamesData::Names::Parse() const
{
	return {EnumAsString::ToEnum<GameType>(gameType), EnumAsString::ToEnum<CampaignId>(campaignId)};
}

void PlayedGamesData::SetLastGamePlayed(GameType gameType, CampaignId campaignId)
{
	const Names played = {ToString(gameType), ToString(campaignId)};
	// Removing the old entry first keeps each pair once: A, B and then A again leaves B, A.
	std::erase(orderedLastGamesPlayed, played);
	orderedLastGamesPlayed.push_back(played);
}

PlayedGamesData::PlayedGame PlayedGamesData::GetLastGamePlayed(const std::function<bool(const Names&)>& predicate) const
{
	const auto found = std::find_if(orderedLastGamesPlayed.rbegin(), orderedLastGamesPlayed.rend(), predicate);
	return found == orderedLastGamesPlayed.rend() ? PlayedGame() : found->Parse();
}
