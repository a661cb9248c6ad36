/*
 * Keeps a game time built from two anchors, online and offline, and one played time that is added
 * to both. Tick lets the played time grow; ServerTimeSuccess and ServerTimeFailure set the anchors
 * through Anchor, which saves them and tells the listeners. The state they share is made by State
 * on first use, and again after Reload, from the preferences.
 */
#include "common/time/timer.h"

#include "common/basics/debug.h"
#include "common/basics/strings.h"
#include "common/text/time_text.h"
#include "common/time/ntp.h"
#include "engine/core/global_state.h"
#include "engine/system/preferences.h"

#include <algorithm>
#include <cmath>

namespace {

using std::chrono::milliseconds;

constexpr const char* ONLINE_TIME = "QMTimer.online_time";
constexpr const char* OFFLINE_TIME = "QMTimer.offline_time";
constexpr const char* DELTA_TIME = "QMTimer.dt";

constexpr float kSecondsBetweenSaves = 60;
constexpr DateTime kEndOfTime = DateTime::FromDate(std::chrono::year(10000) / 1 / 1);

// Nothing for a key that is absent or damaged.
std::optional<int64_t> StoredTicks(const char* key)
{
	if (!Preferences::HasKey(key))
		return std::nullopt;
	const auto ticks = Strings::Parse<int64_t>(Preferences::GetString(key));
	if (ticks && *ticks >= 0 && *ticks < kEndOfTime.ticks)
		return ticks;
	QMDebug::LogErrorFormat("The preference {} is damaged; the clock starts from the device's time", key);
	return std::nullopt;
}

// What the clock keeps in the preferences: two anchors, and the time played since they were set.
struct SavedTimes {
	// All or nothing, since a played time only has a meaning next to the anchors it was counted
	// from. All three are read before the test, so that each damaged one is logged.
	static std::optional<SavedTimes> Load()
	{
		const auto online = StoredTicks(ONLINE_TIME);
		const auto offline = StoredTicks(OFFLINE_TIME);
		const auto delta = StoredTicks(DELTA_TIME);
		if (!online || !offline || !delta)
			return std::nullopt;
		return SavedTimes{{*online}, {*offline}, TimeSpan(*delta)};
	}

	void Store() const
	{
		Preferences::SetString(ONLINE_TIME, std::to_string(onlineAnchor.ticks));
		Preferences::SetString(OFFLINE_TIME, std::to_string(offlineAnchor.ticks));
		Preferences::SetString(DELTA_TIME, std::to_string(deltaTime.count()));
		Preferences::Save();
	}

	DateTime onlineAnchor;
	DateTime offlineAnchor;
	TimeSpan deltaTime = {};
};

struct TimerState {
	SavedTimes times;
	bool usingServerTime = false;
	float saveTicker = kSecondsBetweenSaves;

	// What rounding took from the last tick or gave it. Without it the clock would run fast, or stand still.
	double carriedMilliseconds = 0;
};

std::optional<TimerState> timerState;
const GlobalState reset(QMTimer::Reload);

TimerState& State()
{
	if (!timerState) {
		const DateTime now = QMTimer::LocalUtcNow();
		timerState = TimerState{SavedTimes::Load().value_or(SavedTimes{now, now})};
		// The state must be in place by now, because this call comes back to State and would
		// otherwise recurse without end. The first use therefore also saves the times and sends
		// OnTimeUpdated before its caller gets an answer.
		QMTimer::ServerTimeFailure(now);
	}
	return *timerState;
}

void Anchor(SavedTimes times, bool usingServerTime, bool log)
{
	// The state changes first, since TimeUpdated reads the new time and flag back through it.
	State().times = times;
	State().usingServerTime = usingServerTime;
	times.Store();
	QMTimer::TimeUpdated(log);
}

} // namespace

DateTime QMTimer::LocalUtcNow()
{
	return Clock::UtcNow();
}

DateTime QMTimer::EstimatedServerUTC()
{
	return State().times.onlineAnchor + State().times.deltaTime;
}

DateTime QMTimer::EstimatedLocalUTC()
{
	return State().times.offlineAnchor + State().times.deltaTime;
}

bool QMTimer::IsUsingServerTime()
{
	return State().usingServerTime;
}

void QMTimer::SetUsingServerTime(bool value)
{
	State().usingServerTime = value;
}

void QMTimer::Tick(float deltaSeconds)
{
	TimerState& state = State();
	const double exact = deltaSeconds * 1000.0 + state.carriedMilliseconds;

	// Halves go up, so that a carried half cannot turn the clock back.
	const double whole = std::floor(exact + 0.5);
	// Three frames of 16.7 ms count as 17, 16 and 17, carrying -0.3, 0.4 and 0.1, so 50 of the
	// 50.1 ms are in the played time.
	state.carriedMilliseconds = exact - whole;
	state.times.deltaTime += milliseconds(static_cast<int64_t>(whole));

	state.saveTicker -= deltaSeconds;
	if (state.saveTicker < 0) {
		state.times.Store();
		state.saveTicker = kSecondsBetweenSaves;
	}
}

Task<DateTime> QMTimer::RefreshServerDateTime(std::optional<Task<DateTime>> serverTimeTask)
{
	const Task<DateTime> answer = serverTimeTask ? *serverTimeTask : NTP::RefreshNetworkTimeAsync();
	try {
		ServerTimeSuccess(co_await answer);
	} catch (...) {
		InvalidateServerTime();
	}
	co_return EstimatedServerUTC();
}

void QMTimer::InvalidateServerTime()
{
	ServerTimeFailure(LocalUtcNow());
}

bool QMTimer::InternetConnectionRequired(TimeSpan timeLimit)
{
	// The played time goes on over several runs until the server answers: with a limit of 10
	// minutes, two offline runs of 6 minutes are enough. Exactly the limit is not.
	return !IsUsingServerTime() && State().times.deltaTime > timeLimit;
}

void QMTimer::ServerTimeSuccess(DateTime remoteUtcNow, bool log)
{
	// The played time is left out here and so starts again from zero, counted from the new
	// anchors.
	Anchor({remoteUtcNow, remoteUtcNow}, true, log);
}

void QMTimer::ServerTimeFailure(DateTime localUtcNow, bool log)
{
	SavedTimes times = State().times;
	// The latest of the three wins, so a device clock that was set back cannot lower the anchor:
	// with both anchors at 10:00 and the device at 09:00, it stays at 10:00. The online anchor and
	// the played time are kept, so the online time does not jump.
	times.offlineAnchor = std::max({localUtcNow, times.offlineAnchor, times.onlineAnchor});
	Anchor(times, false, log);
}

void QMTimer::TimeUpdated(bool log)
{
	if (log)
		QM_VERBOSE(
			QMDebug::LogTag("QMTimer", (IsUsingServerTime() ? "Server " : "Estimated ") + FormatDate(EstimatedServerUTC(), "o")));
	Messaging<OnTimeUpdated>::Send(IsUsingServerTime(), EstimatedServerUTC());
}

void QMTimer::Reload()
{
	timerState.reset();
}

bool TimeUtil::IsUsingServerTime()
{
	return QMTimer::IsUsingServerTime();
}

DateTime TimeUtil::OnlineTime()
{
	return QMTimer::EstimatedServerUTC();
}

DateTime TimeUtil::OfflineTime()
{
	return QMTimer::EstimatedLocalUTC();
}

TimeSpan TimeUtil::TimeRemainingOnline(DateTime endTime)
{
	return endTime - OnlineTime();
}

TimeSpan TimeUtil::TimeRemainingOffline(DateTime endTime)
{
	return endTime - OfflineTime();
}

TimeSpan TimeUtil::ToUnixTimespan(DateTime time)
{
	return time.UnixTime();
}

DateTime TimeUtil::ConvertFromUnixTimestamp(double timestamp)
{
	// Written as a negated range so that NaN, for which both comparisons are false, is refused
	// too.
	if (!(timestamp >= ToSeconds(DateTime().UnixTime()) && timestamp < ToSeconds(kEndOfTime.UnixTime())))
		throw std::out_of_range(fmt::format("{} seconds after 1970 is no date", timestamp));
	return DateTime::FromUnixTime(milliseconds(std::llround(timestamp * 1000)));
}
