/*
 * Passes requests for sound and music to two player components on one object that survives scene
 * changes. Init must come first, as it stores the list of entries and builds both players; without
 * them a request to play is dropped. Plays by name or number look up their entry and then meet in
 * Play, where chance decides whether they are heard. Volumes and mutes are kept in the audio
 * settings and also applied to the players.
 */
#include "audio/audio.h"

#include "audio/music_player.h"
#include "audio/sound_player.h"
#include "common/random/random.h"
#include "engine/core/global_state.h"

namespace {

// The players are null before Init, and again when the application has ended.
struct State {
	// Tells whether Init has run, not whether the players still exist: it stays true after
	// DestroyAudio.
	bool isInitialised = false;
	AudioDataList audioDataList;
	Ref<SoundPlayer> sounds;
	Ref<MusicPlayer> music;
} state;

// Puts everything back as it was before Init, so that Init can build the players again.
const GlobalState reset([] { state = {}; });

SceneObject& InitAudioObjects()
{
	SceneObject& root = SceneObject::Create("Audio");
	root.KeepAcrossScenes();
	// The sound player has to exist before the music player, which is given a reference to it.
	state.sounds = root.AddComponent<SoundPlayer>();
	state.music = SceneObject::Create("Music Slot", &root).AddComponent<MusicPlayer>();
	state.music->sounds = state.sounds;
	return root;
}

bool MayBeSpoken(const AudioData* line, std::optional<std::span<const CosmeticId>> activeCosmetics)
{
	// With a list of cosmetics the line is checked against that list, without one by its cosmetic
	// alone. A null line may not be spoken.
	return line &&
		(activeCosmetics ? line->IsPurchased(line->cosmeticId, *activeCosmetics) : line->IsPurchased(line->cosmeticId));
}

} // namespace

SceneObject* Audio::Init(AudioDataList audioDataList)
{
	// The flag is set and tested in one step. A second call leaves the first list in place and
	// builds nothing.
	if (std::exchange(state.isInitialised, true))
		return nullptr;
	state.audioDataList = std::move(audioDataList);

	// An opponent is muted for one sitting only.
	MuteOpponentEmotes(false);
	return &InitAudioObjects();
}

void Audio::PreloadSounds()
{
	if (state.sounds)
		state.sounds->Preload(state.audioDataList.soundData);
}

void Audio::DestroyAudio()
{
	// Destroys the sound player's object, which is the root, and so the music slot below it too.
	// Since isInitialised stays true, a later Init does not bring them back.
	if (state.sounds)
		state.sounds->Object().Destroy();
}

void Audio::Play(const AudioData& audioData, Vector3 position, AudioId audioId)
{
	// An entry with a playChance of 0.25 is heard about once in four calls. The number is drawn
	// before the player is tested, so the shared random sequence moves on even when there is no
	// sound player.
	if (GlobalRandom().NextFloat() <= audioData.playChance && state.sounds)
		state.sounds->PlayAsync(&audioData, position, audioId);
}

void Audio::Play(std::string_view audioName, Vector3 position, AudioId audioId)
{
	// An unknown name gives a null entry, which PlayFromAudioData ignores.
	PlayFromAudioData(state.audioDataList.GetSoundAudioDataFromName(audioName), position, audioId);
}

void Audio::Play(int uniqueId, Vector3 position, AudioId audioId)
{
	PlayFromAudioData(state.audioDataList.GetSoundAudioDataFromId(uniqueId), position, audioId);
}

void Audio::PlayFromAudioData(const AudioData* audioData, Vector3 position, AudioId audioId)
{
	if (audioData)
		Play(*audioData, position, audioId);
}

void Audio::PlayClick()
{
	Play("Click");
}

void Audio::PlaySelect()
{
	Play("Select");
}

int Audio::PlayFromAudioDataList(const VoiceLines& entries, Vector3 position, AudioId audioId, int useIndex,
	std::optional<std::span<const CosmeticId>> activeCosmetics)
{
	if (entries.empty())
		return -1;
	const int count = static_cast<int>(entries.size());
	int index = useIndex == kRandomLine ? GlobalRandom().Next(count) : useIndex;

	// The index may be that of another hero's line, whose list is longer.
	if (index < 0 || index >= count || !MayBeSpoken(entries[index], activeCosmetics))
		index = 0;
	// If the entry is null nothing is heard, but the index is still returned.
	PlayFromAudioData(entries[index], position, audioId);
	return index;
}

void Audio::StopSounds()
{
	if (state.sounds)
		state.sounds->StopAll();
}

void Audio::StopSound(AudioId audioId)
{
	// Plays without a mark share kNoAudioId, so stopping by it would hit sounds that have nothing
	// to do with the caller.
	if (state.sounds && audioId != kNoAudioId)
		state.sounds->Stop(audioId);
}

void Audio::StopSoundLoop(AudioId audioId)
{
	if (AudioSource* source = GetAudioSource(audioId); source && audioId != kNoAudioId)
		source->loop = false;
	StopSound(audioId);
}

AudioSource* Audio::GetAudioSource(AudioId audioId)
{
	return state.sounds ? state.sounds->SourceOf(audioId) : nullptr;
}

std::shared_ptr<AudioClip> Audio::GetAudioClip(AudioId audioId)
{
	const AudioSource* source = GetAudioSource(audioId);
	return source ? source->clip : nullptr;
}

void Audio::PlayMusic(const AudioData& musicData)
{
	if (state.music)
		state.music->Play(musicData);
}

void Audio::PlayMusic(std::string_view musicName)
{
	// An unknown name leaves the music as it is.
	if (const AudioData* musicData = state.audioDataList.GetMusicAudioDataFromName(musicName))
		PlayMusic(*musicData);
}

void Audio::PlayMusicFromPlaylist(std::vector<const AudioData*> musicPlaylist)
{
	if (state.music)
		state.music->PlayList(std::move(musicPlaylist));
}

void Audio::FadeMusic()
{
	if (state.music)
		state.music->FadeOut();
}

void Audio::StopMusic()
{
	if (state.music)
		state.music->Stop();
}

void Audio::SetSoundVolume(float vol, AudioType audioType)
{
	if (!state.sounds)
		return;
	// The setting for music is written by SetMusicVolume, so for that type only the sound player
	// is told.
	if (audioType != AudioType::Music)
		VolumeOf(audioType).Set(vol);
	state.sounds->SetVolume(audioType, vol);
}

void Audio::SetMusicVolume(float vol)
{
	if (!state.music)
		return;
	MusicVolume.Set(vol);
	state.music->ApplyVolume();
}

void Audio::MuteSound(bool mute)
{
	SoundMuted.Set(mute);
	MuteAllSounds(mute, AudioType::Fx);
	// Goes through the setter with the stored value, which leaves the setting unchanged but
	// applies it to the sound player.
	SetSoundVolume(SoundVolume.Get(), AudioType::Fx);
}

void Audio::MuteVoice(bool mute)
{
	VoiceMuted.Set(mute);
	MuteAllSounds(mute, AudioType::Voice);
	SetSoundVolume(VoiceVolume.Get(), AudioType::Voice);
}

void Audio::MuteMusic(bool mute)
{
	MusicMuted.Set(mute);
	if (state.music)
		state.music->SetMute(mute);
	SetMusicVolume(MusicVolume.Get());
}

void Audio::MuteOpponentEmotes(bool mute)
{
	// Changes the setting alone; sounds already playing are not touched.
	EmotesMuted.Set(mute);
}

void Audio::MuteAllSounds(bool mute, AudioType audioType)
{
	if (state.sounds)
		state.sounds->SetMute(audioType, mute);
}

void Audio::MuteMusicDuringAd(bool mute)
{
	// When an ad ends and mute is false, music that the player has muted stays silent because
	// MusicMuted is still true.
	if (state.music)
		state.music->SetMute(mute || MusicMuted.Get());
}

void Audio::UpdateAudioLimiter()
{
	if (state.sounds)
		state.sounds->audioLimiterManager.Update();
}

void Audio::ClearAudioLimiters()
{
	// A fresh manager replaces the old one, so limits that were still running are forgotten.
	if (state.sounds)
		state.sounds->audioLimiterManager = {};
}
