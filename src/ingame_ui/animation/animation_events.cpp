#include "ingame_ui/animation/animation_events.h"

REGISTER_KINDS(AnimationEventHandler, AnimationEventListener, EmoteAnimationListener);

void AnimationEventReceiver::OnCreate()
{
	animator = Object().FindBelow<Animator>(Search::IncludeInactive);
	if (animator)
		Listen(animator->onEvent, &AnimationEventReceiver::OnAnimationEvent);
}

void AnimationEventHandler::OnAnimationEvent(const AnimationEvent& event)
{
	if (event.name != "EnableObject" && event.name != "DisableObject")
		return;
	if (SceneObject* object = Object().name == event.text ? &Object() : Object().FindDescendant(event.text))
		object->SetActive(event.name == "EnableObject");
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
