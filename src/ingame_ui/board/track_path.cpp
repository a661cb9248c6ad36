/*
 * Finds points on the ground along a spline and rounds integers to multiples.
 */
#include "ingame_ui/board/track_path.h"

Vector2 SplineEx::GetPoint(const SplineClone& spline, float progress)
{
	if (spline.points.size() < 2)
		return MathUtils::FlattenedV2(spline.points.at(0).position);
	const float along = float(spline.points.size() - 1) * Clamp01(progress);
	// At progress 1 with 4 points, along is 3; the limit keeps segment 2, evaluated at its end.
	const size_t segment = std::min(size_t(along), spline.points.size() - 2);
	return MathUtils::FlattenedV2(spline.PositionAt(segment, along - float(segment)));
}

int MathUtils::RoundToNearest(int input, int roundAmount)
{
	return roundAmount * int(std::nearbyint(double(input) / roundAmount));
}
