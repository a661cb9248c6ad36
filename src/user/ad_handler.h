#pragma once

#include "engine/core/enum.h"
#include "engine/core/task.h"
#include "user/rewarded_video_sdk.h"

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

// The game's way to rewarded videos. Game::AdHandler() gives it. Until the service has started, and for good where there is
// none, nothing is shown and every request succeeds.
class AdHandler final : public KeptByTasks {
public:
	AdHandler() = default;
	AdHandler(AdAccount account, std::unique_ptr<RewardedVideoSdk> sdk);

	// Does nothing without an application key.
	void InitializeAdsSdk(const std::string& userId);

	// One at a time: while a video is on or loading, another is unavailable.
	Task<AdWatchResult> ShowRewardedVideo(AdType adType);

	bool IsInitialized() const { return isInitialized; }
	bool IsShowing() const { return showing != nullptr; }

private:
	struct Showing {
		AdWatchResult result;
		TaskCompletionSource<AdWatchResult> end;
	};

	void ListenToSdk();
	void End(AdErrorCode errorCode);
	void OnDisplayFailed(int code, const std::string& message);
	void OnRewarded(const AdInfo& adInfo);
	Task<> OnClosed();
	static void LogAdRevenue(const AdInfo& adInfo, const AdWatchResult& result);

	const AdAccount account;
	const std::unique_ptr<RewardedVideoSdk> sdk;
	bool isInitialized = false;
	bool isAdLoading = false;

	// Null while no video is on.
	std::shared_ptr<Showing> showing;
};
