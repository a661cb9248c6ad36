#include "ingame_ui/animation/animation_events.h"

REGISTER_KINDS(AnimationEventListener, EmoteAnimationListener);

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
