#include "user/save/activity_saves.h"

#include "common/basics/enum_text.h"
#include "settings/game_time.h"

int BossBattleSaveData::GetLastCompletedStage(const std::string& eventId)
{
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
	return nextDailyRewardClaim - ZuvTimeUtil::OnlineTime();
}

PlayedGamesData::PlayedGame PlayedGamesData::Names::Parse() const
{
	return {EnumAsString::ToEnum<GameType>(gameType), EnumAsString::ToEnum<CampaignId>(campaignId)};
}

void PlayedGamesData::SetLastGamePlayed(GameType gameType, CampaignId campaignId)
{
	const Names played = {ToString(gameType), ToString(campaignId)};
	std::erase(orderedLastGamesPlayed, played);
	orderedLastGamesPlayed.push_back(played);
}

PlayedGamesData::PlayedGame PlayedGamesData::GetLastGamePlayed(const std::function<bool(const Names&)>& predicate) const
{
	const auto found = std::find_if(orderedLastGamesPlayed.rbegin(), orderedLastGamesPlayed.rend(), predicate);
	return found == orderedLastGamesPlayed.rend() ? PlayedGame() : found->Parse();
}
