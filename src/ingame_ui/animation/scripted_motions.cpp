#include "ingame_ui/animation/scripted_motions.h"

#include "engine/animation/tween.h"
#include "engine/ui/canvas_group.h"

using Garvelle::LerpToPosition;
REGISTER_KINDS(MonkeyShaderEvents, AimLean, LerpToPosition);

namespace {

constexpr float kLeanPerSecond = 150;

} // namespace

void MonkeyShaderEvents::OnAnimationEvent(const AnimationEvent& event)
{
	CanvasGroup& body = GetComponentOrAdd<CanvasGroup>(*monkeyBody);
	const Timing timing = {.seconds = event.number, .ease = Ease::Linear};
	const auto dissolve = [&](float from, float to) {
		Tween::Run(body, timing, [&body, from, to](float progress) { body.alpha = 1 - Lerp(from, to, progress); });
	};

	if (event.name == "LerpDissolveIn") {
		dissolve(dissolveStartValue, dissolveEndValue);
	} else if (event.name == "LerpDissolveOut") {
		dissolve(dissolveEndValue, dissolveStartValue);
	} else if (event.name == "LerpOutlineColour") {
		Tween::Run(body, timing,
			[&body, from = monkeyLerpOutlineColour, to = body.tint](float progress) { body.tint = Lerp(from, to, progress); });
	}
}

void AimLean::OnUpdate()
{
	const float aim = animator ? animator->GetFloat("AimAngle") * share : 0;
	if (angle == aim)
		return;
	angle = MoveTowards(angle, aim, kLeanPerSecond * Clock::DeltaTime());

	// Up the board is a negative angle, and seen from the camera a turn to the left.
	Object().localRotation = Quaternion::FromEuler({0, 0, -angle});
}

void LerpToPosition::OnUpdate()
{
	const Vector3 position = Object().WorldPosition();
	if (!startingPosition) {
		startingPosition = position.XY();
		time = 0;
	}

	time += Clock::DeltaTime();
	const Vector2 corner = {targetPosition.x, startingPosition->y};
	const Vector2 point = Lerp(Lerp(*startingPosition, corner, time), Lerp(corner, targetPosition, time), time);
	Object().SetWorldPosition(WithZ(point, position.z));
}
