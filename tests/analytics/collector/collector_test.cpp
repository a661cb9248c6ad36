/*
 * Runs the two collector services against a real HTTP server on the loopback address, with real
 * files but a simulated clock. An event goes from Send into the client's queue, leaves it on a
 * flush or when the timer is due, passes the counting transport and reaches the stub, whose answer
 * comes back as an accepted or rejected entry in heard. Since requests and files take real time
 * while the clock stands still, the tests go through Settle before they look at the result. A new
 * Launch over the same folder stands for the next run of the program.
 */
#include "analytics/analytics.h"
#include "analytics/collector/collector.h"
#include "analytics/collector/collector_stub.h"
#include "analytics/network_utilities.h"
#include "common/time/timer.h"
#include "engine/core/json.h"
#include "engine/net/sockets.h"
#include "engine/scene/scene_loop.h"
#include "engine/system/device.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Names = std::vector<std::string>;

namespace {

// A request to this port ends without any reply, which the client must treat differently from a
// reply with an error status.
constexpr const char* kNobodyListens = "http://127.0.0.1:1";

// Counts the requests that have not ended, and passes them on to the network.
struct CountingTransport : WebTransport {
	Task<WebResponse> Send(WebRequest request, CancellationToken abandoned) override
	{
		// Raised before the request is handed over, so the count cannot read zero while one is
		// just starting.
		underWay++;
		const auto reply = Web::NetworkTransport()->Send(std::move(request), abandoned);
		reply.WhenDone([this] { underWay--; });
		return reply;
	}

	int underWay = 0;
};

// The last part of the path of each event in the requests.
Names NamesIn(const std::vector<httplib::Request>& requests)
{
	Names names;
	// For a path without a slash, rfind gives npos, and adding 1 wraps to 0, so the whole path is
	// kept.
	const auto add = [&](const std::string& path) { names.push_back(path.substr(path.rfind('/') + 1)); };
	for (const httplib::Request& request : requests) {
		if (request.path != "/multi")
			add(request.path);
		// The body of a single event has no "events" list, so the empty default adds nothing and
		// its name is not counted twice.
		for (const Json& event : ParseJson(request.body).value("events", Json::array()))
			add(event["path"]);
	}
	return names;
}

template <class Client>
class CollectorFixture : public testing::Test {
protected:
	CollectorFixture()
	{
		settings = {.gameName = "Zuv", .host = stub.host, .salt = "pepper"};
		client->EventAccepted.Add([this](auto name, auto status, auto) { Hear("accepted", name, status); });
		client->EventRejected.Add([this](auto name, auto status, auto) { Hear("rejected", name, status); });
		QMAnalytics::AddService(client);
		Web::SetTransport(transport);
		Launch();
	}

	// As a new run of the program over the same files.
	void Launch()
	{
		// Init ends the earlier run but leaves the client registered. Events that were only in
		// memory are gone afterwards, so what a new run finds must have come from the files.
		QMAnalytics::Init();
		QMAnalytics::Initialise(Common::Store::Google, files, "ann", "7");
		QMAnalytics::SetEventsEnabled(true);
	}

	void Send(const std::string& name, AnalyticsEventGroup group = {}) { QMAnalytics::Send(AnalyticsData(name), group); }

	// Waits for files and requests, and for what these start in turn. No simulated time passes.
	std::vector<httplib::Request> Settle()
	{
		// The first round ends what is under way, and the step lets its continuations run; the
		// second waits for the files and requests that those began.
		for (int round = 0; round < 2; round++) {
			// The file lies outside qm-redshift, so StoredFiles does not list it.
			Finish(files->WriteAllBytesAsync("behind-all-other-transfers", {}));
			// Both conditions are needed: a request that the client has given up can still be open
			// in the transport.
			EXPECT_TRUE(PollUntil([&] { return transport->underWay == 0 && !client->AreEventsInFlight(); }));
			FrameLoop::Step(0s);
		}
		return stub.Take();
	}

	std::vector<httplib::Request> Pass(TimeSpan time)
	{
		// All the time passes in one single frame, so timers see one large step.
		FrameLoop::Step(time);
		return Settle();
	}

	std::vector<httplib::Request> Flush()
	{
		Finish(QMAnalytics::TryFlushEvents());
		return Settle();
	}

	std::vector<httplib::Request> GoOnline()
	{
		// On this message the client may send the backup of an earlier run. It does not speed up
		// the flush timer: in the restart test an event is still waiting two seconds later.
		Messaging<OnTimeUpdated>::Send(true, Clock::UtcNow());
		return Settle();
	}

	Names StoredFiles() const { return files->FilesInDirectory("qm-redshift", false); }

	void Hear(const std::string& verdict, const std::string& name, int64_t status)
	{
		heard.push_back(verdict + " " + name + " " + std::to_string(status));
	}

	CollectorStub stub;
	TemporaryFolder folder;
	const std::shared_ptr<IFileIO> files = std::make_shared<DefaultFileIO>(folder.path);
	const std::shared_ptr<CountingTransport> transport = std::make_shared<CountingTransport>();
	const std::shared_ptr<Client> client = std::make_shared<Client>();
	// Refers into the client and therefore has to be declared after it. Changes made by a test
	// take effect in the running client.
	CollectorSettings& settings = client->settings;
	Names heard;
};

using Collector = CollectorFixture<QMAnalytics_Redshift>;
using ArcadeCollector = CollectorFixture<QMAnalytics_RedshiftArcade>;

TEST_F(Collector, OneEventGoesToItsOwnPathSignedAndWithTheIdentity)
{
	QMAnalytics::SetDoNotTrack(1);
	QMAnalytics::SetUserVessaAuth(21, 2103, "token");
	// A refused call must leave the identity from the line above in place, as the headers checked
	// below show.
	EXPECT_THROW(QMAnalytics::SetUserVessaAuth(0, 1, "other"), std::invalid_argument);
	EXPECT_THROW(QMAnalytics::SetUserVessaAuth(1, 0, "other"), std::invalid_argument);
	EXPECT_THROW(QMAnalytics::SetUserVessaAuth(1, 1, ""), std::invalid_argument);
	QMAnalytics::Send(AnalyticsData("Turn_End now", {{"zeta", "é\""}, {"gold", 3}}));

	const httplib::Request request = Flush().at(0);
	EXPECT_EQ(request.path, "/game/mobile/TurnEndnow");
	// The caller's columns come first, in their own order. The session id is the start time in
	// Unix seconds: 2026-03-14 00:00:00 is 1773446400.
	EXPECT_EQ(request.body,
		R"({"zeta":"é\"","gold":"3","userId":"ann","created_at":"2026-03-14 00:00:00","session_id":"1773446400","_delta":"0"})");
	// An absent header also reads as an empty text here, so the empty x-persistence means no more
	// than that nothing was asked for.
	const AnalyticsColumns headers = {{"user-agent", "Zuv-linuxplayer-" + AppFacts::VersionText() + ".7"}, {"donottrack", "1"},
		{"Content-Type", "application/json"}, {"signature", "7b83c602db7d264299c84f00c62f3bcb"}, {"x-persistence", ""},
		{"qm-appid", "21"}, {"qm-sessionid", "token"}, {"qm-skuid", "2103"}};
	for (const auto& [name, value] : headers)
		EXPECT_EQ(request.get_header_value(name.c_str()), value) << name;
	EXPECT_THAT(heard, ElementsAre("accepted TurnEndnow 204"));

	QMAnalytics::ResetUserVessaAuth();
	QMAnalytics::SendAttributionEvent(AnalyticsData("attribution"));
	const httplib::Request attribution = Flush().at(0);
	EXPECT_EQ(attribution.path + attribution.body, R"(/vessa/mobile/attribution{"userId":"ann","_delta":"0"})");
	EXPECT_FALSE(attribution.has_header("qm-sessionid"));
}

TEST_F(Collector, NamesAndColumnsAreRemappedAndTheCallersColumnsWin)
{
	// The key has no underscore because names are stripped before they are looked up: old_name
	// becomes oldname and then new.
	settings.eventNameRemap = {{"oldname", "new"}};
	// An empty target removes the column. Column a would become c, but the caller has already
	// given a c, so 3 stays and 1 is dropped.
	settings.eventDataRemap = {{"a", "c"}, {"secret", ""}, {"created_at", ""}, {"session_id", ""}};
	QMAnalytics::Send(AnalyticsData("old_name", {{"a", 1}, {"secret", 2}, {"userId", "bo"}, {"c", 3}}));
	QMAnalytics::SetUserId("");
	QMAnalytics::SendIAPEvent({"gems", "Gems", 4.99f, "EUR"});
	QMAnalytics::SetGroupSettings(AnalyticsEventGroup::anticheat, {.Enabled = false});
	Send("unwanted", AnalyticsEventGroup::anticheat);

	// With one event per request each has its own path and body to compare. The order of arrival
	// is left open, as the requests may overtake each other.
	settings.maxMultiBundle = 1;
	Names sent;
	for (const httplib::Request& request : Flush())
		sent.push_back(request.path + request.body);
	EXPECT_THAT(sent,
		testing::UnorderedElementsAre(R"(/game/mobile/new{"c":"3","userId":"bo","_delta":"0"})",
			R"(/game/mobile/Purchase{"productId":"gems","productName":"Gems","price":"4.99","currency":"EUR","_delta":"0"})"));
}

TEST_F(Collector, BatchesAreCutBySizeAndPersistenceAndEachEventIsSigned)
{
	QMAnalytics::SetGroupSettings(AnalyticsEventGroup::anticheat, {.PersistEvents = false});
	for (int i = 0; i < 250; i++) {
		QMAnalytics::Send(AnalyticsData("kept" + std::to_string(i), {{"i", i}}));
		// True for i = 0, 100 and 200, so three events that must not be persisted lie between the
		// others. They get a batch of their own, and the 250 others are cut into 100, 100 and 50
		// as if nothing had come between.
		if (i % 100 == 0)
			Send("skipped", AnalyticsEventGroup::anticheat);
	}

	Names batches;
	for (const httplib::Request& request : Flush()) {
		EXPECT_FALSE(request.has_header("signature"));
		const Json events = ParseJson(request.body).at("events");
		for (const Json& event : events)
			EXPECT_EQ(event["signature"], NetworkUtilities::md5("pepper" + event["data"].get<std::string>()));
		const Names names = NamesIn({request});
		batches.push_back(request.path + " " + std::to_string(names.size()) + " " + names.front() + "-" + names.back() + " " +
			request.get_header_value("x-persistence"));
	}
	EXPECT_THAT(batches,
		testing::UnorderedElementsAre("/multi 100 kept0-kept99 ", "/multi 100 kept100-kept199 ", "/multi 50 kept200-kept249 ",
			"/multi 3 skipped-skipped skip"));
	// The stub's 204 carries no list of replies, yet each of the 250 + 3 events is reported once.
	// A 200 without a readable list reports none, as the next test shows.
	EXPECT_THAT(heard, SizeIs(253));
}

TEST_F(Collector, TheRepliesOfABatchArePairedWithItsEventsAndNoneIsTriedAgain)
{
	// Replies are matched by position. A null or missing reply leaves its event without a verdict,
	// and a fifth reply to four events is ignored.
	const std::pair<std::string, Names> cases[] = {
		{R"({"responses": [{"status": 200, "body": "{}"}, {"status": 400, "body": "no"}, {"status": 204}]})",
			{"accepted a 200", "rejected b 400", "accepted c 204"}},
		{R"({"responses": [null, null, null, {"status": 201}, {"status": 202}]})", {"accepted d 201"}},
		{R"({"responses": 5})", {}},
		{"<html>", {}},
		{"", {}},
	};
	for (const auto& [body, expected] : cases) {
		stub.AnswerWith(200, body);
		for (const char* name : {"a", "b", "c", "d"})
			Send(name);
		Flush();
		EXPECT_EQ(std::exchange(heard, {}), expected) << body;
		EXPECT_THAT(client->EventQueue(), IsEmpty()) << body;
	}
}

TEST_F(Collector, ARefusedEventIsSentFourTimesAndAMissingReplyCostsNoAttempt)
{
	stub.AnswerWith(500);
	for (const Names& names : {Names{"alone"}, Names{"one", "two"}}) {
		for (const std::string& name : names)
			Send(name);
		settings.host = kNobodyListens;
		// These five flushes get no reply at all, so they use up none of the four attempts that
		// are counted afterwards.
		for (int i = 0; i < 5; i++)
			Flush();
		EXPECT_FALSE(client->IsOnline());

		settings.host = stub.host;
		for (int attempt = 0; attempt < 4; attempt++)
			EXPECT_EQ(NamesIn(Flush()), names);
		EXPECT_THAT(Flush(), IsEmpty());
	}
	// Only the lone event is reported, once per attempt; a 500 for a whole batch gives no verdict
	// on its events.
	EXPECT_EQ(heard, Names(4, "rejected alone 500"));
}

TEST_F(Collector, TheDeltaAddsUpOverAttempts)
{
	stub.AnswerWith(500);
	Send("slow");
	Pass(1500ms);
	EXPECT_EQ(ParseJson(Flush().at(0).body)["_delta"], "1500");
	// The first attempt was refused after 1500 ms and another 10000 ms have passed, so the delta
	// counts from when the event was sent, not from the last attempt.
	EXPECT_EQ(ParseJson(Pass(10s).at(0).body)["_delta"], "11500");
}

TEST_F(Collector, AFullQueueDropsTheOldestEventAndRefusesOneThatTimedOut)
{
	// Takes connections but never answers, so the request stays open until the client's own limit
	// of three simulated seconds.
	const TcpListener silent;
	settings.host = "http://127.0.0.1:" + std::to_string(silent.Port());
	Send("late");
	const Task<> flush = QMAnalytics::TryFlushEvents();
	for (int i = 1; i <= 1001; i++)
		Send(std::to_string(i));

	FrameLoop::Step(2900ms);
	EXPECT_FALSE(flush.IsDone());
	FrameLoop::Step(100ms);
	EXPECT_TRUE(flush.Succeeded());
	// The queue holds 1000: event 1001 pushed out event 1, and "late" finds no room when it comes
	// back unanswered. The flush still counts as succeeded.
	ASSERT_THAT(client->EventQueue(), SizeIs(1000));
	EXPECT_EQ(client->EventQueue().front().name, "2");
	EXPECT_EQ(client->EventQueue().back().name, "1001");
	// Lets the abandoned request end while its listener still exists.
	Pass(0s);
}

TEST_F(Collector, ANameThatTheCollectorDisablesIsSilentForADay)
{
	// Only the last answer silences the name. Each one before it misses in one point: an extra
	// member, another error, no JSON, or a status other than 200.
	for (const auto& [status, body] : {std::pair(200, R"({"error": "disabled", "send": true})"), {200, R"({"error": "other"})"},
			 {200, "disabled"}, {403, R"({"error": "disabled"})"}, {200, R"({"error": "disabled"})"}}) {
		// Without retries the refused 403 event is not sent again in the next round, where exactly
		// one request is expected.
		settings.eventRetries = 0;
		stub.AnswerWith(status, body);
		Send("too_noisy");
		EXPECT_THAT(Flush(), SizeIs(1)) << "before " << body;
	}

	stub.AnswerWith(204);
	// The ban still holds at exactly 24 hours and ends a millisecond later. Events sent meanwhile
	// are dropped, not held, so just one toonoisy arrives at the end.
	Pass(24h);
	Send("too noisy");
	Send("quiet");
	EXPECT_THAT(NamesIn(Flush()), ElementsAre("quiet"));
	Pass(1ms);
	Send("too noisy");
	EXPECT_THAT(NamesIn(Flush()), ElementsAre("toonoisy"));
}

TEST_F(Collector, TheTimerWaitsTenSecondsOfflineAndGathersForOneOnline)
{
	Send("first");
	EXPECT_THAT(Pass(9500ms), IsEmpty());
	EXPECT_THAT(NamesIn(Pass(500ms)), ElementsAre("first"));

	// After a long quiet time the one second of gathering is already over, so the next event
	// leaves at once.
	Pass(60s);
	Send("after-quiet");
	EXPECT_THAT(NamesIn(Pass(0s)), ElementsAre("after-quiet"));
	Send("a");
	EXPECT_THAT(Pass(500ms), IsEmpty());
	Send("b");
	EXPECT_THAT(NamesIn(Pass(500ms)), ElementsAre("a", "b"));

	QMAnalytics::SetEventsEnabled(false);
	Send("held");
	EXPECT_THAT(Pass(60s), IsEmpty());
	QMAnalytics::SetEventsEnabled(true);
	EXPECT_THAT(NamesIn(Pass(1s)), ElementsAre("held"));
	EXPECT_THAT(StoredFiles(), IsEmpty());
}

TEST_F(Collector, AFlushWaitsForTheOneInFlight)
{
	Send("first");
	const Task<> first = QMAnalytics::TryFlushEvents();
	Send("second");
	const Task<> second = QMAnalytics::TryFlushEvents();
	// The first event is in flight and no longer queued, while the second flush has not yet taken
	// its own.
	EXPECT_THAT(client->EventQueue(), SizeIs(1));
	Finish(second);
	EXPECT_THAT(NamesIn(Settle()), ElementsAre("first", "second"));
}

TEST_F(Collector, ACallerMayRestartTheSessionOnceThereIsOne)
{
	QMAnalytics_Redshift unstarted;
	unstarted.RestartSession();
	EXPECT_EQ(unstarted.SessionId(), "");

	settings.backupIntervalInSeconds = 5;
	Launch();
	GoOnline();
	Send("old");
	Pass(2s);
	// Two seconds are less than the ten of the offline timer, so it is the restart that sends
	// "old". The new id is the start time plus those two seconds.
	client->RestartSession();
	EXPECT_EQ(client->SessionId(), "1773446402");
	EXPECT_THAT(NamesIn(Settle()), ElementsAre("old"));
}

TEST_F(Collector, TheNextRunSendsTheBackupOnceWhenOnlineAndEnabled)
{
	settings.backupIntervalInSeconds = 5;
	Launch();
	Send("saved");
	Pass(4s);
	EXPECT_THAT(StoredFiles(), IsEmpty());
	Pass(1s);
	// Comes after the write at five seconds and is never saved, so it must not turn up in the next
	// run.
	Send("lost");

	Launch();
	QMAnalytics::SetEventsEnabled(false);
	EXPECT_THAT(GoOnline(), IsEmpty());
	EXPECT_THAT(StoredFiles(), ElementsAre("last-session-event-queue"));

	// The backup gets a single attempt: even after a 500 the event is not sent again and the file
	// is gone. Its delta of 5000 is the time it had waited when it was saved.
	stub.AnswerWith(500);
	QMAnalytics::SetEventsEnabled(true);
	const auto requests = Settle();
	ASSERT_THAT(NamesIn(requests), ElementsAre("saved"));
	EXPECT_EQ(ParseJson(requests[0].body)["session_id"], "1773446400");
	EXPECT_EQ(ParseJson(requests[0].body)["_delta"], "5000");
	EXPECT_THAT(Flush(), IsEmpty());
	EXPECT_THAT(StoredFiles(), IsEmpty());
}

TEST_F(Collector, EventsThatWereDeliveredLeaveTheBackup)
{
	settings.backupIntervalInSeconds = 5;
	Send("once");
	Pass(5s);
	EXPECT_THAT(StoredFiles(), ElementsAre("event-queue"));
	EXPECT_THAT(Flush(), SizeIs(1));
	Launch();
	EXPECT_THAT(GoOnline(), IsEmpty());
}

TEST_F(Collector, ADamagedBackupIsReportedAndReplaced)
{
	settings.backupIntervalInSeconds = 5;
	for (const char* damaged : {R"([{"name": "cut off)", "[{}]", ""}) {
		const LogCapture log;
		// Written before Launch, because the new run takes over the queue file that the last one
		// left behind.
		folder.Write("qm-redshift/event-queue", damaged);
		Launch();
		EXPECT_THAT(GoOnline(), IsEmpty());
		EXPECT_EQ(log.Count("Exception encountered while flushing last session queue"), 1) << damaged;
		EXPECT_THAT(StoredFiles(), IsEmpty());
	}

	Send("fresh");
	Pass(5s);
	Launch();
	EXPECT_THAT(NamesIn(GoOnline()), ElementsAre("fresh"));
}

TEST_F(Collector, AFailedFlushIsLoggedWithoutSecretsAndTheNextOneRuns)
{
	const LogCapture log;
	// A header value cannot hold a line break, so the flush itself fails. The event is lost with
	// it, but the timer has to go on for the next one.
	QMAnalytics::SetUserVessaAuth(21, 2103, "token\r\nx: y");
	Send("doomed");
	Pass(10s);
	EXPECT_EQ(log.Count("Exception encountered while flushing event queue"), 1);
	EXPECT_EQ(log.Count("token") + log.Count("pepper"), 0);

	QMAnalytics::ResetUserVessaAuth();
	Send("next");
	EXPECT_THAT(NamesIn(Pass(10s)), ElementsAre("next"));
}

TEST_F(ArcadeCollector, SendsASessionWhenItHasEnded)
{
	Messaging<QMAnalytics::OnSessionEnded>::Register({this, [this](std::string id) { heard.push_back("ended " + id); }});
	Messaging<QMAnalytics::OnSessionRestarted>::Register(
		{this, [this](std::string oldId, std::string newId) { heard.push_back(oldId + " to " + newId); }});
	// Returns only what is sent after coming back; being away must not cause a request.
	const auto stayAway = [&](TimeSpan time) {
		SceneLoop::NotifyFocus(false);
		EXPECT_THAT(Pass(time), IsEmpty());
		SceneLoop::NotifyFocus(true);
		return Settle();
	};
	// Far more than the day that passes here, so no timed backup takes part, and the "quit" event
	// found at the end was written by Quit.
	settings.backupIntervalInSeconds = 1e6;
	GoOnline();

	Send("slept");
	EXPECT_THAT(stayAway(5min), IsEmpty());
	// Five minutes away are still the same session, and one second more ends it. The new id is
	// 1773446400 + 300 + 301 = 1773447001.
	const auto requests = stayAway(301s);
	ASSERT_THAT(NamesIn(requests), ElementsAre("slept"));
	EXPECT_THAT(requests[0].get_header_value("user-agent"), testing::StartsWith("Zuv-arcade-"));
	EXPECT_THAT(heard, ElementsAre("ended 1773446400", "1773446400 to 1773447001", "accepted slept 204"));

	Send("aged");
	// With no absence at all, the event goes out after a day and ten seconds.
	EXPECT_THAT(Pass(24h), IsEmpty());
	EXPECT_THAT(Pass(9s), IsEmpty());
	EXPECT_THAT(NamesIn(Pass(1s)), ElementsAre("aged"));

	Send("quit");
	SceneLoop::Quit();
	Launch();
	EXPECT_THAT(NamesIn(GoOnline()), ElementsAre("quit"));
}

TEST_F(ArcadeCollector, DisablingErasesWhatWasCollected)
{
	settings.backupIntervalInSeconds = 5;
	Send("old");
	Pass(5s);
	Launch();
	Send("new");
	Pass(5s);
	// One file is the queue of the run before, renamed by Launch and not yet sent for want of
	// GoOnline; the other belongs to this run.
	EXPECT_THAT(StoredFiles(), SizeIs(2));

	QMAnalytics::SetEventsEnabled(false);
	// Looked at without Settle, so the files must be gone when the call returns. The other
	// collector keeps its backup when it is disabled.
	EXPECT_THAT(StoredFiles(), IsEmpty());
	EXPECT_THAT(client->EventQueue(), IsEmpty());
}

} // namespace
