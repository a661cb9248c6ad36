/*
 * Keeps one shared StorageManager for each StoragePath in a map, made when it is first asked for
 * and handed out again after that. The path's name becomes the storage's name, and the list of
 * persistent paths decides which root it goes under. PurgeUserStorages works through the managers
 * in that map, so a user storage that nothing has asked for yet is passed over.
 */
#include "settings/remote/storage_factory.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "common/collections/list_extensions.h"
#include "engine/core/global_state.h"
#include "settings/application.h"

namespace StorageManagerFactory {
namespace {

// Those that hold a player's own things, and those that the system must not clear away. So far there are none of either.
const std::vector<StoragePath> kUserStoragePaths;
const std::vector<StoragePath> kPersistentStoragePaths;

std::map<StoragePath, std::shared_ptr<StorageManager>> createdStorageManagers;
// The reset drops the map's share of each manager. Whoever still holds one keeps it alive, while
// the next request makes a new one.
const GlobalState reset([] { createdStorageManagers.clear(); });

std::shared_ptr<StorageManager> Create(StoragePath storagePath, StorageFormat format)
{
	const bool isPersistent = Contains(kPersistentStoragePaths, storagePath);
	return std::make_shared<StorageManager>(ToString(storagePath),
		isPersistent ? QMApplication::PersistentStorage() : QMApplication::TemporaryStorage(), std::move(format));
}

} // namespace

std::shared_ptr<StorageManager> CreateStorageManager(StoragePath storagePath, StorageFormat format, Purge purge)
{
	if (!createdStorageManagers.contains(storagePath))
		createdStorageManagers.emplace(storagePath, Create(storagePath, std::move(format)));

	const auto manager = createdStorageManagers.at(storagePath);
	// This also empties a manager that existed before, so its other holders lose their files too.
	if (purge == Purge::Yes)
		manager->PurgeAllFiles();
	return manager;
}

Task<> PurgeUserStorages()
{
	std::vector<std::exception_ptr> failures;
	for (const StoragePath path : kUserStoragePaths) {
		if (!createdStorageManagers.contains(path))
			continue;
		try {
			co_await createdStorageManagers.at(path)->PurgeAllFilesAsync();
		} catch (...) {
			QMDebug::LogError("Failed purging storage files @ " + ToString(path));
			failures.push_back(std::current_exception());
		}
	}
	if (!failures.empty())
		throw AggregateException(std::move(failures));
}

} // namespace StorageManagerFactory
