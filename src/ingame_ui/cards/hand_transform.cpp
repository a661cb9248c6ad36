/*
 * Reads and writes an object's pose, and eases one pose towards another at a speed taken anew each
 * frame from the distance left, which slows the motion near its end.
 */
#include "ingame_ui/cards/hand_transform.h"

#include "engine/scene/scene_object.h"

namespace {

struct SpeedLimits {
	float Step(float distance, float duration, float deltaTime) const
	{
		// The duration must be above zero. With kTranslation and 0.2 seconds, a distance of 2
		// gives 10 units a second, while 0.5 would give 2.5 and is raised to 6.
		return std::max(slowest, std::min(distance, farthest) / duration) * deltaTime;
	}

	// In a second, and within one duration.
	float slowest;
	float farthest;
};

constexpr SpeedLimits kTranslation = {.slowest = 6, .farthest = 20};
constexpr SpeedLimits kRotation = {.slowest = 180, .farthest = 360};
constexpr SpeedLimits kScale = {.slowest = 6, .farthest = 15};

} // namespace

HandTransform HandTransform::Of(const SceneObject& object)
{
	return {object.WorldPosition(), object.WorldRotation(), object.localScale};
}

void HandTransform::ApplyTo(SceneObject& object) const
{
	object.SetWorldPosition(position);
	object.SetWorldRotation(rotation);
	object.localScale = scale;
}

// Position, rotation and scale step independently, so one may arrive before the others.
HandTransform HandTransform::EasedTowards(const HandTransform& target, float duration, float deltaTime) const
{
	return {
		MoveTowards(position, target.position, kTranslation.Step(Distance(position, target.position), duration, deltaTime)),
		TurnTowards(rotation, target.rotation, kRotation.Step(Angle(rotation, target.rotation), duration, deltaTime)),
		MoveTowards(scale, target.scale, kScale.Step(Distance(scale, target.scale), duration, deltaTime)),
	};
}
