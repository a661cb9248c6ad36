#pragma once

#include "common/records/audio_data.h"

#include <optional>

// One of the player's choices about sound. It is read from the preferences when it is first asked for, and goes back to
// them only with Audio::SaveAudioPrefs. T is float or bool.
template <class T>
class AudioSetting {
public:
	constexpr AudioSetting(const char* key, T usual) : key(key), usual(usual) {}

	T Get();

	// Changes nothing that is playing; the operations of audio.h do both.
	void Set(T newValue);

	void WriteToPreferences();
	void Forget() { value.reset(); }

private:
	const char* key;
	T usual;
	std::optional<T> value;
};

namespace Audio {

// From 0 to 1.
extern AudioSetting<float> SoundVolume;
extern AudioSetting<float> VoiceVolume;
extern AudioSetting<float> MusicVolume;

extern AudioSetting<bool> SoundMuted;
extern AudioSetting<bool> VoiceMuted;
extern AudioSetting<bool> MusicMuted;

// Only kept here: whoever plays an opponent's emote has to ask.
extern AudioSetting<bool> EmotesMuted;

AudioSetting<float>& VolumeOf(AudioType audioType);
AudioSetting<bool>& MuteOf(AudioType audioType);

// Writes all settings, if one has changed since the last time.
void SaveAudioPrefs();

} // namespace Audio
