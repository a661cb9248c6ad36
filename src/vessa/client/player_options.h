#pragma once

#include "vessa/client/files/file.h"
#include "vessa/client/files/file_system_storage.h"

namespace Vessa::Client {

// Where a player's files are, and how often they go to the cloud.
struct PlayerOptions {
	bool IsPlaySessionEnabled() const { return playSessionChecksPerBackup > 0; }

	// Also the name of the cloud's copy.
	std::string playerDataFileName = "Profile.Save";
	int32_t playSessionChecksPerBackup = 1;
	TimeSpan autoBackupPeriod = 30s;
	Passwords passwordGeneratorForPlayerSaves;
	std::string playerDataRootPath;
	FileSystemStorage::Strategy storageStrategy = FileSystemStorage::Strategy::Basic;

	// When set, these take the place of the files in the player's folder.
	std::shared_ptr<IStorage> identityStorageOverride;
	std::shared_ptr<IStorage> dataStorageOverride;

	// For whoever reads the save without loading the player.
	bool ignoreUnreadableFiles = false;
	int32_t dataMigrationSaveCountThreshold = 50;

	// Below 1, the first folder layout is not looked for.
	int32_t dataMigrationSupportEarliestVersion = 1;
};

} // namespace Vessa::Client
