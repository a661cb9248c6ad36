#pragma once

#include "engine/math/spline.h"

// A stretch of the track in the world, in the order in which a Plimp walks it.
using SplineClone = Spline;

namespace SplineEx {

// The x and z at a progress from 0 to 1, of which every segment takes an equal share.
Vector2 GetPoint(const SplineClone& spline, float progress);

} // namespace SplineEx

namespace MathUtils {

constexpr Vector3 Flattened(Vector3 vector)
{
	return {vector.x, 0, vector.z};
}

constexpr Vector2 FlattenedV2(Vector3 vector)
{
	return {vector.x, vector.z};
}

// An exact half goes to the even multiple.
int RoundToNearest(int input, int roundAmount);

} // namespace MathUtils
