#pragma once

#include "engine/core/enum.h"
#include "engine/core/task.h"

// A member's name is also the key of the text that tells the player.
NAMED_ENUM(AdErrorCode, int32_t, None, AdUnavailable, AdShowFailed, AdClosed);

// What a video is watched for.
NAMED_ENUM(AdType, int32_t, Unknown, Interstitial, DailyReward, DailyStoreRefresh);

struct AdWatchResult {
	// Whether the caller is to grant its reward.
	bool success = false;
	bool rewarded = false;
	bool interacted = false;
	AdErrorCode errorCode = AdErrorCode::None;
	AdType adType = AdType::Unknown;
};

// The game's way to rewarded videos. Game::AdHandler() gives it.
class AdHandler {
public:
	virtual ~AdHandler() = default;

	virtual void InitializeAdsSdk(const std::string& userId) = 0;
	virtual Task<AdWatchResult> ShowRewardedVideo(AdType adType) = 0;
};

// Where there is no advertising service: nothing is shown, and the reward is granted.
class NoAdsHandler final : public AdHandler {
public:
	void InitializeAdsSdk(const std::string&) override {}
	Task<AdWatchResult> ShowRewardedVideo(AdType adType) override { co_return {.success = true, .adType = adType}; }
};
