/*
 * Downloads the update document for this app, works out whether the running version must or should
 * be updated, and keeps the answer. RefreshUpdateSettings repeats Check until one attempt gets
 * through; Check has DownloadAndParse fetch the document and add the client's store and version,
 * and then writes findings. The getters at the end read findings alone, so they cost no request
 * and can be called at any time.
 */
#include "settings/remote/update_settings.h"

#include "common/basics/debug.h"
#include "common/text/unicode.h"
#include "engine/core/global_state.h"
#include "settings/application.h"
#include "settings/remote/static_documents.h"
#include "settings/string_validator.h"
#include "vessa/client/caching/data_loaders.h"

Task<UpdateSettings> UpdateSettings::DownloadAndParse(
	int32_t appId, Vessa::Environments environment, std::string storeName, DottedVersion currentVersion)
{
	const auto loader = std::make_shared<Vessa::Client::HttpDataLoader>(
		Vessa::GetUriForCdn(environment, fmt::format("/appdocs/{}/appdocs/UpdateSettings", appId)));
	const auto download = co_await loader->Get("UpdateSettings");

	const auto json = Vessa::JsonValue::Parse(StorageDataFetcher::TextOf(download.data));
	if (!json.IsObject())
		throw JsonError("The update document is no JSON object");

	// StoreName and CurrentVersion are not among the FIELDS, so the document does not supply them.
	// They must be filled in before the version questions are asked, since the rules are matched
	// against both.
	auto document = json.As<UpdateSettings>();
	document.StoreName = std::move(storeName);
	document.CurrentVersion = std::move(currentVersion);
	co_return document;
}

std::string UpdateSettings::UsualInfoUrl()
{
	const std::string& webSite = QMApplication::Current().WebSite;
	return webSite.empty() ? "" : webSite + "/zuv_update";
}

PlatformUpdateSettings UpdateSettings::GetPlatformUpdateSettings() const
{
	for (const PlatformUpdateSpecialCase& rule : SpecialCases) {
		if (rule.StoreName.empty() || !Unicode::EqualsIgnoreCase(rule.StoreName, StoreName) || rule.Version != CurrentVersion)
			continue;
		// An update is due when the named version is greater than the current one, so a rule that
		// is switched on names the next major version: 3.7 gets 4.0. A rule that is switched off
		// names 3.7 itself, which is not greater and asks for nothing.
		const DottedVersion nextMajor = {{CurrentVersion.parts[0] + 1, 0}};
		return {.RequiredVersion = rule.ForceUpdate ? nextMajor : CurrentVersion,
			.SuggestedVersion = rule.SuggestUpdate ? nextMajor : CurrentVersion};
	}
	if (const PlatformUpdateSettings* ofStore = TryGetPlatformOverride(StoreName))
		return *ofStore;
	if (Default)
		return *Default;

	QMDebug::LogError("Invalid UpdateSettings detected! No force or soft update settings will be loaded from SKU...");
	return {};
}

const PlatformUpdateSettings* UpdateSettings::TryGetPlatformOverride(std::string_view storeName) const
{
	// A store listed without versions is passed over, which leaves the choice to Default.
	for (const auto& [store, versions] : PlatformOverrides) {
		if (versions && Unicode::EqualsIgnoreCase(store, storeName))
			return &*versions;
	}
	return nullptr;
}

std::string UpdateSettings::GetUpdateUrl(std::string_view currentStoreName) const
{
	for (const auto& [store, url] : StoreUpdateUrls) {
		// A matching store with a null address gives an empty text, not DefaultUrl; that one
		// serves when no entry matches.
		if (!currentStoreName.empty() && Unicode::EqualsIgnoreCase(store, currentStoreName))
			return url.value_or("");
	}
	return DefaultUrl;
}

namespace UpdateSettingsManager {
namespace {

struct Findings {
	bool isForceUpdateEnabled = false;
	bool isSoftUpdateEnabled = false;
	std::string updateUrl;
	std::string infoUrl;
};

Findings findings;
const GlobalState reset([] { findings = {}; });

std::string IfWebAddress(const std::string& url)
{
	return StringValidator::IsWebAddress(url) ? url : "";
}

Task<> Check()
{
	const UpdateSettings document = co_await UpdateSettings::DownloadAndParse(
		QMApplication::APP_ID, QMApplication::Current().ENVIRONMENT, QMApplication::STORE_NAME(), QMApplication::Version());
	// Assigned as a whole once the document was read, so a failed attempt leaves the earlier
	// findings in place.
	findings = {.isForceUpdateEnabled = document.IsForceUpdateEnabled(),
		.isSoftUpdateEnabled = document.IsSoftUpdateEnabled(),
		.updateUrl = IfWebAddress(document.GetUpdateUrl(document.StoreName)),
		.infoUrl = IfWebAddress(document.InfoUrl)};
}

} // namespace

Task<> RefreshUpdateSettings(LoadErrorCallback onLoadError, CancellationToken cancelled)
{
	return RetryUntilLoaded(Check, "Can't retrieve update Settings! ", std::move(onLoadError), cancelled);
}

bool IsForceUpdateEnabled()
{
	return findings.isForceUpdateEnabled;
}

bool IsSoftUpdateEnabled()
{
	return findings.isSoftUpdateEnabled;
}

const std::string& UpdateUrl()
{
	return findings.updateUrl;
}

const std::string& InfoUrl()
{
	return findings.infoUrl;
}

} // namespace UpdateSettingsManager
