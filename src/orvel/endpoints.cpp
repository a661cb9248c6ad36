#include "orvel/endpoints.h"

#include "orvel/models/achievements.h"
#include "vessa/client/player.h"

namespace Orvel {
namespace {

// Only a cancelled request has no reply, and nobody can cancel these.
template <class Response>
Task<Response> ReplyOf(Task<std::optional<Response>> request)
{
	co_return (co_await request).value();
}

template <class Response>
Task<Response> Call(const Player& player, const char* path, const Vessa::Request& request = {})
{
	WebRequests::EnsureVessaAccount(player);
	return ReplyOf(
		WebRequests::SendWebRequest<Response>(path, Vessa::Serialise(request), player.ID(), WebRequests::AddSessionHeaders));
}

Vessa::Request ForEvent(const std::string& eventId)
{
	if (eventId.empty())
		throw std::invalid_argument("'eventId' cannot be null or empty.");
	return {{"EventId", eventId}};
}

} // namespace

Task<GetQuestsResponse> QUESTS_Get(const Player& player)
{
	return Call<GetQuestsResponse>(player, "/quests/get");
}

Task<ClaimQuestsResponse> QUESTS_Claim(const Player& player, const std::string& questId)
{
	return Call<ClaimQuestsResponse>(player, "/quests/claim", {{"QuestId", questId}});
}

Task<RerollQuestResponse> QUESTS_Reroll(const Player& player, const std::string& questId)
{
	return Call<RerollQuestResponse>(player, "/quests/reroll", {{"QuestId", questId}});
}

Task<GetQuestsResponse> QUESTS_DEBUG_Reset(const Player& player)
{
	return Call<GetQuestsResponse>(player, "/quests/debugReset");
}

Task<ClaimAchievementResponse> ACHIEVEMENTS_Claim(const Player& player, const std::string& achievementId)
{
	return Call<ClaimAchievementResponse>(player, "/achievements/claim", {{"AchievementId", achievementId}});
}

Task<Texts> ACHIEVEMENTS_GetClaimed(const Player& player)
{
	const Wallet wallet =
		co_await player.GetVessa().bank_GetWallet.Call(player.ID(), AchievementsSettings::kAchievementsWalletId);
	Texts claimed;
	for (const auto& [id, count] : wallet) {
		if (count > 0)
			claimed.push_back(id);
	}
	co_return claimed;
}

Task<DailyStoreGetResponse> DAILYSTORE_Get(const Player& player)
{
	return Call<DailyStoreGetResponse>(player, "/zuv/dailyStore/get");
}

Task<DailyStoreGetResponse> DAILYSTORE_Reroll(const Player& player)
{
	return Call<DailyStoreGetResponse>(player, "/zuv/dailyStore/reroll");
}

Task<DailyStoreClaimResponse> DAILYSTORE_Claim(
	const Player& player, DailyStoreClaimType claimType, ZuvCardRarity cardType, int32_t tokenIndex)
{
	return Call<DailyStoreClaimResponse>(player, "/zuv/dailyStore/claim",
		{{"Type", static_cast<int32_t>(claimType)}, {"CardType", static_cast<int32_t>(cardType)}, {"TokenIndex", tokenIndex}});
}

Task<DailyStoreClaimResponse> DAILYSTORE_ClaimCard(const Player& player, ZuvCardRarity cardType)
{
	return DAILYSTORE_Claim(player, DailyStoreClaimType::Card, cardType, -1);
}

Task<DailyStoreClaimResponse> DAILYSTORE_ClaimToken(const Player& player, int32_t tokenIndex)
{
	return DAILYSTORE_Claim(player, DailyStoreClaimType::Token, ZuvCardRarity::NONE, tokenIndex);
}

Task<OpenCardPackResponse> CARDPACK_Open(const Player& player, const std::string& cardPackId)
{
	return Call<OpenCardPackResponse>(player, "/cardPack/open", {{"CardPackId", cardPackId}});
}

Task<DailyRewardsClaimResponse> DAILY_REWARDS_Claim(const Player& player)
{
	return Call<DailyRewardsClaimResponse>(player, "/dailyRewards/claim");
}

Task<DailyRewardsClaimResponse> DAILY_REWARDS_DEBUG_Reset(const Player& player)
{
	return Call<DailyRewardsClaimResponse>(player, "/dailyRewards/debug/reset");
}

Task<RewardsClaimResponse> RANKED_ClaimRewards(const Player& player, const std::string& eventId)
{
	return Call<RewardsClaimResponse>(player, "/ranked/claim", ForEvent(eventId));
}

Task<RewardsClaimResponse> ZUV_BOSS_ClaimStageRewards(const Player& player, const std::string& eventId)
{
	return Call<RewardsClaimResponse>(player, "/zuv/boss/claimStage", ForEvent(eventId));
}

Task<RewardsClaimResponse> ZUV_BOSS_ClaimFinalRewards(const Player& player, const std::string& eventId)
{
	return Call<RewardsClaimResponse>(player, "/zuv/boss/claimEnd", ForEvent(eventId));
}

Task<EmptyResponse> ZUV_BOSS_DEBUG_Clear(const Player& player, const std::string& eventId)
{
	return Call<EmptyResponse>(player, "/zuv/boss/debug/clear", ForEvent(eventId));
}

} // namespace Orvel
