#pragma once

#include "engine/animation/animator.h"

// Drives an animator that may be missing, or be destroyed at any time. The animator itself ignores names that its
// controller lacks, and keeps what is set while it is hidden.
class AnimatorWrapper {
public:
	AnimatorWrapper(Animator* animator = nullptr) : animator(animator) {}

	void SetBool(std::string_view paramName, bool value) const;
	void SetInt(std::string_view paramName, int value) const;
	void SetFloat(std::string_view paramName, float value) const;
	void SetTrigger(std::string_view paramName) const;

	// Null without an animator.
	SceneObject* Object() const { return animator ? &animator->Object() : nullptr; }

private:
	Ref<Animator> animator;
};
