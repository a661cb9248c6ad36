/*
 * Runs background music as a small state machine that OnUpdate advances. A request goes from Play
 * through an asynchronous load to StartAt, or waits in the fader until the current piece is
 * silent. Playlists run as a separate task that calls Play and FadeCurrentTrack in turn, and a
 * cancelled token ends it. Levels from the player, the entry, the fade and spoken lines meet in
 * ApplyVolume, so whatever alters one of them has to call it.
 */
#include "audio/music_player.h"

#include "audio/audio_settings.h"
#include "common/basics/task_extensions.h"
#include "engine/sound/sound_device.h"

#include <utility>

namespace {

// Music stays in the background even at the player's full volume.
constexpr float kGlobalMusicModifier = 0.3f;

constexpr float kPresenceBehindVoices = 0.5f;

// From nothing to the full level, or back.
constexpr float kPresenceSeconds = 0.8f;

// How long a playlist stays with a clip before it fades it out. However short the clip, it stays for the length of a fade.
TimeSpan TimeUntilFade(const AudioClip& clip)
{
	// A clip of 10 s gives 8999 ms. One of 1.5 s would give 499 ms and is raised to 1001 ms.
	constexpr TimeSpan kFadeLead = 1001ms;
	const std::chrono::milliseconds length(static_cast<int64_t>(clip.length * 1000));
	return std::max<TimeSpan>(length - kFadeLead, kFadeLead);
}

} // namespace

void MusicPlayer::OnCreate()
{
	musicSource = Object().AddComponent<AudioSource>();
	SetMute(Audio::MusicMuted.Get());
}

void MusicPlayer::OnDestroy()
{
	EndPlayList();
	if (loading)
		loading->Cancel();
}

void MusicPlayer::OnUpdate()
{
	// The device was opened anew.
	if (musicSource->IsPlaying() && Mixer::Opening() > opening)
		StartAt(Position());
	const float wanted = sounds && sounds->IsSomebodySpeaking() ? kPresenceBehindVoices : 1;
	const float step = Clock::DeltaTime() / kPresenceSeconds;
	// Clamping moves presence towards the wanted level by at most one step, without overshooting.
	// A frame of 0.04 s gives a step of 0.05, so 1 falls to 0.95.
	if (const float before = std::exchange(presence, std::clamp(wanted, presence - step, presence + step)); presence != before)
		ApplyVolume();
	if (!IsFading())
		return;
	musicFader->currentTime += Clock::DeltaTime();
	ApplyVolume();
	if (musicFader->Level() > 0)
		return;

	// The next piece is read before reset destroys the fader. Fader and source must both be done
	// with before Play, which would otherwise queue the piece or drop it.
	const AudioData* nextTrack = musicFader->nextTrack;
	musicFader.reset();
	Stop();
	if (nextTrack)
		Play(*nextTrack);
}

void MusicPlayer::Play(const AudioData& track)
{
	if (IsFading())
		musicFader->QueueNextTrack(track);
	else if (!loading && !musicSource->IsPlaying())
		PlayMusicAsync(&track);
}

Task<> MusicPlayer::PlayMusicAsync(const AudioData* track)
{
	const CancellationToken token = loading.emplace().Token();
	const AudioClipPtr clip = co_await GetMusicClip(*track);
	// After a cancellation, loading may already belong to a newer request, so it must not be reset
	// here.
	if (token.IsCancellationRequested())
		co_return;
	loading.reset();

	playing = track;
	entryVolume = track->volume;
	musicSource->clip = clip;
	musicSource->loop = track->looping;
	StartAt(isInPlaylist ? 0 : leftAt[track]);
}

void MusicPlayer::StartAt(float position)
{
	presence = position > 0 ? 0 : 1;
	ApplyVolume();
	musicSource->Play();
	if (position > 0)
		Mixer::SkipMusicTo(position);
	// The start time is set back by the position: entering at 30 s when the clock shows 100 gives
	// 70, and Position counts on from 30.
	startTime = Clock::RealTime() - position;
	opening = Mixer::Opening();
}

float MusicPlayer::Position() const
{
	const float length = musicSource->clip ? musicSource->clip->length : 0;
	return length > 0 ? float(std::fmod(Clock::RealTime() - startTime, length)) : 0;
}

void MusicPlayer::PlayList(std::vector<const AudioData*> playlist)
{
	EndPlayList();
	std::erase(playlist, nullptr);
	if (playlist.empty())
		return;
	isInPlaylist = true;
	if (currentInGameTrackIndex >= playlist.size())
		currentInGameTrackIndex = 0;
	TaskExtensions::RunAsync(ProcessPlayList(std::move(playlist), playListCanceller.Token()), TaskExceptionHandling::Ignore);
}

Task<> MusicPlayer::ProcessPlayList(std::vector<const AudioData*> playlist, CancellationToken token)
{
	while (true) {
		const AudioData& track = *playlist[currentInGameTrackIndex];
		Play(track);
		const AudioClipPtr clip = co_await GetMusicClip(track);
		if (clip)
			co_await Delay(TimeUntilFade(*clip), token);
		token.ThrowIfCancellationRequested();

		// While this fade runs, the Play of the next round queues its track in the fader, and
		// OnUpdate starts it.
		FadeCurrentTrack();
		if (!clip)
			co_return;
		currentInGameTrackIndex = (currentInGameTrackIndex + 1) % playlist.size();
	}
}

void MusicPlayer::EndPlayList()
{
	std::exchange(playListCanceller, {}).Cancel();
	isInPlaylist = false;
}

void MusicPlayer::FadeOut()
{
	EndPlayList();
	FadeCurrentTrack();
}

void MusicPlayer::FadeCurrentTrack()
{
	if (IsFading())
		musicFader->nextTrack = nullptr;
	else if (musicSource->IsPlaying())
		musicFader = MusicFader();
	else
		Stop();
}

void MusicPlayer::Stop()
{
	if (loading)
		std::exchange(loading, std::nullopt)->Cancel();
	if (playing && musicSource->IsPlaying())
		leftAt[playing] = Position();
	musicSource->Stop();
}

void MusicPlayer::SetMute(bool mute)
{
	if (std::exchange(musicSource->mute, mute) && !mute)
		presence = 0;
	ApplyVolume();
}

void MusicPlayer::ApplyVolume()
{
	musicSource->volume =
		kGlobalMusicModifier * Audio::MusicVolume.Get() * entryVolume * (musicFader ? musicFader->Level() : 1) * presence;
}
