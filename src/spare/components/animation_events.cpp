#include "spare/components/animation_events.h"

#include "engine/animation/tween.h"
#include "engine/ui/canvas_group.h"

REGISTER_KINDS(AnimationEventHandler, AnimatorRepeat, MonkeyShaderEvents);

void AnimationEventHandler::OnAnimationEvent(const AnimationEvent& event)
{
	if (event.name != "EnableObject" && event.name != "DisableObject")
		return;
	if (SceneObject* object = Object().name == event.text ? &Object() : Object().FindDescendant(event.text))
		object->SetActive(event.name == "EnableObject");
}

void AnimatorRepeat::OnAnimationEvent(const AnimationEvent& event)
{
	if (event.name != "StateEntered")
		return;

	repeatsRemaining = animator->GetBool(booleanVariableName) ? repeatsRemaining - 1 : repeatCount;
	animator->SetBool(booleanVariableName, repeatsRemaining > 0);
}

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
