/*
 * Sends the boss rush requests and keeps BossRushConfig in step with the replies. Most calls first
 * enter their event, which clears the record if it was another's and yields the entry ids known so
 * far. Successful replies with scores or a status are then stored, unless the record has meanwhile
 * turned to another event. Later calls for status and scores are answered from there where
 * possible.
 */
#include "orvel/boss_rush/boss_rush_requests.h"

#include "orvel/endpoint_paths.h"
#include "vessa/client/player.h"

#include <algorithm>
#include <cmath>

namespace Orvel::BossRushWebRequests {
namespace {

namespace Paths = EndpointPaths::Guilds::BossRush;
using BossRushWebRequest::GetFromOrvel;

// Turns to the event, and gives what every request about it begins with.
BaseSignedInRequest EnterEvent(const std::string& eventId)
{
	// This must come before the ids are read, or those of the previous event would be sent.
	BossRushConfig::RefreshEventData(eventId);
	return {{eventId}, BossRushConfig::Current().UserServerIds};
}

// A reply that comes after we have turned to another event must not pass for that event's.
bool IsOutdated(const std::string& eventId)
{
	// A record that holds no event, as after a Reset, refuses no reply.
	const std::string& held = BossRushConfig::Current().EventId;
	return !held.empty() && held != eventId;
}

void Remember(const BossRushScoreResponse& response)
{
	BossRushConfig& config = BossRushConfig::Current();
	const BossRushStatus& status = *response.BossRushStatus;
	// If the score was not submitted, the held list stays as it is.
	if (response.IsScoreSubmitted)
		config.CachedSubmittedScores = status.SubmittedScores;
	// Only the guild's part of the status is kept. Being unused, it will answer the next
	// BR_GetStatus, even a forced one.
	config.BossRushGuildStatusCache = {.status = status, .hasBeenUsed = false};
	// LearnEntryIds would create nothing if both ids were 0.
	if (!config.UserServerIds)
		config.UserServerIds.emplace();
	config.LearnEntryIds(status.GuildEntryId, status.UserEntryId);
}

void Remember(const BossRushStatusResponse& response)
{
	BossRushConfig& config = BossRushConfig::Current();
	// Whoever asked gets this very status, so it counts as used and the next forced update goes to
	// the server.
	config.BossRushGuildStatusCache = {.status = response.BossRushGuildStatus, .hasBeenUsed = true};
	config.LearnEntryIds(response.BossRushGuildStatus->GuildEntryId, 0);
}

void Remember(const BossRushPlayerScoresResponse& response)
{
	BossRushConfig& config = BossRushConfig::Current();
	config.CachedSubmittedScores = response.PlayerStatus->SubmittedScores;
	config.LearnEntryIds(0, response.PlayerStatus->UserEntryId);
}

// The path and the request are taken by value because the coroutine needs them beyond the caller's
// statement; the request's event id is read after the wait. The player is a reference, which the
// caller must keep alive.
template <class Response, class Request>
Task<Response> FetchAndRemember(const Player& player, std::string path, Request request)
{
	Response response = co_await GetFromOrvel<Response>(path, request, player.ID());
	// Checked after the wait, as another call may have changed the event in the meantime.
	if (response.Success() && !IsOutdated(request.EventId))
		Remember(response);
	co_return response;
}

BossRushPlayerScoresResponse ReplyWith(std::vector<SubmittedScore> scores)
{
	return {.PlayerStatus = BossRushPlayerStatus{.SubmittedScores = std::move(scores)}};
}

} // namespace

Task<BossRushScoreResponse> BR_SubmitScore(
	const Player& player, std::string eventId, uint32_t score, uint8_t stage, int32_t gameId, float ce, float cs, bool isDebug)
{
	// The rounding sends 2.5 as 2 and 3.5 as 4.
	return FetchAndRemember<BossRushScoreResponse>(player, Paths::SubmitScore,
		BossRushScoreRequest{EnterEvent(eventId), score, stage, isDebug, gameId, std::nearbyint(ce), std::nearbyint(cs)});
}

Task<BossRushCompletedTierResponse> BR_GetCompletedTier(const Player& player, std::string eventId)
{
	// Does not go through EnterEvent, so it sends no entry ids.
	return GetFromOrvel<BossRushCompletedTierResponse>(Paths::GetCompletedTier, BaseSignedInRequest{{eventId}}, player.ID());
}

Task<BossRushStatusResponse> BR_GetStatus(const Player& player, std::string eventId, bool forceUpdate)
{
	const BaseSignedInRequest request = EnterEvent(eventId);
	auto& cache = BossRushConfig::Current().BossRushGuildStatusCache;
	// A held status will do unless it has been used and an update is forced. Without force it is
	// served again and again.
	if (!cache.status || (cache.hasBeenUsed && forceUpdate))
		co_return co_await FetchAndRemember<BossRushStatusResponse>(player, Paths::GetStatus, request);

	cache.hasBeenUsed = true;
	co_return BossRushStatusResponse{.BossRushGuildStatus = cache.status};
}

Task<BossRushPlayerScoresResponse> BR_GetScores(
	const Player& player, std::string eventId, int32_t daysSinceEventStart, uint8_t stage)
{
	const BossRushGetScoresRequest request = {EnterEvent(eventId), stage};
	if (!request.UserServerIds || request.UserServerIds->GuildEntryId == 0)
		co_return ReplyWith({});

	const auto isAskedFor = [&](const SubmittedScore& score) {
		return score.DaysSinceEventStart == daysSinceEventStart && score.Stage == stage;
	};
	auto& cached = BossRushConfig::Current().CachedSubmittedScores;
	// One score of another day or stage is enough to ask the server again. An empty list passes,
	// and is returned as it is.
	if (cached && std::ranges::all_of(*cached, isAskedFor))
		co_return ReplyWith(*cached);

	// Dropped before the request, so that a failed one leaves nothing held and the next call asks
	// again.
	cached.reset();
	co_return co_await FetchAndRemember<BossRushPlayerScoresResponse>(player, Paths::GetScores, request);
}

Task<BossRushTeamTrophyClaimResponse> BR_ClaimTeamTrophies(const Player& player, std::string eventId)
{
	// Enters the event for its ids, but the reply is not stored.
	return GetFromOrvel<BossRushTeamTrophyClaimResponse>(Paths::ClaimTeamTrophies, EnterEvent(eventId), player.ID());
}

} // namespace Orvel::BossRushWebRequests
