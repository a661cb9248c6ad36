#pragma once

// Components that animate an object along a curve by themselves, without an Animator.

#include "engine/graphics/graphic.h"
#include "engine/input/pointer.h"
#include "engine/math/curve.h"

// Runs a time from 0 to 1, once or for ever, and shows its curve's value there on the target.
class CustomAnimationComponent : public Component {
public:
	NESTED_ENUM(Axis, uint8_t, X, Y, Z);

	// Starts again, and shows the start at once.
	void Trigger();
	void Reset();

	// "." in a file is the component's own object.
	Ref<SceneObject> target;

	// Of one cycle, in seconds.
	float duration = 1;
	Curve curve = Curve::Linear();
	bool isPlaying = true;
	bool loop = true;
	bool unscaledTime = false;

	// What the end of a single run does. With none of these, the end value is held.
	bool disableOnEnd = false;
	bool disableObjectOnEnd = false;
	bool stopPlayingOnEnd = false;

	bool resetOnEnable = true;

	// Both in cycles. Nothing shows until the delay has passed.
	float delay = 0;
	float elapsed = 0;
	float speedMultiplier = 1;

	FIELDS(Optional(target), duration, curve, isPlaying, loop, unscaledTime, disableOnEnd, disableObjectOnEnd, stopPlayingOnEnd,
		resetOnEnable, delay, speedMultiplier)

protected:
	// There is a target.
	virtual void UpdateAnimation(float currentTime) = 0;
	virtual std::string MissingTargetMessage() const;

	void OnEnable() override;
	void OnUpdate() override;

private:
	bool RequireTarget();
	void End();
};

class CustomScaleAnimator : public CustomAnimationComponent {
protected:
	void UpdateAnimation(float currentTime) override;
};

// What the two that turn have in common.
class TurningAnimator : public CustomAnimationComponent {
public:
	Axis axis = Axis::Z;

	// Spelt as in the files.
	bool useLocalCoordinateSustem = true;
	bool randomizeSpeed = false;

	// The least and the most.
	Vector2 randomSpeedMultiplierRange = {0.8f, 1.2f};

	FIELDS_WITH_BASE(CustomAnimationComponent, axis, useLocalCoordinateSustem, randomizeSpeed, randomSpeedMultiplierRange)

protected:
	void OnStart() override;
	Quaternion TurnBy(float degrees) const;
};

// Sets the rotation; the curve's 1 is that many whole turns.
class CustomRotationAnimator : public TurningAnimator {
public:
	float rotationsPerDuration = 1;
	bool randomizeAngle = false;
	float angleOffset = 0;

	FIELDS_WITH_BASE(TurningAnimator, rotationsPerDuration, randomizeAngle, angleOffset)

protected:
	void OnStart() override;
	void UpdateAnimation(float currentTime) override;
	std::string MissingTargetMessage() const override;
};

// Scenery that answers a tap. In the world it needs a BoxCollider.
class InteractionAnimator : public Component, public PressHandler {
public:
	virtual void OnInteract() = 0;

	void OnClick(const PointerEvent&) override { OnInteract(); }
};

// Speeds its object's CustomRotationAnimator up for a while.
class RotationAccelerateTrigger : public InteractionAnimator {
public:
	void OnInteract() override;

	// In seconds: from one tap to the next that counts, and from a tap to its effect.
	float timeToWait = 0;
	float triggerOffset = 0;

	bool anticlockwise = false;
	float maxSpeed = 0;
	float minSpeed = 0;
	float acceleration = 0;
	float deceleration = 0;

	FIELDS(timeToWait, triggerOffset, anticlockwise, maxSpeed, minSpeed, acceleration, deceleration)

protected:
	void OnStart() override;
	void OnUpdate() override;

private:
	enum class Phase { Idle, SpeedingUp, SlowingDown };

	Ref<CustomRotationAnimator> rotator;
	Phase phase = Phase::Idle;
	double triggerTime = 0;
	float baseSpeed = 0;
};
