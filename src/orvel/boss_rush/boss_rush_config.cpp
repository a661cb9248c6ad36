/*
 * Holds the one record of the current boss rush that its requests share. Another event replaces it
 * whole, so no ids, scores or status carry over.
 */
#include "orvel/boss_rush/boss_rush_config.h"

#include "engine/core/global_state.h"

namespace Orvel {
namespace {

BossRushConfig current;
const GlobalState reset(BossRushConfig::Reset);

} // namespace

BossRushConfig& BossRushConfig::Current()
{
	return current;
}

void BossRushConfig::Reset()
{
	current = {};
}

void BossRushConfig::RefreshEventData(std::string eventId)
{
	if (eventId.empty() || eventId != current.EventId)
		current = {.EventId = std::move(eventId)};
}

void BossRushConfig::LearnEntryIds(uint64_t guildEntryId, uint64_t userEntryId)
{
	// Without this, two zeros would create an empty pair of ids.
	if (guildEntryId == 0 && userEntryId == 0)
		return;
	if (!UserServerIds)
		UserServerIds.emplace();
	if (guildEntryId != 0)
		UserServerIds->GuildEntryId = guildEntryId;
	if (userEntryId != 0)
		UserServerIds->UserEntryId = userEntryId;
}

} // namespace Orvel
