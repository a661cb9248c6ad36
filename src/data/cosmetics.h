#pragma once

#include "common/records/audio_data.h"
#include "data/catalogue.h"
#include "data/ids.h"

#include <span>

// Something that changes how a player's things look or sound. Its texts are under its id's name with
// ".Name" and ".Description".
struct CosmeticObject : DataAsset {
	CosmeticId cosmeticId = CosmeticId::UNDEFINED;
	SpriteReference smallIcon;
	SpriteReference largeIcon;

	// Says how to unlock it; formatted with lockedValue.
	std::string lockedKey;
	int lockedValue = 0;

	// Must be owned before use.
	bool purchased = false;

	// Not listed until it is owned or unlocked.
	bool hideFromPlayer = false;

	// The limited-time store item that offers it, and the ranked season that awards it.
	std::string limitedTimeKey;
	int seasonIndex = -1;
	bool gotoStore = false;

	FIELDS(cosmeticId, smallIcon, largeIcon, lockedKey, lockedValue, purchased, hideFromPlayer, limitedTimeKey, seasonIndex,
		gotoStore)
	void AfterRead(JsonReader& reader) override;
};

// The picture that stands for a player.
struct AvatarCosmeticObject : CosmeticObject {};

// The back of every card of a deck.
struct CardBackCosmeticObject : CosmeticObject {
	TextureReference cardBackTexture;

	FIELDS_WITH_BASE(CosmeticObject, cardBackTexture)
};

// A picture in two sizes that goes with a player's avatar.
struct SpriteCosmeticObject : CosmeticObject {
	SpriteReference spriteSmall;
	SpriteReference spriteLarge;

	FIELDS_WITH_BASE(CosmeticObject, spriteSmall, spriteLarge)
};

struct PortraitCosmeticObject : SpriteCosmeticObject {};
struct OverlayCosmeticObject : SpriteCosmeticObject {};

// A title shown with the player's name.
struct NameCosmeticObject : CosmeticObject {
	std::string titleLocs;

	FIELDS_WITH_BASE(CosmeticObject, titleLocs)
};

// A cosmetic that may be meant for one hero only.
struct HeroCosmeticObject : CosmeticObject {
	HeroId heroSpecific = HeroId::None;

	FIELDS_WITH_BASE(CosmeticObject, heroSpecific)
};

// What the hero stands on.
struct PlatformCosmeticObject : HeroCosmeticObject {
	TemplateReference heroPlatform;

	FIELDS_WITH_BASE(HeroCosmeticObject, heroPlatform)
};

// A companion beside the hero.
struct PetCosmeticObject : HeroCosmeticObject {
	TemplateReference petTemplate;

	FIELDS_WITH_BASE(HeroCosmeticObject, petTemplate)
};

// Another voice for a hero.
struct VoicePackCosmeticObject : HeroCosmeticObject {
	VoiceLines voiceLines;

	FIELDS_WITH_BASE(HeroCosmeticObject, voiceLines)
};

// Another picture for a hero's card.
struct HeroCardCosmeticObject : HeroCosmeticObject {};

// The lines that one hero speaks for an emote.
struct HeroVoiceLine {
	// Null when there is no such line.
	const AudioData* GetAudioData(int index) const;

	VoiceLines audioData;
	HeroId hero = HeroId::None;

	FIELDS(audioData, hero)
};

// Something that a player can have their hero say in a match.
struct EmoteCosmeticObject : CosmeticObject {
	std::vector<HeroVoiceLine> voiceLines;
	const AudioData* emoteSound = nullptr;
	TemplateReference emote;

	// In milliseconds.
	int emoteDuration = 1000;

	FIELDS_WITH_BASE(CosmeticObject, voiceLines, emoteSound, emote, emoteDuration)
};

// Look-ups give null when no cosmetic has the id, or the one that has it is of another kind.
struct AllCosmeticData {
	template <class Kind>
	const Kind* Get(CosmeticId id) const
	{
		return dynamic_cast<const Kind*>(allCosmetics.Find(id));
	}

	// The first of that kind among what somebody wears.
	template <class Kind>
	const Kind* First(std::span<const CosmeticId> worn) const
	{
		for (const CosmeticId id : worn) {
			if (const Kind* cosmetic = Get<Kind>(id))
				return cosmetic;
		}
		return nullptr;
	}

	const CosmeticObject* GetCosmeticFromId(CosmeticId id) const { return allCosmetics.Find(id); }
	const AvatarCosmeticObject* GetAvatarFromId(CosmeticId id) const { return Get<AvatarCosmeticObject>(id); }
	const CardBackCosmeticObject* GetCardBackFromId(CosmeticId id) const { return Get<CardBackCosmeticObject>(id); }
	const PortraitCosmeticObject* GetPortraitFromId(CosmeticId id) const { return Get<PortraitCosmeticObject>(id); }
	const OverlayCosmeticObject* GetOverlayFromId(CosmeticId id) const { return Get<OverlayCosmeticObject>(id); }
	const NameCosmeticObject* GetNameFromId(CosmeticId id) const { return Get<NameCosmeticObject>(id); }
	const PlatformCosmeticObject* GetPlatformFromId(CosmeticId id) const { return Get<PlatformCosmeticObject>(id); }
	const PetCosmeticObject* GetPetFromId(CosmeticId id) const { return Get<PetCosmeticObject>(id); }
	const EmoteCosmeticObject* GetEmoteFromId(CosmeticId id) const { return Get<EmoteCosmeticObject>(id); }
	const VoicePackCosmeticObject* GetVoicePackFromId(CosmeticId id) const { return Get<VoicePackCosmeticObject>(id); }
	const HeroCardCosmeticObject* GetHeroCardFromId(CosmeticId id) const { return Get<HeroCardCosmeticObject>(id); }

	Catalogue<CosmeticObject, CosmeticId> allCosmetics;
};
