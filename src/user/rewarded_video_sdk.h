#pragma once

#include "engine/core/event.h"
#include "engine/core/fields.h"

// The account at an advertising service. It is a setting of the build.
struct AdAccount {
	std::string appKey;
	std::string adUnitId;

	FIELDS(appKey, adUnitId)
};

// What one showing of a video earned, in US dollars.
struct AdInfo {
	std::string country;
	std::string adUnitName;
	std::string instanceName;
	std::string adNetwork;
	double revenue = 0;
};

// A service that shows rewarded videos, one at a time. It raises its events on the main thread.
class RewardedVideoSdk {
public:
	virtual ~RewardedVideoSdk() = default;

	// For whoever builds the game: a look at the set-up, and a page that tries out every kind of advertisement.
	virtual void ValidateIntegration() {}
	virtual void LaunchTestSuite() {}

	virtual void SetMetaData(const std::string& /*key*/, const std::string& /*value*/) {}
	virtual void Start(const AdAccount& account, const std::string& userId) = 0;
	virtual void LoadAd() = 0;
	virtual bool IsAdReady() const = 0;
	virtual void ShowAd() = 0;

	// Whether it succeeded.
	Event<bool> onStarted;
	Event<bool> onLoaded;

	Event<int, const std::string&> onDisplayFailed;
	Event<const AdInfo&> onRewarded;
	Event<> onClicked;

	// May come shortly before the reward.
	Event<> onClosed;
};
