#pragma once

// Dates and lengths of time as text and back. FormatValue describes the formats.

#include "common/text/culture.h"
#include "engine/core/clock.h"

std::string FormatDate(DateTime time, std::string_view format, const CultureInfo& culture = CultureInfo::Invariant());
std::string FormatTimeSpan(TimeSpan span, std::string_view format = {});

// Midnight of that day; nothing for a day that the calendar lacks.
std::optional<DateTime> DateOf(int year, int month, int day);

// "2024-03-05", "2024-03-05T17:45:00.25Z" or "2024-03-05 17:45+02:00". A time without a zone is UTC.
std::optional<DateTime> ParseIsoDate(std::string_view text);

// "[-][d.]hh:mm[:ss[.fffffff]]", or whole days.
std::optional<TimeSpan> ParseTimeSpan(std::string_view text);
