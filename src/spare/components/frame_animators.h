#pragma once

// Components that animate by swapping pictures.

#include "engine/graphics/image.h"

NAMED_ENUM(EndLoopBehaviour, uint8_t, Hide, StopOnLastFrame, ReturnToFirstFrame);

// An animator that is driven by numbered states.
class ICustomAnimator {
public:
	virtual ~ICustomAnimator() = default;
	virtual int CurrentAnimationState() const = 0;
	virtual void Play() = 0;
	virtual void Play(int state, bool forceInterrupt) = 0;
	virtual void Play(int state, int returnState, bool forceInterrupt) = 0;
	virtual void SetState(int state) = 0;
};

// A frame that lasts longer or shorter than the rest, in seconds.
struct FrameOverrideData {
	int frame = 0;
	float frameDuration = 0;

	FIELDS(frame, frameDuration)
};

// A flip-book on its object's image.
class CustomSpriteFrameAnimator : public Component {
public:
	void Play() { isPlaying = true; }
	void Stop() { isPlaying = false; }
	void GotoAndPlay(int frame);
	void GotoAndStop(int frame);
	void Reset() { GotoAndPlay(0); }

	int CurrentFrame() const { return currentFrame; }

	float fps = 12;
	std::vector<Sprite> frames;
	std::vector<FrameOverrideData> frameOverrides;
	bool isPlaying = true;
	bool loop = true;
	bool randomizeFrames = false;
	bool randomStartFrame = false;
	bool resetOnEnable = true;
	EndLoopBehaviour endLoopBehaviour = EndLoopBehaviour::Hide;

	FIELDS(fps, frames, frameOverrides, isPlaying, loop, randomizeFrames, randomStartFrame, resetOnEnable, endLoopBehaviour)

protected:
	void OnCreate() override;
	void OnEnable() override;
	void OnUpdate() override;

private:
	float FrameDuration() const;
	int LastFrame() const { return int(frames.size()) - 1; }
	int RandomFrame() const;
	void Show(int frame);
	void End();

	Ref<Image> image;
	int currentFrame = 0;
	float elapsed = 0;
};

// Shows a pair of closed eyes for a moment, every few seconds.
class EyesBlink : public Component {
public:
	Ref<Graphic> closedEyes;

	FIELDS(Optional(closedEyes))

protected:
	void OnCreate() override { EndBlink(); }
	void OnUpdate() override;

private:
	void EndBlink();

	// Both count from the start of the last blink.
	float secondsPassed = 0;
	float nextBlink = 0;
};
