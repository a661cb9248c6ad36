#pragma once

#include "engine/core/task.h"
#include "orvel/guilds/event_requests.h"

#include <set>

namespace Orvel {

struct CtSettings;

// The territory event that the player takes part in, and the ids that signed requests carry.
struct CtConfig {
	// Gives null while the host has no settings.
	using SettingsSource = std::function<const CtSettings*()>;

	static CtConfig& Current();
	static void Initialize(SettingsSource getCtSettings);

	// Forgets the event and its ids.
	static void Reset();

	// Forgets them if they belong to another event.
	static void RefreshEventData(const std::string& eventId);

	// Invalid ids or a blank event are a reset.
	static void SetEventData(const std::string& eventId, const std::optional<Orvel::UserServerIds>& userServerIds);

	static bool HasValidIds();

	// Throws InvalidOperationException unless this is the held event.
	static void ValidateEventId(const std::string& eventId);

	// Also fails, like a request that got no answer, when the held ids are no good.
	static Task<> ValidateBaseIds(std::string eventId);

	// Empty while no ids are held.
	std::string EventId;
	std::optional<Orvel::UserServerIds> UserServerIds;

	// The events in which a look at the tickets has already searched for the player.
	std::set<std::string> CheckedEventIds;
	SettingsSource GetCtSettings;
};

namespace LeaderboardIds {

std::string GetPlayers(std::string_view eventId, int32_t instanceId);
std::string GetGuilds(std::string_view eventId, int32_t instanceId);
std::string GetGlobalPlayers(std::string_view eventId);
std::string GetGlobalGuilds(std::string_view eventId);

} // namespace LeaderboardIds
} // namespace Orvel
