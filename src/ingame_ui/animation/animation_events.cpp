/*
 * Each receiver looks up an animator when it is created, listens to it and picks out by name the
 * events it acts on; other names do nothing. Two receivers pass the event on, and the third starts
 * tweens on the body's CanvasGroup.
 */
#include "ingame_ui/animation/animation_events.h"

#include "engine/animation/tween.h"
#include "engine/ui/canvas_group.h"

REGISTER_KINDS(AnimationEventListener, EmoteAnimationListener, MonkeyShaderEvents);

void AnimationEventReceiver::OnCreate()
{
	animator = Object().FindBelow<Animator>(Search::IncludeInactive);
	if (animator)
		Listen(animator->onEvent, &AnimationEventReceiver::OnAnimationEvent);
}

void AnimationEventListener::OnAnimationEvent(const AnimationEvent& event)
{
	if (event.name == "OnEventTrigger")
		OnTrigger();
}

void EmoteAnimationListener::OnAnimationEvent(const AnimationEvent& event)
{
	if (event.name == "EmoteCompleted")
		EmoteCompleted();
}

void MonkeyShaderEvents::OnAnimationEvent(const AnimationEvent& event)
{
	CanvasGroup& body = GetComponentOrAdd<CanvasGroup>(*monkeyBody);
	const auto fade = [&](CancellationSource& running, std::function<void(float)> apply) {
		// Stops the last fade of this kind and leaves a fresh source for the new one, or both
		// would write the same value. Dissolve and colour have a source each, so they can overlap.
		std::exchange(running, {}).Cancel();
		Tween::Run(body, {.seconds = event.number, .ease = Ease::Linear}, std::move(apply), running.Token());
	};
	const auto dissolve = [&](float from, float to) {
		// Alpha is the reverse of the dissolve: from 0 to 1, a quarter of the way gives 0.75.
		fade(dissolving, [&body, from, to](float progress) { body.alpha = 1 - Lerp(from, to, progress); });
	};

	if (event.name == "LerpDissolveIn") {
		dissolve(dissolveStartValue, dissolveEndValue);
	} else if (event.name == "LerpDissolveOut") {
		dissolve(dissolveEndValue, dissolveStartValue);
	} else if (event.name == "LerpOutlineColour") {
		// Not the colour of a fade that is still on its way.
		if (!outlineColour)
			outlineColour = body.tint;
		// Jumps to the event colour and fades back to the remembered tint.
		fade(colouring, [&body, from = monkeyLerpOutlineColour, to = *outlineColour](float progress) {
			body.tint = Lerp(from, to, progress);
		});
	}
}
