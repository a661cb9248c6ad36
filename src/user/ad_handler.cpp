/*
 * Turns the callbacks of the rewarded video SDK into one awaited result per video.
 * InitializeAdsSdk subscribes the callbacks and starts the SDK; ShowRewardedVideo loads an ad if
 * needed, sets the shared showing record and waits on its completion source. A reward, a failed
 * display or a close finishes that record through End, and the first of them wins, because End
 * empties showing, which the others test.
 */
#include "user/ad_handler.h"

#include "analytics/attribution/attribution_manager.h"
#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"

#include <fmt/format.h>

namespace {

// How long after the end of a video its reward may still arrive.
constexpr TimeSpan kLateRewardTime = 1s;

void LogError(const std::string& message)
{
	QMDebug::LogErrorTag("RewardedVideo", message);
}

} // namespace

AdHandler::AdHandler(AdAccount account, std::unique_ptr<RewardedVideoSdk> sdk) : account(std::move(account)), sdk(std::move(sdk))
{}

void AdHandler::InitializeAdsSdk(const std::string& userId)
{
	if (!sdk || account.appKey.empty())
		return;
	try {
		if (QMApplication::Current().IsDebug)
			sdk->ValidateIntegration();
		// The callbacks are added before Start, so that an onStarted raised during that call is
		// not missed.
		ListenToSdk();
		sdk->SetMetaData("do_not_sell", "true");
		sdk->Start(account, userId);
	} catch (...) {
		LogError("The service failed to start! " + GetTypeAndMessage(std::current_exception()));
	}
}

void AdHandler::ListenToSdk()
{
	sdk->onStarted.Add([this](bool started) {
		isInitialized = started;
		if (started && QMApplication::Current().IsDebug)
			sdk->LaunchTestSuite();
	});
	sdk->onLoaded.Add([this](bool) { isAdLoading = false; });
	sdk->onDisplayFailed.Add([this](int code, const std::string& message) { OnDisplayFailed(code, message); });
	sdk->onRewarded.Add([this](const AdInfo& adInfo) { OnRewarded(adInfo); });
	sdk->onClosed.Add([this] { OnClosed(); });
	sdk->onClicked.Add([this] {
		if (showing)
			showing->result.interacted = true;
	});
}

Task<AdWatchResult> AdHandler::ShowRewardedVideo(AdType adType)
{
	if (!isInitialized)
		co_return {.success = true, .adType = adType};
	if (!showing && !isAdLoading && !sdk->IsAdReady()) {
		isAdLoading = true;
		sdk->LoadAd();
		// Only onLoaded clears this flag, whatever its argument says, so whether an ad is there is
		// asked again below.
		while (isAdLoading)
			co_await NextFrame();
	}
	if (showing || !sdk->IsAdReady())
		co_return {.errorCode = AdErrorCode::AdUnavailable, .adType = adType};

	showing = std::make_shared<Showing>();
	showing->result.adType = adType;
	// The task is taken before ShowAd, since a callback raised inside that call may already have
	// emptied showing.
	const Task<AdWatchResult> watched = showing->end.GetTask();
	sdk->ShowAd();
	co_return co_await watched;
}

void AdHandler::End(AdErrorCode errorCode)
{
	// Showing is emptied before the result is set, so code that resumes on the result already
	// finds no video on. It must not be null here; each caller tests that first.
	const auto ended = std::exchange(showing, nullptr);
	ended->result.errorCode = errorCode;
	ended->end.SetResult(ended->result);
}

void AdHandler::OnDisplayFailed(int code, const std::string& message)
{
	LogError(fmt::format("RewardedVideoOnAdDisplayFailedEvent: [{}] {}", code, message));
	if (showing)
		End(AdErrorCode::AdShowFailed);
}

void AdHandler::OnRewarded(const AdInfo& adInfo)
{
	if (!showing)
		return;
	showing->result.success = showing->result.rewarded = true;
	// This is a copy because End gives the record away before the revenue is logged.
	const AdWatchResult result = showing->result;
	End(AdErrorCode::None);
	LogAdRevenue(adInfo, result);
}

Task<> AdHandler::OnClosed()
{
	// Keeping the record tells this video from a later one. If the reward comes within the delay
	// and another video begins, showing no longer equals closed, and the new video is left alone.
	const auto closed = showing;
	if (!closed)
		co_return;
	co_await Delay(kLateRewardTime);
	if (showing == closed)
		End(AdErrorCode::AdClosed);
}

void AdHandler::LogAdRevenue(const AdInfo& adInfo, const AdWatchResult& result)
{
	if (QMApplication::Current().IsAndroid && !SkuSettings::Current().settings.forceLogAdRevenue)
		return;
	try {
		AttributionManager::LogAdRevenue({.country = adInfo.country,
			.adUnit = adInfo.adUnitName,
			.adType = ToString(result.adType),
			.placement = adInfo.instanceName,
			.mediationNetwork = adInfo.adNetwork,
			.currency = "USD",
			.revenue = adInfo.revenue});
	} catch (...) {
		QMDebug::LogErrorFormat("The attribution service failed to log ad revenue! {}", FullTextOf(std::current_exception()));
	}
}
