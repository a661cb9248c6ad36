/*
 * Keeps one task per key, running or finished, and decides whether a request can share it. An
 * expired entry is handed to the loader as the existing copy, so that the server may confirm it
 * instead of sending it again.
 */
#include "vessa/client/caching/task_cache.h"

namespace Vessa::Client {
namespace {

Task<CacheEntry> ToCacheEntry(Task<DataAndEtag> dataTask, std::string key, float ttlMinutes)
{
	// The time to live starts when the download arrives, not when it was asked for. A ttlMinutes
	// of 0.5 gives 30,000 milliseconds.
	DataAndEtag download = co_await dataTask;
	co_return CacheEntry{.key = std::move(key),
		.storedTime = Clock::UtcNow(),
		.ttl = round<std::chrono::milliseconds>(FromSeconds(ttlMinutes * 60.0)),
		.etag = std::move(download.etag),
		.Value = std::move(download.data)};
}

} // namespace

Task<CacheEntry> TaskCache::GetCacheEntry(
	const std::string& key, float ttlMinutes, const std::shared_ptr<IDataLoader>& dataLoader, Expiry expiry)
{
	// A running download is shared, whatever time to live, loader or expiry this caller passes.
	const auto known = existingTasks.find(key);
	if (known != existingTasks.end() && !known->second.IsDone())
		return known->second;

	std::optional<DataAndEtag> existing;
	if (known != existingTasks.end() && !known->second.Failure()) {
		CacheEntry entry = known->second.Result();
		if (expiry == Expiry::Skip || !entry.Expired())
			return known->second;
		existing = {std::move(entry.Value), std::move(entry.etag)};
	}
	// Stored while still running, which is what lets later callers join it.
	return existingTasks[key] = ToCacheEntry(dataLoader->Get(key, std::move(existing)), key, ttlMinutes);
}

Task<std::string> TaskCache::Get(
	const std::string& key, float ttlMinutes, const std::shared_ptr<IDataLoader>& dataLoader, Expiry expiry)
{
	co_return (co_await GetCacheEntry(key, ttlMinutes, dataLoader, expiry)).Value;
}

void TaskCache::Delete(std::string_view keyMatch, std::string_view keyNotMatch)
{
	std::erase_if(existingTasks, [&](const auto& entry) {
		// An empty keyNotMatch is found in every key, so nothing is deleted then.
		return entry.first.find(keyMatch) != std::string::npos && entry.first.find(keyNotMatch) == std::string::npos;
	});
}

} // namespace Vessa::Client
