/*
 * Checks a formula evaluator that puts values into the text before reading it, and the rounding of
 * floats to integers. Text that cannot be read has to give 0, even where a part of it would make
 * sense.
 */
#include "simulation/behaviours/expression.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>

namespace {

// A placeholder is replaced by the digits of its value, with no implied product: 2X with 7 reads
// as 27, and with -7 as 2-7, which is -5.
TEST(Expression, ComputesWithOneValue)
{
	const struct {
		const char* text;
		double x;
		float expected;
	} cases[] = {
		{"2 + 3 * X", 4, 14},
		{"(2 + 3) * X", 4, 20},
		{"10 - X - 3", 4, 3},
		{"X / 4 / 2", 20, 2.5},
		{"5--3", 0, 8},
		{"1-X", -2, 3},
		{"-X*X", -3, -9},
		{" +.5 * -(X + 1.) ", 2.75, -1.875},
		{"X + 1 > 4 + (X <= 3) * 5", 3, 0},
		{"(X < 4) - (X >= 4) * 2", 4, -2},
		{"2X", 7, 27},
		{"2X", -7, -5},
		{"0.X + XX", 5, 55.5},
		{"X0", 2'000'000, 20'000'000},
	};
	for (const auto& [text, x, expected] : cases)
		EXPECT_EQ(Expression(text, {"X"}).Evaluate(x), expected) << text;
}

TEST(Expression, UnreadableTextIsZero)
{
	for (const char* text :
		{"", " ", "1 +", "(1 + X", "1 + X)", "1 2", "1.2.3", ".", "x + 1", "2 ** 3", "1e3", "inf", "1+\x80", "1 < 2 < 3", "X >"})
		EXPECT_EQ(Expression(text, {"X"}).Evaluate(5), 0) << text;
}

TEST(Expression, ReplacesPlaceholdersInTheirOrder)
{
	// X1 is replaced first, also inside X10, so the first text becomes 70 + 2 and the tenth value,
	// 1000, is not used.
	const double values[] = {7, 2, 3, 4, 5, 6, 7, 8, 9, 1000};
	EXPECT_EQ(Expression("X10 + X2", Expression::Numbered(10)).Evaluate(values), 72);
	EXPECT_EQ(Expression("X1 - X3", Expression::Numbered(10)).Evaluate(values), 4);
}

TEST(Expression, RoundsHalvesToEvenAndSaturates)
{
	const std::pair<float, int> cases[] = {
		{2.5f, 2},
		{3.5f, 4},
		{-2.5f, -2},
		{2.51f, 3},
		{3e9f, INT_MAX},
		{-INFINITY, INT_MIN},
		{NAN, 0},
	};
	for (const auto& [value, expected] : cases)
		EXPECT_EQ(RoundToInt(value), expected) << value;
}

} // namespace
