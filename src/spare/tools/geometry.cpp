/*
 * Does stateless arithmetic on curves, angles, lines and rectangles. The mesh test asks the
 * triangle test, which asks for the side of each edge; the rectangle intersection likewise tries
 * one segment after another. Both chains rest on PerpDotProduct, whose sign tells the side and
 * whose zero means parallel.
 */
#include "spare/tools/geometry.h"

#include <stdexcept>

namespace MathHelpers {

Vector3 CalculateBezierPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
{
	const float u = 1 - t;
	return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

std::vector<Vector3> MakeBezierPoints(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, int division)
{
	std::vector<Vector3> points(division);
	for (int i = 0; i < division; i++)
		points[i] = CalculateBezierPoint(p0, p1, p2, p3, SafeReciprocalOrZero(i, division - 1));
	return points;
}

Vector3 CubicHermite(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t)
{
	// At t = 0 only the weight of b is left, at t = 1 only that of c. The slope at each end is
	// half the step between its two neighbours, so segments that follow each other join smoothly.
	const float t2 = t * t;
	const float t3 = t2 * t;
	return b * (2 * t3 - 3 * t2 + 1) + (c - a) / 2 * (t3 - 2 * t2 + t) + c * (3 * t2 - 2 * t3) + (d - b) / 2 * (t3 - t2);
}

float SignedAngleRadians(Vector2 a, Vector2 b)
{
	const float lengths = a.Length() * b.Length();
	if (lengths < 1e-15f)
		return 0;
	// Rounding can push the cosine just past 1, where acos gives NaN, hence the clamp. acos has no
	// sign, so the perp product supplies it.
	const float angle = std::acos(Clamp((a.x * b.x + a.y * b.y) / lengths, -1.0f, 1.0f));
	return PerpDotProduct(a, b) < 0 ? -angle : angle;
}

Vector2 Rotate(Vector2 v, float degrees)
{
	const float sine = std::sin(degrees * kRadiansPerDegree);
	const float cosine = std::cos(degrees * kRadiansPerDegree);
	return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

Vector2 ClampMagnitudeAndRemapOnOne(Vector2 v, float maxMagnitude)
{
	// With a maximum of 10, (3, 4) becomes (0.3, 0.4); with 2, its length 5 is the divisor and it
	// becomes (0.6, 0.8).
	const float divisor = std::max(v.Length(), maxMagnitude);
	return divisor == 0 ? Vector2{} : v / divisor;
}

ELineSide GetSideOfLine(Vector3 lineStart, Vector3 lineEnd, Vector3 point)
{
	const Vector3 along = lineEnd - lineStart;
	const Vector3 away = point - lineStart;
	const float cross = PerpDotProduct({along.x, along.z}, {away.x, away.z});
	if (cross < 0)
		return ELineSide::Left;
	return cross > 0 ? ELineSide::Right : ELineSide::On;
}

bool IsPointInTriangle2D(Vector3 point, Vector3 p1, Vector3 p2, Vector3 p3)
{
	const auto agree = [](ELineSide a, ELineSide b) { return a == b || a == ELineSide::On || b == ELineSide::On; };
	const ELineSide first = GetSideOfLine(p1, p2, point);
	const ELineSide second = GetSideOfLine(p2, p3, point);
	const ELineSide third = GetSideOfLine(p3, p1, point);
	// The last test is strict about the third edge: a point on it has third On but second Left or
	// Right, and fails. The corner p3 passes, because second is On there too.
	return agree(first, second) && agree(first, third) && (second == ELineSide::On || second == third);
}

bool IsPointOnMesh2D(Vector3 point, std::span<const Vector3> vertices)
{
	for (; !vertices.empty(); vertices = vertices.subspan(3)) {
		// Found only when the walk gets there: a hit in an earlier triangle returns first.
		if (vertices.size() < 3)
			throw std::out_of_range("The mesh ends in the middle of a triangle");
		if (IsPointInTriangle2D(point, vertices[0], vertices[1], vertices[2]))
			return true;
	}
	return false;
}

std::optional<Vector2> LineLineIntersect(Vector2 a, Vector2 b, Vector2 c, Vector2 d)
{
	const float denominator = PerpDotProduct(b - a, d - c);
	if (denominator == 0)
		return std::nullopt;

	// Fractions of the way along each segment. For (0, 0) to (2, 2) and (0, 2) to (2, 0), both are
	// -4 / -8 = 0.5, and the hit is (1, 1).
	const float alongFirst = PerpDotProduct(c - a, d - c) / denominator;
	const float alongSecond = PerpDotProduct(c - a, b - a) / denominator;
	if (alongFirst >= 0 && alongFirst <= 1 && alongSecond >= 0 && alongSecond <= 1)
		return a + (b - a) * alongFirst;
	return std::nullopt;
}

std::optional<Vector2> LineRectIntersect(Vector2 a, Vector2 b, const Rect& r)
{
	const Vector2 topLeft = r.PointAt({0, 1});
	const Vector2 bottomRight = r.PointAt({1, 0});
	const Vector2 sides[][2] = {{topLeft, r.Max()}, {topLeft, r.Min()}, {r.Min(), bottomRight}, {r.Max(), bottomRight}};
	// The order of the sides decides, not the distance from a. A segment wholly inside meets no
	// side and gives nullopt.
	for (const auto& [from, to] : sides) {
		if (const auto hit = LineLineIntersect(a, b, from, to))
			return hit;
	}
	return std::nullopt;
}

Rect Clamp(const Rect& a, const Rect& r)
{
	return a.Intersection(r);
}

Rect ScaleAroundPivot(const Rect& r, Vector2 pivot, Vector2 scale)
{
	// The pivot is in the rectangle's own coordinates, not a fraction of it: (0, 0) to (2, 2)
	// doubled around (1, 1) becomes (-1, -1) to (3, 3).
	return Rect::Between(pivot + (r.Min() - pivot) * scale, pivot + (r.Max() - pivot) * scale);
}

Rect ScaleAroundPivot(const Rect& r, Vector2 pivot, float scale)
{
	return ScaleAroundPivot(r, pivot, {scale, scale});
}

} // namespace MathHelpers
