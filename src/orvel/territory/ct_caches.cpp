/*
 * Keeps three kinds of answer: instance ids by guild and event, the last "not registered" error,
 * and the last competitive reply. The storing functions are told which guild asked and compare it
 * with the current one. The lookups take no guild and build their key from the current one, so a
 * change of guild hides an entry without deleting it. One reset callback empties all three.
 */
#include "orvel/territory/ct_caches.h"

#include "engine/core/global_state.h"
#include "orvel/config.h"
#include "orvel/guilds/error_messages.h"
#include "orvel/guilds/guild_config.h"

namespace Orvel::CtWebRequests {
namespace {

constexpr TimeSpan kCompetitiveCacheLife = 1min;

struct GuildEvent {
	// Gives std::map its order, by guild and then event, and the lookups their equality.
	auto operator<=>(const GuildEvent&) const = default;

	std::string GuildId;
	std::string EventId;
};

GuildEvent OfCurrentGuild(const std::string& eventId)
{
	return {GuildConfig::Current().GuildId, eventId};
}

bool IsCurrentGuild(const std::string& guildId)
{
	// An empty id does not count as a guild, or replies for a player without one would be kept
	// under an empty key.
	return !guildId.empty() && guildId == GuildConfig::Current().GuildId;
}

struct FailedSearch {
	GuildEvent event;
	std::string playerId;
	std::string error;
};

struct CompetitiveResonseCache {
	bool IsValid(const std::string& eventId) const
	{
		// Calls the server's clock, so the caller must first make sure there is one. A reply kept
		// at 12:00:00 is valid until just before 12:01:00.
		return event == OfCurrentGuild(eventId) && CacheTime + kCompetitiveCacheLife > Config::Current().GetServerTime();
	}

	GuildEvent event;
	CompetitiveResponse response;
	DateTime CacheTime;
};

std::map<GuildEvent, int32_t> InstanceIdCaches;
std::optional<FailedSearch> failedSearchCache;
std::optional<CompetitiveResonseCache> competitiveResonseCache;

const GlobalState reset([] {
	InstanceIdCaches.clear();
	failedSearchCache.reset();
	competitiveResonseCache.reset();
});

} // namespace

void CacheInstanceId(const std::string& guildId, const std::string& eventId, int32_t instanceId)
{
	if (IsCurrentGuild(guildId) && !eventId.empty())
		InstanceIdCaches.try_emplace({guildId, eventId}, instanceId);
}

std::optional<int32_t> TryGetCachedInstanceId(const std::string& eventId)
{
	const auto found = InstanceIdCaches.find(OfCurrentGuild(eventId));
	// An id of 0 or less is reported as not known.
	if (found == InstanceIdCaches.end() || found->second <= 0)
		return std::nullopt;
	return found->second;
}

void CacheOrClearFailedResponse(
	const EndpointResponseBase& response, const std::string& guildId, const std::string& playerId, const std::string& eventId)
{
	const MaybeText& error = response.Error;
	// A reply without error equals neither text, so it clears the entry. When one matches, the
	// error has a value and may be dereferenced below.
	const bool unregistered =
		error == ErrorMessages::GuildNotRegistered.Internal || error == ErrorMessages::UserNotRegistered.Internal;
	if (unregistered && IsCurrentGuild(guildId))
		failedSearchCache = {{guildId, eventId}, playerId, *error};
	else
		failedSearchCache.reset();
}

MaybeText TryGetCachedFailedSearchResponse(const std::string& playerId, const std::string& eventId)
{
	// The player must match too, unlike in the other two lookups, since one of the errors is about
	// the player and not the guild.
	if (!failedSearchCache || failedSearchCache->event != OfCurrentGuild(eventId) || failedSearchCache->playerId != playerId)
		return std::nullopt;
	return failedSearchCache->error;
}

void CacheCompetitiveResponse(const CompetitiveResponse& response, const std::string& guildId, const std::string& eventId)
{
	// A log-out during the request takes the server's clock away.
	const auto& getServerTime = Config::Current().GetServerTime;
	// A reply that fails any of these tests leaves the earlier one in place.
	if (response.Success() && IsCurrentGuild(guildId) && getServerTime)
		competitiveResonseCache = {{guildId, eventId}, response, getServerTime()};
}

std::optional<CompetitiveResponse> TryGetCachedCompetitiveResponse(const std::string& eventId)
{
	// The clock is tested before IsValid, which would call it. Without a clock nothing is found,
	// but the entry stays.
	if (!competitiveResonseCache || !Config::Current().GetServerTime || !competitiveResonseCache->IsValid(eventId))
		return std::nullopt;
	return competitiveResonseCache->response;
}

} // namespace Orvel::CtWebRequests
