/*
 * Sends events to SocialAnalytics while a recording SDK stands behind it, and checks what is
 * passed on and when. Events wait until the SDK has started, and on a phone also until the
 * application has the focus; after the application quits they are dropped. The SDK finishes
 * starting only when the test says so, which makes the waiting visible.
 */
#include "analytics/marketing/marketing_services.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct RecordingSocialSdk : ISocialSdk {
	// Keeps the callback instead of calling it. While it is held, IsInitialized answers false.
	void Init(std::function<void()> onComplete) override { complete = onComplete; }
	bool IsInitialized() const override { return !complete; }
	void ActivateApp() override { calls.push_back("activate"); }
	void LogAppEvent(const std::string& name, const AnalyticsColumns& values) override
	{
		calls.push_back(name + ToJsonText(values));
	}
	void LogPurchase(float, const std::string& currency, const AnalyticsColumns& values) override
	{
		// Recorded as if the currency were the event's name; the price is not recorded.
		LogAppEvent(currency, values);
	}

	// The callback is taken out before it is called, so IsInitialized already answers true while
	// the waiting events are sent. Init must have been called first, since calling an empty
	// std::function throws.
	void FinishStarting() { std::exchange(complete, {})(); }
	std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }

	std::function<void()> complete;
	std::vector<std::string> calls;
};

void Send(SocialAnalytics& service, AnalyticsData data, AnalyticsGroupSettings group = {})
{
	service.SendDataEventWithID(group, "ann", data);
}

TEST(SocialAnalytics, EventsWaitForTheSdkAndEndWithTheApplication)
{
	// The service takes ownership, so this pointer is good only as long as the service lives.
	auto* sdk = new RecordingSocialSdk;
	SocialAnalytics service{std::unique_ptr<ISocialSdk>(sdk)};
	Send(service, AnalyticsData("LevelAchieved", {{"level", 4}}));
	Send(service, AnalyticsData("muted"), {.Enabled = false});
	service.SendIAPEventWithID({}, "ann", {"gems", "Gems", 4.99f, "EUR"});
	EXPECT_THAT(sdk->TakeCalls(), IsEmpty());

	sdk->FinishStarting();
	// Without the Mobile platform the loss of focus holds nothing back, and the login still goes
	// through.
	service.AppFocusChanged(false);
	Send(service, AnalyticsData("login"));
	service.AppWillQuit();
	Send(service, AnalyticsData("late"));
	// The activation comes first although two events were sent before it. The level event and its
	// column are renamed, the 4 becomes text, and userId is added to each. The muted event and the
	// late one are missing.
	EXPECT_THAT(sdk->TakeCalls(),
		ElementsAre("activate", R"(social_level_achieved{"social_level":"4","userId":"ann"})",
			R"(EUR{"userId":"ann","content_id":"gems","description":"Gems"})", R"(login{"userId":"ann"})"));
}

TEST(SocialAnalytics, OnAPhoneEventsWaitForTheFocus)
{
	auto* sdk = new RecordingSocialSdk;
	SocialAnalytics service(std::unique_ptr<ISocialSdk>(sdk), SocialAnalytics::Platform::Mobile);
	sdk->FinishStarting();
	service.AppFocusChanged(false);
	Send(service, AnalyticsData("login"));
	EXPECT_THAT(sdk->TakeCalls(), ElementsAre("activate"));

	// Regaining the focus activates the application a second time, and only then is the held login
	// sent.
	service.AppFocusChanged(true);
	EXPECT_THAT(sdk->TakeCalls(), ElementsAre("activate", R"(login{"userId":"ann"})"));
}

} // namespace
