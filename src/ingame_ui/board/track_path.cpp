#include "ingame_ui/board/track_path.h"

#include "common/runtime/geometry.h"

Vector2 SplineEx::GetPoint(const SplineClone& spline, float progress)
{
	const float along = float(spline.points.size() - 1) * Clamp01(progress);
	const int end = int(std::ceil(along)), start = std::max(end - 1, 0);
	const SplineClone::Point &from = spline.points.at(start), &to = spline.points.at(end);
	return MathUtils::FlattenedV2(MathHelpers::CalculateBezierPoint(
		from.position, from.position + from.rightTangent, to.position + to.leftTangent, to.position, along - float(start)));
}

int MathUtils::RoundToNearest(int input, int roundAmount)
{
	return roundAmount * int(std::nearbyint(double(input) / roundAmount));
}
