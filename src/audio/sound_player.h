#pragma once

#include "audio/audio.h"
#include "audio/clip_cache.h"

// Keeps an entry from sounding again too soon: after a play it rests for its limitTimer and one more update. Entries with
// the same uniqueId rest together. Until the first update nothing is limited, for no rest would ever end.
class AudioLimiterManager {
public:
	// Whether the entry may play now; if so, its rest begins.
	bool Admit(const AudioData& entry);

	void Update();

private:
	bool limiterIsOn = false;

	// The updates that each resting entry has left, by uniqueId.
	std::map<int, int> audioLimiters;
};

// One sound slot, and what it remembers of the sound that was last put on it.
struct AudioObject {
	Ref<AudioSource> audioSource;
	Audio::AudioType audioType = Audio::AudioType::Fx;
	Audio::AudioId audioId = Audio::kNoAudioId;
	const AudioData* entry = nullptr;

	// The entry's own, or less for a repetition.
	float entryVolume = 1;
};

// Plays sounds and spoken lines on a fixed number of slots, which are children of its object. No sound is ever cut off to
// make room for another.
class SoundPlayer : public Component {
public:
	static constexpr int kFxLimit = 50;

	Task<> PlayAsync(const AudioData* entry, Vector3 position, Audio::AudioId audioId);

	Task<> Preload(std::vector<const AudioData*> entries);

	void Stop(Audio::AudioId audioId);
	void StopAll();

	AudioSource* SourceOf(Audio::AudioId audioId) const;
	bool IsSomebodySpeaking() const;

	// For the slots of that type, until each starts its next sound.
	void SetVolume(Audio::AudioType audioType, float volume);
	void SetMute(Audio::AudioType audioType, bool mute);

	AudioLimiterManager audioLimiterManager;

protected:
	void OnCreate() override;

private:
	Task<AudioClipPtr> GetFxClip(const AudioData& entry) { return fxCache.Get(entry, entry.trackNumber); }
	bool IsSounding(const AudioData& entry) const;
	void PlaySound(const AudioData& entry, AudioClipPtr clip, Vector3 position, Audio::AudioId audioId);

	std::vector<AudioObject> soundFXObjects;
	ClipCache fxCache;

	// The plays that wait for their clip, by ticket. Taking one out calls it off.
	std::map<uint64_t, Audio::AudioId> waitingPlays;
	uint64_t lastTicket = 0;
};
