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
