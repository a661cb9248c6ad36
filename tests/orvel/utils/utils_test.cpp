/*
 * Checks how dates are read from and written as whole numbers, and how seeds, ties and foreign
 * letters are settled.
 */
#include "orvel/utils/extensions.h"
#include "orvel/utils/unix_dates.h"

#include <gtest/gtest.h>

using namespace Orvel;

TEST(UnixDates, AreWholeUnitsSince1970)
{
	EXPECT_EQ(FromJsonText<UnixDateTime>("86400000"), DateTime::FromUnixTime(24h));
	EXPECT_EQ(FromJsonText<UnixWeekDateTime>("null"), DateTime::FromUnixTime(0h));
	for (const char* wrong : {"1.5", "\"123\"", "9000000000000000000"})
		EXPECT_THROW(FromJsonText<UnixDateTime>(wrong), JsonError) << wrong;

	// Half a day before 1970 is zero days, cut towards zero, but week -1, rounded down.
	EXPECT_EQ(ToJsonText(UnixDayDateTime(DateTime::FromUnixTime(-12h))), "0");
	EXPECT_EQ(ToJsonText(UnixWeekDateTime(DateTime::FromUnixTime(-12h))), "-1");
	EXPECT_EQ(ToJsonText(UnixSecondDateTime(DateTime::FromUnixTime(999ms))), "0");
}

TEST(OrvelExtensions, SeedsTiesAndAscii)
{
	EXPECT_EQ(RandomSeeds::Get("zzzzzz"), 217'678'233);
	// Read in base 36 with the hyphen as a zero digit: 10 * 36 * 36 + 0 + 11 = 12971.
	EXPECT_EQ(RandomSeeds::Get("A-b"), 12'971);
	EXPECT_GE(RandomSeeds::Get(std::string(40, 'z')), 0);

	const float keys[] = {NAN, 7, 7, 2};
	const std::vector<const float*> elements = {nullptr, keys, keys + 1, keys + 2, keys + 3};
	const auto keyOf = [](const float* element) { return *element; };
	// Null elements are skipped, the first of equal keys wins, and NaN counts as the lowest.
	EXPECT_EQ(Extensions::CustomMaxBy(elements, keyOf), keys + 1);
	EXPECT_EQ(Extensions::CustomMinBy(elements, keyOf), keys + 0);
	EXPECT_FALSE(Extensions::CustomMaxBy(std::vector<const float*>{nullptr}, keyOf));

	EXPECT_EQ(Extensions::LatinToAscii("Ärger ﬁn 日"), "Arger fin ");
	EXPECT_EQ(Extensions::RemoveNonAsciiCharacters("Ärger"), "rger");
}
