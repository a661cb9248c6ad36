/*
 * Compares points by distance, and prints their coordinates when a test fails.
 */
#pragma once

#include "engine/math/vector.h"

#include <gtest/gtest.h>

inline void PrintTo(Vector2 point, std::ostream* stream)
{
	*stream << '(' << point.x << ", " << point.y << ')';
}

inline void PrintTo(Vector3 point, std::ostream* stream)
{
	*stream << '(' << point.x << ", " << point.y << ", " << point.z << ')';
}

// EXPECT_TRUE(Near(object.WorldPosition(), {1, 2, 3}))
template <class Vector>
testing::AssertionResult Near(Vector actual, Vector expected, float tolerance = 0.01f)
{
	// The tolerance bounds the distance, not each coordinate: with 0.01, being off by 0.008 in
	// both x and y is about 0.0113 away, and fails.
	if (Distance(actual, expected) <= tolerance)
		return testing::AssertionSuccess();
	return testing::AssertionFailure() << testing::PrintToString(actual) << " is not " << testing::PrintToString(expected);
}
