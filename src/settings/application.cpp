/*
 * Loads the build's settings from JSON and hands out the identity strings and service objects that
 * depend on them. The settings and the API object for requests without an account sit in two
 * file-level variables, each filled on first use. One callback registered with GlobalState empties
 * both, and the next call after that builds them anew.
 */
#include "settings/application.h"

#include "common/storage/file_io.h"
#include "common/text/unicode.h"
#include "engine/core/global_state.h"
#include "engine/core/paths.h"
#include "engine/system/device.h"
#include "vessa/api.h"
#include "vessa/client/caching/sku_settings_helper.h"

namespace {

constexpr TimeSpan kSkuRequestTimeout = 30s;

std::optional<QMApplication> current;
std::shared_ptr<Vessa::Api> noVessaApi;

const GlobalState reset([] {
	current.reset();
	noVessaApi.reset();
});

} // namespace

QMApplication& QMApplication::Current()
{
	// After a reset the file is read again, so changes made through an earlier reference,
	// SwitchToMobile's among them, are gone.
	if (!current) {
		const std::string path = ContentPath("settings/application.json");
		current = FromJsonText<QMApplication>(ReadWholeFile(path), JsonReader(path));
	}
	return *current;
}

const DottedVersion& QMApplication::Version()
{
	// A function static: it is parsed once and, unlike the two variables above, stays through a
	// reset.
	static const DottedVersion version = DottedVersion::Parse(VersionText()).value();
	return version;
}

std::string QMApplication::VersionText()
{
	return AppFacts::VersionText();
}

int QMApplication::BuildNumber()
{
	return AppFacts::kBuildNumber;
}

std::string QMApplication::UserAgent()
{
	if (Current().IsDedicatedServer)
		return "zuv-server-" + VersionText();
	return Unicode::ToLower("zuv-" + VersionText() + '-' + AppFacts::kPlatform);
}

std::string QMApplication::NoVessaId()
{
	return "no_vessa" + Device::UniqueId();
}

std::string QMApplication::ServerId()
{
	return "server_" + Device::UniqueId();
}

std::shared_ptr<Vessa::Api> QMApplication::NoVessaApi()
{
	if (!noVessaApi) {
		// The environment is read only here. A change to Current().ENVIRONMENT after the first
		// call does not reach the object already shared.
		noVessaApi = std::make_shared<Vessa::Api>(NoVessaId(),
			Vessa::Api::Parameters{.appID = APP_ID, .skuID = SKU_ID, .skuSignature = Vessa::Deployment::Current().skuSignature},
			Vessa::ApiOptions{.environment = Current().ENVIRONMENT});
	}
	return noVessaApi;
}

std::shared_ptr<Vessa::Client::SkuSettingsHelper> QMApplication::CreateSkuSettingsHelper()
{
	using Vessa::Client::SkuSettingsHelper;
	// Nothing is kept here, so each call makes a new helper with the environment as it then
	// stands.
	return std::make_shared<SkuSettingsHelper>(SkuSettingsHelper::Options{.appID = APP_ID,
		.skuID = SKU_ID,
		.skuSignature = Vessa::Deployment::Current().skuSignature,
		.environment = Current().ENVIRONMENT,
		.timeout = kSkuRequestTimeout,
		.useFileCache = true});
}

std::shared_ptr<IFileIO> QMApplication::PersistentStorage()
{
	return FileIO::DefaultPersistentStorage();
}

std::shared_ptr<IFileIO> QMApplication::TemporaryStorage()
{
	return FileIO::DefaultTemporaryStorage();
}

void QMApplication::SwitchToMobile()
{
	// Switches not named here, such as IsIOS and SupportsGamePad, keep their values.
	Store = Common::Store::Google;
	IsMobile = IsAndroid = true;
	SupportsKeyboard = SupportsCursor = SupportsResolution = SupportsQuit = false;
}
