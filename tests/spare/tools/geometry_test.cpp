/*
 * Checks the geometry helpers with values small enough to work out by hand: ranges, curves,
 * angles, points on a mesh and crossing segments. Many cases sit right on an edge, where the
 * helpers have to choose a side.
 */
#include "spare/tools/geometry.h"
#include "support/near.h"

using namespace MathHelpers;

namespace {

TEST(Geometry, ValuesAreKeptInTheirRanges)
{
	// With crossed bounds the lower one is tested first, so 2 gives 3, while 4 passes it and is
	// cut to 1.
	EXPECT_EQ((std::array{Clamp(5, 1, 3), Clamp(2, 3, 1), Clamp(4, 3, 1)}), (std::array{3, 3, 1}));
	// A step past an end lands on the opposite end and the excess is dropped: 2 - 5 gives 9, not
	// 7, and 5 + 7 gives 0, not 2.
	EXPECT_EQ((std::array{Wrap(9, 1, 10), Wrap(2, -5, 10), Wrap(5, 7, 10), Wrap(5, 2, 10)}), (std::array{0, 9, 0, 7}));
	EXPECT_EQ(RemapRange(15, 10, 20, 100, 200), 150);
	EXPECT_EQ(RemapRange(25, 10, 20, 100, 200), 200);
	EXPECT_EQ(RemapRangeUnclamped(25, 10, 20, 100, 200), 250);
}

TEST(Geometry, CurvesPassThroughTheirEnds)
{
	// The middle point is (a + 3b + 3c + d) / 8, here y = (24 + 24) / 8 = 6. If only one point is
	// asked for, it is the start.
	EXPECT_EQ(MakeBezierPoints({0, 0, 0}, {0, 8, 0}, {8, 8, 0}, {8, 0, 8}, 3), (std::vector<Vector3>{{}, {4, 6, 1}, {8, 0, 8}}));
	EXPECT_EQ(MakeBezierPoints({1, 2, 3}, {}, {}, {}, 1), (std::vector<Vector3>{{1, 2, 3}}));
	// Halfway, the curve is (-a + 9b + 9c - d) / 16, so y = 288 / 16 = 18 rises above both inner
	// points.
	EXPECT_EQ(CubicHermite({0, 0, 0}, {1, 16, 0}, {2, 16, 0}, {3, 0, 0}, 0.5f), (Vector3{1.5f, 18, 0}));
}

TEST(Geometry, AnglesTurnCounterClockwise)
{
	EXPECT_FLOAT_EQ(SignedAngleRadians({1, 0}, {0, 2}), TauF32 / 4);
	EXPECT_FLOAT_EQ(SignedAngleRadians({0, 1}, {1, 0}), -TauF32 / 4);
	EXPECT_FLOAT_EQ(SignedAngleRadians({1, 0}, {-1, 0}), TauF32 / 2);
	EXPECT_EQ(SignedAngleRadians({}, {1, 0}), 0);
	EXPECT_TRUE(Near(Rotate({2, 1}, 90), {-1, 2}));
	// The length 5 is divided by the limit, 5 / 10 = 0.5. Beyond the limit it stays at 1.
	EXPECT_TRUE(Near(ClampMagnitudeAndRemapOnOne({3, 4}, 10), {0.3f, 0.4f}));
	EXPECT_TRUE(Near(ClampMagnitudeAndRemapOnOne({3, 4}, 2), {0.6f, 0.8f}));
}

TEST(Geometry, TrianglesAreSeenFromAbove)
{
	const Vector3 mesh[] = {{0, 0, 0}, {4, 0, 0}, {0, 0, 4}, {10, 0, 0}, {10, 0, 4}, {14, 0, 0}};
	// Height is ignored, as the point at y = 9 shows. Points on the edges z = 0 and x + z = 4 are
	// inside, but those on x = 0 are not.
	const std::pair<Vector3, bool> cases[] = {
		{{1, 9, 1}, true}, {{11, 0, 1}, true}, {{3, 0, 3}, false}, {{2, 0, 0}, true}, {{2, 0, 2}, true}, {{0, 0, 2}, false}};
	for (const auto& [point, inside] : cases)
		EXPECT_EQ(IsPointOnMesh2D(point, mesh), inside) << testing::PrintToString(point);
	// Three vertices make a triangle. The point misses the first, so the search reaches the
	// second, which has only one vertex left.
	EXPECT_THROW(IsPointOnMesh2D({9, 0, 9}, std::span(mesh).first(4)), std::out_of_range);
}

TEST(Geometry, SegmentsMeetAtTheirEndsButNotAlongside)
{
	EXPECT_EQ(LineLineIntersect({0, 0}, {2, 0}, {1, -1}, {1, 3}), (Vector2{1, 0}));
	EXPECT_EQ(LineLineIntersect({0, 0}, {2, 0}, {2, 0}, {2, 1}), (Vector2{2, 0}));
	EXPECT_FALSE(LineLineIntersect({0, 0}, {2, 0}, {1, 1}, {1, 3}));
	EXPECT_FALSE(LineLineIntersect({0, 0}, {2, 0}, {1, 0}, {3, 0}));

	const Rect box = {0, 0, 4, 4};
	// The segment crosses the box at y = 0 and y = 4, and the hit at 4 is reported although it is
	// farther from the start.
	EXPECT_EQ(LineRectIntersect({1, -2}, {1, 6}, box), (Vector2{1, 4}));
	EXPECT_FALSE(LineRectIntersect({1, 1}, {3, 3}, box));
	EXPECT_EQ(ScaleAroundPivot(box, {1, 4}, 2), (Rect{-1, -4, 8, 8}));
}

} // namespace
