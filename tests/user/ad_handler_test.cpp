/*
 * Tests how AdHandler turns the callbacks of a video SDK into one result for each video. The fake
 * SDK reports only its start by itself; the tests send the other news, in the order they choose.
 * The handler owns the fake, and the fixture keeps a plain pointer to it for sending news and
 * counting calls.
 */
#include "user/ad_handler.h"

#include "analytics/attribution/attribution_manager.h"
#include "support/player/player_test.h"

namespace {

class FakeSdk : public RewardedVideoSdk {
public:
	void Start(const AdAccount&, const std::string& userId) override
	{
		user = userId;
		// Success is reported before Start returns, so no frame has to pass before a test asks for
		// a video.
		onStarted(true);
	}
	void LoadAd() override { ++loads; }
	bool IsAdReady() const override { return isReady; }
	void ShowAd() override { ++shows; }

	std::string user;
	bool isReady = true;
	int loads = 0;
	int shows = 0;
};

class RewardedVideo : public PlayerTest {
protected:
	void SetUp() override
	{
		PlayerTest::SetUp();
		auto made = std::make_unique<FakeSdk>();
		// Taken before the move hands the fake to the handler; the pointer is valid only as long
		// as the handler keeps it.
		sdk = made.get();
		ads = std::make_shared<AdHandler>(AdAccount{.appKey = "key"}, std::move(made));
		ads->InitializeAdsSdk("Mira");
	}

	FakeSdk* sdk = nullptr;
	std::shared_ptr<AdHandler> ads;
};

TEST_F(RewardedVideo, SucceedsUnseenWithoutAService)
{
	AdHandler keyless({}, std::make_unique<FakeSdk>());
	keyless.InitializeAdsSdk("Mira");
	// Without an app key the result is there at once, so it is read without stepping a frame.
	const AdWatchResult result = keyless.ShowRewardedVideo(AdType::DailyReward).Result();
	EXPECT_TRUE(result.success && !result.rewarded && result.adType == AdType::DailyReward);
	EXPECT_EQ(sdk->user, "Mira");
}

TEST_F(RewardedVideo, EndsOnceHoweverItsNewsArrive)
{
	const LogCapture log;
	const auto close = [this] { sdk->onClosed(); };
	const auto reward = [this] { sdk->onRewarded({}); };
	const auto fail = [this] { sdk->onDisplayFailed(7, "torn"); };
	// Reward and close may come in either order and make a success. A close alone is AdClosed, and
	// a close after a failed display does not replace that error.
	const std::pair<std::vector<std::function<void()>>, AdErrorCode> cases[] = {{{reward, close}, AdErrorCode::None},
		{{close, reward}, AdErrorCode::None}, {{close}, AdErrorCode::AdClosed}, {{fail, close}, AdErrorCode::AdShowFailed}};
	for (const auto& [news, errorCode] : cases) {
		SCOPED_TRACE(ToString(errorCode));
		const bool success = errorCode == AdErrorCode::None;
		const Task<AdWatchResult> watched = ads->ShowRewardedVideo(AdType::DailyStoreRefresh);
		sdk->onClicked();
		for (const auto& piece : news)
			piece();
		const AdWatchResult result = Await(watched);
		EXPECT_TRUE(result.interacted);
		EXPECT_EQ(result.success, success);
		EXPECT_EQ(result.rewarded, success);
		EXPECT_EQ(result.errorCode, errorCode);
	}
	EXPECT_EQ(log.Count("RewardedVideoOnAdDisplayFailedEvent: [7] torn"), 1);
}

TEST_F(RewardedVideo, ALateCloseEndsNoLaterVideo)
{
	const Task<AdWatchResult> first = ads->ShowRewardedVideo(AdType::DailyReward);
	sdk->onClosed();
	sdk->onRewarded({});
	EXPECT_TRUE(Await(first).success);
	const Task<AdWatchResult> second = ads->ShowRewardedVideo(AdType::DailyReward);
	// Gives whatever the first video's close left behind the time to end the second one by
	// mistake.
	StepFor(2s);
	EXPECT_FALSE(second.IsDone());
	// A request during an open video is refused at once and never reaches the SDK, which is why
	// only two shows are counted.
	EXPECT_EQ(ads->ShowRewardedVideo(AdType::DailyReward).Result().errorCode, AdErrorCode::AdUnavailable);
	sdk->onRewarded({});
	EXPECT_TRUE(Await(second).success);
	EXPECT_EQ(sdk->shows, 2);
}

TEST_F(RewardedVideo, WaitsForItsLoadingAndTellsWhenThereIsNone)
{
	sdk->isReady = false;
	const Task<AdWatchResult> first = ads->ShowRewardedVideo(AdType::DailyReward);
	EXPECT_EQ(ads->ShowRewardedVideo(AdType::DailyReward).Result().errorCode, AdErrorCode::AdUnavailable);
	// Waiting for an ad has no short limit: a minute passes, and only the news that loading failed
	// ends the request. The refused request in between starts no second load.
	StepFor(1min);
	EXPECT_FALSE(first.IsDone());
	sdk->onLoaded(false);
	EXPECT_EQ(Await(first).errorCode, AdErrorCode::AdUnavailable);
	EXPECT_EQ(sdk->loads, 1);
}

} // namespace
