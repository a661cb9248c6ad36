#pragma once

#include "engine/math/quaternion.h"

#include <optional>

// Distances inwards from the sides of a rectangle. In JSON [left, top, right, bottom],
// [horizontal, vertical] or one number.
struct Insets {
	constexpr Vector2 Total() const { return {left + right, top + bottom}; }
	constexpr bool operator==(const Insets&) const = default;

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	float left = 0;
	float top = 0;
	float right = 0;
	float bottom = 0;
};

// An upright rectangle, from its bottom left corner. In JSON [x, y, width, height].
struct Rect {
	static constexpr Rect Between(Vector2 min, Vector2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

	constexpr Vector2 Min() const { return {x, y}; }
	constexpr Vector2 Max() const { return {x + width, y + height}; }
	constexpr Vector2 Size() const { return {width, height}; }
	constexpr Vector2 Center() const { return PointAt({0.5f, 0.5f}); }

	// (0, 0) is the bottom left corner, (1, 1) the top right.
	constexpr Vector2 PointAt(Vector2 fraction) const { return Min() + Size() * fraction; }

	constexpr bool IsEmpty() const { return width <= 0 || height <= 0; }
	constexpr bool Contains(Vector2 point) const
	{
		return point.x >= x && point.y >= y && point.x < x + width && point.y < y + height;
	}
	constexpr Rect Inset(Insets by) const
	{
		return Between(Min() + Vector2{by.left, by.bottom}, Max() - Vector2{by.right, by.top});
	}
	Rect Intersection(const Rect& other) const;
	constexpr bool operator==(const Rect&) const = default;

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	float x = 0;
	float y = 0;
	float width = 0;
	float height = 0;
};

// A box along the axes.
struct Bounds {
	constexpr Vector3 Min() const { return center - size / 2; }
	constexpr Vector3 Max() const { return center + size / 2; }
	void Enclose(Vector3 point);

	Vector3 center;
	Vector3 size;
};

// A half line. Distances along it are measured in lengths of its direction.
struct Ray {
	constexpr Vector3 PointAt(float distance) const { return origin + direction * distance; }

	std::optional<float> DistanceToPlane(Vector3 pointOnPlane, Vector3 normal) const;

	// Zero when the ray starts inside the box.
	std::optional<float> DistanceTo(const Bounds& box) const;

	Vector3 origin;
	Vector3 direction = Vector3::kForward;
};

// One space as seen from another: where its axes point, and where its origin lies.
struct Affine {
	static Affine FromPose(Vector3 position, Quaternion rotation, Vector3 scale);

	constexpr Vector3 Direction(Vector3 direction) const { return x * direction.x + y * direction.y + z * direction.z; }
	constexpr Vector3 Point(Vector3 point) const { return origin + Direction(point); }

	// The inner mapping first, then this one.
	constexpr Affine operator*(const Affine& inner) const
	{
		return {Direction(inner.x), Direction(inner.y), Direction(inner.z), Point(inner.origin)};
	}

	// None when the space is scaled flat.
	std::optional<Affine> Inverse() const;

	Vector3 x = Vector3::kRight;
	Vector3 y = Vector3::kUp;
	Vector3 z = Vector3::kForward;
	Vector3 origin;
};
