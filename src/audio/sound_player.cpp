/*
 * Plays effects and spoken lines on a fixed pool of slots made in OnCreate. PlayAsync registers a
 * ticket, waits for the clip, asks the limiter and then hands the sound to a free slot. Stopping
 * works on both stages: it removes waiting tickets and stops sources that already play. Slots
 * remember the type and volume of their last sound, which lets later volume and mute changes reach
 * the right ones.
 */
#include "audio/sound_player.h"

#include "engine/sound/mixer.h"

#include <algorithm>

namespace {

constexpr float kOriginRadius = 1e-5f;

// A quarter of a placed sound stays plain stereo, so that it is heard from any distance.
constexpr float kSpatialBlend = 0.75f;
constexpr float kMinDistance = 1;
constexpr float kMaxDistance = 5;

// An effect that comes again before it has died away, as when a whole row is stunned, would drown the rest.
constexpr float kRepeatedVolume = 0.6f;

void Place(AudioSource& source, Vector3 position)
{
	// A sound at the origin counts as not placed and plays as plain stereo.
	source.spatialBlend = position.Length() < kOriginRadius ? 0 : kSpatialBlend;
	source.minDistance = kMinDistance;
	source.maxDistance = kMaxDistance;
	source.Object().SetWorldPosition(position);
}

void ProcessAndPlayAudioObject(AudioObject& slot, const AudioData& entry, AudioClipPtr clip, Vector3 position)
{
	slot.audioType = entry.audioType;

	AudioSource& source = *slot.audioSource;
	source.clip = std::move(clip);
	source.loop = entry.looping;
	Place(source, position);

	// The music settings belong to the music slot alone.
	if (entry.audioType != Audio::AudioType::Music) {
		// entryVolume has to be set before this, as PlaySound does; SetVolume multiplies by it
		// again when the player's volume changes.
		source.volume = slot.entryVolume * Audio::VolumeOf(entry.audioType).Get();
		source.mute = Audio::MuteOf(entry.audioType).Get();
	}
	source.Play(entry.delay);
}

} // namespace

bool AudioLimiterManager::Admit(const AudioData& entry)
{
	// try_emplace adds nothing for an id that is still resting, and so reports false without
	// making its rest longer.
	return !limiterIsOn || audioLimiters.try_emplace(entry.uniqueId, entry.limitTimer).second;
}

void AudioLimiterManager::Update()
{
	limiterIsOn = true;
	// Erasing comes before counting down, so an entry at 0 rests until the next update. A
	// limitTimer of 2 goes to 1, then 0, and is erased at the third update.
	std::erase_if(audioLimiters, [](const auto& rest) { return rest.second < 1; });
	for (auto& [id, framesLeft] : audioLimiters)
		--framesLeft;
}

void SoundPlayer::OnCreate()
{
	for (int i = 1; i <= kFxLimit; ++i) {
		SceneObject& slot = SceneObject::Create("Sound Slot " + std::to_string(i), &Object());
		soundFXObjects.push_back({.audioSource = slot.AddComponent<AudioSource>()});
	}
}

Task<> SoundPlayer::PlayAsync(const AudioData* entry, Vector3 position, Audio::AudioId audioId)
{
	// Tickets tell plays apart that share an audio id.
	const uint64_t ticket = ++lastTicket;
	waitingPlays[ticket] = audioId;
	const AudioClipPtr clip = co_await GetFxClip(*entry);
	// The ticket is gone if Stop or StopAll took it out during the load.
	const bool stillWanted = waitingPlays.erase(ticket) > 0 && Exists();
	// Admit stands last because it starts the rest: a play that was called off or has no clip must
	// not hold back the next one.
	if (stillWanted && clip && audioLimiterManager.Admit(*entry))
		PlaySound(*entry, clip, position, audioId);
}

Task<> SoundPlayer::Preload(std::vector<const AudioData*> entries)
{
	// There are hundreds of spoken lines, of which a match needs a handful.
	std::erase_if(entries, [](const AudioData* entry) { return entry->audioType == Audio::AudioType::Voice; });
	for (const AudioData* entry : entries) {
		for (int track = 0; track < std::ssize(entry->audioClips) && Exists() && Mixer::IsOpen(); ++track) {
			if (const AudioClipPtr clip = co_await fxCache.Get(*entry, track))
				co_await Voice::DecodeAhead(clip);
		}
	}
}

bool SoundPlayer::IsSounding(const AudioData& entry) const
{
	return std::ranges::any_of(
		soundFXObjects, [&entry](const AudioObject& slot) { return slot.entry == &entry && slot.audioSource->IsPlaying(); });
}

void SoundPlayer::PlaySound(const AudioData& entry, AudioClipPtr clip, Vector3 position, Audio::AudioId audioId)
{
	const auto slot =
		std::ranges::find_if(soundFXObjects, [](const AudioObject& each) { return !each.audioSource->IsPlaying(); });
	if (slot == soundFXObjects.end())
		return;
	// Asked before this sound starts, or it would find itself. An entry at 0.5 that is already
	// sounding plays again at 0.3.
	const bool isRepeated = entry.audioType == Audio::AudioType::Fx && IsSounding(entry);
	slot->entryVolume = entry.volume * (isRepeated ? kRepeatedVolume : 1);
	slot->entry = &entry;
	slot->audioId = audioId;
	ProcessAndPlayAudioObject(*slot, entry, std::move(clip), position);
}

void SoundPlayer::Stop(Audio::AudioId audioId)
{
	std::erase_if(waitingPlays, [audioId](const auto& play) { return play.second == audioId; });
	if (AudioSource* source = SourceOf(audioId))
		source->Stop();
}

void SoundPlayer::StopAll()
{
	waitingPlays.clear();
	for (const AudioObject& slot : soundFXObjects)
		slot.audioSource->Stop();
}

AudioSource* SoundPlayer::SourceOf(Audio::AudioId audioId) const
{
	const auto slot = std::ranges::find(soundFXObjects, audioId, &AudioObject::audioId);
	return slot == soundFXObjects.end() ? nullptr : slot->audioSource.Get();
}

bool SoundPlayer::IsSomebodySpeaking() const
{
	return std::ranges::any_of(soundFXObjects, [](const AudioObject& slot) {
		// A line that plays but is heard at no volume does not lower the music.
		return slot.audioType == Audio::AudioType::Voice && slot.audioSource->IsPlaying() &&
			slot.audioSource->HeardLevel().volume > 0;
	});
}

void SoundPlayer::SetVolume(Audio::AudioType audioType, float volume)
{
	for (const AudioObject& slot : soundFXObjects) {
		if (slot.audioType == audioType)
			slot.audioSource->volume = slot.entryVolume * volume;
	}
}

void SoundPlayer::SetMute(Audio::AudioType audioType, bool mute)
{
	for (const AudioObject& slot : soundFXObjects) {
		if (slot.audioType == audioType)
			slot.audioSource->mute = mute;
	}
}
