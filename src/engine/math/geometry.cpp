#include "engine/math/geometry.h"

#include <limits>

Rect Rect::Intersection(const Rect& other) const
{
	const Vector2 min = {std::max(x, other.x), std::max(y, other.y)};
	const Vector2 max = {std::min(Max().x, other.Max().x), std::min(Max().y, other.Max().y)};
	return {min.x, min.y, std::max(max.x - min.x, 0.f), std::max(max.y - min.y, 0.f)};
}

void Bounds::Enclose(Vector3 point)
{
	Vector3 min = Min();
	Vector3 max = Max();
	for (int axis = 0; axis < 3; ++axis) {
		min[axis] = std::min(min[axis], point[axis]);
		max[axis] = std::max(max[axis], point[axis]);
	}
	*this = {(min + max) / 2, max - min};
}

std::optional<float> Ray::DistanceToPlane(Vector3 pointOnPlane, Vector3 normal) const
{
	const float approach = Dot(direction, normal);
	if (approach == 0)
		return std::nullopt;
	const float distance = Dot(pointOnPlane - origin, normal) / approach;
	return distance >= 0 ? std::optional(distance) : std::nullopt;
}

std::optional<float> Ray::DistanceTo(const Bounds& box) const
{
	float entry = 0;
	float exit = std::numeric_limits<float>::infinity();
	for (int axis = 0; axis < 3; ++axis) {
		const float toMin = box.Min()[axis] - origin[axis];
		const float toMax = box.Max()[axis] - origin[axis];
		if (direction[axis] != 0) {
			entry = std::max(entry, std::min(toMin / direction[axis], toMax / direction[axis]));
			exit = std::min(exit, std::max(toMin / direction[axis], toMax / direction[axis]));
		} else if (toMin > 0 || toMax < 0) {
			return std::nullopt;
		}
	}
	return entry <= exit ? std::optional(entry) : std::nullopt;
}

Affine Affine::FromPose(Vector3 position, Quaternion rotation, Vector3 scale)
{
	Affine pose = {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
	if (rotation != Quaternion{})
		pose = {rotation * pose.x, rotation * pose.y, rotation * pose.z, position};
	return pose;
}

std::optional<Affine> Affine::Inverse() const
{
	const float volume = Dot(x, Cross(y, z));
	if (!std::isnormal(volume))
		return std::nullopt;
	const Vector3 a = Cross(y, z) / volume;
	const Vector3 b = Cross(z, x) / volume;
	const Vector3 c = Cross(x, y) / volume;
	Affine inverse = {{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}};
	inverse.origin = -inverse.Direction(origin);
	return inverse;
}
