#pragma once

#include "orvel/territory/ct_responses.h"

// Answers that the territory server need not give twice. They outlast the resets of guild and event, so each is kept under
// the guild that asked, and found only for the current one. A reply is not kept if the guild changed while it was awaited.
namespace Orvel::CtWebRequests {

// An instance never changes, so the first that is learnt for a guild and event stays.
void CacheInstanceId(const std::string& guildId, const std::string& eventId, int32_t instanceId);
std::optional<int32_t> TryGetCachedInstanceId(const std::string& eventId);

// Keeps a "not registered"; any other reply clears the one that was kept.
void CacheOrClearFailedResponse(
	const EndpointResponseBase& response, const std::string& guildId, const std::string& playerId, const std::string& eventId);
MaybeText TryGetCachedFailedSearchResponse(const std::string& playerId, const std::string& eventId);

// Keeps the last successful reply, for a minute of server time.
void CacheCompetitiveResponse(const CompetitiveResponse& response, const std::string& guildId, const std::string& eventId);
std::optional<CompetitiveResponse> TryGetCachedCompetitiveResponse(const std::string& eventId);

} // namespace Orvel::CtWebRequests
