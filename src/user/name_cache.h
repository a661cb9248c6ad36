#pragma once

#include "engine/core/ordered_map.h"
#include "engine/core/task.h"

#include <string>

namespace Vessa {
class Api;
}

// The names of other players by account id, kept until log-out. A child, or a player without an account, sees safe names.
// Without an Api the player's own is asked. A name that cannot be had reads as defaultName, and is asked for again next time.
namespace PlayerNameCache {

constexpr size_t maxBatchSize = 100;
constexpr const char* defaultName = "Player";

Task<std::string> GetAppropriateDisplayName(std::string vessaId, Vessa::Api* vessa = nullptr);
Task<OrderedMap<std::string, std::string>> GetAppropriateDisplayNames(
	std::vector<std::string> vessaIds, Vessa::Api* vessa = nullptr);

Task<> CacheAppropriateDisplayName(const std::string& vessaId, Vessa::Api* vessa = nullptr);
Task<> CacheAppropriateDisplayNames(const std::vector<std::string>& vessaIds, Vessa::Api* vessa = nullptr);

void UpdateCacheForId(const std::string& vessaId, std::string displayName);
void ClearCache();

} // namespace PlayerNameCache
