/*
 * Checks the weighted picks with generators whose next draw is set by hand, so that the expected
 * item follows from arithmetic and not from luck.
 */
#include "orvel/territory/map/random_extensions.h"

#include "orvel/territory/map/ct_tile.h"

#include <gtest/gtest.h>

namespace Orvel {
namespace {

using Extensions::RandomExtensions::GetRandomItem;
using Chances = OrderedMap<char, float>;

Random AboutToDraw(int32_t value)
{
	RandomState state;
	// Slot 1 decides the first draw only, so a generator made here is good for one pick.
	state.SeedArray[1] = value;
	return Random(state);
}

Random AboutToDrawTheHighest()
{
	return AboutToDraw(Random::MBIG - 1);
}

TEST(RandomPicks, CandidatesWithAChanceAreWalkedInOrder)
{
	const Chances chances = {{'x', 0}, {'a', 1}, {'y', -5}, {'b', 3}, {'z', 0}};
	// Only chances above zero count, 1 + 3 = 4 in all: 'a' takes the first quarter, so 0.24 still
	// gives 'a' and 0.26 gives 'b'.
	for (const auto& [fraction, expected] : {std::pair{0.0, 'a'}, {0.24, 'a'}, {0.26, 'b'}, {0.99, 'b'}}) {
		Random random = AboutToDraw(static_cast<int32_t>(fraction * Random::MBIG));
		EXPECT_EQ(GetRandomItem(random, chances), expected) << fraction;
	}

	Random random = AboutToDraw(0);
	// The order is that of the items given: 'q' has no chance, so a draw of zero gives 'b' before
	// 'a'.
	EXPECT_EQ(GetRandomItem(random, std::string("qba"), chances), 'b');

	random = AboutToDrawTheHighest();
	const CTGameSettingRangeLimitProportion ranges[] = {{1, 6, 0.8f}, {7, 15, 0.2f}};
	EXPECT_EQ(CtRandomExtensions::GetRandomRange(random, ranges), (CTGameSettingRangeLimit{7, 15}));

	using enum TerritoryContestMapMode;
	random = AboutToDraw(Random::MBIG / 2);
	// Half lies between 0.1 and 0.1 + 0.5.
	EXPECT_EQ(CtRandomExtensions::GetRandomMapMode(random, {{DoubleHpGargants, 0.1f}, {Reverse, 0.5f}, {None, 0.4f}}), Reverse);
}

TEST(RandomPicks, OnlyATotalGivenByTheCallerCanMissEveryItem)
{
	// The sum of these rounds up.
	const Chances chances = {{'a', 0.1f}, {'b', 0.2f}, {'z', 0}};
	Random random = AboutToDrawTheHighest();
	EXPECT_EQ(GetRandomItem(random, chances), 'b');

	random = AboutToDrawTheHighest();
	EXPECT_THROW(GetRandomItem(random, chances, 0.1f + 0.2f), std::runtime_error);
}

TEST(RandomPicks, ARefusedPickDrawsNothing)
{
	Random random(1);
	EXPECT_THROW(GetRandomItem(random, Chances{{'a', 0}}), std::invalid_argument);
	EXPECT_THROW(GetRandomItem(random, Chances{{'a', 1}}, 0), std::invalid_argument);
	EXPECT_THROW(GetRandomItem(random, std::vector<int>()), std::invalid_argument);
	// Equal states show that all three refusals came before a draw.
	EXPECT_EQ(random.MakeState(), Random(1).MakeState());
}

} // namespace
} // namespace Orvel
