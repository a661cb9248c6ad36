#pragma once

// What scenes and templates use to make sound.

#include "audio/audio.h"
#include "engine/ui/slider.h"

struct AnimationEvent;

// Belongs on the listener's object, which it keeps across scenes, and drives the repeat limiter. A second one destroys its
// object.
class AudioUpdater : public Component {
public:
	// Null when there is none.
	static AudioUpdater* GetAudioUpdater() { return instance; }

protected:
	void OnCreate() override;
	void OnUpdate() override { Audio::UpdateAudioLimiter(); }

private:
	static inline Ref<AudioUpdater> instance;
};

// Ties a slider that runs from 0 to 1 to one of the player's volumes. Saving is left to whoever closes the options.
class VolumeControl : public Component {
public:
	float GetVolume() const;
	void SetVolume(float value);

	Ref<Slider> slider;
	Audio::AudioType volumeControlType = Audio::AudioType::Fx;

	FIELDS(slider, volumeControlType)

protected:
	void OnCreate() override;
};

// Plays a sound for as long as its object is held, at the player's volume of the moment: on a volume slider it lets the
// player hear what they choose. Letting go stops every sound.
class PlaySoundOnDrag : public Component, public PressHandler, public DragHandler {
public:
	void OnPointerDown(const PointerEvent&) override { PlaySound(); }
	void OnDragBegin(const PointerEvent&) override { PlaySound(); }
	void OnDrag(const PointerEvent&) override { UpdateAudioSourceVolume(); }
	void OnPointerUp(const PointerEvent&) override { StopSound(); }
	void OnDragEnd(const PointerEvent&) override { StopSound(); }

	const AudioData* sound = nullptr;

	FIELDS(sound)

protected:
	// No release will come for a panel that closes under the pointer.
	void OnDisable() override { StopSound(); }

private:
	void PlaySound();
	void StopSound();
	void UpdateAudioSourceVolume() const;

	bool isPlaying = false;
	Audio::AudioId audioId = Audio::kNoAudioId;
};

// Answers two events of the Animator on its object: "PlaySound" plays the entry that its text names, and "PlaySoundNoInit"
// plays its own clip on its own source, which works before Audio::Init too.
class AnimationAudio : public Component {
public:
	void PlaySound(const AudioData* audioData) const { Audio::PlayFromAudioData(audioData); }
	void PlaySoundNoInit() const;

	Ref<AudioSource> audioSource;
	AudioClipReference clip;

	FIELDS(Optional(audioSource), clip)

protected:
	void OnCreate() override;

private:
	Task<> LoadClip();
	void OnAnimationEvent(const AnimationEvent& event) const;
};
