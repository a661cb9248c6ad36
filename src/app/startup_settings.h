#pragma once

#include "common/basics/store.h"
#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"
#include "user/rewarded_video_sdk.h"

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

	// By the store that the build is sold in. Elsewhere no videos are shown, and whatever is given for one is free.
	OrderedMap<Common::Store, AdAccount> rewardedVideos;

	FIELDS(showsSplash, bundleAddress, attribution, rewardedVideos)
};
