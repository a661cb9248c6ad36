/*
 * Runs changes over time as coroutines that step once a frame. Move, Scale and Fade note the
 * present value and go through Replace, which cancels the running tween of that kind and starts a
 * new one. The means to cancel are kept in a component on the object itself.
 */
#include "engine/animation/tween.h"

#include "engine/scene/life_cycle.h"
#include "engine/ui/canvas_group.h"

#include <utility>

namespace {

// The means to end the tweens that are running on its object.
struct RunningTweens : Component {
	CancellationSource move, scale, fade;
};

Task<> Replace(SceneObject& object, CancellationSource RunningTweens::* kind, Timing timing, std::function<void(float)> apply)
{
	if (!LifeCycle::IsAlive(object))
		return {};
	CancellationSource& source = GetComponentOrAdd<RunningTweens>(object).*kind;
	// A fresh source takes the old one's place. The old tween finds its token cancelled when it
	// next wakes, and ends without another write.
	std::exchange(source, {}).Cancel();
	return Tween::Run(object, timing, std::move(apply), source.Token());
}

} // namespace

Task<> Tween::Run(Ref<Entity> owner, Timing timing, std::function<void(float)> apply, CancellationToken token)
{
	float elapsed = 0;
	while (owner && !token.IsCancellationRequested()) {
		// With 0.25 s and frames of 0.1 s, the fractions before easing are 0, 0.4, 0.8 and 1. A
		// time of 0 goes straight to 1 and divides by nothing.
		const bool done = elapsed >= timing.seconds;
		apply(done ? 1 : Eased(timing.ease, elapsed / timing.seconds));
		if (done)
			break;
		co_await NextFrame();
		elapsed += timing.realTime ? Clock::UnscaledDeltaTime() : Clock::DeltaTime();
	}
}

Task<> Tween::Move(SceneObject& object, Vector3 localPosition, Timing timing)
{
	// The plain reference to the object holds because Run checks the owner before each call.
	return Replace(object, &RunningTweens::move, timing, [&object, from = object.localPosition, localPosition](float fraction) {
		object.localPosition = LerpUnclamped(from, localPosition, fraction);
	});
}

Task<> Tween::Scale(SceneObject& object, Vector3 localScale, Timing timing)
{
	return Replace(object, &RunningTweens::scale, timing, [&object, from = object.localScale, localScale](float fraction) {
		object.localScale = LerpUnclamped(from, localScale, fraction);
	});
}

Task<> Tween::Fade(SceneObject& object, float alpha, Timing timing)
{
	if (!LifeCycle::IsAlive(object))
		return {};
	const Ref<CanvasGroup> group = GetComponentOrAdd<CanvasGroup>(object);
	return Replace(object, &RunningTweens::fade, timing, [group, from = group->alpha, alpha](float fraction) {
		if (group)
			group->alpha = Lerp(from, alpha, fraction);
	});
}

void Tween::Stop(SceneObject& object)
{
	if (const auto* running = object.GetComponent<RunningTweens>()) {
		// The cancelled sources stay in the component. A later tween is not affected, since
		// Replace puts in a new source first.
		for (const CancellationSource& source : {running->move, running->scale, running->fade})
			source.Cancel();
	}
}
