#pragma once

#include "common/basics/version.h"
#include "settings/retry.h"
#include "vessa/deployment.h"
#include "vessa/utils/values.h"

// The oldest version that may run, and the oldest that is not asked to update.
struct PlatformUpdateSettings {
	static DottedVersion DefaultMinVersion() { return {{1, 0}}; }

	DottedVersion RequiredVersion = DefaultMinVersion();
	DottedVersion SuggestedVersion = DefaultMinVersion();

	FIELDS(RequiredVersion, SuggestedVersion)
};

// The rule for exactly one version in one store.
struct PlatformUpdateSpecialCase {
	std::string StoreName;
	DottedVersion Version = PlatformUpdateSettings::DefaultMinVersion();
	bool ForceUpdate = false;
	bool SuggestUpdate = false;

	FIELDS(StoreName, Version, ForceUpdate, SuggestUpdate)
};

// The server's word on which versions must or should be updated. The names of stores match in any case.
struct UpdateSettings {
	static Task<UpdateSettings> DownloadAndParse(
		int32_t appId, Vessa::Environments environment, std::string storeName, DottedVersion currentVersion);
	static std::string UsualInfoUrl();

	// A special case goes before the store's override, and that before the default.
	PlatformUpdateSettings GetPlatformUpdateSettings() const;
	const PlatformUpdateSettings* TryGetPlatformOverride(std::string_view storeName) const;

	bool IsForceUpdateEnabled() const { return GetPlatformUpdateSettings().RequiredVersion > CurrentVersion; }
	bool IsSoftUpdateEnabled() const { return GetPlatformUpdateSettings().SuggestedVersion > CurrentVersion; }
	std::string GetUpdateUrl(std::string_view currentStoreName) const;

	std::vector<PlatformUpdateSpecialCase> SpecialCases;
	OrderedMap<std::string, std::optional<PlatformUpdateSettings>> PlatformOverrides;
	std::optional<PlatformUpdateSettings> Default;
	OrderedMap<std::string, Vessa::MaybeText> StoreUpdateUrls;
	std::string DefaultUrl;
	std::string InfoUrl = UsualInfoUrl();

	// Of the client that asks.
	std::string StoreName;
	DottedVersion CurrentVersion;

	FIELDS(SpecialCases, PlatformOverrides, Default, StoreUpdateUrls, DefaultUrl, InfoUrl)
};

// What the latest update check found; nothing before the first.
namespace UpdateSettingsManager {

// Ends when the document was read, however many attempts that takes; or with TaskCancelled.
Task<> RefreshUpdateSettings(LoadErrorCallback onLoadError, CancellationToken cancelled = {});

bool IsForceUpdateEnabled();
bool IsSoftUpdateEnabled();

// The document is not signed, so each of these is a web address or else empty.
const std::string& UpdateUrl();
const std::string& InfoUrl();

} // namespace UpdateSettingsManager
