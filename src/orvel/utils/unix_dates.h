#pragma once

#include "engine/core/clock.h"
#include "engine/core/fields.h"

namespace Orvel {

DateTime ReadUnixDate(const Json& json, JsonReader& reader, TimeSpan unit);

// A DateTime whose JSON is a whole number of units since 1970. Null is 1970 itself.
template <class Unit>
struct UnixDate : DateTime {
	UnixDate(DateTime time = FromUnixTime(0s)) : DateTime(time) {}

	void ReadJson(const Json& json, JsonReader& reader) { *this = ReadUnixDate(json, reader, Unit(1)); }
	void WriteJson(Json& json, JsonWriter& writer) const
	{
		// Only weeks are rounded down before 1970 too.
		const Unit count = std::is_same_v<Unit, std::chrono::weeks> ? floor<Unit>(UnixTime()) : duration_cast<Unit>(UnixTime());
		writer.Write<int64_t>(count.count(), json);
	}
};

using UnixDateTime = UnixDate<std::chrono::milliseconds>;
using UnixSecondDateTime = UnixDate<std::chrono::seconds>;
using UnixDayDateTime = UnixDate<std::chrono::days>;
using UnixWeekDateTime = UnixDate<std::chrono::weeks>;

} // namespace Orvel
