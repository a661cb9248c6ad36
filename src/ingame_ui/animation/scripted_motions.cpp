#include "ingame_ui/animation/scripted_motions.h"

REGISTER_KINDS(AimLean);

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
