#pragma once

#include "engine/math/quaternion.h"

class SceneObject;

// A pose: the position and rotation in the world, and the local scale.
struct HandTransform {
	static HandTransform Of(const SceneObject& object);

	void ApplyTo(SceneObject& object) const;
	HandTransform WithScale(Vector3 newScale) const { return {position, rotation, newScale}; }
	HandTransform Scaled(float factor) const { return WithScale(scale * factor); }
	HandTransform Moved(Vector3 offset) const { return {position + offset, rotation, scale}; }

	// One frame's step towards the target: fast while far away, never slower than a floor, and stopping exactly there.
	// Each frame covers what would bring it there within the duration.
	HandTransform EasedTowards(const HandTransform& target, float duration, float deltaTime) const;

	Vector3 position;
	Quaternion rotation;
	Vector3 scale = Vector3::kOne;
};
