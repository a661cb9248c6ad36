/*
 * Pins the generator to known numbers, so that a seed goes on giving the same results.
 */
#include "spare/tools/seeded_random.h"

#include <gtest/gtest.h>

namespace {

using Three = std::array<int32_t, 3>;

Three FirstThree(SeededRandom random)
{
	// Braces evaluate from left to right, which keeps the draws in order.
	return {random.Next(), random.Next(), random.Next()};
}

TEST(SeededRandom, IsTheMinimalStandardSequence)
{
	EXPECT_EQ(FirstThree(SeededRandom(1)), (Three{16807, 282475249, 1622650073}));
	EXPECT_EQ(FirstThree(SeededRandom(-42)), (Three{705894, 1126542223, 1579310009}));
	// A multiple of the modulus 2147483647 leaves a state of 0, which multiplying by 16807 never
	// changes.
	EXPECT_EQ(FirstThree(SeededRandom(int64_t{2147483647} * 3)), Three{});

	SeededRandom random(1);
	EXPECT_EQ(random.Range(3, 3), 3);
	// These are the last digits of 16807, 282475249 and 1622650073, so Range(3, 3) has used up no
	// draw.
	EXPECT_EQ((Three{random.Range(0, 10), random.Range(10, 0), random.Next(10)}), (Three{7, 9, 3}));

	EXPECT_EQ(SeededRandom(1).sign(), -1);
	EXPECT_NEAR(SeededRandom(1).NextNormal(), 0.9107f, 0.0002f);
	EXPECT_EQ(SeededRandom(0).NextNormal(), 1.0f);
	EXPECT_EQ(SeededRandom(1).NormalRange(100, 200), 191);
}

} // namespace
