#pragma once

#include "audio/audio_settings.h"
#include "common/records/audio_data.h"
#include "engine/sound/audio_source.h"

// The game's sound and music: fifty slots for sounds and spoken lines, and one for music.
//
// Nothing here fails or waits. A play is dropped without a word when its entry is unknown, its clip cannot be loaded or all
// slots are busy. Before Init, only the settings work.
namespace Audio {

// A caller's own mark on a play, by which it finds or stops that sound later. It has nothing to do with an entry's uniqueId.
using AudioId = uint32_t;
constexpr AudioId kNoAudioId = 0;

constexpr int kRandomLine = -1;

// Builds the slots and returns their root, which outlives every scene. Null from the second call on.
SceneObject* Init(AudioDataList audioDataList);

// Readies the sound effects in the background, one after another. Whatever else is played is decoded in that frame.
void PreloadSounds();

// Silence for the rest of the process.
void DestroyAudio();

// Sounds. One at the origin is plain stereo; any other is heard from where it is.

void Play(const AudioData& audioData, Vector3 position = {}, AudioId audioId = kNoAudioId);
void Play(std::string_view audioName, Vector3 position = {}, AudioId audioId = kNoAudioId);
void Play(int uniqueId, Vector3 position = {}, AudioId audioId = kNoAudioId);

// The entry may be null.
void PlayFromAudioData(const AudioData* audioData, Vector3 position = {}, AudioId audioId = kNoAudioId);

void PlayClick();
void PlaySelect();

// Plays the line at the index if its voice pack is among the active cosmetics or, without such a list, belongs to the
// signed-in player; otherwise the standard line. Returns the index played, or -1 for an empty list.
int PlayFromAudioDataList(const VoiceLines& entries, Vector3 position = {}, AudioId audioId = kNoAudioId,
	int useIndex = kRandomLine, std::optional<std::span<const CosmeticId>> activeCosmetics = std::nullopt);

// These also call off plays whose clip is still loading.
void StopSounds();
void StopSound(AudioId audioId);
void StopSoundLoop(AudioId audioId);

// Of the first slot that was last given this id, whether it still plays or not. Null when there is none.
AudioSource* GetAudioSource(AudioId audioId);
std::shared_ptr<AudioClip> GetAudioClip(AudioId audioId);

// Music. To change it, fade first: a request is dropped while music plays, and waits while it fades.

void PlayMusic(const AudioData& musicData);
void PlayMusic(std::string_view musicName);

// Goes round the list until FadeMusic, beginning at the position where the last list was left.
void PlayMusicFromPlaylist(std::vector<const AudioData*> musicPlaylist);

// Ends all music that was asked for so far; what can be heard fades out over one second of scaled time.
void FadeMusic();
void StopMusic();

// Each changes a setting and what is playing. A mute also brings what is playing to the volume of its setting.

void SetSoundVolume(float vol, AudioType audioType);
void SetMusicVolume(float vol);
void MuteSound(bool mute);
void MuteVoice(bool mute);
void MuteMusic(bool mute);
void MuteOpponentEmotes(bool mute);

// These leave the settings alone. The second cannot unmute music that the player has muted.
void MuteAllSounds(bool mute, AudioType audioType);
void MuteMusicDuringAd(bool mute);

// An entry's limitTimer counts these calls, and holds only from the first of them. AudioUpdater makes one in every frame.
void UpdateAudioLimiter();
void ClearAudioLimiters();

} // namespace Audio
