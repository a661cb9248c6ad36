#pragma once

#include "engine/core/fields.h"

// What a build does as it starts, from "settings/startup.json".
struct StartupSettings {
	struct Attribution {
		std::string devKey;
		std::string appleAppId;
		std::string desktopAppId;

		FIELDS(devKey, appleAppId, desktopAppId)
	};

	// Read on first use. A program or a test may change it before it loads "Main".
	static StartupSettings& Current();

	bool showsSplash = true;
	std::string bundleAddress;
	Attribution attribution;

	FIELDS(showsSplash, bundleAddress, attribution)
};
