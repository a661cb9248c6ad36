#pragma once

#include "common/storage/storage_manager.h"

// The storages for what was downloaded. Each is a folder of that name.
NAMED_ENUM(StoragePath, int32_t, ImageBanners);

namespace StorageManagerFactory {

enum class Purge { No, Yes };

// The one manager of that storage; the format counts only when it is first asked for.
std::shared_ptr<StorageManager> CreateStorageManager(StoragePath storagePath, StorageFormat format = {}, Purge purge = Purge::No);

// Empties the storages that hold a player's own things. It tries each, and then fails with an AggregateException.
Task<> PurgeUserStorages();

} // namespace StorageManagerFactory
