/*
 * Sends the sweepstakes requests and keeps a single status, the latest from a successful reply.
 * Calls that bring a new status go through PostAndKeepStatus, which checks the account, posts, and
 * replaces what was kept; the others use Post and leave the kept status alone, save for the debug
 * reset, which drops it. The two status reads try the kept one first. As there is one slot, a
 * status for a second event or player displaces the first.
 */
#include "orvel/sweepstakes/sweepstakes_requests.h"

#include "common/text/unicode.h"
#include "engine/core/global_state.h"
#include "orvel/config.h"
#include "orvel/endpoint_paths.h"
#include "vessa/client/player.h"

namespace Orvel::SweepstakesWebRequests {
namespace {

namespace Paths = EndpointPaths::Game::Sweepstakes;

constexpr const char* kEmptyBody = "{}";

// In UTF-16 units, as the server counts.
constexpr size_t kLongestShareCode = 64;

// A pasted code may bring any of Unicode's spaces along.
constexpr std::u32string_view kWhiteSpace =
	U"\t\n\v\f\r "
	U"\x85\u00A0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200A\u2028\u2029\u202F\u205F\u3000";

// The ids are those the request was made with, so that a status is not served to another player or
// for another event.
struct CachedStatus {
	SweepstakesStatusResponse response;
	std::string userId;
	std::string eventId;
	DateTime cacheTime;
};

std::optional<CachedStatus> statusCache;
const GlobalState reset([] { statusCache.reset(); });

// Throws when the host gives no clock, so PostAndKeepStatus tests for one before it calls this.
DateTime ServerTime()
{
	const Config& config = Config::Current();
	if (!config.GetServerTime)
		throw Vessa::InvalidOperationException("The game services have no server time");
	return config.GetServerTime();
}

// Also tells whether there is a kept status at all, so it must hold before statusCache is
// dereferenced.
bool IsCachedFor(const Player& player, const std::string& eventId)
{
	return statusCache && statusCache->userId == player.ID() && statusCache->eventId == eventId;
}

bool CanUseCache()
{
	return Config::SweepstakesCacheTime > 0s;
}

// Both limits apply. With a cache time of 5 s, a status kept at 12:00:00 serves until just before
// 12:00:05, but if a task unlocks at 12:00:03 it is out of date from that moment on.
bool IsCacheCurrent(const CachedStatus& cached)
{
	const DateTime now = ServerTime();
	const std::optional<DateTime>& nextUnlock = cached.response.NextTaskUnlockTime;
	return nextUnlock && *nextUnlock > now && cached.cacheTime + Config::SweepstakesCacheTime > now;
}

bool IsStaging()
{
	return Config::Current().Environment == Vessa::Environments::STAGING;
}

// Without the white space around it; nothing when the server would not take it.
MaybeText CleanShareCode(const std::string& typed)
{
	std::u32string code = Unicode::Decode(typed);
	// In a code of nothing but white space the search gives npos, and this erases everything. The
	// next search then gives npos too, which wraps to 0 when 1 is added, so erasing from there is
	// valid on the empty text.
	code.erase(0, code.find_first_not_of(kWhiteSpace));
	code.erase(code.find_last_not_of(kWhiteSpace) + 1);
	std::string trimmed = Unicode::Encode(code);
	// A character beyond U+FFFF takes two UTF-16 units, so 32 of them fit and 33 do not.
	if (trimmed.empty() || WebRequests::LengthInUtf16(trimmed) > kLongestShareCode)
		return std::nullopt;
	return trimmed;
}

// Only a cancelled request has no reply, and nobody can cancel these.
template <class Response>
Task<Response> Post(std::string playerId, std::string path, std::string body = kEmptyBody)
{
	co_return (co_await WebRequests::SendWebRequest<Response>(path, body, playerId, WebRequests::AddSessionHeaders)).value();
}

// The player's id is copied before the wait, and the reply is kept under that copy, whoever is
// logged in by then. A failed reply leaves the earlier status in place. Of a claim's reply only
// the status part is kept, while the caller gets all of it.
template <class Response>
Task<Response> PostAndKeepStatus(const Player& player, std::string eventId, std::string path, std::string body = kEmptyBody)
{
	WebRequests::EnsureVessaAccount(player);
	const std::string userId = player.ID();
	Response response = co_await Post<Response>(userId, path, body);

	// A log-out during the wait takes the server's clock away, but the tickets were earned all the same.
	if (response.Success() && Config::Current().GetServerTime)
		statusCache = {.response = response, .userId = userId, .eventId = eventId, .cacheTime = ServerTime()};
	co_return response;
}

} // namespace

Task<SweepstakesStatusResponse> SWEEPSTAKES_GetStatus(const Player& player, std::string eventId, bool canForceRefresh)
{
	WebRequests::EnsureVessaAccount(player);
	// The order matters: IsCachedFor shows that there is a status to dereference, and only then
	// may IsCacheCurrent look at its times.
	if (CanUseCache() && !canForceRefresh && IsCachedFor(player, eventId) && IsCacheCurrent(*statusCache))
		co_return statusCache->response;
	co_return co_await PostAndKeepStatus<SweepstakesStatusResponse>(player, eventId, Paths::GetStatus);
}

// Only when nothing is kept for this player and event does it ask the server, and that reply is
// then kept for the next call.
Task<SweepstakesStatusResponse> SWEEPSTAKES_GetCachedStatus(const Player& player, std::string eventId)
{
	if (IsCachedFor(player, eventId))
		co_return statusCache->response;
	co_return co_await SWEEPSTAKES_GetStatus(player, eventId, false);
}

Task<SweepstakesTicketClaimResponse> SWEEPSTAKES_Claim(
	const Player& player, std::string eventId, int32_t taskIndex, int32_t taskStepIndex)
{
	return PostAndKeepStatus<SweepstakesTicketClaimResponse>(
		player, eventId, Paths::ClaimTickets, ToJsonText(SweepstakesTicketClaimRequest{taskIndex, taskStepIndex}));
}

Task<SweepstakesTicketClaimResponse> SWEEPSTAKES_ClaimMulti(
	const Player& player, std::string eventId, SweepstakesMultiTicketClaimRequest::StepsByTask tasksStepsIndexes)
{
	return PostAndKeepStatus<SweepstakesTicketClaimResponse>(
		player, eventId, Paths::MultiClaimTickets, ToJsonText(SweepstakesMultiTicketClaimRequest{tasksStepsIndexes}));
}

Task<SweepstakesShareCodeResponse> SWEEPSTAKES_ShareCode(const Player& player, std::string eventId)
{
	return PostAndKeepStatus<SweepstakesShareCodeResponse>(player, eventId, Paths::ShareCode);
}

Task<SweepstakesTicketClaimResponse> SWEEPSTAKES_SeeShareCode(const Player& player, std::string eventId, std::string shareCode)
{
	// Checked here as well as in PostAndKeepStatus, so that a player without account gets the
	// exception even for a code that would be refused below.
	WebRequests::EnsureVessaAccount(player);
	const MaybeText code = CleanShareCode(shareCode);
	if (!code) {
		SweepstakesTicketClaimResponse refusal;
		refusal.Error = "INVALID_CODE";
		co_return refusal;
	}
	co_return co_await PostAndKeepStatus<SweepstakesTicketClaimResponse>(
		player, eventId, Paths::SeeShareCode, ToJsonText(SweepstakesSeeShareRequest{*code}));
}

// Goes straight to Post, without the account check, and so can be asked for a player who has no
// account yet.
Task<SweepstakesParticipationResponse> SWEEPSTAKES_CanParticipate(const Player& player)
{
	return Post<SweepstakesParticipationResponse>(player.ID(), Paths::CanParticipate);
}

Task<SweepstakesWinnersResponse> SWEEPSTAKES_GetWinners(const Player& player, std::string eventId)
{
	WebRequests::EnsureVessaAccount(player);
	co_return co_await Post<SweepstakesWinnersResponse>(
		player.ID(), Paths::GetWinners, ToJsonText(SweepstakesWinnersRequest{eventId}));
}

Task<std::optional<SweepstakesStatusResponse>> SWEEPSTAKES_DEBUG_Reset(const Player& player)
{
	if (!IsStaging())
		co_return std::nullopt;
	WebRequests::EnsureVessaAccount(player);
	const EmptyResponse response = co_await Post<EmptyResponse>(player.ID(), Paths::DEBUG_Reset);
	// Dropped whatever the reply says, so the next read asks the server.
	statusCache.reset();
	// Carries over only what the empty reply holds. The status fields have their defaults, such as
	// 0 tickets, and are not the player's new standing.
	co_return SweepstakesStatusResponse{response};
}

Task<std::optional<SweepstakesStatusResponse>> SWEEPSTAKES_DEBUG_Unlock(const Player& player, std::string eventId)
{
	if (!IsStaging())
		co_return std::nullopt;
	co_return co_await PostAndKeepStatus<SweepstakesStatusResponse>(player, eventId, Paths::DEBUG_Unlock);
}

} // namespace Orvel::SweepstakesWebRequests
