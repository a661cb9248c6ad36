/*
 * Lets each ball of a swarm leave from a numbered marker and swing out sideways, for which SetFrom
 * must run before the marker is asked for and the ball must stand on it before TravelToTarget
 * picks the curve.
 */
#include "ingame_ui/board/solenne_ball.h"

#include "ingame_ui/board/track_path.h"
#include "ingame_ui/units/target.h"

REGISTER_KINDS(SolenneBallPositionOffset, SolenneBallProjectile);

TravelOffsets SolenneBallPositionOffset::OffsetsAt(float delta) const
{
	const Curve& curve = curveSize == CurveSize::SMALL ? smallCurve : curveSize == CurveSize::MEDIUM ? mediumCurve : wideCurve;
	return {.position = OnAxes(curve.Evaluate(delta) * (flip ? -1 : 1), 0)};
}

void SolenneBallProjectile::SetFrom(Target& from)
{
	source = from;
	projectileIndex = from.GetVariable(VariableId::TriggerCount);
	// An increase of 0.1 with a RepeatCount of 5 gives 1.5.
	speed = speedIncreasePerBall * float(from.GetInt(VariableId::RepeatCount)) + 1;
}

std::string SolenneBallProjectile::GetEjectMarker() const
{
	return Projectile::GetEjectMarker() + std::to_string(projectileIndex);
}

Task<> SolenneBallProjectile::TravelToTarget(Ref<Target> target, std::string targetMarker, float timeToTake)
{
	ChooseCurve();
	return Projectile::TravelToTarget(target, std::move(targetMarker), timeToTake);
}

// A ball that leaves from behind its thrower has to swing wide around them.
void SolenneBallProjectile::ChooseCurve()
{
	using enum SolenneBallPositionOffset::CurveSize;
	constexpr float kStraightOn = 0.75f;
	auto* swing = Object().FindBelow<SolenneBallPositionOffset>();
	if (!swing || !source)
		return;
	const Vector3 side = MathUtils::Flattened(source->GetLocalOffset(Object().WorldPosition())).Normalized();
	// side has length 1, so z alone tells ahead from behind: 0.8 gives SMALL, 0.6 MEDIUM and -0.8
	// WIDE.
	swing->curveSize = side.z >= kStraightOn ? SMALL : side.z <= -kStraightOn ? WIDE : MEDIUM;
	swing->flip = side.x > 0;
}
