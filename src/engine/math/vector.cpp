#include "engine/math/vector.h"

Vector3 MoveTowards(Vector3 from, Vector3 to, float maxStep)
{
	return Distance(from, to) <= maxStep ? to : from + (to - from).Normalized() * maxStep;
}

float SignedAngle(Vector3 from, Vector3 to, Vector3 axis)
{
	const Vector3 normal = Cross(from, to);
	const float angle = std::atan2(normal.Length(), Dot(from, to)) / kRadiansPerDegree;
	return Dot(normal, axis) < 0 ? -angle : angle;
}
