#pragma once

#include "vessa/client/caching/data_loaders.h"

#include <algorithm>
#include <map>

namespace Vessa::Client {

struct CacheEntry {
	// One of the future was stored while the clock was ahead.
	bool Expired() const { return TTLRemaining() == 0s || Clock::UtcNow() < storedTime; }
	TimeSpan TTLRemaining() const { return std::max(ttl - (Clock::UtcNow() - storedTime), TimeSpan()); }

	std::string key;
	DateTime storedTime;
	TimeSpan ttl;
	MaybeText etag;
	std::string Value;
};

// Downloads by key, in memory. Whoever asks while one runs shares its outcome; a failed one is tried again by the next to ask,
// and an expired one is checked with the server.
class TaskCache {
public:
	enum class Expiry { Check, Skip };

	// The time to live is for the entry that this call may make.
	Task<CacheEntry> GetCacheEntry(
		const std::string& key, float ttlMinutes, const std::shared_ptr<IDataLoader>& dataLoader, Expiry expiry = Expiry::Check);
	Task<std::string> Get(
		const std::string& key, float ttlMinutes, const std::shared_ptr<IDataLoader>& dataLoader, Expiry expiry = Expiry::Check);

	bool Delete(const std::string& key) { return existingTasks.erase(key) > 0; }

	// Every key that contains the first text and not the second.
	void Delete(std::string_view keyMatch, std::string_view keyNotMatch);
	void Clear() { existingTasks.clear(); }

private:
	std::map<std::string, Task<CacheEntry>> existingTasks;
};

} // namespace Vessa::Client
