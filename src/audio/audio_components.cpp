/*
 * Links scene objects and the user interface to the Audio functions. Pointer, slider and animator
 * events arrive as callbacks, which turn into calls that play sounds, stop them or change the
 * player's volumes. One component is shared across scenes, while the others work for their own
 * object.
 */
#include "audio/audio_components.h"

#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "engine/animation/animator.h"
#include "engine/ui/slider.h"

#include <utility>

REGISTER_KINDS(AudioUpdater, VolumeControl, PlaySoundOnDrag, AnimationAudio);

void AudioUpdater::OnCreate()
{
	if (instance) {
		Object().Destroy();
		return;
	}
	instance = this;
	Object().KeepAcrossScenes();
}

void VolumeControl::OnCreate()
{
	// Set before listening and without a notification, so that showing the stored volume does not
	// count as a change by the player.
	slider->SetValueWithoutNotify(GetVolume());
	Listen(slider->onValueChanged, &VolumeControl::SetVolume);
}

float VolumeControl::GetVolume() const
{
	return Audio::VolumeOf(volumeControlType).Get();
}

void VolumeControl::SetVolume(float value)
{
	if (volumeControlType == Audio::AudioType::Music)
		Audio::SetMusicVolume(value);
	else
		Audio::SetSoundVolume(value, volumeControlType);
}

void PlaySoundOnDrag::PlaySound()
{
	// A press and the drag that follows both come here; the exchange lets the second one pass
	// without a new sound. With no sound, isPlaying stays false, so letting go stops nothing.
	if (!sound || std::exchange(isPlaying, true))
		return;
	// The frame number serves as an id, by which the drag finds the source again.
	audioId = static_cast<Audio::AudioId>(Clock::FrameCount());
	Audio::Play(*sound, {}, audioId);
}

void PlaySoundOnDrag::StopSound()
{
	if (std::exchange(isPlaying, false))
		Audio::StopSounds();
}

void PlaySoundOnDrag::UpdateAudioSourceVolume() const
{
	if (AudioSource* source = Audio::GetAudioSource(audioId); source && isPlaying)
		source->volume = (sound->audioType == Audio::AudioType::Voice ? Audio::VoiceVolume : Audio::SoundVolume).Get();
}

void AnimationAudio::OnCreate()
{
	if (Animator* animator = Object().GetComponent<Animator>())
		Listen(animator->onEvent, &AnimationAudio::OnAnimationEvent);
	if (clip.RuntimeKeyIsValid())
		TaskExtensions::RunAsync(LoadClip());
}

Task<> AnimationAudio::LoadClip()
{
	const AudioClipPtr loaded = co_await ResourceLoader::LoadAsync(clip);
	if (audioSource)
		audioSource->clip = loaded;
}

void AnimationAudio::OnAnimationEvent(const AnimationEvent& event) const
{
	if (event.name == "PlaySound")
		Audio::Play(event.text);
	else if (event.name == "PlaySoundNoInit")
		PlaySoundNoInit();
}

void AnimationAudio::PlaySoundNoInit() const
{
	if (!audioSource)
		return;
	audioSource->mute = Audio::SoundMuted.Get();
	audioSource->volume = Audio::SoundVolume.Get();
	audioSource->Play();
}
