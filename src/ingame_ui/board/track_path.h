#pragma once

#include "engine/core/fields.h"
#include "engine/math/vector.h"

#include <vector>

// A stretch of the track in the world, in the order in which a Plimp walks it.
struct SplineClone {
	// The tangents are measured from the point: back along the walk, and onwards.
	struct Point {
		Vector3 position;
		Vector3 leftTangent;
		Vector3 rightTangent;
		int spriteIndex = 0;
		float height = 1;

		FIELDS(position, leftTangent, rightTangent)
	};

	std::vector<Point> points;

	FIELDS(points)
};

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
