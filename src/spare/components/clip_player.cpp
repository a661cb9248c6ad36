/*
 * Plays one clip on channels of its own. Init builds them and picks the speed and start, SetTime
 * rewinds them, and OnLateUpdate moves them on while the state is Playing.
 */
#include "spare/components/clip_player.h"

#include "common/random/random.h"

REGISTER_KINDS(PlayableAnimatorSimple);

void PlayableAnimatorSimple::Init()
{
	if (state != State::Uninitialised)
		return;

	for (const Motion& motion : animationClip) {
		const auto carries = [&](const MotionChannel& channel) { return channel.Carries(motion); };
		// Motions that an existing channel carries share it, and an empty target means this
		// object.
		if (!motion.IsEvent() && std::ranges::none_of(channels, carries))
			channels.emplace_back(motion, motion.target.empty() ? &Object() : Object().FindDescendant(motion.target));
	}
	if (randomizeSpeed)
		playbackSpeed = GlobalRandom().Range(randomSpeedRange.x, randomSpeedRange.y);
	state = dontPlayOnInit ? State::Waiting : State::Playing;
	SetNormalizedTime(randomStartTime ? GlobalRandom().Range(0.f, 1.f) : 0);
}

void PlayableAnimatorSimple::Reset()
{
	// Before Init there are no channels to rewind.
	if (state == State::Uninitialised)
		return;

	state = State::Playing;
	SetTime(0);
}

void PlayableAnimatorSimple::SetTime(float seconds)
{
	for (MotionChannel& channel : channels) {
		// This also makes it forget where the earlier run has settled.
		channel.PlayBackToRest(0);
		channel.Advance(0);
		channel.Play(animationClip, false);
	}
	time = 0;
	Advance(seconds);
}

void PlayableAnimatorSimple::SetNormalizedTime(float share)
{
	// The length is the latest end of a motion: a delay of 1 and a time of 2 end at 3, so a share
	// of 0.5 seeks to 1.5.
	float length = 0;
	for (const Motion& motion : animationClip)
		length = std::max(length, motion.delay + motion.time);
	SetTime(length * share);
}

void PlayableAnimatorSimple::OnEnable()
{
	if (resetOnEnable)
		Reset();
}

void PlayableAnimatorSimple::OnLateUpdate()
{
	if (state == State::Playing)
		Advance(playbackSpeed * Clock::DeltaTime());
}

void PlayableAnimatorSimple::Advance(float seconds)
{
	time += seconds;
	for (MotionChannel& channel : channels)
		channel.Advance(seconds);
}
