#pragma once

// Components that act on the events of their object's animator: {"event": "EmoteCompleted"}.

#include "engine/animation/animator.h"

// Their base.
class AnimationEventReceiver : public Component {
protected:
	virtual void OnAnimationEvent(const AnimationEvent& event) = 0;
	void OnCreate() override;

	Ref<Animator> animator;
};

// Passes "OnEventTrigger" on to code.
class AnimationEventListener : public AnimationEventReceiver {
public:
	Event<> OnTrigger;

protected:
	void OnAnimationEvent(const AnimationEvent& event) override;
};

// Passes an emote's "EmoteCompleted" on to its bubble.
class EmoteAnimationListener : public AnimationEventReceiver {
public:
	void EmoteCompleted() { emoteCompleted(*this); }

	Event<EmoteAnimationListener&> emoteCompleted;

protected:
	void OnAnimationEvent(const AnimationEvent& event) override;
};
