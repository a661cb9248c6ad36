#pragma once

#include "orvel/models/responses.h"
#include "orvel/web_requests.h"

// What the game asks of the game services. For a player without account, these throw InvalidOperationException at once.
namespace Orvel {

using WebRequests::Player;

Task<GetQuestsResponse> QUESTS_Get(const Player& player);
Task<ClaimQuestsResponse> QUESTS_Claim(const Player& player, const std::string& questId);
Task<RerollQuestResponse> QUESTS_Reroll(const Player& player, const std::string& questId);
Task<GetQuestsResponse> QUESTS_DEBUG_Reset(const Player& player);

Task<ClaimAchievementResponse> ACHIEVEMENTS_Claim(const Player& player, const std::string& achievementId);

// Reads the account service's wallet, and needs no account.
Task<Texts> ACHIEVEMENTS_GetClaimed(const Player& player);

Task<DailyStoreGetResponse> DAILYSTORE_Get(const Player& player);
Task<DailyStoreGetResponse> DAILYSTORE_Reroll(const Player& player);

// The price and the token are what the player has been shown. The services sell nothing else, and for no more.
Task<DailyStoreClaimResponse> DAILYSTORE_Claim(const Player& player, DailyStoreClaimType claimType, ZuvCardRarity cardType,
	int32_t tokenIndex, std::optional<int32_t> price = {}, const Vessa::MaybeText& token = {});
Task<DailyStoreClaimResponse> DAILYSTORE_ClaimCard(
	const Player& player, ZuvCardRarity cardType, std::optional<int32_t> price = {});
Task<DailyStoreClaimResponse> DAILYSTORE_ClaimToken(
	const Player& player, int32_t tokenIndex, std::optional<int32_t> price = {}, const Vessa::MaybeText& token = {});

Task<OpenCardPackResponse> CARDPACK_Open(const Player& player, const std::string& cardPackId);

Task<DailyRewardsClaimResponse> DAILY_REWARDS_Claim(const Player& player);
Task<DailyRewardsClaimResponse> DAILY_REWARDS_DEBUG_Reset(const Player& player);

// An empty event id is a std::invalid_argument.
Task<RewardsClaimResponse> RANKED_ClaimRewards(const Player& player, const std::string& eventId);
Task<RewardsClaimResponse> ZUV_BOSS_ClaimStageRewards(const Player& player, const std::string& eventId);
Task<RewardsClaimResponse> ZUV_BOSS_ClaimFinalRewards(const Player& player, const std::string& eventId);
Task<EmptyResponse> ZUV_BOSS_DEBUG_Clear(const Player& player, const std::string& eventId);

} // namespace Orvel
