#pragma once

#include "engine/core/clock.h"

namespace Orvel::DateTimeExtensions {

inline constexpr DateTime kUnixEpoch = DateTime::FromUnixTime(0s);

// The last moment that can be written as a date.
inline constexpr DateTime kEndOfTime = DateTime::FromDate(std::chrono::year(10'000) / 1 / 1) - TimeSpan(1);

constexpr TimeSpan GetTimeSinceUnixEpoch(DateTime date)
{
	return date.UnixTime();
}

// How many units have passed since 1970. A whole number is cut towards zero.
template <class Number, class Unit>
constexpr Number ToUnixTime(DateTime date)
{
	return duration_cast<std::chrono::duration<Number, typename Unit::period>>(date.UnixTime()).count();
}

inline constexpr auto ToUnixTimeDays = ToUnixTime<double, std::chrono::days>;
inline constexpr auto ToUnixTimeHours = ToUnixTime<double, std::chrono::hours>;
inline constexpr auto ToUnixTimeMinutes = ToUnixTime<double, std::chrono::minutes>;
inline constexpr auto ToUnixTimeSecondsDouble = ToUnixTime<double, std::chrono::seconds>;
inline constexpr auto ToUnixTimeMillisecondsDouble = ToUnixTime<double, std::chrono::milliseconds>;
inline constexpr auto ToUnixTimeSeconds = ToUnixTime<int64_t, std::chrono::seconds>;
inline constexpr auto ToUnixTimeMilliseconds = ToUnixTime<int64_t, std::chrono::milliseconds>;

// The midnight with which the date's week began.
constexpr DateTime GetStartOfWeek(DateTime date, std::chrono::weekday firstDayOfTheWeek = std::chrono::Monday)
{
	const std::chrono::sys_days day(floor<std::chrono::days>(date.UnixTime()));
	return DateTime::FromDate(day - (std::chrono::weekday(day) - firstDayOfTheWeek));
}

} // namespace Orvel::DateTimeExtensions
