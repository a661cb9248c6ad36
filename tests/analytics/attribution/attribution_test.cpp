/*
 * Checks the path from AttributionManager and AttributionAnalytics down to the SDK, which is
 * replaced by one that writes each call down as a line of text. The factory for it has to be set
 * before Instantiate, because without an SDK no manager comes into being. The tests then compare
 * the lines in order, including those that starting, stopping and destroying the manager cause.
 */
#include "analytics/attribution/attribution_manager.h"
#include "analytics/marketing/marketing_services.h"
#include "engine/scene/scene.h"
#include "support/support.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Calls = std::vector<std::string>;

struct RecordingSdk : IAttributionSdk {
	void Init(const std::string& devKey, Component&) override { Note("init {}", devKey); }
	void SetIsDebug(bool shouldEnable) override { Note("debug {}", shouldEnable); }
	void EnableTCFDataCollection(bool shouldCollect) override { Note("consent {}", shouldCollect); }
	void StartSdk() override { Note("start"); }
	void StopSdk() override { Note("stop"); }
	void SetCustomerId(const std::string& vessaId) override { Note("customer {}", vessaId); }
	void SendEvent(const std::string& name, const AnalyticsColumns& values) override { Note("{} {}", name, ToJsonText(values)); }
	void LogAdRevenue(const AdRevenue& ad) override { Note("ad {} {}", ad.placement, ad.revenue); }

	Task<> RequestAuthorizationTracking(TimeSpan timeout) override
	{
		Note("ask {}", ToSeconds(timeout));
		// The task stays open for a simulated second, so the first test can see that the manager
		// hands back this task and not a finished one.
		return Delay(1s);
	}

	// The format arrives as an argument, so fmt cannot check it while compiling and needs the
	// runtime wrapper.
	void Note(std::string_view format, const auto&... values) { calls->push_back(fmt::format(fmt::runtime(format), values...)); }

	// Shared with the fixture, because destroying the manager still writes "stop", and that must
	// not depend on which of the two goes first.
	std::shared_ptr<Calls> calls;
};

class Attribution : public testing::Test {
protected:
	void InstantiateWithSdk()
	{
		// Captures a copy of the shared pointer and not the fixture, so the factory may stay set
		// after a test has ended.
		AttributionManager::SetSdkFactory([calls = calls](const AttributionConfig&) {
			auto sdk = std::make_unique<RecordingSdk>();
			sdk->calls = calls;
			return sdk;
		});
		AttributionManager::Instantiate(config);
	}

	Calls TakeCalls() { return std::exchange(*calls, {}); }

	const AttributionConfig config = AttributionConfig::GetMobileConfig("key", "app", true);
	const std::shared_ptr<Calls> calls = std::make_shared<Calls>();
};

TEST_F(Attribution, TheManagerPassesCallsOnUntilItIsDestroyed)
{
	InstantiateWithSdk();
	EXPECT_THAT(TakeCalls(), ElementsAre("init key", "debug false", "consent true"));
	EXPECT_EQ(AttributionManager::Instance()->Object().GetScene(), &Scenes::Persistent());

	EXPECT_FALSE(AttributionManager::RequestAuthorizationTracking().IsDone());
	// Leaves no line, as the SDK has not been started. Of the last three lines expected below,
	// "stop" and "start" come from the later pair of calls, and the final "stop" from destroying
	// the object.
	AttributionManager::StopSdk();
	AttributionManager::StartSdk();
	AttributionManager::SetPlayerId("ann");
	AttributionManager::ReportIapEvent("ann", {"gems", "Gems", 4.99f, "EUR"});
	AttributionManager::LogAdRevenue({.placement = "store", .revenue = 0.25});
	AttributionManager::StopSdk();
	AttributionManager::StartSdk();
	AttributionManager::Instance()->Object().Destroy();
	// With the manager gone the call is dropped without an error.
	AttributionManager::SendEvent("too late");
	EXPECT_THAT(TakeCalls(),
		ElementsAre("ask 60", "start", "customer ann",
			R"(purchase {"customer_user_id":"ann","content_id":"gems","content":"Gems","currency":"EUR",)"
			R"("revenue":"4.99","quantity":"1"})",
			"ad store 0.25", "stop", "start", "stop"));
	EXPECT_FALSE(AttributionManager::IsSdkStarted());
}

TEST_F(Attribution, MarketingEventsArriveUnderThePlatformsNames)
{
	InstantiateWithSdk();
	AttributionManager::StartSdk();
	TakeCalls();

	AttributionAnalytics service;
	AnalyticsData level("LevelAchieved", {{"level", 4}});
	// This event brings its own userId, which is kept; the level event has none and gets "ann"
	// appended.
	AnalyticsData milestone("ftue_first_open", {{"userId", "own"}});
	service.SendDataEventWithID({}, "ann", level);
	service.SendDataEventWithID({}, "ann", milestone);
	// Here the service itself honours the switch: neither the event nor the purchase of a disabled
	// group reaches the SDK.
	service.SendDataEventWithID({.Enabled = false}, "ann", level);
	service.SendIAPEventWithID({.Enabled = false}, "ann", {});
	service.SendIAPEventWithID({}, "ann", {"gems", "Gems", 4.99f, "EUR"});
	EXPECT_THAT(TakeCalls(),
		ElementsAre(R"(attribution_level_achieved {"attribution_level":"4","userId":"ann"})",
			R"(ftue_first_open {"userId":"own"})", testing::StartsWith("purchase")));
	EXPECT_FALSE(service.PassFilter(AnalyticsServiceFilter::Base));
}

TEST_F(Attribution, ASecondManagerLeavesTheFirstRunning)
{
	InstantiateWithSdk();
	AttributionManager::StartSdk();
	TakeCalls();
	EXPECT_THROW(AttributionManager::Instantiate(config), std::logic_error);

	const LogCapture log;
	// Instantiate throws on a second manager, but a component added by hand can only log. It must
	// not touch the SDK either, or a second "init" or a "stop" would show up.
	SceneObject::Create("second").AddComponent<AttributionManager>();
	EXPECT_EQ(log.Count("Initializing twice!?"), 1);
	EXPECT_TRUE(AttributionManager::IsSdkStarted());
	EXPECT_THAT(TakeCalls(), IsEmpty());
}

TEST_F(Attribution, WithoutAnSdkNothingHappens)
{
	// No factory is set in this test. The calls that follow must do nothing, and the request for
	// authorization must come back finished, or a caller waiting for it would hang.
	AttributionManager::Instantiate(config);
	AttributionManager::StartSdk();
	AttributionManager::SetPlayerId("ann");
	AttributionManager::LogAdRevenue({});
	EXPECT_EQ(AttributionManager::Instance(), nullptr);
	EXPECT_FALSE(AttributionManager::IsSdkStarted());
	EXPECT_TRUE(AttributionManager::RequestAuthorizationTracking().IsDone());
}

TEST_F(Attribution, AConfigurationNeedsAKeyAndOneAppId)
{
	// An empty key is refused even with both ids given, and a key is refused when both ids are
	// empty.
	EXPECT_THROW(AttributionConfig("", "app", "app", true), std::invalid_argument);
	EXPECT_THROW(AttributionConfig("key", "", "", true), std::invalid_argument);
	EXPECT_EQ(AttributionConfig::GetSteamConfig("key", "app", true).SteamAppId, "app");
}

} // namespace
