#pragma once

#include "engine/math/curve.h"
#include "engine/scene/scene_object.h"

// How long a change takes, and how it moves.
struct Timing {
	float seconds = 0.25f;
	Ease ease = Ease::Out;

	// Ignores the time scale.
	bool realTime = false;
};

// Changes over time, started from code. The task ends with the change, or quietly when its object is destroyed.
namespace Tween {

// Calls back at once and then in every frame, with the eased fraction from 0 to exactly 1.
Task<> Run(Ref<Entity> owner, Timing timing, std::function<void(float)> apply, CancellationToken token = {});

// Each of these ends the one of its kind that is still running on the object, and goes on from there.
Task<> Move(SceneObject& object, Vector3 localPosition, Timing timing = {});
Task<> Scale(SceneObject& object, Vector3 localScale, Timing timing = {});

// Uses the object's CanvasGroup, which it adds when there is none.
Task<> Fade(SceneObject& object, float alpha, Timing timing = {});

// Leaves the object where those three have brought it.
void Stop(SceneObject& object);

} // namespace Tween
