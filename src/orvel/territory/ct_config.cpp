/*
 * Holds the current territory event with the ids for its requests, and builds the names of its
 * leaderboards. SetEventData stores event and ids together and Reset clears them together.
 * ValidateBaseIds is the check to await before a request that needs both.
 */
#include "orvel/territory/ct_config.h"

#include "common/basics/strings.h"
#include "common/random/random.h"
#include "engine/core/global_state.h"
#include "orvel/config.h"
#include "orvel/guilds/error_messages.h"
#include "vessa/errors/errors.h"

#include <fmt/core.h>

namespace Orvel {
namespace {

// In milliseconds. Failing takes about as long as a request would, so a caller that retries does not spin.
constexpr int32_t kShortestFailure = 250;
constexpr int32_t kFailureLimit = 500;

constexpr char kGuildsSuffix[] = "_guilds";

CtConfig current;
const GlobalState reset([] { current = {}; });

} // namespace

CtConfig& CtConfig::Current()
{
	return current;
}

void CtConfig::Initialize(SettingsSource getCtSettings)
{
	current.GetCtSettings = std::move(getCtSettings);
}

void CtConfig::Reset()
{
	// GetCtSettings and CheckedEventIds are left alone, so the host need not initialize again and
	// past searches are still remembered.
	current.EventId.clear();
	current.UserServerIds.reset();
}

void CtConfig::RefreshEventData(const std::string& eventId)
{
	// An empty id resets even when no event is held.
	if (eventId.empty() || eventId != current.EventId)
		Reset();
}

void CtConfig::SetEventData(const std::string& eventId, const std::optional<Orvel::UserServerIds>& userServerIds)
{
	if (!userServerIds || !userServerIds->IsValidForCt() || Strings::IsBlank(eventId))
		return Reset();
	current.EventId = eventId;
	current.UserServerIds = userServerIds;
	// Once valid ids are known, the record of earlier searches starts afresh.
	current.CheckedEventIds.clear();
}

bool CtConfig::HasValidIds()
{
	return current.UserServerIds && current.UserServerIds->IsValidForCt();
}

void CtConfig::ValidateEventId(const std::string& eventId)
{
	// The test for an empty held id is needed, as an empty argument would otherwise match when no
	// event is held.
	if (current.EventId.empty() || current.EventId != eventId)
		throw Vessa::InvalidOperationException("Event ID missmatch!");
}

Task<> CtConfig::ValidateBaseIds(std::string eventId)
{
	// A wrong event throws before any delay; only bad ids are made to wait.
	ValidateEventId(eventId);
	if (HasValidIds())
		co_return;
	co_await Delay(std::chrono::milliseconds(GlobalRandom().Next(kShortestFailure, kFailureLimit)));
	throw Vessa::NetworkException(Config::Current().ApiUrl(), std::string(ErrorMessages::InvalidGuildEntryId.Internal));
}

std::string LeaderboardIds::GetPlayers(std::string_view eventId, int32_t instanceId)
{
	// For event "E1" and instance 7 this is "ct_E1_7", and GetGuilds makes it "ct_E1_7_guilds".
	return fmt::format("{}_{}", GetGlobalPlayers(eventId), instanceId);
}

std::string LeaderboardIds::GetGuilds(std::string_view eventId, int32_t instanceId)
{
	return GetPlayers(eventId, instanceId) + kGuildsSuffix;
}

std::string LeaderboardIds::GetGlobalPlayers(std::string_view eventId)
{
	// Every other name here is built on this one, so a change to the prefix reaches all four.
	return fmt::format("ct_{}", eventId);
}

std::string LeaderboardIds::GetGlobalGuilds(std::string_view eventId)
{
	return GetGlobalPlayers(eventId) + kGuildsSuffix;
}

} // namespace Orvel
