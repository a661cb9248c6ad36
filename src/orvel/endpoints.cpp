/*
 * Turns each endpoint function into one request to the game services and hands back the typed
 * reply. Nearly all of them go through Call, which checks the account, serialises the request and
 * passes the pending reply to ReplyOf, where an ended session becomes an exception. The claiming
 * endpoints take the route through Claim, which differs only in what happens when no reply
 * arrives. ACHIEVEMENTS_GetClaimed stands apart: it reads a wallet from the account service and
 * uses none of these helpers.
 */
#include "orvel/endpoints.h"

#include "orvel/endpoint_paths.h"
#include "orvel/models/achievements.h"
#include "vessa/client/player.h"

namespace Orvel {
namespace {

namespace Paths = EndpointPaths::Game;

// Only a cancelled request has no reply, and nobody can cancel these. That the session has ended is for every caller what it is
// from the account service.
template <class Response>
Task<Response> ReplyOf(Task<std::optional<Response>> request, const char* path)
{
	// Should the optional be empty after all, value() throws std::bad_optional_access.
	Response reply = (co_await request).value();
	// Only this error becomes an exception. Any other stays in reply.Error for the caller to look
	// at. The path is read here, after the wait, through a bare pointer, so it must outlive the
	// request, as the constants do.
	if (reply.Error == Vessa::InvalidSessionException::RESPONSE_MESSAGE)
		throw Vessa::InvalidSessionException(WebRequests::UrlOf(path));
	co_return reply;
}

template <class Response>
Task<Response> Call(const Player& player, const char* path, const Vessa::Request& request = {},
	WebRequests::WithoutReply withoutReply = WebRequests::WithoutReply::Fail)
{
	// Call is not a coroutine, so this throws from the call itself and not when the task is
	// awaited. Using co_await in this function would change that.
	WebRequests::EnsureVessaAccount(player);
	return ReplyOf(WebRequests::SendWebRequest<Response>(
					   path, Vessa::Serialise(request), player.ID(), WebRequests::AddSessionHeaders, {}, withoutReply),
		path);
}

// The same as Call, except that a request left without a reply is handled as Remember and not as
// Fail.
template <class Response>
Task<Response> Claim(const Player& player, const char* path, const Vessa::Request& request = {})
{
	return Call<Response>(player, path, request, WebRequests::WithoutReply::Remember);
}

Vessa::Request ForEvent(const std::string& eventId)
{
	// This runs while the caller's arguments are being built, so an empty id is reported before
	// Call looks at the account.
	if (eventId.empty())
		throw std::invalid_argument("'eventId' cannot be null or empty.");
	return {{"EventId", eventId}};
}

} // namespace

Task<GetQuestsResponse> QUESTS_Get(const Player& player)
{
	return Call<GetQuestsResponse>(player, Paths::Quests::Get);
}

Task<ClaimQuestsResponse> QUESTS_Claim(const Player& player, const std::string& questId)
{
	return Claim<ClaimQuestsResponse>(player, Paths::Quests::Claim, {{"QuestId", questId}});
}

Task<RerollQuestResponse> QUESTS_Reroll(const Player& player, const std::string& questId)
{
	return Claim<RerollQuestResponse>(player, Paths::Quests::Reroll, {{"QuestId", questId}});
}

Task<GetQuestsResponse> QUESTS_DEBUG_Reset(const Player& player)
{
	return Call<GetQuestsResponse>(player, Paths::Quests::DEBUG_Reset);
}

Task<ClaimAchievementResponse> ACHIEVEMENTS_Claim(const Player& player, const std::string& achievementId)
{
	return Claim<ClaimAchievementResponse>(player, Paths::Achievements::Claim, {{"AchievementId", achievementId}});
}

Task<Texts> ACHIEVEMENTS_GetClaimed(const Player& player)
{
	const Wallet wallet =
		co_await player.GetVessa().bank_GetWallet.Call(player.ID(), AchievementsSettings::kAchievementsWalletId);
	Texts claimed;
	for (const auto& [id, count] : wallet) {
		// The wallet can list an achievement with a count of 0, which is not a claimed one: counts
		// of a = 1 and b = 0 give just a.
		if (count > 0)
			claimed.push_back(id);
	}
	co_return claimed;
}

Task<DailyStoreGetResponse> DAILYSTORE_Get(const Player& player)
{
	return Call<DailyStoreGetResponse>(player, Paths::DailyStore::Get);
}

Task<DailyStoreGetResponse> DAILYSTORE_Reroll(const Player& player)
{
	return Call<DailyStoreGetResponse>(player, Paths::DailyStore::Reroll);
}

Task<DailyStoreClaimResponse> DAILYSTORE_Claim(const Player& player, DailyStoreClaimType claimType, ZuvCardRarity cardType,
	int32_t tokenIndex, std::optional<int32_t> price, const Vessa::MaybeText& token)
{
	// Both enumerations travel as their numbers, so renumbering either would change what the
	// server is asked for.
	return Claim<DailyStoreClaimResponse>(player, Paths::DailyStore::Claim,
		{{"Type", static_cast<int32_t>(claimType)}, {"CardType", static_cast<int32_t>(cardType)}, {"TokenIndex", tokenIndex},
			Vessa::IfNotNull("Price", price), Vessa::IfNotNull("Token", token)});
}

Task<DailyStoreClaimResponse> DAILYSTORE_ClaimCard(const Player& player, ZuvCardRarity cardType, std::optional<int32_t> price)
{
	// A card has no token index, so -1 fills the place, and the token keeps its empty default.
	return DAILYSTORE_Claim(player, DailyStoreClaimType::Card, cardType, -1, price);
}

Task<DailyStoreClaimResponse> DAILYSTORE_ClaimToken(
	const Player& player, int32_t tokenIndex, std::optional<int32_t> price, const Vessa::MaybeText& token)
{
	// A token has no rarity, so NONE fills the place. Index 2 at price 50 is sent with TokenIndex
	// 2 and Price 50.
	return DAILYSTORE_Claim(player, DailyStoreClaimType::Token, ZuvCardRarity::NONE, tokenIndex, price, token);
}

Task<OpenCardPackResponse> CARDPACK_Open(const Player& player, const std::string& cardPackId)
{
	return Claim<OpenCardPackResponse>(player, Paths::CardPack::Open, {{"CardPackId", cardPackId}});
}

Task<DailyRewardsClaimResponse> DAILY_REWARDS_Claim(const Player& player)
{
	return Claim<DailyRewardsClaimResponse>(player, Paths::DailyRewards::Claim);
}

Task<DailyRewardsClaimResponse> DAILY_REWARDS_DEBUG_Reset(const Player& player)
{
	return Call<DailyRewardsClaimResponse>(player, Paths::DailyRewards::DEBUG_Reset);
}

Task<RewardsClaimResponse> RANKED_ClaimRewards(const Player& player, const std::string& eventId)
{
	return Claim<RewardsClaimResponse>(player, Paths::Zuv::ClaimRankedRewards, ForEvent(eventId));
}

Task<RewardsClaimResponse> ZUV_BOSS_ClaimStageRewards(const Player& player, const std::string& eventId)
{
	return Claim<RewardsClaimResponse>(player, Paths::Zuv::ClaimBossStageRewards, ForEvent(eventId));
}

Task<RewardsClaimResponse> ZUV_BOSS_ClaimFinalRewards(const Player& player, const std::string& eventId)
{
	return Claim<RewardsClaimResponse>(player, Paths::Zuv::ClaimBossFinalRewards, ForEvent(eventId));
}

Task<EmptyResponse> ZUV_BOSS_DEBUG_Clear(const Player& player, const std::string& eventId)
{
	return Call<EmptyResponse>(player, Paths::Zuv::DEBUG_BossClear, ForEvent(eventId));
}

} // namespace Orvel
