#pragma once

#include "orvel/boss_rush/boss_rush_models.h"

namespace Orvel {

// What the server has told us about the boss rush that was last asked for.
struct BossRushConfig {
	struct GuildStatusCache {
		std::optional<BossRushGuildStatus> status;

		// Whether a request for the status has been answered with it.
		bool hasBeenUsed = false;
	};

	static BossRushConfig& Current();
	static void Reset();

	// Starts afresh unless this is the event that is held. An empty id is no event.
	static void RefreshEventData(std::string eventId);

	// An entry of 0 says nothing, and leaves the known one.
	void LearnEntryIds(uint64_t guildEntryId, uint64_t userEntryId);

	std::string EventId;
	std::optional<Orvel::UserServerIds> UserServerIds;
	std::optional<std::vector<SubmittedScore>> CachedSubmittedScores;
	GuildStatusCache BossRushGuildStatusCache;
};

} // namespace Orvel
