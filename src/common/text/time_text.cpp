/*
 * Writes dates and time spans from format patterns and reads them back with regular expressions.
 * FillPattern walks a pattern and asks a callback for the text of each field; FormatDate first
 * expands one-letter formats through DatePattern, and FormatTimeSpan builds its default form from
 * calls to itself. Both parsers arrange their groups so that 4 to 7 are hours, minutes, seconds
 * and fraction, which TimeOfDayFrom takes as a block.
 */
#include "common/text/time_text.h"

#include "common/basics/strings.h"
#include "common/text/format.h"
#include "common/text/regex.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

using std::chrono::days;
using std::chrono::hours;
using std::chrono::minutes;
using std::chrono::seconds;
using TimeOfDay = std::chrono::hh_mm_ss<TimeSpan>;

// Gives the text for a run of one letter, or nothing when the letter has no meaning.
using FieldWriter = std::function<std::optional<std::string>(char letter, size_t count)>;

// Cuts the pattern into runs of one repeated letter, quoted text and escaped characters. "yyyy-MM"
// asks for y with 4, "-" with 1 and M with 2; a run for which the callback returns nothing is
// copied as it stands.
std::string FillPattern(std::string_view pattern, const FieldWriter& field)
{
	std::string text;
	for (size_t at = 0, end; at < pattern.size(); at = end) {
		const char letter = pattern[at];
		if (letter == '\'' || letter == '"') {
			// The end lies one past the closing quote: in "'ab'" it is 4, and 2 characters are
			// taken. Without a closing quote the rest of the pattern is taken and the end passes
			// the size, which stops the loop.
			end = std::min(pattern.find(letter, at + 1), pattern.size()) + 1;
			text += pattern.substr(at + 1, end - at - 2);
		} else if (letter == '\\') {
			// A backslash at the very end adds nothing, as substr may start at the size.
			end = at + 2;
			text += pattern.substr(at + 1, 1);
		} else {
			end = std::min(pattern.find_first_not_of(letter, at), pattern.size());
			// "%" only keeps a lone letter from being read as a standard format.
			const std::string part = letter == '%' ? "" : field(letter, end - at).value_or(std::string(end - at, letter));
			// A fraction that vanishes takes its point along: "ss.FFF" gives "05", not "05.".
			if (letter == 'F' && part.empty() && text.ends_with('.'))
				text.pop_back();
			text += part;
		}
	}
	return text;
}

// The width is a minimum: 12 with width 1 stays "12".
std::string Padded(int64_t number, size_t width)
{
	return fmt::format("{:0{}}", number, width);
}

// The fields that dates and spans share.
std::optional<std::string> SmallField(const TimeOfDay& time, char letter, size_t count)
{
	if (letter == 'm' || letter == 's')
		return Padded(letter == 'm' ? time.minutes().count() : time.seconds().count(), count);
	if (letter != 'f' && letter != 'F')
		return std::nullopt;

	// Seven digits are one second's worth of ticks. A quarter second is "2500000": "fff" cuts it
	// to "250" and "FFF" trims that to "25". Digits are cut, not rounded, and if all are zero,
	// npos + 1 wraps to 0 and leaves the empty text.
	const std::string fraction = Padded(time.subseconds().count(), 7).substr(0, count);
	return letter == 'f' ? fraction : fraction.substr(0, fraction.find_last_not_of('0') + 1);
}

std::string DatePattern(std::string_view format, const CultureInfo& culture)
{
	// Anything longer than one character is a pattern already, which is why "%d" means the day
	// field and "d" the short date.
	if (format.size() > 1)
		return std::string(format);

	switch (format.empty() ? 'G' : format[0]) {
	case 'd':
		return culture.shortDatePattern;
	case 'm':
	case 'M':
		return culture.monthDayPattern;
	case 't':
		return culture.shortTimePattern;
	case 'T':
		return culture.longTimePattern;
	case 'g':
		return culture.shortDatePattern + " " + culture.shortTimePattern;
	case 'G':
		return culture.shortDatePattern + " " + culture.longTimePattern;
	// "T" here and "Z" below need no quotes, because FormatDate has no field for them and
	// FillPattern copies them.
	case 's':
		return "yyyy-MM-ddTHH:mm:ss";
	case 'o':
	case 'O':
		return "yyyy-MM-ddTHH:mm:ss.fffffffZ";
	default:
		throw FormatException(fmt::format("'{}' is no format for a date", format));
	}
}

// A group that took no part in a match is empty and so counts as 0.
int NumberOrZero(std::string_view digits)
{
	return Strings::Parse<int>(digits).value_or(0);
}

// Takes the digits of hours, minutes, seconds and the fraction; each may be empty.
std::optional<TimeSpan> TimeOfDayFrom(std::span<const std::string, 4> digits)
{
	const hours hour(NumberOrZero(digits[0]));
	const minutes minute(NumberOrZero(digits[1]));
	const seconds second(NumberOrZero(digits[2]));
	if (hour >= 24h || minute >= 60min || second >= 60s)
		return std::nullopt;
	// The fraction is filled up or cut to seven digits: "25" becomes "2500000" ticks, a quarter
	// second.
	return hour + minute + second + TimeSpan(NumberOrZero((digits[3] + "0000000").substr(0, 7)));
}

} // namespace

std::string FormatDate(DateTime time, std::string_view format, const CultureInfo& culture)
{
	// Rounding down matters before 1970: one second before the epoch is day -1 at 23:59:59, where
	// truncation would leave a negative time of day.
	const days day = floor<days>(time.UnixTime());
	const std::chrono::year_month_day date{std::chrono::sys_days(day)};
	const TimeOfDay clock(time.UnixTime() - day);
	const int year = static_cast<int>(date.year());
	const auto month = static_cast<unsigned>(date.month());

	return FillPattern(DatePattern(format, culture), [&](char letter, size_t count) -> std::optional<std::string> {
		switch (letter) {
		case 'y':
			return Padded(count > 2 ? year : year % 100, count);
		case 'M':
			return count < 3 ? Padded(month, count) : (count == 3 ? culture.shortMonthNames : culture.monthNames)[month - 1];
		case 'd':
			return Padded(static_cast<unsigned>(date.day()), count);
		case 'H':
			return Padded(clock.hours().count(), count);
		case 'h':
			// Midnight and noon both become 12, and 13 becomes 1.
			return Padded(std::chrono::make12(clock.hours()).count(), count);
		case 't':
			return culture.dayHalves[clock.hours() >= 12h];
		default:
			return SmallField(clock, letter, count);
		}
	});
}

std::string FormatTimeSpan(TimeSpan span, std::string_view format)
{
	// Days and remainder lose their sign here, and just the default format writes it back: -36
	// hours is "-1.12:00:00", but "hh" alone gives "12".
	const int64_t wholeDays = std::abs(span / days(1));
	const TimeOfDay clock(abs(span % days(1)));
	if (format.empty() || format == "c") {
		return fmt::format("{}{}{}{}", span < 0s ? "-" : "", wholeDays > 0 ? FormatTimeSpan(span, "d'.'") : "",
			FormatTimeSpan(span, "hh':'mm':'ss"), clock.subseconds() > 0s ? FormatTimeSpan(span, "'.'fffffff") : "");
	}

	// Unlike in a date, a character without a meaning throws, so separators have to be quoted or
	// escaped, as the default format does.
	return FillPattern(format, [&](char letter, size_t count) {
		if (letter == 'd' || letter == 'h')
			return Padded(letter == 'd' ? wholeDays : clock.hours().count(), count);
		if (const auto field = SmallField(clock, letter, count))
			return *field;
		throw FormatException(fmt::format("'{}' is no format for a time span", format));
	});
}

std::optional<DateTime> DateOf(int year, int month, int day)
{
	// The range check comes first because chrono's month and day hold small numbers that a large
	// int would not fit. ok() then refuses days such as 30 February.
	if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > 31)
		return std::nullopt;
	const auto date = std::chrono::year(year) / month / day;
	return date.ok() ? std::optional(DateTime::FromDate(date)) : std::nullopt;
}

std::optional<DateTime> ParseIsoDate(std::string_view text)
{
	// (?x) ignores blanks in the pattern, hence the escaped one beside the T.
	static const Regex pattern(R"((?x) ^ ([0-9]{4})-([0-9]{2})-([0-9]{2})
		(?: [T\ ] ([0-9]{2}):([0-9]{2}) (?: :([0-9]{2}) (?:\.([0-9]+))? )? (?: Z | ([+-])([0-9]{2}):?([0-9]{2}) )? )? $)");
	const auto match = pattern.Match(Strings::Trim(text));
	if (!match)
		return std::nullopt;

	const std::span groups(match->groups);
	const auto day = DateOf(NumberOrZero(groups[1]), NumberOrZero(groups[2]), NumberOrZero(groups[3]));
	const auto time = TimeOfDayFrom(groups.subspan<4, 4>());
	if (!day || !time)
		return std::nullopt;

	// The offset is taken off to reach UTC: 17:45+02:00 becomes 15:45. Without a sign the zone is
	// zero.
	const TimeSpan zone = hours(NumberOrZero(groups[9])) + minutes(NumberOrZero(groups[10]));
	return *day + *time + (groups[8] == "-" ? zone : -zone);
}

std::optional<TimeSpan> ParseTimeSpan(std::string_view text)
{
	static const Regex pattern(R"((?x) ^ (-?) (?: ([0-9]{1,8}) |
		(?:([0-9]{1,8})\.)? ([0-9]{1,2}):([0-9]{1,2}) (?: :([0-9]{1,2}) (?:\.([0-9]{1,7}))? )? ) $)");
	const auto match = pattern.Match(Strings::Trim(text));
	if (!match)
		return std::nullopt;

	const std::span groups(match->groups);
	// At most one of these groups is filled, "7" using the first and "7.01:00" the second, so
	// joining them picks the right one.
	const days wholeDays(NumberOrZero(groups[2] + groups[3]));
	const auto time = TimeOfDayFrom(groups.subspan<4, 4>());
	// Compared in days before adding, so that a sum too large for TimeSpan is not formed.
	if (!time || wholeDays > floor<days>(TimeSpan::max() - *time))
		return std::nullopt;
	// The sign covers the time as well: "-1.12:00" is -36 hours.
	return (wholeDays + *time) * (groups[1].empty() ? 1 : -1);
}
