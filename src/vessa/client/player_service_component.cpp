#include "vessa/client/player_service_component.h"

#include "common/basics/debug.h"
#include "engine/core/type_name.h"
#include "engine/system/device.h"
#include "engine/system/user_folders.h"
#include "vessa/client/analytics/analytics_service.h"

#include <algorithm>

namespace Vessa::Client {
namespace {

PlayerOptions PlayerOptionsOf(const PlayerServiceConfiguration& configuration)
{
	auto passwords = configuration.passwordGeneratorForPlayerSaves;
	if (!passwords)
		passwords = std::make_shared<PlayerSavePasswordGenerator>(configuration.appID);
	passwords->SetLatestVersion(std::min(passwords->LatestVersion(), configuration.passwordVersionForPlayerSaves));

	return {.playerDataFileName = configuration.playerSaveFileName,
		.playSessionChecksPerBackup = configuration.playSessionChecksPerBackup,
		.autoBackupPeriod = std::chrono::seconds(configuration.autoBackupPeriodSeconds),
		.passwordGeneratorForPlayerSaves = passwords,
		.playerDataRootPath =
			configuration.playerDataRootPath.empty() ? UserFolders::Persistent() : configuration.playerDataRootPath,
		.storageStrategy = configuration.storageStrategy,
		.identityStorageOverride = configuration.identityStorageOverride,
		.dataStorageOverride = configuration.dataStorageOverride,
		.ignoreUnreadableFiles = configuration.ignoreUnreadableFiles,
		.dataMigrationSaveCountThreshold = configuration.dataMigrationSaveCountThreshold,
		.dataMigrationSupportEarliestVersion = configuration.dataMigrationSupportEarliestVersion};
}

ApiOptions ApiOptionsOf(const PlayerServiceConfiguration& configuration)
{
	return {.environment = configuration.environment,
		.timeout = std::chrono::seconds(configuration.timeoutSeconds),
		.copySessionIDToAPI = configuration.copySessionIDToAPI,
		.rawHashForV2ProviderConfirmations = configuration.rawHashForV2ProviderConfirmations,
		.httpRequestFactory = configuration.customHttpRequestFactory,
		.getSessionTicket = configuration.getSessionTicket};
}

MaybeText ClassNameOf(const IStorage* storage)
{
	return storage ? MaybeText(SimpleTypeName(typeid(*storage))) : std::nullopt;
}

} // namespace

void PlayerServiceComponent::OnCreate()
{
	QM_VERBOSE(QMDebug::LogFormat("Installed Vessa SDK v{}", kVersion));
	logger->Log(LogLevel::INFO, "Vessa - initialising Player Service v{0}, connecting to {1} and {2}", kVersion,
		GetUriForVessa(configuration.environment), GetUriForCdn(configuration.environment));

	options = std::make_shared<PlayerOptions>(PlayerOptionsOf(configuration));

	const std::string noVessaID =
		configuration.noVessaIDOverride.empty() ? "no_vessa" + Device::UniqueId() : configuration.noVessaIDOverride;
	Analytics::AnalyticsService::noVessaID = noVessaID;
	const Api::Parameters parameters = {configuration.appID, configuration.skuID, configuration.skuSignature};
	vessa = std::make_shared<Api>(noVessaID, parameters, ApiOptionsOf(configuration));
}

std::shared_ptr<SkuSettingsHelper> PlayerServiceComponent::CreateSkuSettingsHelper(bool useFileCache) const
{
	return std::make_shared<SkuSettingsHelper>(SkuSettingsHelper::Options{.appID = configuration.appID,
		.skuID = configuration.skuID,
		.skuSignature = configuration.skuSignature,
		.environment = configuration.environment,
		.useFileCache = useFileCache});
}

void PlayerServiceComponent::WritePlayerEditorInfo() const
{
	const std::string path = UserFolders::Persistent() + "/player-editor/sdk-info";
	const auto storage = FileSystemStorage::CreateStorage(path, FileSystemStorage::Strategy::Basic);
	const auto file = FileStorage::Load<PlayerEditorVessaSdkInfo>(storage, nullptr, IfUnreadable::StartAfresh);
	file->SetContentAndSave({.parameters = {vessa->apiParameters.appID, vessa->apiParameters.skuID},
		.version = kVersion,
		.saveFileName = options->playerDataFileName,
		.storagePath = options->playerDataRootPath,
		.storageStrategy = options->storageStrategy,
		.identityStorageOverride = ClassNameOf(options->identityStorageOverride.get()),
		.dataStorageOverride = ClassNameOf(options->dataStorageOverride.get())});
}

} // namespace Vessa::Client
