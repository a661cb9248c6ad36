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

// Fades a monkey's body on its animator's events "LerpDissolveIn", "LerpDissolveOut" and "LerpOutlineColour", each over
// the event's number of seconds. A dissolved body is clear, and the outline's colour is its tint.
class MonkeyShaderEvents : public AnimationEventReceiver {
public:
	Ref<SceneObject> monkeyBody;
	float dissolveStartValue = 0;
	float dissolveEndValue = 1;
	Color monkeyLerpOutlineColour = Color::kWhite;

	FIELDS(monkeyBody, dissolveStartValue, dissolveEndValue, monkeyLerpOutlineColour)

protected:
	void OnAnimationEvent(const AnimationEvent& event) override;

private:
	CancellationSource dissolving;
	CancellationSource colouring;
	std::optional<Color> outlineColour;
};
