#pragma once

#include "audio/clip_cache.h"
#include "audio/sound_player.h"
#include "engine/sound/audio_source.h"

// One fade to silence, and the piece that waits for its end.
struct MusicFader {
	static constexpr float kFadeDuration = 1;

	// From 1 down to 0.
	float Level() const { return 1 - Clamp01(currentTime / kFadeDuration); }

	// The first piece that is asked for wins.
	void QueueNextTrack(const AudioData& track) { nextTrack = nextTrack ? nextTrack : &track; }

	float currentTime = 0;
	const AudioData* nextTrack = nullptr;
};

// Plays one piece of music at a time on a source of its own, and goes round playlists. A piece counts as playing from the
// moment that it is asked for, so the outcome of a series of requests does not depend on how long clips take to load.
class MusicPlayer : public Component {
public:
	// Dropped while another piece plays. During a fade, the first request waits for its end. Outside a playlist, a piece goes on
	// from where it was last left.
	void Play(const AudioData& track);
	void PlayList(std::vector<const AudioData*> playlist);

	// Also ends the playlist. A fade that is under way keeps its pace, but forgets the piece that waited for it.
	void FadeOut();
	void Stop();

	// Follows a change of the player's music volume.
	void ApplyVolume();
	void SetMute(bool mute);

	// Whose spoken lines the music steps back for.
	Ref<SoundPlayer> sounds;

protected:
	void OnCreate() override;
	void OnUpdate() override;
	void OnDestroy() override;

private:
	bool IsFading() const { return musicFader.has_value(); }
	Task<AudioClipPtr> GetMusicClip(const AudioData& track) { return musicCache.Get(track, ClipCache::kRandomTrack); }
	Task<> PlayMusicAsync(const AudioData* track);
	Task<> ProcessPlayList(std::vector<const AudioData*> playlist, CancellationToken token);
	void FadeCurrentTrack();
	void EndPlayList();

	// In seconds since the piece began; a loop goes on counting from its start.
	float Position() const;
	void StartAt(float position);

	Ref<AudioSource> musicSource;
	ClipCache musicCache;
	const AudioData* playing = nullptr;
	double startTime = 0;
	float entryVolume = 1;
	std::map<const AudioData*, float> leftAt;

	// Lower while somebody speaks, and at first for a piece that is entered in its midst. From 0 to 1.
	float presence = 1;

	// Of the sound device, when the piece was started.
	int opening = 0;

	// Set while a piece waits for its clip.
	std::optional<CancellationSource> loading;
	std::optional<MusicFader> musicFader;

	CancellationSource playListCanceller;
	bool isInPlaylist = false;

	// Kept from one playlist to the next, so that successive matches go on through the tracks.
	size_t currentInGameTrackIndex = 0;
};
