#pragma once

// Include this to have a DateTime ("2024-03-05T17:45:00Z") or a TimeSpan ("1.02:30:00") as a field.
// In binary forms both are their ticks.

#include "engine/core/clock.h"
#include "engine/core/fields.h"

template <>
const ValueType& ValueTypeOf<DateTime>();

template <>
const ValueType& ValueTypeOf<TimeSpan>();

// A DateTime whose JSON is the day alone: "2024-03-05".
struct StringDate : DateTime {
	StringDate(DateTime time = {}) : DateTime(time) {}
	static const ValueType& FieldType();
};

// A DateTime whose JSON is the number of milliseconds since 1970.
struct UnixMillisecondsDate : DateTime {
	UnixMillisecondsDate(DateTime time = {}) : DateTime(time) {}
	static const ValueType& FieldType();
};
