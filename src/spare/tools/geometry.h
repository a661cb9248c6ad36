#pragma once

#include "engine/math/geometry.h"
#include "spare/tools/math_helpers.h"

#include <span>
#include <vector>

namespace MathHelpers {

Vector3 CalculateBezierPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t);

// That many points at even steps of t, from p0 to p3.
std::vector<Vector3> MakeBezierPoints(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, int division);

// The Catmull-Rom segment from b to c; a and d are their outer neighbours.
Vector3 CubicHermite(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t);

// Counter-clockwise is positive.
float SignedAngleRadians(Vector2 a, Vector2 b);
Vector2 Rotate(Vector2 v, float degrees);

constexpr float PerpDotProduct(Vector2 a, Vector2 b)
{
	return a.x * b.y - a.y * b.x;
}

// Lengths up to the maximum map onto lengths up to 1; a longer vector is cut to 1.
Vector2 ClampMagnitudeAndRemapOnOne(Vector2 v, float maxMagnitude);

enum class ELineSide { Left, On, Right };

// These three look from above, at x and z only.
ELineSide GetSideOfLine(Vector3 lineStart, Vector3 lineEnd, Vector3 point);

// Of either winding. The edge from the third corner to the first counts as outside, the other two as inside.
bool IsPointInTriangle2D(Vector3 point, Vector3 p1, Vector3 p2, Vector3 p3);

// Three vertices for each triangle.
bool IsPointOnMesh2D(Vector3 point, std::span<const Vector3> vertices);

// Where the segment from a to b meets the one from c to d. Ends count; parallel segments never meet.
std::optional<Vector2> LineLineIntersect(Vector2 a, Vector2 b, Vector2 c, Vector2 d);

// The first side that the segment meets, of top, left, bottom and right.
std::optional<Vector2> LineRectIntersect(Vector2 a, Vector2 b, const Rect& r);

// The part of a that lies in r; without a size when there is none.
Rect Clamp(const Rect& a, const Rect& r);

Rect ScaleAroundPivot(const Rect& r, Vector2 pivot, Vector2 scale);
Rect ScaleAroundPivot(const Rect& r, Vector2 pivot, float scale);

} // namespace MathHelpers
