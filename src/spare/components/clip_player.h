#pragma once

#include "engine/animation/channel.h"

// Plays the motions of one clip by itself, without an animator. Copies of a piece of scenery can each take a speed and a
// start of their own, so that they do not move in step.
class PlayableAnimatorSimple : public Component {
public:
	// Runs once, before the first update at the latest.
	void Init();

	// Goes back to the start, and plays if it was waiting to. Nothing happens before Init.
	void Reset();

	// In seconds into the clip, and as a share of its length.
	float Time() const { return time; }
	void SetTime(float seconds);
	void SetNormalizedTime(float share);

	Clip animationClip;
	float playbackSpeed = 1;
	bool randomizeSpeed = false;

	// The least and the most.
	Vector2 randomSpeedRange = {0.8f, 1.2f};
	bool randomStartTime = false;
	bool resetOnEnable = false;

	// Waits for the first Reset.
	bool dontPlayOnInit = false;

	FIELDS(animationClip, playbackSpeed, randomizeSpeed, randomSpeedRange, randomStartTime, resetOnEnable, dontPlayOnInit)

protected:
	void OnStart() override { Init(); }
	void OnEnable() override;
	void OnLateUpdate() override;

private:
	enum class State { Uninitialised, Waiting, Playing };

	void Advance(float seconds);

	std::vector<MotionChannel> channels;
	State state = State::Uninitialised;
	float time = 0;
};
