#pragma once

// Motions that an animator's table cannot describe.

#include "engine/animation/animator.h"

// Leans its object towards what the animator above it aims at, by a share of that one's "AimAngle".
class AimLean : public Component {
public:
	float share = 0.25f;

	FIELDS(share)

protected:
	void OnStart() override { animator = Object().FindAbove<Animator>(); }
	void OnUpdate() override;

private:
	Ref<Animator> animator;
	float angle = 0;
};

namespace Garvelle {

// Whenever it is enabled, takes its object to a point in one second: first sideways, then bending to its height.
class LerpToPosition : public Component {
public:
	Vector2 targetPosition;

	FIELDS(targetPosition)

protected:
	void OnEnable() override { startingPosition.reset(); }
	void OnUpdate() override;

private:
	std::optional<Vector2> startingPosition;
	float time = 0;
};

} // namespace Garvelle
