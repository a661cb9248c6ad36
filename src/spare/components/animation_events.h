#pragma once

// More components that act on the events of their object's animator.

#include "engine/math/color.h"
#include "ingame_ui/animation/animation_events.h"

// "EnableObject" and "DisableObject" switch the object of that name: its own, or else the first below it.
class AnimationEventHandler : public AnimationEventReceiver {
protected:
	void OnAnimationEvent(const AnimationEvent& event) override;
};

// On each "StateEntered": holds a bool on for so many entries, and off for the next.
class AnimatorRepeat : public AnimationEventReceiver {
public:
	int repeatCount = 1;
	std::string booleanVariableName;

	FIELDS(repeatCount, booleanVariableName)

protected:
	void OnAnimationEvent(const AnimationEvent& event) override;

private:
	int repeatsRemaining = 0;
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
};
