/*
 * Checks how the static QMAnalytics passes events, purchases, frames and notices on to the
 * services registered with it, how a settings file chooses those services, and how values become
 * text. The services in the first tests only write down what reaches them, all into one list in
 * the fixture, so a single comparison shows both who was called and in which order. A service has
 * to be added before Initialise, which picks those that fit the store.
 */
#include "analytics/analytics.h"
#include "analytics/collector/collector.h"
#include "analytics/network_utilities.h"
#include "data/ids.h"
#include "engine/scene/scene_loop.h"
#include "engine/system/guid.h"
#include "support/support.h"

#include <gmock/gmock.h>

using Common::Store;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Filter = AnalyticsServiceFilter;

namespace {

// The letter makes a class of its own, since no class can be registered twice.
template <char letter>
struct NotingService : AnalyticsService {
	void Init(std::shared_ptr<IFileIO> fileIO, const std::string& buildId) override
	{
		AnalyticsService::Init(fileIO, buildId);
		Note("init " + buildId);
	}

	void Process(float dt) override { Note("process " + AnalyticsToStringConvert::Apply(dt)); }
	void AppFocusChanged(bool hasFocus) override { Note(hasFocus ? "focus" : "blur"); }
	void AppWillQuit() override { Note("quit"); }
	void DidReceiveMemoryWarning() override { Note("memory"); }

	// Nothing goes on to the base class, so no event is queued or sent. The "(off)" mark shows
	// that the settings of a disabled group still reach the service.
	void SendDataEventWithID(AnalyticsGroupSettings group, const std::string& userId, AnalyticsData& data) override
	{
		Note(data.EventName + " of " + userId + (group.Enabled ? "" : " (off)"));
	}

	void SendAttributionEvent(AnalyticsGroupSettings group, const std::string& userId, AnalyticsData& data) override
	{
		SendDataEventWithID(group, userId, data);
	}

	void SendIAPEventWithID(AnalyticsGroupSettings group, const std::string&, const AnalyticsPurchase& purchase) override
	{
		Note(purchase.productId + (group.Enabled ? "" : " (off)"));
	}

	// The inner parentheses matter: a char added directly to a literal would move a pointer
	// instead of joining text.
	void Note(const std::string& call) { calls->push_back(letter + (": " + call)); }

	// Null until Add sets it, so a service made in another way must not receive calls. The list
	// belongs to the fixture.
	std::vector<std::string>* calls = nullptr;
};

class Analytics : public testing::Test {
protected:
	// The reference stays valid only while QMAnalytics holds the service, since the local pointer
	// ends here. An empty list of stores means no restriction: B below starts under Google without
	// naming it.
	template <char letter>
	AnalyticsService& Add(Filter filter = Filter::All, const std::vector<Store>& stores = {})
	{
		const auto service = std::make_shared<NotingService<letter>>();
		service->serviceFilter = filter;
		service->calls = &calls;
		QMAnalytics::AddService(service, stores);
		return *service;
	}

	void Initialise() { QMAnalytics::Initialise(Store::Google, FileIO::DefaultTemporaryStorage(), "ann", "7"); }
	// Empties the list, so that each comparison sees only the calls since the one before.
	std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }

	std::vector<std::string> calls;
};

TEST_F(Analytics, EventsReachTheInitialisedServicesOfTheirKindAndStore)
{
	Add<'B'>(Filter::Base);
	Add<'M'>(Filter::Marketing, {Store::Epic, Store::Google});
	const AnalyticsService& elsewhere = Add<'X'>(Filter::All, {Store::Epic});
	// No service has started yet, so this event is dropped rather than kept for later. The second
	// Initialise below adds no further "init" either.
	QMAnalytics::Send(AnalyticsData("early"));
	Initialise();
	Initialise();
	EXPECT_THAT(TakeCalls(), ElementsAre("B: init 7", "M: init 7"));

	// The hook runs before the services and once per event, however many services get it.
	// Purchases pass it by, which is why "gems" has no hook entry.
	QMAnalytics::SetSendHook([&](const AnalyticsData& data) { calls.push_back("hook: " + data.EventName); });
	// Switching the group off does not hold the event back here: M still gets "install" and has to
	// look at the settings itself.
	QMAnalytics::SetGroupSettings(AnalyticsEventGroup::attribution, {.Enabled = false});
	QMAnalytics::Send(AnalyticsData("plain"));
	QMAnalytics::SetUserId("bo");
	QMAnalytics::Send(AnalyticsData("both"), AnalyticsEventGroup::important, Filter::All);
	QMAnalytics::SendAttributionEvent(AnalyticsData("install"), Filter::Marketing);
	QMAnalytics::SendIAPEvent({"gems"});
	EXPECT_THAT(TakeCalls(),
		ElementsAre("hook: plain", "B: plain of ann", "hook: both", "B: both of bo", "M: both of bo", "hook: install",
			"M: install of bo (off)", "B: gems", "M: gems"));

	QMAnalytics::SetDoNotTrack(1);
	QMAnalytics::SetEventsEnabled(true);
	// X belongs to another store, so it gets neither the tracking choice nor the enabling.
	EXPECT_FALSE(elsewhere.Initialised() || elsewhere.Enabled() || elsewhere.DoNotTrack);
	EXPECT_TRUE(QMAnalytics::TryFlushEvents().IsDone());
}

TEST_F(Analytics, FramesAndNoticesComeOnceAndOnlyWhileInitialised)
{
	Add<'A'>();
	Initialise();
	// Init ends the run but keeps the service registered: the next Initialise starts A again
	// without another Add, and each notice then comes once, not twice.
	QMAnalytics::Init();
	TakeCalls();
	SceneLoop::Step();
	SceneLoop::NotifyFocus(true);
	EXPECT_THAT(TakeCalls(), IsEmpty());

	Initialise();
	// The frame still reports 0.25 seconds, so services are given time that ignores the time
	// scale.
	Clock::SetTimeScale(0);
	SceneLoop::Step(250ms);
	SceneLoop::NotifyFocus(false);
	SceneLoop::NotifyLowMemory();
	SceneLoop::Quit();
	EXPECT_THAT(TakeCalls(), ElementsAre("A: init 7", "A: process 0.25", "A: blur", "A: memory", "A: quit"));
}

TEST_F(Analytics, TheShippedSettingsCollectNothing)
{
	QMAnalytics::LoadServices();
	Initialise();
	QMAnalytics::SetEventsEnabled(true);
	QMAnalytics::Send(AnalyticsData("anything"));
	EXPECT_THAT(QMAnalytics::GetService<QMAnalytics_Redshift>()->EventQueue(), IsEmpty());

	// A second object of the same class is refused, since services are looked up by their type.
	EXPECT_THAT([] { QMAnalytics::AddService(std::make_shared<QMAnalytics_Redshift>()); },
		testing::ThrowsMessage<std::logic_error>("Service of type QMAnalytics_Redshift is already registered!"));
	EXPECT_THROW(QMAnalytics::AddService(nullptr), std::invalid_argument);
}

TEST_F(Analytics, ASettingsFileChoosesServicesByStoreAndItsMistakesDoNotQuoteTheSalt)
{
	const TemporaryFolder folder;
	const auto load = [&](const std::string& services) {
		QMAnalytics::LoadServices(folder.Write("analytics.json", R"({"analyticsServices": [)" + services + "]}"));
	};

	EXPECT_THAT([&] { load(R"({"service": "QMAnalytics_Redshift", "stores": "Bazaar"})"); },
		testing::ThrowsMessage<JsonError>(HasSubstr("Bazaar")));
	// The closing quote after pepper is left out on purpose, so that parsing fails inside the
	// salt. The message may give the place but not the text around it.
	EXPECT_THAT([&] { load(R"({"service": {"settings": {"salt": "pepper}}})"); },
		testing::ThrowsMessage<JsonError>(testing::AllOf(HasSubstr("line 1"), Not(HasSubstr("pepper")))));

	// A service is given either as a bare name or as an object with kind and settings, and its
	// stores as a list with commas. Redshift loads here although an entry for it failed above, so
	// that failure left nothing registered.
	load(R"({"service": "QMAnalytics_RedshiftArcade", "stores": "AppleArcade"},
		{"service": {"kind": "QMAnalytics_Redshift", "settings": {"eventRetries": 5}}, "stores": "Epic,Google"})");
	Initialise();
	// A service for another store is registered all the same; it is just not started.
	EXPECT_FALSE(QMAnalytics::GetService<QMAnalytics_RedshiftArcade>()->Initialised());
	EXPECT_TRUE(QMAnalytics::GetService<QMAnalytics_Redshift>()->Initialised());
	EXPECT_EQ(QMAnalytics::GetService<QMAnalytics_Redshift>()->settings.eventRetries, 5);
}

TEST(AnalyticsData, ValuesBecomeTextAndNamesComeOnce)
{
	// Some cases guard against easy slips: the byte 65 must not become the letter A, 9900 ms are
	// cut to 9 seconds and not rounded to 10, and an enum value without a name falls back to its
	// number.
	const std::pair<AnalyticsPair, std::string> cases[] = {
		{{"flag", true}, "true"},
		{{"long", int64_t{-5'000'000'000}}, "-5000000000"},
		{{"byte", uint8_t{65}}, "65"},
		{{"float", 1234.99f}, "1234.99"},
		{{"time", kTestStart + 17h + 5min + 9900ms}, "2026-03-14 17:05:09"},
		{{"member", GameType::BossBattle}, "BossBattle"},
		{{"no member", GameType{77}}, "77"},
		{{"object", ObjectId(-1)}, "-1"},
		{{"guid", *Guid::Parse("00112233445566778899AABBCCDDEEFF")}, "00112233-4455-6677-8899-aabbccddeeff"},
		{{"nothing", std::optional<int>()}, ""},
	};
	for (const auto& [pair, text] : cases)
		EXPECT_EQ(pair.value, text) << pair.name;

	EXPECT_THROW(AnalyticsData("twice", {{"a", 1}}).AddPair("a", 2), std::invalid_argument);
}

TEST(NetworkUtilities, SignaturesTakeTextAsItIsAndDigestsAsAscii)
{
	// The two parts are simply joined, so this is the well-known MD5 of "abc". For é the two
	// functions below give different digests, so they are interchangeable only for plain ASCII.
	EXPECT_EQ(NetworkUtilities::Signature("a", "bc"), "900150983cd24fb0d6963f7d28e17f72");
	EXPECT_EQ(NetworkUtilities::Signature("", "é"), "66ddcd97cfdeabb2f6fb8a999b4bc76f");
	EXPECT_EQ(NetworkUtilities::md5("é"), "d1457b72c3fb323a2671125aef3eab5d");
}

} // namespace
