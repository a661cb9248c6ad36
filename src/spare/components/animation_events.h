#pragma once

// More components that act on the events of their object's animator.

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
