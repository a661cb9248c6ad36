#include "engine/sound/audio_source.h"

#include "engine/core/clock.h"
#include "engine/core/global_state.h"

REGISTER_KINDS(AudioSource, AudioListener);

namespace {

std::vector<const AudioListener*> listeners;
const GlobalState reset([] { listeners.clear(); });

// Where a point of the world lies for the listener.
Vector3 AsHeard(Vector3 point)
{
	if (listeners.empty())
		return point;
	const SceneObject& ear = listeners.back()->Object();
	return ear.WorldRotation().Inverse() * (point - ear.WorldPosition());
}

} // namespace

void AudioSource::Play(float delay)
{
	Stop();
	if (!clip || !IsRunning())
		return;
	playing = clip;
	startTime = Clock::RealTime() + std::max(delay, 0.f);
	endTime = startTime + clip->length;
	voiceIsDue = true;
	StartVoiceWhenDue();
}

void AudioSource::Stop()
{
	playing.reset();
	voice.reset();
}

bool AudioSource::IsPlaying() const
{
	return playing && (loop || Clock::RealTime() < endTime);
}

Voice::Level AudioSource::HeardLevel() const
{
	if (mute || spatialBlend <= 0)
		return {mute ? 0 : volume};
	const Vector3 heard = AsHeard(Object().WorldPosition());
	const float share = 1 - InverseLerp(minDistance, maxDistance, heard.Length());
	const float gain = Lerp(1.f, share, spatialBlend);

	// Only the share that depends on the position comes from a direction.
	return {volume * gain, gain > 0 ? heard.Normalized().x * Clamp01(spatialBlend) * share / gain : 0};
}

void AudioSource::OnLateUpdate()
{
	if (!playing)
		return;

	if (Clock::RealTime() >= endTime && loop && playing->length > 0) {
		endTime += playing->length * (1 + std::floor((Clock::RealTime() - endTime) / playing->length));
		voiceIsDue |= voice && !voice->loops;
	}
	StartVoiceWhenDue();
	if (voice)
		voice->SetLevel(HeardLevel());

	// The device runs a little behind the clock, so a voice that ends by itself is left to do so.
	if (!IsPlaying()) {
		playing.reset();
		if (voice && voice->loops)
			voice.reset();
	}
}

void AudioSource::StartVoiceWhenDue()
{
	if (!voiceIsDue || Clock::RealTime() < startTime)
		return;
	voiceIsDue = false;
	voice.reset();
	voice = Voice::Start(playing, loop, HeardLevel());
}

void AudioListener::OnEnable()
{
	listeners.push_back(this);
}

void AudioListener::OnDisable()
{
	std::erase(listeners, this);
}
