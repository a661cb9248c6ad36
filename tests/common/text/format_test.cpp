/*
 * Checks how values become text and how text becomes dates and spans, in the format language known
 * from .NET. Most tests are tables of value, format and expected text that go through ExpectTexts,
 * with the invariant culture unless another is given. The last test covers the same time types as
 * JSON fields, in both directions and with input that must be refused.
 */
#include "common/text/format.h"
#include "common/text/json_forms.h"
#include "common/text/time_text.h"
#include "support/hex.h"

#include <gtest/gtest.h>

namespace {

NAMED_ENUM(Fruit, uint8_t, Fig);

// Day and month differ, the hour is past noon and the seconds have a fraction, so mixing up any of
// these changes the text.
constexpr DateTime kAfternoon = DateTime::FromDate(std::chrono::year(2024) / 3 / 5) + 17h + 45min + 9s + 250ms;

struct Case {
	FormatArgument value;
	const char* format;
	const char* expected;
};

// The rows of a table share one check, so the format is printed to tell which of them failed.
void ExpectTexts(std::initializer_list<Case> cases, const CultureInfo& culture = CultureInfo::Invariant())
{
	for (const auto& [value, format, expected] : cases)
		EXPECT_EQ(FormatValue(value, format, culture), expected) << format;
}

TEST(Format, StandardNumberFormats)
{
	// INT64_MIN has no positive counterpart in its type, so the sign cannot be handled by negating
	// it. The sum 0.1 + 0.2 is 0.30000000000000004 as a double, yet an empty format must give
	// "0.3".
	ExpectTexts({{1234567, "N0", "1,234,567"}, {-999, "n0", "-999"}, {0, "N", "0.00"}, {999.995, "N2", "1,000.00"},
		{INT64_MIN, "N0", "-9,223,372,036,854,775,808"}, {1234.5, "F1", "1234.5"}, {0.125f, "P0", "13 %"}, {-7, "D3", "-007"},
		{255, "X4", "00FF"}, {255, "x", "ff"}, {1200, "", "1200"}, {0.1f, "", "0.1"}, {0.1 + 0.2, "", "0.3"},
		{-0.0001, "", "-0.0001"}, {0.00001, "", "1E-05"}, {1.5e15, "", "1.5E+15"}, {1234.5, "G3", "1.23E+03"}});
}

TEST(Format, HalvesRoundAwayFromZero)
{
	// As a double 2.675 lies just below the half, so "2.68" requires rounding the decimal digits
	// and not the binary value. 0.049 must be rounded once: going through 0.05 would give 0.1.
	ExpectTexts({{0.5, "N0", "1"}, {2.5, "N0", "3"}, {-2.5, "N0", "-3"}, {2.675, "0.00", "2.68"}, {0.285f, "P0", "29 %"},
		{0.049, "0.0", "0.0"}, {0.005, "0.0", "0.0"}, {-0.4, "N0", "0"}});
}

TEST(Format, NumberPictures)
{
	// A comma just before the point divides by a thousand, so 1500 becomes "1.5k". Sections stand
	// for positive, negative and zero, and a negative section brings its own sign: -3 becomes
	// "(3)".
	ExpectTexts({{5, "00", "05"}, {123, "00", "123"}, {-5, "00", "-05"}, {0, "#", ""}, {1.5, "0.##", "1.5"}, {2.001, "0.##", "2"},
		{0.5, "#.0#", ".5"}, {1024, "#,0.000", "1,024.000"}, {1500, "0,.0k", "1.5k"}, {0.256, "0.0%", "25.6%"},
		{1234, "00-00", "12-34"}, {7, "\\#0 'of 10'", "#7 of 10"}, {3, "+0;-0;none", "+3"}, {-3, "+0;(0)", "(3)"},
		{0, "+0;-0;none", "none"}, {3, "%s%n", "%s%n"}});
}

TEST(Format, DatesAndSpans)
{
	// A single letter is a standard format, so "m" gives month and day; the percent sign in "%d"
	// makes it a picture instead. In a span hh leaves out whole days, which turns 26 hours into
	// "02".
	ExpectTexts({{kAfternoon, "yyyy-MMM-dd H:mm:ss", "2024-Mar-05 17:45:09"}, {kAfternoon, "", "03/05/2024 17:45:09"},
		{kAfternoon, "m", "March 05"}, {kAfternoon, "d/M/yy h 'at' tt.ff", "5/3/24 5 at PM.25"},
		{DateTime(), "o", "0001-01-01T00:00:00.0000000Z"}, {TimeSpan(26h + 3min + 4s), "hh\\:mm\\:ss", "02:03:04"},
		{TimeSpan(65s), "m\\:ss", "1:05"}, {TimeSpan(-49h - 500ms), "", "-2.01:00:00.5000000"}, {TimeSpan(49h), "%d", "2"}});
}

TEST(Format, CulturesBringTheirSeparatorsButNotTheirDigits)
{
	ExpectTexts(
		{{-1234.5, "N1", "-1.234,5"}, {0.5, "P0", "50\u00A0%"}, {kAfternoon, "m", "5. März"}, {kAfternoon, "d", "5.3.2024"}},
		CultureInfo::Find("de").value());
	ExpectTexts({{0.5, "P0", "50%"}, {kAfternoon, "g", "3/5/2024 5:45\u00A0PM"}}, CultureInfo::Find("en").value());
	ExpectTexts({{1234, "N0", "1\u00A0234"}}, CultureInfo::Find("fr-CA").value());
	ExpectTexts({{1234, "N0", "1,234"}}, CultureInfo::Find("ar").value());
	// The year stays 2024 and does not become 2567, the year of the Thai calendar.
	ExpectTexts({{kAfternoon, "d", "5/3/2024"}}, CultureInfo::Find("th").value());
	ExpectTexts({{kAfternoon, "m", "3月5日"}}, CultureInfo::Find("zh-Hans").value());
	ExpectTexts({{0.5, "P0", "%50"}}, CultureInfo::Find("tr").value());
	EXPECT_FALSE(CultureInfo::Find("qq"));
	EXPECT_FALSE(CultureInfo::Find(""));
}

TEST(Format, FillsPlaceholders)
{
	// Doubled braces are literal, so "{{{2}}}" is a brace, the placeholder {2} and another brace.
	EXPECT_EQ(StringFormat("{1}:{0:00} {{{2}}} {3} {1}", 7, "é", Fruit::Fig, true), "é:07 {Fig} True é");
	// Widths count characters: "é" takes two bytes but still gets two spaces.
	EXPECT_EQ(StringFormat("[{0,3}|{0,-3}|{1:HH:mm}]", "é", kAfternoon), "[  é|é  |17:45]");
	EXPECT_EQ(StringFormat("100%s"), "100%s");
}

TEST(Format, RefusesMalformedFormats)
{
	// There are two arguments, so {2} points past the end. The last format fails because a span,
	// unlike a date, needs its colon escaped.
	for (const char* format : {"{", "}", "{0", "a}b", "{}", "{x}", "{2}", "{-1}", "{0,x}", "{0,999999999}", "{0:Q}", "{1:hh:mm}"})
		EXPECT_THROW(StringFormat(format, 1, TimeSpan(1s)), FormatException) << format;
}

TEST(TimeText, ReadsDatesInAnyZone)
{
	// Text without a zone is taken as UTC, and digits finer than 100 ns are dropped. In the last
	// one 12:15 plus 5:30 gives 17:45.
	for (const char* text : {"2024-03-05T17:45:09.25Z", "2024-03-05 17:45:09.250000099", "2024-03-05T12:15:09.25-05:30"})
		EXPECT_EQ(ParseIsoDate(text), kAfternoon) << text;
	for (const char* text : {"2023-02-29", "2024-03-05T24:00", "2024-03-05T", "5.3.2024", ""})
		EXPECT_FALSE(ParseIsoDate(text)) << text;
}

TEST(TimeText, ReadsSpans)
{
	// A lone number means days and a pair means hours and minutes. The sign covers the whole span,
	// and 99999999 days are more than a TimeSpan can hold.
	const std::pair<const char*, std::optional<TimeSpan>> cases[] = {
		{"-1.02:03:04.5", -(26h + 3min + 4500ms)}, {"1:30", 90min}, {"2", 48h}, {"0:60", {}}, {"99999999", {}}, {"1h", {}}};
	for (const auto& [text, expected] : cases)
		EXPECT_EQ(ParseTimeSpan(text), expected) << text;
}

struct Stamps {
	DateTime time;
	TimeSpan span;
	StringDate day;
	UnixMillisecondsDate sent;

	FIELDS(time, span, day, sent)
};

TEST(JsonForms, TimesAreFields)
{
	const std::string json = R"({"time":"2024-03-05T17:45:09.25Z","span":"1.00:00:05","day":"2024-03-05","sent":1709660709250})";
	EXPECT_EQ(ToJsonText(FromBytes<Stamps>(BytesOf(Stamps{kAfternoon, 24h + 5s, kAfternoon, kAfternoon}))), json);
	EXPECT_EQ(ToJsonText(FromJsonText<Stamps>(json)), json);
	EXPECT_EQ(ToJsonText(DateTime()), R"("0001-01-01T00:00:00Z")");
	// The lenient reader turns an unreadable day into the Unix epoch and takes "30" as days. The
	// default reader refuses such a span, as the list below shows.
	const auto fromElsewhere = [] { return JsonReader({}, JsonReader::Mode::Lenient); };
	EXPECT_EQ(FromJsonText<StringDate>(R"("20240305")", fromElsewhere()).UnixTime(), 0s);
	EXPECT_EQ(FromJsonText<TimeSpan>(R"("30")", fromElsewhere()), std::chrono::days(30));

	for (const char* wrong : {R"({"time":5})", R"({"span":5})", R"({"span":"30"})", R"({"day":"2024-13-01"})",
			 R"({"day":"2024-x-01"})", R"({"day":"05.03.2024"})", R"({"sent":9000000000000000000})"})
		EXPECT_THROW(FromJsonText<Stamps>(wrong), JsonError) << wrong;
}

} // namespace
