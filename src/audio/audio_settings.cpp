/*
 * Keeps the player's volumes and mutes in memory and carries them to and from the preferences. A
 * first Get reads the stored value or its default, Set changes the copy in memory and marks the
 * settings as changed, and SaveAudioPrefs writes the whole group. The dirty flag is shared by the
 * settings, so one change causes all seven to be written.
 */
#include "audio/audio_settings.h"

#include "engine/core/global_state.h"
#include "engine/system/preferences.h"

namespace {

constexpr const char* kPlayerPrefSoundVolume = "Sound Volume";
constexpr const char* kPlayerPrefVoiceVolume = "Voice Volume";
constexpr const char* kPlayerPrefMusicVolume = "Music Volume";
constexpr const char* kPlayerPrefSoundMuted = "Sound Muted";
constexpr const char* kPlayerPrefVoiceMuted = "Voice Muted";
constexpr const char* kPlayerPrefMusicMuted = "Music Muted";
constexpr const char* kPlayerPrefEmoteMuted = "Emote Muted";

constexpr float kDefaultVolume = 0.5f;

bool audioSettingsDirty = false;

void ForEachSetting(auto visit)
{
	for (auto* volume : {&Audio::SoundVolume, &Audio::VoiceVolume, &Audio::MusicVolume})
		visit(*volume);
	for (auto* mute : {&Audio::SoundMuted, &Audio::VoiceMuted, &Audio::MusicMuted, &Audio::EmotesMuted})
		visit(*mute);
}

// Forgotten values are read from the preferences again at the next Get, so changes that were not
// saved are lost.
const GlobalState reset([] {
	audioSettingsDirty = false;
	ForEachSetting([](auto& setting) { setting.Forget(); });
});

} // namespace

template <class T>
T AudioSetting<T>::Get()
{
	if (value)
		return *value;
	// Preferences hold a bool as an int, where 1 is true and any other number is false.
	if constexpr (std::is_same_v<T, bool>)
		return value.emplace(Preferences::GetInt(key, usual) == 1);
	else
		return value.emplace(Preferences::GetFloat(key, usual));
}

template <class T>
void AudioSetting<T>::Set(T newValue)
{
	// Get has to come before the assignment, or the new value would be compared with itself. Going
	// from 0.5 to 0.7 and back still leaves the flag set.
	audioSettingsDirty |= newValue != Get();
	value = newValue;
}

template <class T>
void AudioSetting<T>::WriteToPreferences()
{
	if constexpr (std::is_same_v<T, bool>)
		Preferences::SetInt(key, Get());
	else
		Preferences::SetFloat(key, Get());
}

template class AudioSetting<float>;
template class AudioSetting<bool>;

constinit AudioSetting<float> Audio::SoundVolume(kPlayerPrefSoundVolume, kDefaultVolume);
constinit AudioSetting<float> Audio::VoiceVolume(kPlayerPrefVoiceVolume, kDefaultVolume);
constinit AudioSetting<float> Audio::MusicVolume(kPlayerPrefMusicVolume, kDefaultVolume);
constinit AudioSetting<bool> Audio::SoundMuted(kPlayerPrefSoundMuted, false);
constinit AudioSetting<bool> Audio::VoiceMuted(kPlayerPrefVoiceMuted, false);
constinit AudioSetting<bool> Audio::MusicMuted(kPlayerPrefMusicMuted, false);
constinit AudioSetting<bool> Audio::EmotesMuted(kPlayerPrefEmoteMuted, false);

AudioSetting<float>& Audio::VolumeOf(AudioType audioType)
{
	return audioType == AudioType::Fx ? SoundVolume : audioType == AudioType::Voice ? VoiceVolume : MusicVolume;
}

AudioSetting<bool>& Audio::MuteOf(AudioType audioType)
{
	return audioType == AudioType::Fx ? SoundMuted : audioType == AudioType::Voice ? VoiceMuted : MusicMuted;
}

void Audio::SaveAudioPrefs()
{
	if (!audioSettingsDirty)
		return;
	ForEachSetting([](auto& setting) { setting.WriteToPreferences(); });
	// If Save returns false the flag stays set, and the next call tries again.
	audioSettingsDirty = !Preferences::Save();
}
