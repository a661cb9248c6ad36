#pragma once

#include "vessa/deployment.h"

namespace Orvel {

// The hosts and keys of this build, from "settings/content_browser.json", which says what each is for.
struct ContentBrowserDeployment {
	// Read on first use.
	static ContentBrowserDeployment& Current();

	std::string stagingReplayHost;
	std::string productionReplayHost;
	std::string storageKey;
	std::string storageVector;

	FIELDS(Required(stagingReplayHost), Required(productionReplayHost), Required(storageKey), Required(storageVector))
};

} // namespace Orvel

// Where a stored replay lies. The ids are escaped; "." or ".." is a std::invalid_argument.
namespace Orvel::ReplayUrl {

std::string Get(int32_t appId, Vessa::Environments environment, std::string_view userId, std::string_view replayId);

// For the configured game. Throws InvalidOperationException while there is none.
std::string Get(std::string_view userId, std::string_view replayId);

} // namespace Orvel::ReplayUrl
