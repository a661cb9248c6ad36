/*
 * Registers the audio records, splits a store's sounds into music and the rest, and searches
 * either list by name or number. It also tells whether a voice line's pack is held, going by a
 * given list of cosmetics or by a callback that the game sets.
 */
#include "common/records/audio_data.h"

#include "engine/content/data_store.h"
#include "engine/core/global_state.h"

#include <algorithm>

REGISTER_KINDS(AudioData, AudioCardData, AudioHeroData, AudioConsumableData, AudioMapData);

namespace {

const GlobalState reset([] { AudioData::playerOwnsCosmetic = nullptr; });

const AudioData* FirstWith(const std::vector<const AudioData*>& entries, auto member, const auto& value)
{
	const auto found = std::ranges::find(entries, value, member);
	return found == entries.end() ? nullptr : *found;
}

} // namespace

bool AudioData::IsPurchased(CosmeticId soundPackId, std::span<const CosmeticId> activeCosmetics) const
{
	return IsCosmetic(cosmeticId) && soundPackId == cosmeticId && std::ranges::count(activeCosmetics, cosmeticId) > 0;
}

bool AudioData::IsPurchased(CosmeticId soundPackId) const
{
	// An unset callback counts as not owned, and it is asked only once the line is known to belong
	// to the requested pack.
	return IsCosmetic(cosmeticId) && soundPackId == cosmeticId && playerOwnsCosmetic && playerOwnsCosmetic(cosmeticId);
}

AudioDataList AudioDataList::Of(const DataStore& store)
{
	AudioDataList list;
	// Fx and Voice entries share soundData. The store's order is kept, so it decides which of two
	// equal names is found.
	for (const AudioData* entry : store.All<AudioData>())
		(entry->audioType == Audio::AudioType::Music ? list.musicData : list.soundData).push_back(entry);
	return list;
}

const AudioData* AudioDataList::GetSoundAudioDataFromName(std::string_view audioName) const
{
	return FirstWith(soundData, &AudioData::name, audioName);
}

const AudioData* AudioDataList::GetMusicAudioDataFromName(std::string_view audioName) const
{
	return FirstWith(musicData, &AudioData::name, audioName);
}

const AudioData* AudioDataList::GetSoundAudioDataFromId(int uniqueId) const
{
	return FirstWith(soundData, &AudioData::uniqueId, uniqueId);
}

const AudioData* AudioDataList::GetMusicAudioDataFromId(int musicId) const
{
	return FirstWith(musicData, &AudioData::uniqueId, musicId);
}
