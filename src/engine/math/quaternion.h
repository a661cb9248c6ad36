#pragma once

#include "engine/math/vector.h"

// A rotation. In JSON its Euler angles [x, y, z], or one number for a turn in the plane of the screen.
struct Quaternion {
	static Quaternion AroundAxis(Vector3 axis, float degrees);

	// Turns about z, then about x, then about y.
	static Quaternion FromEuler(Vector3 degrees);

	// Points +z along the direction, with +y as near to up as it can be. No direction gives no rotation.
	static Quaternion LookRotation(Vector3 direction, Vector3 up = Vector3::kUp);

	// Each angle from 0 up to 360.
	Vector3 Euler() const;
	Quaternion Inverse() const { return {-x, -y, -z, w}; }

	// The other rotation first, then this one.
	Quaternion operator*(Quaternion other) const;
	Vector3 operator*(Vector3 vector) const;
	bool operator==(const Quaternion&) const = default;

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	float x = 0;
	float y = 0;
	float z = 0;
	float w = 1;
};

float Angle(Quaternion a, Quaternion b);

// Both take the shorter way round.
Quaternion Slerp(Quaternion from, Quaternion to, float fraction);
Quaternion TurnTowards(Quaternion from, Quaternion to, float maxDegrees);
