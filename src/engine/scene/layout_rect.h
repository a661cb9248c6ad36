#pragma once

#include "engine/math/geometry.h"

// How the rectangle of an interface object follows that of its parent. An object that is no part of an
// interface leaves it as it is: a point.
struct LayoutRect {
	bool Stretches() const { return anchorMin != anchorMax; }

	// The rectangle around the object's own origin.
	Rect Within(const Rect& parent) const
	{
		const Vector2 size = parent.Size() * (anchorMax - anchorMin) + sizeDelta;
		return {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y};
	}

	// The point in the parent from which the object's position is measured.
	Vector2 AnchorPoint(const Rect& parent) const { return parent.PointAt(anchorMin + (anchorMax - anchorMin) * pivot); }

	// Two points of the parent, from (0, 0) at its bottom left to (1, 1) at its top right.
	Vector2 anchorMin = {0.5f, 0.5f};
	Vector2 anchorMax = {0.5f, 0.5f};

	// Where in the rectangle the object's origin lies.
	Vector2 pivot = {0.5f, 0.5f};

	// The size beyond the distance between the anchors; simply the size where they coincide.
	Vector2 sizeDelta;
};

// Anchors as files give them: a point [x, y], a span [minX, minY, maxX, maxY], or a name. The points are
// "center", "left", "right", "top", "bottom", "topLeft", "topRight", "bottomLeft" and "bottomRight"; the spans are
// "fill", "fillWidth", "fillHeight" and, along one side, "fillLeft", "fillRight", "fillTop" and "fillBottom".
struct Anchors {
	Vector2 Middle() const { return (min + max) / 2; }

	void ReadJson(const Json& json, JsonReader& reader);
	void WriteJson(Json& json, JsonWriter& writer) const;

	Vector2 min = {0.5f, 0.5f};
	Vector2 max = min;
};
