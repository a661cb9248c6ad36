#pragma once

#include "engine/core/fields.h"
#include "engine/math/vector.h"

// A chain of cubic Bezier segments.
struct Spline {
	// The tangents are measured from the point: towards the point before, and towards the next.
	struct Point {
		Vector3 position;
		Vector3 leftTangent;
		Vector3 rightTangent;

		// For a Strip: the sprite of the segment that starts here, and a factor on its width.
		int spriteIndex = 0;
		float height = 1;

		FIELDS(position, leftTangent, rightTangent, spriteIndex, height)
	};

	// On the segment from that point to the next, from 0 to 1.
	Vector3 PositionAt(size_t segment, float fraction) const
	{
		const Point &from = points.at(segment), &to = points.at(segment + 1);
		const float rest = 1 - fraction;
		return from.position * (rest * rest * rest) + (from.position + from.rightTangent) * (3 * rest * rest * fraction) +
			(to.position + to.leftTangent) * (3 * rest * fraction * fraction) + to.position * (fraction * fraction * fraction);
	}

	std::vector<Point> points;

	FIELDS(points)
};
