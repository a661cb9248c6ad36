#pragma once

#include "common/records/asset_references.h"
#include "common/records/cosmetic_id.h"
#include "common/records/numbered.h"

#include <functional>
#include <span>

class DataStore;

namespace Audio {

// Which of the player's volumes applies.
NAMED_ENUM(AudioType, int32_t, Fx, Voice, Music);

} // namespace Audio

// One sound, spoken line or piece of music.
struct AudioData : Numbered<int32_t> {
	// Whether this is a line of that voice pack, and the pack is among the active cosmetics.
	bool IsPurchased(CosmeticId soundPackId, std::span<const CosmeticId> activeCosmetics) const;

	// Whether this is a line of that voice pack, and the signed-in player owns the pack.
	bool IsPurchased(CosmeticId soundPackId) const;

	// Set by the game. It answers for whoever is signed in.
	static inline std::function<bool(CosmeticId)> playerOwnsCosmetic;

	Audio::AudioType audioType = Audio::AudioType::Fx;
	std::vector<AudioClipReference> audioClips;
	float volume = 1;
	bool looping = false;

	// In seconds.
	float delay = 0;

	// The clip to play; negative picks one at random each time.
	int trackNumber = -1;

	// Frames after a play during which it does not play again.
	int limitTimer = 0;

	// The voice pack that the line belongs to.
	CosmeticId cosmeticId = CosmeticId::NoCosmetic;

	// Milliseconds more to wait before a hero's reply.
	int replyInterruptTimer = 100;
	float playChance = 1;

	FIELDS_WITH_BASE(Numbered, audioType, audioClips, volume, looping, delay, trackNumber, limitTimer, cosmeticId,
		replyInterruptTimer, playChance)
};

// The standard line first, then those of voice packs.
using VoiceLines = std::vector<const AudioData*>;

// Everything that can be played by name or id. Look-ups give the first match, or null.
struct AudioDataList {
	// All sounds of the store, with the music set apart.
	static AudioDataList Of(const DataStore& store);

	const AudioData* GetSoundAudioDataFromName(std::string_view audioName) const;
	const AudioData* GetMusicAudioDataFromName(std::string_view audioName) const;
	const AudioData* GetSoundAudioDataFromId(int uniqueId) const;
	const AudioData* GetMusicAudioDataFromId(int musicId) const;

	std::vector<const AudioData*> soundData;
	std::vector<const AudioData*> musicData;
};

// The sounds of a card and its unit. Each may be null.
struct AudioCardData : DataAsset {
	const AudioData* selectCardData = nullptr;
	const AudioData* playCardData = nullptr;
	const AudioData* effectCardData = nullptr;
	const AudioData* destroyCardData = nullptr;
	const AudioData* damageCardData = nullptr;
	const AudioData* damageArmourData = nullptr;
	const AudioData* stunnedCardData = nullptr;
	const AudioData* burningCardData = nullptr;
	const AudioData* frozenCardData = nullptr;
	const AudioData* healCardData = nullptr;
	const AudioData* loadAmmoCardData = nullptr;
	const AudioData* attackCardData = nullptr;

	FIELDS(selectCardData, playCardData, effectCardData, destroyCardData, damageCardData, damageArmourData, stunnedCardData,
		burningCardData, frozenCardData, healCardData, loadAmmoCardData, attackCardData)
};

// The sounds and lines of a hero. The mirror lines are for meeting the same hero.
struct AudioHeroData : DataAsset {
	const AudioData* heroDamagedData = nullptr;
	const AudioData* heroDeathData = nullptr;
	const AudioData* heroShieldDamagedData = nullptr;
	const AudioData* heroShieldDestroyedData = nullptr;
	const AudioData* heroImmuneDamagedData = nullptr;
	const AudioData* heroHealedData = nullptr;
	VoiceLines heroVoiceGreetData;
	VoiceLines heroVoiceMirrorGreetData;
	VoiceLines heroVoiceMirrorResponseData;
	const AudioData* heroVoiceDamagedData = nullptr;
	VoiceLines heroVoiceAbility1Data;
	VoiceLines heroVoiceAbility2Data;
	VoiceLines heroVoiceAbility3Data;
	VoiceLines heroVoiceDefeatedData;
	VoiceLines heroVoiceVictoryData;
	VoiceLines heroVoiceHeroCardData;
	VoiceLines heroVoicePositiveData;
	VoiceLines heroVoiceNegativeData;
	VoiceLines heroVoiceSelectData;

	FIELDS(heroDamagedData, heroDeathData, heroShieldDamagedData, heroShieldDestroyedData, heroImmuneDamagedData, heroHealedData,
		heroVoiceGreetData, heroVoiceMirrorGreetData, heroVoiceMirrorResponseData, heroVoiceDamagedData, heroVoiceAbility1Data,
		heroVoiceAbility2Data, heroVoiceAbility3Data, heroVoiceDefeatedData, heroVoiceVictoryData, heroVoiceHeroCardData,
		heroVoicePositiveData, heroVoiceNegativeData, heroVoiceSelectData)
};

// The sounds of a consumable.
struct AudioConsumableData : DataAsset {
	const AudioData* selectConsumableData = nullptr;
	const AudioData* useConsumableData = nullptr;
	const AudioData* effectConsumableData = nullptr;

	FIELDS(selectConsumableData, useConsumableData, effectConsumableData)
};

// The music of a map.
struct AudioMapData : DataAsset {
	std::vector<const AudioData*> musicPlaylist;

	FIELDS(musicPlaylist)
};
