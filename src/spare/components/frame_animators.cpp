/*
 * Swaps sprites on an image at a timed pace, and blinks a pair of eyes at random intervals. The
 * flip-book adds up time in OnUpdate and steps through Show, which keeps the frame in range. End
 * settles the picture when a run without looping is over.
 */
#include "spare/components/frame_animators.h"

#include "common/random/random.h"

REGISTER_KINDS(CustomSpriteFrameAnimator, EyesBlink);

namespace {

constexpr float kShortestFrame = 0.001f;

constexpr float kBlinkSeconds = 0.1f;
constexpr float kShortestBlinkInterval = 100.f / 60;
constexpr float kLongestBlinkInterval = 300.f / 60;

} // namespace

void CustomSpriteFrameAnimator::OnCreate()
{
	image = Object().GetComponent<Image>();
	if (!image || frames.empty())
		SetEnabled(false);
	else if (randomStartFrame)
		Show(RandomFrame());
}

void CustomSpriteFrameAnimator::OnEnable()
{
	if (resetOnEnable)
		Reset();
}

void CustomSpriteFrameAnimator::GotoAndPlay(int frame)
{
	GotoAndStop(frame);
	Play();
}

void CustomSpriteFrameAnimator::GotoAndStop(int frame)
{
	Show(frame);
	elapsed = 0;
	Stop();
}

void CustomSpriteFrameAnimator::OnUpdate()
{
	if (!isPlaying)
		return;
	elapsed += Clock::DeltaTime();
	// One long update can pass several frames, and the duration is read afresh because overrides
	// depend on the current frame.
	while (elapsed > FrameDuration()) {
		elapsed -= FrameDuration();
		if (randomizeFrames)
			currentFrame = RandomFrame();
		if (!loop && currentFrame == LastFrame())
			return End();
		Show(currentFrame < LastFrame() ? currentFrame + 1 : 0);
	}
}

float CustomSpriteFrameAnimator::FrameDuration() const
{
	float duration = 1 / fps;
	for (const FrameOverrideData& entry : frameOverrides) {
		if (entry.frame == currentFrame)
			duration = entry.frameDuration;
	}
	// The floor makes each pass of the loop in OnUpdate use up some time, even for an override of
	// 0.
	return std::max(duration, kShortestFrame);
}

int CustomSpriteFrameAnimator::RandomFrame() const
{
	return GlobalRandom().Next(LastFrame());
}

void CustomSpriteFrameAnimator::Show(int frame)
{
	if (!image || frames.empty())
		return;
	currentFrame = std::clamp(frame, 0, LastFrame());
	image->sprite = frames[currentFrame];
	image->SetEnabled(true);
}

void CustomSpriteFrameAnimator::End()
{
	// Show enables the image, so hiding it has to come afterwards.
	GotoAndStop(endLoopBehaviour == EndLoopBehaviour::StopOnLastFrame ? LastFrame() : 0);

	// An image without a sprite would show a box.
	if (endLoopBehaviour == EndLoopBehaviour::Hide)
		image->SetEnabled(false);
}

void EyesBlink::OnUpdate()
{
	if (!closedEyes)
		return;
	secondsPassed += Clock::DeltaTime();
	if (closedEyes->IsEnabled()) {
		if (secondsPassed >= kBlinkSeconds)
			EndBlink();
	} else if (secondsPassed >= nextBlink) {
		// The count restarts as the eyes close, not as they open, so the next interval includes
		// the closed time.
		secondsPassed = 0;
		closedEyes->SetEnabled(true);
	}
}

void EyesBlink::EndBlink()
{
	if (closedEyes)
		closedEyes->SetEnabled(false);
	nextBlink = GlobalRandom().Range(kShortestBlinkInterval, kLongestBlinkInterval);
}
