/*
 * Applies a curve's value to a target's colour, position or rotation. Colour and position are
 * overwritten at each call, while rotation builds on what it finds.
 */
#include "spare/components/curve_animators.h"

#include "common/basics/debug.h"

REGISTER_KINDS(CustomColourAnimator, CustomPositionAnimator, CustomStackableRotationAnimation);

void CustomColourAnimator::UpdateAnimation(float currentTime)
{
	if (Graphic* graphic = target->GetComponent<Graphic>())
		graphic->color = Lerp(color1, color2, curve.Evaluate(currentTime));
	else
		QMDebug::LogError("CustomColorAnimator: Missing color target");
}

void CustomPositionAnimator::UpdateAnimation(float currentTime)
{
	// With a duration of 2, a reversed curve at time 0.5 is read at 1.5.
	const float value = curve.Evaluate(reversed ? duration - currentTime : currentTime);
	if (useLocalCoordinateSustem) {
		target->localPosition[int(axis)] = value;
		return;
	}
	Vector3 position = target->WorldPosition();
	position[int(axis)] = value;
	target->SetWorldPosition(position);
}

std::string CustomStackableRotationAnimation::MissingTargetMessage() const
{
	return "CustomStackableRotationAnimator.UpdateAnimation - target is null! Disabling now.";
}

void CustomStackableRotationAnimation::UpdateAnimation(float currentTime)
{
	const Quaternion step = TurnBy(curve.Evaluate(currentTime) * speedMultiplier * Clock::DeltaTime());
	// The step goes on the right to turn about the target's own axes, and on the left for the
	// world's.
	if (useLocalCoordinateSustem)
		target->localRotation = target->localRotation * step;
	else
		target->SetWorldRotation(step * target->WorldRotation());
}
