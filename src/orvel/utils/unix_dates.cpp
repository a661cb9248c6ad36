/*
 * Turns a JSON count of time units since 1970 into a DateTime, reporting counts that do not fit.
 */
#include "orvel/utils/unix_dates.h"

#include "orvel/utils/date_time_extensions.h"

#include <algorithm>

namespace Orvel {

DateTime ReadUnixDate(const Json& json, JsonReader& reader, TimeSpan unit)
{
	constexpr TimeSpan kFirst = DateTime().UnixTime();
	constexpr TimeSpan kLast = DateTimeExtensions::kEndOfTime.UnixTime();

	std::optional<int64_t> given;
	reader.Read(json, given);
	// Null reads as 0. Clamping before the multiplication keeps count * unit within range.
	const int64_t count = std::clamp(given.value_or(0), kFirst / unit, kLast / unit);
	if (count != given.value_or(0))
		reader.Fail("lies outside the years 1 to 9999");
	return DateTime::FromUnixTime(count * unit);
}

} // namespace Orvel
