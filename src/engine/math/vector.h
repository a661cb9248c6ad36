#pragma once

// Right is +x, up is +y and forward is +z, on the screen too. Angles are in degrees.

#include "engine/core/json_fwd.h"

#include <algorithm>
#include <cmath>

class JsonReader;
class JsonWriter;

constexpr float kRadiansPerDegree = 3.14159265358979f / 180;

constexpr float Clamp01(float value)
{
	return std::clamp(value, 0.f, 1.f);
}

// Goes on beyond the ends when the fraction is outside 0 to 1.
template <class T>
constexpr T LerpUnclamped(const T& from, const T& to, float fraction)
{
	return from * (1 - fraction) + to * fraction;
}

template <class T>
constexpr T Lerp(const T& from, const T& to, float fraction)
{
	return LerpUnclamped(from, to, Clamp01(fraction));
}

// How far the value lies between the ends, from 0 to 1; 0 when they are equal.
constexpr float InverseLerp(float from, float to, float value)
{
	return from == to ? 0 : Clamp01((value - from) / (to - from));
}

constexpr float MoveTowards(float from, float to, float maxStep)
{
	return std::clamp(to, from - maxStep, from + maxStep);
}

// In JSON [x, y], or one number for both.
struct Vector2 {
	constexpr Vector2 operator+(Vector2 other) const { return {x + other.x, y + other.y}; }
	constexpr Vector2 operator-(Vector2 other) const { return {x - other.x, y - other.y}; }
	constexpr Vector2 operator*(Vector2 other) const { return {x * other.x, y * other.y}; }
	constexpr Vector2 operator*(float factor) const { return {x * factor, y * factor}; }
	constexpr Vector2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
	constexpr Vector2 operator-() const { return {-x, -y}; }
	constexpr Vector2& operator+=(Vector2 other) { return *this = *this + other; }
	constexpr Vector2& operator-=(Vector2 other) { return *this = *this - other; }
	constexpr Vector2& operator*=(float factor) { return *this = *this * factor; }
	constexpr bool operator==(const Vector2&) const = default;

	// Axis 0 is x, axis 1 is y.
	constexpr float& operator[](int axis) { return axis == 0 ? x : y; }
	constexpr float operator[](int axis) const { return axis == 0 ? x : y; }

	float Length() const { return std::sqrt(x * x + y * y); }
	Vector2 Normalized() const { return Length() > 0 ? *this / Length() : Vector2{}; }

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	float x = 0;
	float y = 0;
};

// In JSON [x, y, z], [x, y] with z left as it is, or one number for all three.
struct Vector3 {
	static const Vector3 kOne, kRight, kUp, kForward;

	constexpr Vector3 operator+(Vector3 other) const { return {x + other.x, y + other.y, z + other.z}; }
	constexpr Vector3 operator-(Vector3 other) const { return {x - other.x, y - other.y, z - other.z}; }
	constexpr Vector3 operator*(Vector3 other) const { return {x * other.x, y * other.y, z * other.z}; }
	constexpr Vector3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
	constexpr Vector3 operator/(float divisor) const { return {x / divisor, y / divisor, z / divisor}; }
	constexpr Vector3 operator-() const { return {-x, -y, -z}; }
	constexpr Vector3& operator+=(Vector3 other) { return *this = *this + other; }
	constexpr Vector3& operator-=(Vector3 other) { return *this = *this - other; }
	constexpr Vector3& operator*=(float factor) { return *this = *this * factor; }
	constexpr bool operator==(const Vector3&) const = default;

	constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
	constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }

	constexpr Vector2 XY() const { return {x, y}; }
	float Length() const { return std::sqrt(x * x + y * y + z * z); }
	Vector3 Normalized() const { return Length() > 0 ? *this / Length() : Vector3{}; }

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	float x = 0;
	float y = 0;
	float z = 0;
};

inline constexpr Vector3 Vector3::kOne = {1, 1, 1};
inline constexpr Vector3 Vector3::kRight = {1, 0, 0};
inline constexpr Vector3 Vector3::kUp = {0, 1, 0};
inline constexpr Vector3 Vector3::kForward = {0, 0, 1};

constexpr Vector3 WithZ(Vector2 point, float z = 0)
{
	return {point.x, point.y, z};
}

constexpr float Dot(Vector3 a, Vector3 b)
{
	return a.x * b.x + a.y * b.y + a.z * b.z;
}

constexpr Vector3 Cross(Vector3 a, Vector3 b)
{
	return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

template <class Vector>
float Distance(const Vector& a, const Vector& b)
{
	return (a - b).Length();
}

Vector3 MoveTowards(Vector3 from, Vector3 to, float maxStep);

// From -180 to 180: the turn about the axis that takes one direction to the other.
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis);
