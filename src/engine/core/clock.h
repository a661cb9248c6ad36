#pragma once

#include <chrono>
#include <cstdint>

// A length of time in ticks of 100 ns. Standard durations convert to it: TimeSpan wait = 5s.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
using namespace std::chrono_literals;

constexpr TimeSpan FromSeconds(double seconds)
{
	return std::chrono::round<TimeSpan>(std::chrono::duration<double>(seconds));
}

constexpr double ToSeconds(TimeSpan span)
{
	return std::chrono::duration<double>(span).count();
}

// A moment in UTC, in ticks since the start of the year 1.
struct DateTime {
	static constexpr int64_t kUnixEpochTicks = 621'355'968'000'000'000;

	static constexpr DateTime FromUnixTime(TimeSpan sinceEpoch) { return {kUnixEpochTicks + sinceEpoch.count()}; }
	static constexpr DateTime FromDate(std::chrono::year_month_day date)
	{
		return FromUnixTime(std::chrono::sys_days(date).time_since_epoch());
	}

	constexpr TimeSpan UnixTime() const { return TimeSpan(ticks - kUnixEpochTicks); }
	constexpr DateTime operator+(TimeSpan span) const { return {ticks + span.count()}; }
	constexpr DateTime operator-(TimeSpan span) const { return {ticks - span.count()}; }
	constexpr TimeSpan operator-(DateTime other) const { return TimeSpan(ticks - other.ticks); }
	constexpr auto operator<=>(const DateTime&) const = default;

	int64_t ticks = 0;
};

// The one clock. It moves only when a frame begins, so whoever steps the frames decides the time.
namespace Clock {

int64_t FrameCount();

// The length of the current frame in seconds, with and without the time scale.
float DeltaTime();
float UnscaledDeltaTime();

// Seconds since the start, with and without the time scale.
double Time();
double RealTime();
TimeSpan RealTimeSpan();

void SetTimeScale(float scale);

// The most that one frame counts for in scaled time, so that what moves goes on after a stall from where it was.
// Real time is never cut. At first there is no limit.
void SetLongestScaledFrame(TimeSpan limit);

// The device's time, until SetUtcNow was called: from then on it moves with the frames.
DateTime UtcNow();
void SetUtcNow(DateTime now);

// Called by the frame loop.
void Advance(TimeSpan frameTime);

} // namespace Clock
