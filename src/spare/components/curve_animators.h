#pragma once

// More components that animate an object along a curve by themselves.

#include "ingame_ui/animation/curve_animators.h"

// Blends the colour of the target's image or text.
class CustomColourAnimator : public CustomAnimationComponent {
public:
	Color color1;
	Color color2;

	FIELDS_WITH_BASE(CustomAnimationComponent, color1, color2)

protected:
	void UpdateAnimation(float currentTime) override;
};

// Sets one coordinate of the position.
class CustomPositionAnimator : public CustomAnimationComponent {
public:
	bool reversed = false;
	Axis axis = Axis::X;

	// Spelt as in the files.
	bool useLocalCoordinateSustem = true;

	FIELDS_WITH_BASE(CustomAnimationComponent, reversed, axis, useLocalCoordinateSustem)

protected:
	void UpdateAnimation(float currentTime) override;
};

// Adds to whatever rotation there is; the curve gives degrees a second.
class CustomStackableRotationAnimation : public TurningAnimator {
protected:
	void UpdateAnimation(float currentTime) override;
	std::string MissingTargetMessage() const override;
};
