#include "engine/math/quaternion.h"

namespace {

// Rounding leaves angles a hair below zero, which must not read as a full turn.
float ToDegreesInTurn(float radians)
{
	const float degrees = radians / kRadiansPerDegree;
	return degrees < -1e-3f ? degrees + 360 : std::max(degrees, 0.f);
}

Vector3 VectorPart(Quaternion rotation)
{
	return {rotation.x, rotation.y, rotation.z};
}

Quaternion Facing(Vector3 direction)
{
	const float pitch = std::atan2(-direction.y, std::hypot(direction.x, direction.z));
	const float yaw = std::atan2(direction.x, direction.z);
	return Quaternion::FromEuler(Vector3{pitch, yaw, 0} / kRadiansPerDegree);
}

} // namespace

Quaternion Quaternion::AroundAxis(Vector3 axis, float degrees)
{
	if (axis == Vector3{})
		return {};
	const float half = degrees * kRadiansPerDegree / 2;
	const Vector3 part = axis.Normalized() * std::sin(half);
	return {part.x, part.y, part.z, std::cos(half)};
}

Quaternion Quaternion::FromEuler(Vector3 degrees)
{
	return AroundAxis(Vector3::kUp, degrees.y) * AroundAxis(Vector3::kRight, degrees.x) *
		AroundAxis(Vector3::kForward, degrees.z);
}

Quaternion Quaternion::LookRotation(Vector3 direction, Vector3 up)
{
	if (direction == Vector3{})
		return {};
	const Quaternion facing = Facing(direction);
	const Vector2 upSeen = (facing.Inverse() * up.Normalized()).XY();
	if (upSeen.Length() < 1e-5f)
		return facing;
	return facing * AroundAxis(Vector3::kForward, std::atan2(-upSeen.x, upSeen.y) / kRadiansPerDegree);
}

Vector3 Quaternion::Euler() const
{
	const Vector3 right = *this * Vector3::kRight;
	const Vector3 up = *this * Vector3::kUp;
	const Vector3 forward = *this * Vector3::kForward;
	const float level = std::hypot(forward.x, forward.z);
	const float pitch = ToDegreesInTurn(std::atan2(-forward.y, level));

	// Looking straight up or down, turns about y and z are the same thing; y gets all of it.
	if (level < 1e-4f)
		return {pitch, ToDegreesInTurn(std::atan2(-right.z, right.x)), 0};
	return {pitch, ToDegreesInTurn(std::atan2(forward.x, forward.z)), ToDegreesInTurn(std::atan2(right.y, up.y))};
}

Quaternion Quaternion::operator*(Quaternion other) const
{
	const Vector3 a = VectorPart(*this);
	const Vector3 b = VectorPart(other);
	const Vector3 part = b * w + a * other.w + Cross(a, b);
	return {part.x, part.y, part.z, w * other.w - Dot(a, b)};
}

Vector3 Quaternion::operator*(Vector3 vector) const
{
	const Vector3 twist = Cross(VectorPart(*this), vector) * 2;
	return vector + twist * w + Cross(VectorPart(*this), twist);
}

float Angle(Quaternion a, Quaternion b)
{
	const Quaternion turn = a.Inverse() * b;
	return 2 * std::atan2(VectorPart(turn).Length(), std::abs(turn.w)) / kRadiansPerDegree;
}

Quaternion Slerp(Quaternion from, Quaternion to, float fraction)
{
	if (fraction >= 1)
		return to;
	const Quaternion turn = from.Inverse() * to;
	const Vector3 axis = turn.w < 0 ? -VectorPart(turn) : VectorPart(turn);
	return from * Quaternion::AroundAxis(axis, Angle(from, to) * Clamp01(fraction));
}

Quaternion TurnTowards(Quaternion from, Quaternion to, float maxDegrees)
{
	const float angle = Angle(from, to);
	return angle <= maxDegrees ? to : Slerp(from, to, maxDegrees / angle);
}
