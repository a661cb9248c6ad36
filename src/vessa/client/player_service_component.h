#pragma once

#include "engine/scene/component.h"
#include "vessa/api.h"
#include "vessa/client/caching/sku_settings_helper.h"
#include "vessa/client/logging/logger.h"
#include "vessa/client/player_options.h"

namespace Vessa::Client {

// All that the game says about its player and its account service. PlayerOptions and ApiOptions explain most of it.
struct PlayerServiceConfiguration {
	int32_t appID = 0;
	int32_t skuID = 0;
	std::string skuSignature;
	std::string playerSaveFileName = "Profile.Save";
	int32_t playSessionChecksPerBackup = 1;
	int32_t autoBackupPeriodSeconds = 600;
	int32_t timeoutSeconds = 10;
	Environments environment = Environments::STAGING;
	bool copySessionIDToAPI = true;

	// Null for the application's usual passwords.
	std::shared_ptr<PasswordGenerator> passwordGeneratorForPlayerSaves;

	// Saves are written with no later version than this.
	int32_t passwordVersionForPlayerSaves = 255;

	// Empty for the user's persistent folder.
	std::string playerDataRootPath;
	FileSystemStorage::Strategy storageStrategy = FileSystemStorage::Strategy::TimedBackup;
	std::shared_ptr<IStorage> identityStorageOverride;
	std::shared_ptr<IStorage> dataStorageOverride;
	bool ignoreUnreadableFiles = false;

	// Empty for one made from the device's id.
	std::string noVessaIDOverride;
	std::string rawHashForV2ProviderConfirmations;
	int32_t dataMigrationSaveCountThreshold = 50;
	int32_t dataMigrationSupportEarliestVersion = 1;
	std::shared_ptr<HttpRequestFactory> customHttpRequestFactory;
	TicketProvider getSessionTicket;

	// A scene can carry the plain values, but no keys.
	FIELDS(appID, skuID, playerSaveFileName, playSessionChecksPerBackup, autoBackupPeriodSeconds, timeoutSeconds, environment,
		copySessionIDToAPI, passwordVersionForPlayerSaves, playerDataRootPath, storageStrategy, ignoreUnreadableFiles,
		noVessaIDOverride, dataMigrationSaveCountThreshold, dataMigrationSupportEarliestVersion)
};

// What tools need to find a player's files. It holds no key.
struct PlayerEditorVessaSdkInfo {
	struct Parameters {
		int32_t appID = 0;
		int32_t skuID = 0;

		FIELDS(appID, skuID)
	};

	Parameters parameters;
	std::string version;
	std::string saveFileName;
	std::string storagePath;
	FileSystemStorage::Strategy storageStrategy = FileSystemStorage::Strategy::Basic;

	// The names of their classes.
	MaybeText identityStorageOverride;
	MaybeText dataStorageOverride;

	FIELDS(parameters, version, saveFileName, storagePath, storageStrategy, identityStorageOverride, dataStorageOverride)
};

// Builds the account service's client and the player's options from its configuration, which it reads once, when it is created.
// A derived class fills the configuration in its OnCreate, and then calls this one's.
class PlayerServiceComponent : public Component {
public:
	// Null until the component was created.
	const std::shared_ptr<Api>& GetVessa() const { return vessa; }
	const std::shared_ptr<const PlayerOptions>& Options() const { return options; }

	std::shared_ptr<SkuSettingsHelper> CreateSkuSettingsHelper(bool useFileCache) const;

	// For tools; the game never calls it. Writes "player-editor/sdk-info" in the user's persistent folder.
	void WritePlayerEditorInfo() const;

	PlayerServiceConfiguration configuration;
	const std::shared_ptr<MultiLevelLogger> logger = std::make_shared<MultiLevelLogger>();

	FIELDS(configuration)

protected:
	void OnCreate() override;

private:
	std::shared_ptr<Api> vessa;
	std::shared_ptr<const PlayerOptions> options;
};

} // namespace Vessa::Client
