/*
 * Checks the day and countdown arithmetic, and when the game asks the server for the time. Direct
 * calls to GetServerTime show how requests are shared and cached. The manager's tests step the
 * scene loop and count requests, since its questions depend on elapsed time, on pause and focus,
 * and on jumps of the device's clock.
 */
#include "common/time/timer.h"
#include "engine/scene/scene_loop.h"
#include "settings/application.h"
#include "settings/served_documents.h"
#include "settings/time_manager.h"

using namespace ZuvTimeUtil;
using std::chrono::days;

namespace {

class GameTime : public ServedDocumentsTest {
protected:
	// One day after the Unix epoch, decades away from kTestStart, so an answer from the server
	// cannot be mistaken for the device's clock.
	static constexpr DateTime kServerTime = DateTime::FromUnixTime(24h);

	static void Play(TimeSpan time)
	{
		// Small steps let the manager react along the way; one long step would give it a single
		// chance.
		for (TimeSpan played = {}; played < time; played += 250ms)
			SceneLoop::Step(250ms);
	}

	int Requests() const { return services->CountOf("/utility/time"); }
};

TEST_F(GameTime, DaysTurnAtTheirOffset)
{
	const int today = GetTodaysDayCount({}, kTestStart);
	EXPECT_EQ(today, 20526);
	// With an offset of 5h the day turns at five: 04:59 still belongs to the day before, which has
	// one minute left.
	EXPECT_EQ(GetTodaysDayCount(5h, kTestStart + 4h + 59min), today - 1);
	EXPECT_EQ(GetTodaysDayCount(5h, kTestStart + 5h), today);
	EXPECT_EQ(GetTimeTillNextDay(today - 1, 5h, kTestStart + 4h + 59min), 1min);
}

TEST_F(GameTime, CountdownsReadAsThePlayerExpects)
{
	TableTextSource::English().Install();
	// More than 7 days shows whole days only, so 8.5 days reads "8d", but exactly 7 still shows
	// the clock. Below one day the day part goes, and a time already past reads as zero.
	const std::pair<TimeSpan, const char*> cases[] = {{days(8) + 12h, "in 8d"}, {days(7), "in 7d 00:00:00"},
		{days(3) + 4h, "in 3d 04:00:00"}, {days(1) + 2h + 3min + 4s, "in 1d 02:03:04"}, {5h, "in 05:00:00"},
		{-days(2) - 1h, "in 00:00:00"}};
	for (const auto& [remaining, text] : cases) {
		EXPECT_EQ(GetDisplayTimeRemaining(remaining, 7, TimerDisplayType::Starts), std::string("Starts ") + text);
		EXPECT_EQ(GetDisplayTimeRemaining(remaining, 7, TimerDisplayType::Ends), std::string("Ends ") + text);
		EXPECT_EQ(GetDisplayTimeRemaining(remaining, 7, TimerDisplayType::Refreshes), std::string("Refreshes ") + text);
	}
}

TEST_F(GameTime, CallersShareARequestAndAFreshAnswer)
{
	const auto first = QMTimer::RefreshServerDateTime(GetServerTime({.timeoutOverride = 5s}));
	// Even a forced call joins the request under way, so the first caller's limit of 5s is the one
	// that was sent.
	EXPECT_EQ(Outcome(GetServerTime({.forceRefresh = true})), kServerTime);
	EXPECT_EQ(Outcome(first), kServerTime);
	EXPECT_EQ(services->calls[0].request.timeout, 5s);

	QMTimer::Tick(119);
	// The kept answer moves on with the ticks.
	EXPECT_EQ(Outcome(GetServerTime()), kServerTime + 119s);
	EXPECT_EQ(Requests(), 1);

	// The forced call is the second request but does not make the kept answer younger. One more
	// tick makes that 120 seconds old, so the next call sends the third.
	Outcome(GetServerTime({.forceRefresh = true}));
	QMTimer::Tick(1);
	Outcome(GetServerTime());
	EXPECT_EQ(Requests(), 3);
}

TEST_F(GameTime, TheManagerAsksOftenOnlyWhileTheServerIsDown)
{
	services->offline = true;
	ZuvTimeManager::Init();
	Play(59s);
	EXPECT_EQ(Requests(), 0);
	Play(40s);
	EXPECT_EQ(Requests(), 2);
	// Until the server answers, the time follows the device's clock.
	EXPECT_EQ(OnlineTime(), kTestStart + 99s);

	services->offline = false;
	// After an answer the pace drops: one request in these 300 seconds, against two in the 40
	// before.
	Play(300s);
	EXPECT_EQ(Requests(), 3);
	EXPECT_TRUE(IsUsingServerTime());
	Play(30s);
	EXPECT_EQ(Requests(), 4);
}

TEST_F(GameTime, TheManagerAsksWhenThePlayerComesBackAndCannotBeHidden)
{
	ZuvTimeManager::Init();
	SceneLoop::NotifyPause(true);
	SceneLoop::NotifyFocus(true);
	// Focus gained and lost again before the next step is no return, so nothing is asked.
	SceneLoop::NotifyFocus(false);
	Play(1s);
	EXPECT_EQ(Requests(), 0);

	SceneLoop::NotifyFocus(true);
	Play(1s);
	SceneLoop::NotifyPause(true);
	SceneLoop::NotifyPause(false);
	// One request is for the focus above and one for the end of the pause. Deactivating the
	// manager's object must not stop the second.
	ZuvTimeManager::Instance()->Object().SetActive(false);
	Play(1s);
	EXPECT_EQ(Requests(), 2);
}

TEST_F(GameTime, TheManagerAsksWhenTheDevicesClockWasSet)
{
	ZuvTimeManager::Init();
	Play(1s);
	// One request for each jump, whether the clock goes forward or back.
	for (const TimeSpan leap : {TimeSpan(8h), -TimeSpan(24h)}) {
		Clock::SetUtcNow(Clock::UtcNow() + leap);
		Play(1s);
	}
	EXPECT_EQ(Requests(), 2);
}

TEST_F(GameTime, ADedicatedServerTrustsItsMachine)
{
	// Leaves a server time that was known and then invalidated, to show that a dedicated server
	// uses its own clock regardless. The result is there at once, without any stepping.
	QMTimer::ServerTimeSuccess(kServerTime);
	QMTimer::InvalidateServerTime();
	QMApplication::Current().IsDedicatedServer = true;
	EXPECT_EQ(OnlineTime(), kTestStart);
	EXPECT_TRUE(IsUsingServerTime());
	EXPECT_EQ(GetServerTime().Result(), kTestStart);
}

} // namespace
