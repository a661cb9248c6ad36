/*
 * Checks the clock that QMTimer keeps and TimeUtil reads, and the NTP request that sets it. An
 * online and an offline time start from the device, follow the server once it has answered, move
 * on with Tick and are kept in Preferences across restarts. The network tests put a local UDP
 * socket in the server's place and answer by hand.
 */
#include "common/time/ntp.h"
#include "common/time/timer.h"
#include "engine/net/sockets.h"
#include "engine/system/preferences.h"
#include "support/hex.h"
#include "support/support.h"

namespace {

constexpr DateTime kServerTime = kTestStart + 100h;

// Acts out a new start of the program. Preferences are reloaded before QMTimer so that it finds
// what was saved, and the device time is changed last.
void Restart(DateTime deviceTime)
{
	Preferences::Reload();
	QMTimer::Reload();
	Clock::SetUtcNow(deviceTime);
}

TEST(QMTimer, StartsFromTheDeviceThenFollowsTheServer)
{
	EXPECT_EQ(TimeUtil::OnlineTime(), kTestStart);
	EXPECT_EQ(TimeUtil::OfflineTime(), kTestStart);
	EXPECT_EQ(Preferences::GetString("QMTimer.dt"), "0");

	std::vector<std::pair<bool, DateTime>> updates;
	Messaging<OnTimeUpdated>::Register({&updates, [&](bool online, DateTime time) { updates.emplace_back(online, time); }});
	EXPECT_EQ(QMTimer::RefreshServerDateTime(TaskFromResult(kServerTime)).Result(), kServerTime);
	// 16 ms and 16.6 ms make 32.6 ms, which is read as 33 ms.
	QMTimer::Tick(0.016f);
	QMTimer::Tick(0.0166f);
	EXPECT_EQ(TimeUtil::OfflineTime(), kServerTime + 33ms);
	EXPECT_FALSE(QMTimer::InternetConnectionRequired(1ms));

	const TaskCompletionSource<DateTime> refused;
	refused.SetCancelled();
	// A cancelled request does not fail here: it gives the present time, and listeners are told
	// that it is not online.
	EXPECT_EQ(QMTimer::RefreshServerDateTime(refused.GetTask()).Result(), kServerTime + 33ms);
	EXPECT_EQ(updates, (decltype(updates){{true, kServerTime}, {false, kServerTime + 33ms}}));
	// Exactly 33 ms have passed since the server's answer, and a connection is required only once
	// the limit is exceeded.
	EXPECT_TRUE(QMTimer::InternetConnectionRequired(32ms));
	EXPECT_FALSE(QMTimer::InternetConnectionRequired(33ms));
}

TEST(QMTimer, KeepsPaceAtAnyFrameRate)
{
	// The fractions must be carried over: at 5000 frames a tick is 0.2 ms, and rounding each one
	// would stop the clock.
	for (const int framesPerSecond : {60, 144, 5000}) {
		const DateTime start = TimeUtil::OnlineTime();
		for (int frame = 0; frame < 10 * framesPerSecond; frame++)
			QMTimer::Tick(1.0f / framesPerSecond);
		EXPECT_EQ(TimeUtil::OnlineTime() - start, 10s) << framesPerSecond;
	}
}

TEST(QMTimer, TheDevicesClockMovesOnlyTheOfflineTimeAndOnlyForwards)
{
	QMTimer::ServerTimeSuccess(kServerTime);
	QMTimer::Tick(3600);
	// These 30 seconds are missing after the restart, so not every tick reaches the saved time.
	QMTimer::Tick(30);

	Restart(kServerTime - 50h);
	EXPECT_EQ(TimeUtil::OfflineTime(), kServerTime + 1h);
	// A device clock two hours past the server's time adds those two hours, and setting it back
	// afterwards takes nothing away.
	Restart(kServerTime + 2h);
	EXPECT_EQ(TimeUtil::OfflineTime(), kServerTime + 3h);
	Restart(kServerTime);
	EXPECT_EQ(TimeUtil::OfflineTime(), kServerTime + 3h);
	EXPECT_EQ(TimeUtil::OnlineTime(), kServerTime + 1h);
	EXPECT_FALSE(TimeUtil::IsUsingServerTime());
}

TEST(QMTimer, ADamagedPreferenceIsReportedOnceAndRewritten)
{
	const LogCapture log;
	// The second value is a proper number but too large for a time, so parsing alone does not
	// reveal the damage.
	for (const auto& [key, damage] : {std::pair{"QMTimer.dt", "soon"}, {"QMTimer.online_time", "9223372036854775807"}}) {
		QMTimer::ServerTimeSuccess(kServerTime);
		Preferences::SetString(key, damage);
		Preferences::Save();

		Restart(kTestStart);
		EXPECT_EQ(TimeUtil::OnlineTime(), kTestStart);
		// The second start finds the rewritten value: the time stays at kTestStart although the
		// device moved on, and nothing more is logged.
		Restart(kTestStart + 1h);
		EXPECT_EQ(TimeUtil::OnlineTime(), kTestStart);
		EXPECT_EQ(log.Count(key), 1);
	}
}

TEST(TimeUtil, RoundsUnixTimeToMilliseconds)
{
	EXPECT_EQ(TimeUtil::ConvertFromUnixTimestamp(0.0004).UnixTime(), 0ms);
	EXPECT_EQ(TimeUtil::ConvertFromUnixTimestamp(0.0005).UnixTime(), 1ms);
	EXPECT_EQ(TimeUtil::ConvertFromUnixTimestamp(-0.0005).UnixTime(), -1ms);
	EXPECT_THROW(TimeUtil::ConvertFromUnixTimestamp(1e18), std::out_of_range);
}

class NetworkTime : public testing::Test {
protected:
	// Makes a server, starts the request and answers it.
	Task<DateTime> Ask(Task<DateTime> (*request)(), const std::optional<Bytes>& reply)
	{
		// The port is known only once the socket listens, so this must come before the request.
		server = UdpSocket::Listen();
		NTP::DefaultServer() = {"127.0.0.1", server->Port()};
		const auto task = request();

		Bytes expected(48);
		expected[0] = 0x1B;
		EXPECT_TRUE(PollUntil([&] { return server->Receive() == expected; }));
		if (reply)
			server->Send(*reply);
		return task;
	}

	static Task<DateTime> Refresh() { return QMTimer::RefreshServerDateTime(); }
	// 80 hex digits make 40 bytes, so the time fills the last 8 of the 48 bytes in the answer.
	static Bytes ReplyWith(const char* time) { return FromHex(std::string(80, '0') + time); }

	std::shared_ptr<UdpSocket> server;
};

TEST_F(NetworkTime, SetsTheClock)
{
	// The first half counts seconds from 1900 and the second is a fraction of 2^32, so 80000000 is
	// half a second.
	EXPECT_EQ(Finish(Ask(Refresh, ReplyWith("E12E2A00 80000000"))),
		DateTime::FromDate(std::chrono::year(2019) / 9 / 19) + 16h + 23min + 28s + 500ms);
	EXPECT_TRUE(TimeUtil::IsUsingServerTime());
}

TEST_F(NetworkTime, AShortOrEmptyTimeLeavesTheClockOnLocalTime)
{
	for (const char* time : {"E12E2A00", "00000000 80000000"}) {
		EXPECT_EQ(Finish(Ask(Refresh, ReplyWith(time))), kTestStart);
		EXPECT_FALSE(TimeUtil::IsUsingServerTime());
	}
}

TEST_F(NetworkTime, GivesUpAfterThreeSecondsOfSilence)
{
	// Asks NTP directly, because QMTimer would answer a failure with a time and hide the message.
	const auto task = Ask([] { return NTP::RefreshNetworkTimeAsync(); }, std::nullopt);
	StepFor(2900ms);
	EXPECT_FALSE(task.IsDone());
	StepFor(200ms);
	EXPECT_EQ(MessageOf(task.Failure()), "No received bytes?");
}

} // namespace
