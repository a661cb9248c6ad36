/*
 * Pins down how small values are read from text and written back: whole numbers, enum members
 * given by name or number, and two kinds of version. The tests mostly walk tables of input and
 * expected result, so a new case is one more entry. Unreadable input is treated differently by
 * neighbouring functions: some answer zero or nothing, others throw.
 */
#include "common/basics/enum_text.h"
#include "common/basics/version.h"
#include "engine/core/fields.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace {

// The gap before C tells a member's value from its position, and 40 lies beyond the bits of a
// 32-bit mask.
NAMED_ENUM(Letter, uint8_t, A, B, C = 5, Far = 40);

TEST(Strings, ParseTakesWholeNumbersOnly)
{
	const std::pair<const char*, std::optional<int16_t>> cases[] = {
		{" +12\t", 12}, {"-32768", -32768}, {"32768", {}}, {"+-1", {}}, {"1 2", {}}, {"3.4", {}}, {" ", {}}};
	for (const auto& [text, expected] : cases)
		EXPECT_EQ(Strings::Parse<int16_t>(text), expected) << text;
}

TEST(EnumText, MembersAreTheNumbersOfBits)
{
	using namespace EnumAsCommaDelimitedString;
	// A and C set bits 0 and 5, which makes 33. Far is bit 40, which wraps to bit 8 in the short
	// mask.
	const std::pair<const char*, int> cases[] = {{"A,C", 33}, {"A,,B,", 3}, {"A, B", 3}, {"", 0}, {"5", 32}, {"Far", 1 << 8}};
	for (const auto& [text, expected] : cases)
		EXPECT_EQ(ToMask<Letter>(text), expected) << text;
	EXPECT_EQ(ToLongMask<Letter>("Far"), int64_t{1} << 40);
	EXPECT_THROW(ToMask<Letter>("A,D"), std::invalid_argument);
	// An empty piece between commas is skipped, but a piece of blanks is refused.
	EXPECT_THROW(ToMask<Letter>("A, ,B"), std::invalid_argument);

	EXPECT_EQ(ToArray<Letter>("B,A,B"), (std::vector{Letter::B, Letter::A, Letter::B}));
	EXPECT_THROW(ToArray<Letter>(""), std::invalid_argument);
}

TEST(EnumText, WhatDoesNotParseIsZero)
{
	// 257 does not fit the uint8_t beneath Letter and gives 0 rather than wrapping to 1. Several
	// names are combined bit by bit: 5 | 40 is 45.
	const std::pair<const char*, int> cases[] = {{" B ", 1}, {"b", 0}, {"7", 7}, {"257", 0}, {"C, Far", 45}, {"", 0}};
	for (const auto& [text, expected] : cases)
		EXPECT_EQ(static_cast<int>(EnumAsString::ToEnum<Letter>(text)), expected) << text;
}

TEST(Version, ReadsWhatItCanAndComparesByItsCode)
{
	// The code is major * 10000 + minor * 100 + patch. An unreadable part counts as zero, and a
	// fourth part is ignored.
	const std::pair<const char*, int> cases[] = {{"2.5", 20500}, {"1.2.3.4", 10200}, {"1.x.3", 10003}, {"", 0}};
	for (const auto& [text, code] : cases)
		EXPECT_EQ(Version::FromVersionString(text).VersionCode, code) << text;

	EXPECT_EQ(Version(10203).ToString(), "1.2.3");
	EXPECT_TRUE(Version(1, 2, 9) > Version(1, 2, 0));
	EXPECT_TRUE(Version(1, 2, 9).CompareMajorMinorTo(Version(1, 2, 0)) == 0);
	EXPECT_EQ(Version::GetMajorMinorVersionString("1.10.2"), "1.10");
	EXPECT_EQ(Version::GetMajorMinorVersionString("7"), "7.0");
}

TEST(DottedVersion, CountsMissingPartsAsLeast)
{
	const auto ascending = FromJsonText<std::vector<DottedVersion>>(R"(["1.0", "1.0.0", "1.0.0.1", "1.9", "1.10"])");
	// Looks for a neighbour that is not strictly greater, so equal versions would fail as well.
	EXPECT_EQ(std::ranges::adjacent_find(ascending, std::greater_equal()), ascending.end());
	EXPECT_EQ(ToJsonText(ascending[2]), R"("1.0.0.1")");
	for (const char* json : {R"("1")", R"("1.-2")", R"("1.2.3.4.5")", "1.5"})
		EXPECT_THROW(FromJsonText<DottedVersion>(json), JsonError) << json;
}

} // namespace
