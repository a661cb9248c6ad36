/*
 * Checks the helpers for UTF-8 text: lists and dictionaries, indenting, work on code points, edit
 * distance and regular expressions. Letters of more than one byte run through the inputs to tell
 * characters from bytes.
 */
#include "common/text/regex.h"
#include "common/text/string_extensions.h"
#include "common/text/unicode.h"

#include <gmock/gmock.h>

using namespace StringExtensions;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

TEST(StringExtensions, RememberedListsDependOnTheFlagToo)
{
	const auto& tight = CommaSeperatedListToStringArray(" a , b ,,c,");
	EXPECT_THAT(tight, ElementsAre("a", "b", "c"));
	EXPECT_THAT(CommaSeperatedListToStringArray(" a , b ,,c,", false), ElementsAre(" a ", " b ", "c"));
	// The same text and flag give back the very same list, and the call with another flag in
	// between must not have disturbed it.
	EXPECT_EQ(&CommaSeperatedListToStringArray(" a , b ,,c,"), &tight);
}

TEST(StringExtensions, OtherListsSeeTheirEmptyItems)
{
	EXPECT_THAT(CommaSeparatedListToStringEnumerable("a,,b,"), ElementsAre("a", "", "b", ""));
	EXPECT_THAT(CommaSeparatedListToStringEnumerable(""), IsEmpty());
	EXPECT_THAT(DelimitedListToArray("1;x;;3 0", Strings::Parse<int>, ';'), ElementsAre(1, 30));
}

TEST(StringExtensions, DictionariesGoToTextAndBack)
{
	// Only the first colon divides an item, so b keeps "2:3". An item without a colon is left out,
	// but "d:" gives an empty value.
	EXPECT_THAT(ToDictionary("a:1,b:2:3,c,,d:"), ElementsAre(Pair("a", "1"), Pair("b", "2:3"), Pair("d", "")));
	EXPECT_THROW(ToDictionary("a:1,a:2"), std::invalid_argument);
	EXPECT_THROW(ToDictionary("a:x", StringParser, IntParser), std::invalid_argument);
	EXPECT_EQ(FromDictionary(ToDictionary("b: 2,a:+1", StringParser, IntParser), ';', ','), "b,2;a,1");
}

TEST(StringExtensions, IndentingDropsBlankLines)
{
	std::string text = "head\n";
	EXPECT_EQ(AppendIndented(text, "x\n\n  \ny  \n"), "head\n\tx\n\ty\n");
}

TEST(Unicode, WorksOnCodePoints)
{
	EXPECT_EQ(Unicode::Decode("é😀\xFF"), U"é😀\uFFFD");
	EXPECT_EQ(Unicode::Length("é😀"), 2u);
	EXPECT_EQ(Unicode::Truncate("é😀x", 2), "é😀");
	EXPECT_EQ(Unicode::ToLower("ÉЖI"), "éжi");
	EXPECT_LT(Unicode::Compare("éclair", "Fig"), 0);
	// Latin and Cyrillic letters lose their marks, while kana and Hangul, which can be taken apart
	// as well, must stay whole.
	EXPECT_EQ(Unicode::PlainCapitals("Œuf brûlé, Żółw, ñandú, Ёлка, Ａ　がー, 각"), "OEUF BRULE, ZOLW, NANDU, ЕЛКА, A ガー, 각");
}

TEST(Unicode, EditDistanceSwapsNeighboursOnce)
{
	// "ca" to "abc" costs 3 and not 2, because a swapped pair may not be edited again.
	const std::tuple<const char*, const char*, int> cases[] = {
		{"HÉLLO", "héllo", 0}, {"ab", "ba", 1}, {"Ab", "ba", 2}, {"ca", "abc", 3}, {"flaw", "lawn", 2}, {"abc", "", 3}};
	for (const auto& [a, b, expected] : cases)
		EXPECT_EQ(DamerauLevenshteinDistance::Lower(a, b), expected) << a;
}

TEST(Regex, FindsGroupsAtTheirBytePositions)
{
	// É takes two bytes, so the first match starts at 2. "[no]" follows a bracket and is skipped,
	// and a group that took no part is an empty string.
	const auto matches = Regex(R"((?<=é)\[(.*?)\](!)?)", Regex::Case::Ignore).Matches("É[ж][no]é[b]!");
	ASSERT_EQ(matches.size(), 2u);
	EXPECT_EQ(matches[0].position, 2u);
	EXPECT_THAT(matches[0].groups, ElementsAre("[ж]", "ж", ""));
	EXPECT_THAT(matches[1].groups, ElementsAre("[b]!", "b", "!"));
	EXPECT_TRUE(Regex("^$").IsMatch({}));
	EXPECT_THROW(Regex("(a"), std::invalid_argument);
}

TEST(Regex, ReplacesWithPlainText)
{
	EXPECT_EQ(Regex("[0-9]+").Replace("é1ж22.", "$0"), "é$0ж$0.");
	EXPECT_EQ(Regex(Regex::Escape("a.(b")).Replace("a.(b ax(b", "-"), "- ax(b");
}

} // namespace
