#pragma once

#include "engine/animation/controller.h"
#include "engine/scene/scene_object.h"

// One property of one object, and the motions that an animator is playing on it.
class MotionChannel {
public:
	// Takes the property's present value as its rest. Without a target nothing shows.
	MotionChannel(const Motion& sample, SceneObject* target);

	bool Carries(const Motion& motion) const;

	// Drops what is playing, and plays the clip's motions for this channel. Skipping spares those that would only
	// travel to their value.
	void Play(const Clip& clip, bool skip);
	void PlayBackToRest(float seconds);
	void Advance(float seconds);

	// Shows a motion at a fraction of its way.
	void Scrub(const Motion& motion, float fraction);
	void Rest() { Show(rest); }

private:
	struct Playing {
		Motion motion;
		float elapsed;
	};

	MotionValue Read() const;
	void Show(const MotionValue& value);

	std::string targetName;
	MotionProperty property;
	Ref<SceneObject> target;
	Vector3 restPosition;
	Quaternion restRotation;
	Vector3 restScale;
	MotionValue rest;
	MotionValue current;

	// Where the last motion that goes one way ends. Those that come back start from here, or they would drift.
	MotionValue settled;
	std::vector<Playing> playing;
};
