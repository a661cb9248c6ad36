/*
 * Counts time in cycles and hands the fraction of the current one to UpdateAnimation, where a
 * subclass turns the curve's value into a scale or a rotation. RequireTarget guards the ways
 * there, and disables a component without a target. RotationAccelerateTrigger draws nothing
 * itself: it changes the speedMultiplier that its rotator reads on each update.
 */
#include "ingame_ui/animation/curve_animators.h"

#include "common/basics/debug.h"
#include "common/random/random.h"

REGISTER_KINDS(CustomScaleAnimator, CustomRotationAnimator, RotationAccelerateTrigger);

void CustomAnimationComponent::Trigger()
{
	Reset();
	if (RequireTarget())
		UpdateAnimation(0);
}

void CustomAnimationComponent::Reset()
{
	elapsed = 0;
	isPlaying = true;
}

void CustomAnimationComponent::OnEnable()
{
	if (resetOnEnable)
		Trigger();
}

void CustomAnimationComponent::OnUpdate()
{
	if (!isPlaying || !RequireTarget())
		return;
	// With a duration of 2 seconds and a multiplier of 1, a frame of 0.1 seconds adds 0.05. The
	// duration must not be zero.
	elapsed += (unscaledTime ? Clock::UnscaledDeltaTime() : Clock::DeltaTime()) / duration * speedMultiplier;
	if (!loop && elapsed >= 1)
		End();
	else if (elapsed > delay)
		UpdateAnimation(std::fmod(elapsed, 1.f));
}

std::string CustomAnimationComponent::MissingTargetMessage() const
{
	return "Custom Animator had no target. Disabling: ";
}

bool CustomAnimationComponent::RequireTarget()
{
	if (target)
		return true;
	QMDebug::LogError(MissingTargetMessage() + Object().name);
	SetEnabled(false);
	return false;
}

void CustomAnimationComponent::End()
{
	// The last frame mostly overshoots, and the fraction of 1.03 would show the start again, so
	// the end is set exactly.
	UpdateAnimation(1);
	if (disableObjectOnEnd)
		Object().SetActive(false);
	if (disableOnEnd)
		SetEnabled(false);
	else if (stopPlayingOnEnd)
		isPlaying = false;
}

void CustomScaleAnimator::UpdateAnimation(float currentTime)
{
	target->localScale = Vector3::kOne * curve.Evaluate(currentTime);
}

void TurningAnimator::OnStart()
{
	if (randomizeSpeed)
		speedMultiplier = GlobalRandom().Range(randomSpeedMultiplierRange.x, randomSpeedMultiplierRange.y);
}

Quaternion TurningAnimator::TurnBy(float degrees) const
{
	Vector3 direction;
	// The axis serves as an index: Y puts the 1 in the second place.
	direction[int(axis)] = 1;
	return Quaternion::AroundAxis(direction, degrees);
}

void CustomRotationAnimator::OnStart()
{
	if (randomizeAngle)
		angleOffset = float(GlobalRandom().Next(360));
	TurningAnimator::OnStart();
}

std::string CustomRotationAnimator::MissingTargetMessage() const
{
	return "CustomRotationAnimator.UpdateAnimation - target is null! Disabling now.";
}

void CustomRotationAnimator::UpdateAnimation(float currentTime)
{
	// With an offset of 90, a curve value of 0.5 and 2 rotations, this is 90 + 0.5 * 2 * 360 = 450
	// degrees.
	const Quaternion rotation = TurnBy(angleOffset + curve.Evaluate(currentTime) * rotationsPerDuration * 360);
	if (useLocalCoordinateSustem)
		target->localRotation = rotation;
	else
		target->SetWorldRotation(rotation);
}

void RotationAccelerateTrigger::OnStart()
{
	rotator = Object().GetComponent<CustomRotationAnimator>();
	if (rotator)
		baseSpeed = rotator->speedMultiplier;
}

void RotationAccelerateTrigger::OnInteract()
{
	// triggerTime includes the offset, so taking it off gives the last tap that counted. After a
	// tap at 10 with an offset of 0.5 and a wait of 3, the next one counts from 13.
	if (!rotator || Clock::Time() < triggerTime - triggerOffset + timeToWait)
		return;
	phase = Phase::SpeedingUp;
	triggerTime = Clock::Time() + triggerOffset;
}

void RotationAccelerateTrigger::OnUpdate()
{
	if (!rotator || phase == Phase::Idle || Clock::Time() < triggerTime)
		return;
	// Multiplying by the sign lets both directions share the comparisons: anticlockwise, a
	// multiplier of -1.5 is compared as 1.5.
	const float direction = anticlockwise ? -1 : 1;
	float& multiplier = rotator->speedMultiplier;
	if (phase == Phase::SpeedingUp) {
		if (multiplier * direction < maxSpeed)
			multiplier += acceleration * direction * Clock::DeltaTime();
		else
			phase = Phase::SlowingDown;
	} else if (multiplier * direction > minSpeed) {
		multiplier -= deceleration * direction * Clock::DeltaTime();
	} else {
		multiplier = baseSpeed;
		phase = Phase::Idle;
	}
}
