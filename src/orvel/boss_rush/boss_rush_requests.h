#pragma once

#include "orvel/boss_rush/boss_rush_config.h"
#include "orvel/guilds/guild_web_request.h"

namespace Orvel::BossRushWebRequest {

// A guild's request to the boss rush.
template <class Response, class Request>
Task<Response> GetFromOrvel(std::string endpoint, Request payload, std::string playerId)
{
	return GuildWebRequest::Send<Response>(std::move(endpoint), std::move(payload), std::move(playerId), BossRushConfig::Reset);
}

} // namespace Orvel::BossRushWebRequest

// The guild event in which members add up their damage against a row of bosses. Status and scores may be polled freely: they
// are answered from BossRushConfig where it can.
namespace Orvel::BossRushWebRequests {

using WebRequests::Player;

// ce and cs are sent as whole numbers, with halves going to the even neighbour.
Task<BossRushScoreResponse> BR_SubmitScore(
	const Player& player, std::string eventId, uint32_t score, uint8_t stage, int32_t gameId, float ce, float cs, bool isDebug);

// May ask about a past event: what is held about the running one stays.
Task<BossRushCompletedTierResponse> BR_GetCompletedTier(const Player& player, std::string eventId);

// The status that came with a submitted score is served once even to a forced update.
Task<BossRushStatusResponse> BR_GetStatus(const Player& player, std::string eventId, bool forceUpdate);

// There are none until a status has named the guild's entry.
Task<BossRushPlayerScoresResponse> BR_GetScores(
	const Player& player, std::string eventId, int32_t daysSinceEventStart, uint8_t stage);

Task<BossRushTeamTrophyClaimResponse> BR_ClaimTeamTrophies(const Player& player, std::string eventId);

} // namespace Orvel::BossRushWebRequests
