/*
 * Finds and fetches the settings of a build in two downloads. The redirects lead from a build name
 * to a branch, and the branch is hashed into the name of the settings file. Both documents are
 * envelopes whose "data" is JSON held as text, with a signature over that text. The downloads go
 * through the task cache, and a document that fails its checks is deleted from it, so that the
 * next call starts afresh.
 */
#include "vessa/client/caching/sku_settings_helper.h"

#include "engine/system/user_folders.h"
#include "vessa/utils/hash.h"
#include "vessa/utils/texture_material.h"

#include <fmt/core.h>

namespace Vessa::Client {
namespace {

constexpr float kMinutesToCacheRedirects = 24 * 60;

// Compares exact text, so a document with other spacing or further members after the settings
// comes back unchanged.
std::string StripSettingsTag(const std::string& input)
{
	constexpr std::string_view kOpening = R"({"settings":{)";
	if (!input.starts_with(kOpening) || !input.ends_with("}}"))
		return input;
	// The opening has 13 characters, and its last brace is kept. From the 20 characters of
	// {"settings":{"a":1}} it takes 7, starting at 12, which gives {"a":1}.
	return input.substr(kOpening.size() - 1, input.size() - kOpening.size());
}

// The first usable name wins. With "2.1" before "main", a retired "2.1" is still chosen, while a
// retired "main" is passed over. "Default" is the last resort, whatever its status.
JsonValue ChooseBuild(const JsonValue& builds, const Texts& buildNames)
{
	for (const std::string& name : buildNames) {
		// A build that is named by its version keeps its branch, also when it is retired.
		const JsonValue build = builds[name];
		if (build.IsObject() && (name.find('.') != name.npos || build["status"].AsText() != "deprecated"))
			return build;
	}
	if (!builds["Default"].IsObject())
		throw SkuSettingsError("no build matches " + (buildNames.empty() ? "" : buildNames.front()));
	return builds["Default"];
}

} // namespace

Task<MaybeText> SkuSettingsHelper::RetrieveByBuild(Texts buildNames, Retrieval retrieval)
{
	const std::string key = "skuRedirects-" + ToString(options.environment);
	// The first call stores its entry with no time to live, so the second call checks with the
	// server again; entries made after that last 1440 minutes. The flag changes before the await,
	// so an overlapping call does not see it set.
	const float minutes = std::exchange(firstTime, false) ? 0 : kMinutesToCacheRedirects;
	const std::string redirects =
		co_await cache.Get(key, minutes, GetDataLoader(GetSkuRedirectsUrlByBuild(), retrieval.checkSig));

	std::string fileName;
	try {
		fileName = GetFileNameFromBranchesInfo(DeserialiseResponseAndCheckSignature(redirects, retrieval.checkSig), buildNames);
	} catch (const std::runtime_error&) {
		// Or one bad download would fail every retry for a day.
		cache.Delete(key);
		throw;
	}
	co_return co_await Retrieve(fileName, retrieval);
}

Task<MaybeText> SkuSettingsHelper::Retrieve(std::string fileName, Retrieval retrieval)
{
	const std::string key = fmt::format("skuSettings-{}-{}", fileName, ToString(options.environment));
	const CacheEntry entry =
		co_await cache.GetCacheEntry(key, retrieval.minutesToCache, GetDataLoader(UrlOfSettings(fileName), retrieval.checkSig));
	// A missing or empty tag never counts as unchanged, since it identifies no document.
	if (retrieval.returnNullIfUnchanged && entry.etag.value_or("") != "" && entry.etag == previousEtag)
		co_return std::nullopt;

	try {
		const std::string json = DeserialiseResponseAndCheckSignature(TextureMaterial::Change(entry.Value), retrieval.checkSig);
		// Set only after the document has passed the checks asked for, so a rejected one cannot
		// count as unchanged later.
		previousEtag = entry.etag;
		co_return StripSettingsTag(json);
	} catch (const std::runtime_error&) {
		// Or the next request would carry the tag of the bad download, and be told to use that.
		cache.Delete(key);
		throw;
	}
}

// The first of three steps: download this address, give the body to GetSkuUrlFromRedirects,
// download the address it returns, and give that body to GetSkuJsonFromData. The last two always
// check the signature.
std::string SkuSettingsHelper::GetSkuRedirectsUrlByBuild() const
{
	return GetUriForCdn(options.environment, fmt::format("/appdocs/{}/appdocs/skuBranch", options.appID));
}

std::string SkuSettingsHelper::GetSkuUrlFromRedirects(std::string_view redirects, const Texts& buildNames) const
{
	return UrlOfSettings(GetFileNameFromBranchesInfo(DeserialiseResponseAndCheckSignature(redirects, true), buildNames));
}

std::string SkuSettingsHelper::GetSkuJsonFromData(std::string_view data) const
{
	const std::string envelope = TextureMaterial::Plain(data);
	return StripSettingsTag(DeserialiseResponseAndCheckSignature(envelope, true));
}

std::shared_ptr<IDataLoader> SkuSettingsHelper::GetDataLoader(const std::string& url, bool checkSig) const
{
	auto loader = std::make_shared<HttpDataLoader>(url);
	if (options.useFileCache) {
		const auto keeping = std::make_shared<LocalStorageBackedHttpDataLoader>(url, UserFolders::Persistent());
		// Keeps a document that fails its check from replacing the stored copy. It holds a bare
		// pointer to this helper, which must therefore outlive the download.
		keeping->checkBeforeKeeping = [this, checkSig](const std::string& data) {
			DeserialiseResponseAndCheckSignature(TextureMaterial::Plain(data), checkSig);
		};
		loader = keeping;
	}
	loader->SetUp(ContentEncoding::ANY, ContentEncoding::ANY, options.timeout);
	return loader;
}

std::string SkuSettingsHelper::DeserialiseResponseAndCheckSignature(std::string_view rawResponse, bool checkSig) const
{
	const JsonValue envelope = JsonValue::Parse(rawResponse);
	// The signature is computed over this text as it stands, so it must not be parsed and written
	// anew before the comparison.
	const auto data = envelope.Require("data").As<std::string>();
	const auto sig = envelope["sig"].As<std::string>();

	// The right signature stays out of the message: it would sign a forged document.
	if (checkSig && sig != Hash::HexHmacSha1(options.skuSignature, data))
		throw SkuSettingsError(fmt::format("Signature doesn't match (response: {})", sig));
	return data;
}

std::string SkuSettingsHelper::GetFileNameFromBranchesInfo(std::string_view json, const Texts& buildNames) const
{
	// A build without a branch gives an empty one. With appID 12 and skuID 3, the branch "-beta"
	// hashes "12_3-beta", and no branch hashes "12_3".
	const std::string branch = ChooseBuild(JsonValue::Parse(json), buildNames)["branch"].AsText().value_or("");
	return Hash::HexMD5(fmt::format("{}_{}{}", options.appID, options.skuID, branch)) + ".json";
}

std::string SkuSettingsHelper::UrlOfSettings(const std::string& fileName) const
{
	return GetUriForCdn(options.environment, "/qmapi/skusettings/" + fileName);
}

} // namespace Vessa::Client
