#pragma once

#include "vessa/client/caching/task_cache.h"
#include "vessa/deployment.h"

namespace Vessa::Client {

// A document's signature is wrong, or no settings are meant for this build.
struct SkuSettingsError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// Fetches the settings document of this build. A signed redirect document maps build names to branches, and each branch has a
// settings file, signed and scrambled. Own it by a shared_ptr.
class SkuSettingsHelper : public KeptByTasks {
public:
	struct Options {
		int32_t appID = 0;
		int32_t skuID = 0;
		std::string skuSignature;
		Environments environment = Environments::STAGING;

		// Zero is the transport's own.
		TimeSpan timeout = {};

		// Keeps both documents on the device, for when the network fails.
		bool useFileCache = false;
	};

	struct Retrieval {
		float minutesToCache = 0;
		bool checkSig = true;

		// Gives nothing when the file is the one that was last accepted.
		bool returnNullIfUnchanged = false;
	};

	explicit SkuSettingsHelper(Options options) : options(std::move(options)) {}

	// The build names are in order of preference.
	Task<MaybeText> RetrieveByBuild(Texts buildNames, Retrieval retrieval);
	Task<MaybeText> Retrieve(std::string fileName, Retrieval retrieval);

	// The three steps, for callers that download by themselves.
	std::string GetSkuRedirectsUrlByBuild() const;
	std::string GetSkuUrlFromRedirects(std::string_view redirects, const Texts& buildNames) const;
	std::string GetSkuJsonFromData(std::string_view data) const;

private:
	std::shared_ptr<IDataLoader> GetDataLoader(const std::string& url, bool checkSig) const;
	std::string DeserialiseResponseAndCheckSignature(std::string_view rawResponse, bool checkSig) const;
	std::string GetFileNameFromBranchesInfo(std::string_view json, const Texts& buildNames) const;
	std::string UrlOfSettings(const std::string& fileName) const;

	const Options options;
	TaskCache cache;
	MaybeText previousEtag;
	bool firstTime = true;
};

} // namespace Vessa::Client
