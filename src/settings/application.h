#pragma once

#include "common/basics/store.h"
#include "common/basics/version.h"
#include "vessa/client/files/file_system_storage.h"
#include "vessa/deployment.h"

class IFileIO;

namespace Vessa {
class Api;
}

namespace Vessa::Client {
class SkuSettingsHelper;
}

// What this build is, and what its platform can do. The switches are in "settings/application.json":
//     if (QMApplication::Current().IsMobile) ...
struct QMApplication {
	// How the account service knows the game and this edition of it.
	static constexpr int32_t APP_ID = 21;
	static constexpr int32_t SKU_ID = 2103;

	// Read on first use. A program or a test may change it before it starts the game.
	static QMApplication& Current();

	static const DottedVersion& Version();
	static std::string VersionText();
	static int BuildNumber();

	// "zuv-1.4.0-linuxplayer", or "zuv-server-1.4.0".
	static std::string UserAgent();

	static bool IsStaging() { return Current().ENVIRONMENT == Vessa::Environments::STAGING; }
	static std::string STORE_NAME() { return ToString(Current().Store); }

	// Who is asking while there is no account: a player's device, or a dedicated server.
	static std::string NoVessaId();
	static std::string ServerId();

	// For requests that belong to no player. It outlasts a restart of the game.
	static std::shared_ptr<Vessa::Api> NoVessaApi();
	static std::shared_ptr<Vessa::Client::SkuSettingsHelper> CreateSkuSettingsHelper();

	static std::shared_ptr<IFileIO> PersistentStorage();
	static std::shared_ptr<IFileIO> TemporaryStorage();

	// An amount of coins as this store sells it.
	static int GetScaledMM(int baseQty) { return baseQty; }

	bool IsAppleArcadeOrNetflix() const { return IsAppleArcade || IsNetflix; }

	// Turns the switches to those of a phone: a mobile store, and no keyboard, cursor, quit button or choice of screen size.
	void SwitchToMobile();

	Vessa::Environments ENVIRONMENT = Vessa::Environments::PRODUCTION;
	Common::Store Store = Common::Store::None;
	Vessa::Client::FileSystemStorage::Strategy StorageStrategy = Vessa::Client::FileSystemStorage::Strategy::ReplaceOnDispose;

	bool IsDebug = false;
	bool IsPublicBeta = false;
	bool IsDedicatedServer = false;
	bool IsTestClientBuild = false;

	bool IsMobile = false;
	bool IsIOS = false;
	bool IsAndroid = false;
	bool IsAppleArcade = false;
	bool IsNetflix = false;
	bool IsWindowsStore = false;
	bool IsEpic = false;

	bool SupportsKeyboard = true;
	bool SupportsCursor = true;
	bool SupportsGamePad = false;
	bool SupportsResolution = true;
	bool SupportsQuit = true;
	bool ForceHighResAndQuality = false;

	bool AnalyticsEnabled = true;
	bool AdsEnabled = true;
	bool CrashReportingEnabled = true;
	bool CrossPromoEnabled = true;
	bool NexusAllowed = true;
	bool CanSupportNexusContentCreator = true;

	bool SilentVessaAccount = false;
	bool CanShowVessaLogout = true;
	bool CanShowVessaWebview = true;

	// The maker's web site, without a closing slash. The usual addresses of its pages begin with this.
	std::string WebSite;

	FIELDS(ENVIRONMENT, Store, StorageStrategy, IsDebug, IsPublicBeta, IsDedicatedServer, IsTestClientBuild, IsMobile, IsIOS,
		IsAndroid, IsAppleArcade, IsNetflix, IsWindowsStore, IsEpic, SupportsKeyboard, SupportsCursor, SupportsGamePad,
		SupportsResolution, SupportsQuit, ForceHighResAndQuality, AnalyticsEnabled, AdsEnabled, CrashReportingEnabled,
		CrossPromoEnabled, NexusAllowed, CanSupportNexusContentCreator, SilentVessaAccount, CanShowVessaLogout,
		CanShowVessaWebview, Required(WebSite))
};
