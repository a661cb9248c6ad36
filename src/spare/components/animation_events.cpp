/*
 * Acts on named animator events, switching an object on or off or counting state entries to drive
 * a bool.
 */
#include "spare/components/animation_events.h"

REGISTER_KINDS(AnimationEventHandler, AnimatorRepeat);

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

	// With a repeatCount of 2, successive entries set the bool on, on, off, then on again.
	repeatsRemaining = animator->GetBool(booleanVariableName) ? repeatsRemaining - 1 : repeatCount;
	animator->SetBool(booleanVariableName, repeatsRemaining > 0);
}
