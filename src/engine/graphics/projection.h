#pragma once

#include "engine/math/geometry.h"

// Takes points of an object's space to the screen, in pixels from the bottom left corner. The mapping gives
// (x w, y w, w); w grows with the distance from a perspective camera, and is otherwise 1.
struct Projection {
	// Points with a smaller w are too close to the camera, or behind it.
	static constexpr float kNearest = 0.01f;

	// For a world that is the screen already.
	static constexpr Affine kFlat = {.z = {}, .origin = Vector3::kForward};

	float DepthAt(Vector3 point) const { return mapping.Point(point).z; }
	bool IsInFront(Vector3 point) const { return DepthAt(point) >= kNearest; }

	Vector2 operator()(Vector3 point) const
	{
		const Vector3 mapped = mapping.Point(point);
		return mapped.XY() / std::max(mapped.z, kNearest);
	}

	Vector2 operator()(Vector2 point) const { return (*this)(WithZ(point)); }

	// On the screen, the step of one unit along a direction from the point.
	Vector2 StepAt(Vector3 point, Vector3 direction) const
	{
		const Vector3 step = mapping.Direction(direction);
		return (step.XY() - (*this)(point)*step.z) / std::max(DepthAt(point), kNearest);
	}

	// Along x and along y.
	Vector2 PixelsPerUnit(Vector2 point) const
	{
		return {StepAt(WithZ(point), Vector3::kRight).Length(), StepAt(WithZ(point), Vector3::kUp).Length()};
	}

	// Whether the x-y plane appears neither turned, tilted nor mirrored, so that it can keep to the pixel grid.
	bool IsUpright() const
	{
		const Vector3 x = mapping.x, y = mapping.y;
		return std::abs(x.y) < x.x * 1e-4f && std::abs(y.x) < y.y * 1e-4f &&
			std::abs(x.z) + std::abs(y.z) < mapping.origin.z * 1e-6f;
	}

	// The nearest rectangle whose edges lie between pixels, at least one pixel wide and high. Only when upright.
	Rect Snapped(const Rect& rect) const
	{
		const Vector2 scale = PixelsPerUnit({}), origin = (*this)(Vector2{});
		Vector2 min = (*this)(rect.Min()), max = (*this)(rect.Max());
		for (int axis : {0, 1}) {
			const float low = std::floor(min[axis] + 0.5f), high = std::max(std::floor(max[axis] + 0.5f), low + 1);
			min[axis] = (low - origin[axis]) / scale[axis];
			max[axis] = (high - origin[axis]) / scale[axis];
		}
		return Rect::Between(min, max);
	}

	Affine mapping = kFlat;
};
