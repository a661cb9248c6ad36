#include "ingame_ui/animation/scripted_motions.h"

using Garvelle::LerpToPosition;
REGISTER_KINDS(AimLean, LerpToPosition);

namespace {

constexpr float kLeanPerSecond = 150;

} // namespace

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
