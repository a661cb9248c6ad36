#pragma once

// How the things of a match are shown. Texts are localisation keys.

#include "data/cosmetics.h"
#include "data/effects.h"
#include "engine/math/color.h"
#include "engine/math/curve.h"

struct CardData;

// The active cosmetics of the side that owns what is shown.
using CosmeticIds = std::span<const CosmeticId>;

// The base of the art records that events can name by id.
struct ArtData : Numbered<int64_t> {
	// Of several cosmetics that apply, the one written first wins.
	using SerializableCosmeticTemplates = OrderedMap<const CosmeticObject*, TemplateReference>;
	using SerializableCosmeticMaterials = OrderedMap<const CosmeticObject*, MaterialReference>;
	using SerializableEffectReplacement = OrderedMap<const EffectData*, const EffectData*>;
};

// The face of a card. Its kinds add how the unit or the power looks in play.
struct CardArtData : ArtData {
	std::string TitleKey() const { return cardlocsKey + ".Name"; }
	std::string DescriptionKey() const { return cardlocsKey + ".Description"; }

	const TemplateReference& GetCosmeticTemplate(CosmeticIds cosmeticIds = {}) const;
	const TemplateReference& GetCosmeticOverlay(CosmeticIds cosmeticIds = {}) const;
	const MaterialReference& GetCosmeticMaterial(CosmeticIds cosmeticIds = {}) const;

	// That of the first card back among the ids, else the default one.
	static TextureReference GetCosmeticCardBackTexture(CosmeticIds cosmeticIds = {});

	std::string cardlocsKey;
	SpriteReference cardIcon;
	SpriteReference cardMiniBackground;
	TemplateReference cardTemplate;
	SerializableCosmeticTemplates cosmeticCardTemplates;
	TemplateReference overlayTemplate;
	SerializableCosmeticTemplates cosmeticOverlayTemplates;
	MaterialReference cardMaterial;
	SerializableCosmeticMaterials cosmeticCardMaterials;
	const AudioCardData* cardAudioData = nullptr;

	FIELDS_WITH_BASE(ArtData, cardlocsKey, cardIcon, cardMiniBackground, cardTemplate, cosmeticCardTemplates, overlayTemplate,
		cosmeticOverlayTemplates, cardMaterial, cosmeticCardMaterials, cardAudioData)
};

struct EmptyArtData : CardArtData {};

struct MonkeyArtData : CardArtData {
	// Its own effects and the one that every monkey needs.
	std::vector<const EffectData*> Effects() const;

	// All monkeys may share one template: it shows the figure.
	TemplateReference monkeyTemplate;
	SpriteReference figure;
	const AnimationObject* replaceAnimationKey = nullptr;
	float expireTime = 0.5f;
	std::vector<const EffectData*> effects;

	FIELDS_WITH_BASE(CardArtData, monkeyTemplate, figure, replaceAnimationKey, expireTime, effects)
};

struct PlimpArtData : CardArtData {
	// Its own effects and those that every Plimp needs.
	std::vector<const EffectData*> Effects() const;

	TemplateReference plimpTemplate;
	SpriteReference figure;
	const EffectData* expiredEffect = nullptr;
	const EffectData* poppedEffect = nullptr;
	float expireTime = 0.5f;

	// From travel time to progress.
	Curve travelSpeedCurve = Curve::Linear();
	std::vector<const EffectData*> effects;

	FIELDS_WITH_BASE(CardArtData, plimpTemplate, figure, expiredEffect, poppedEffect, expireTime, travelSpeedCurve, effects)
};

struct PowerArtData : CardArtData {
	const AnimationObject* playCardAnim = nullptr;
	const AnimationObject* playCardAnimValid = nullptr;
	const AnimationObject* playCardAnimInvalid = nullptr;

	FIELDS_WITH_BASE(CardArtData, playCardAnim, playCardAnimValid, playCardAnimInvalid)
};

// A hero's pictures, texts and effects, and those of its three abilities.
struct HeroArtData : ArtData {
	// The id of the effect that this hero shows in place of that one, which usually is the same.
	int64_t GetEffectOverride(int64_t effectId) const;

	std::string heroName;
	std::string heroDescription;
	SpriteReference heroPortrait;
	SpriteReference heroLargePortrait;
	SpriteReference heroBanner;
	SpriteReference heroBackground;
	SpriteReference heroClassIcon;
	SpriteReference heroAltCard;
	TemplateReference heroCardTemplate;
	TemplateReference heroAltCardTemplate;
	TemplateReference heroTemplate;
	SpriteReference figure;
	TemplateReference plimptoniumBarTemplate;

	TemplateReference firstAbilityTemplate, secondAbilityTemplate, thirdAbilityTemplate;
	SpriteReference firstAbilityBackground, secondAbilityBackground, thirdAbilityBackground;
	SpriteReference firstAbilityIcon, secondAbilityIcon, thirdAbilityIcon;
	std::string firstAbilityTitle, secondAbilityTitle, thirdAbilityTitle;
	std::string firstAbilityDescription, secondAbilityDescription, thirdAbilityDescription;

	const EffectData* damageEffect = nullptr;
	const EffectData* healEffect = nullptr;
	AnimationControllerReference bodyCosmeticController;
	AnimationControllerReference faceCosmeticController;
	const EffectData* plimptoniumGainEffect = nullptr;
	std::array<const EffectData*, 3> heroAbilityEffect = {};
	std::vector<const EffectData*> effects;
	const AudioHeroData* heroAudioData = nullptr;
	SerializableEffectReplacement effectOverrides;

	FIELDS_WITH_BASE(ArtData, heroName, heroDescription, heroPortrait, heroLargePortrait, heroBanner, heroBackground,
		heroClassIcon, heroAltCard, heroCardTemplate, heroAltCardTemplate, heroTemplate, figure, plimptoniumBarTemplate,
		firstAbilityTemplate, firstAbilityBackground, firstAbilityIcon, firstAbilityTitle, firstAbilityDescription,
		secondAbilityTemplate, secondAbilityBackground, secondAbilityIcon, secondAbilityTitle, secondAbilityDescription,
		thirdAbilityTemplate, thirdAbilityBackground, thirdAbilityIcon, thirdAbilityTitle, thirdAbilityDescription, damageEffect,
		healEffect, bodyCosmeticController, faceCosmeticController, plimptoniumGainEffect, heroAbilityEffect, effects,
		heroAudioData, effectOverrides)
};

// The lists have one picture for each stage of the boss.
struct BossArtData : HeroArtData {
	std::vector<SpriteReference> stagePortrait;
	std::vector<SpriteReference> stageLargePortrait;
	std::vector<SpriteReference> stageIcon;
	SpriteReference bossButtonIcon;

	FIELDS_WITH_BASE(HeroArtData, stagePortrait, stageLargePortrait, stageIcon, bossButtonIcon)
};

// A map's texts and icons, and the scene that a match on it loads.
struct MapArtData : ArtData {
	std::string mapName;
	std::string mapDescription;
	std::string sceneName;
	SpriteReference mapIcon;
	SpriteReference mapIconSmall;

	FIELDS_WITH_BASE(ArtData, mapName, mapDescription, sceneName, mapIcon, mapIconSmall)
};

// How a match effect is listed to the players.
struct MatchEffectArtData : ArtData {
	std::string effectTitle;
	std::string effectDescription;

	// Keys of the texts that fill the description's numbered places.
	std::vector<std::string> effectDescriptionExtras;
	SpriteReference effectCardIcon;
	SpriteReference smallImage;
	SpriteReference flippedIcon;

	FIELDS_WITH_BASE(ArtData, effectTitle, effectDescription, effectDescriptionExtras, effectCardIcon, smallImage, flippedIcon)
};

struct PhaseEffectArtData : MatchEffectArtData {
	SpriteReference effectIcon;

	FIELDS_WITH_BASE(MatchEffectArtData, effectIcon)
};

// How a consumable looks on the belt and while it is used.
struct ConsumableArtData : ArtData {
	std::string consumableTitle;
	std::string consumableDescription;
	std::vector<std::string> consumableDescriptionExtras;
	SpriteReference consumableIcon;
	TemplateReference consumableTemplate;
	const AudioConsumableData* consumableAudioData = nullptr;
	const AnimationObject* playConsumableAnim = nullptr;
	const AnimationObject* playConsumableAnimValid = nullptr;
	const AnimationObject* playConsumableAnimInvalid = nullptr;

	FIELDS_WITH_BASE(ArtData, consumableTitle, consumableDescription, consumableDescriptionExtras, consumableIcon,
		consumableTemplate, consumableAudioData, playConsumableAnim, playConsumableAnimValid, playConsumableAnimInvalid)
};

struct TrapArtData : ArtData {
	// The title is under this key with ".Name".
	std::string trapLocsKey;
	TemplateReference trapTemplate;
	SpriteReference figure;
	const AnimationObject* replaceAnimationKey = nullptr;
	float expireTime = 0.5f;

	FIELDS_WITH_BASE(ArtData, trapLocsKey, trapTemplate, figure, replaceAnimationKey, expireTime)
};

struct BlockerArtData : ArtData {
	TemplateReference blockerTemplate;
	SpriteReference figure;

	FIELDS_WITH_BASE(ArtData, blockerTemplate, figure)
};

// What flies from an attacker to its target.
struct ProjectileArtData : ArtData {
	const TemplateReference& GetCosmeticTemplate(CosmeticIds cosmeticIds = {}) const;

	TemplateReference projectileTemplate;
	SerializableCosmeticTemplates cosmeticProjectileTemplates;

	// The marker points that it leaves from and flies to.
	std::string projectileEjectMarker;
	std::string projectileTargetMarker;

	// In seconds.
	float projectileTravelTime = 0;
	float projectileDelayTime = 0;

	FIELDS_WITH_BASE(ArtData, projectileTemplate, cosmeticProjectileTemplates, projectileEjectMarker, projectileTargetMarker,
		projectileTravelTime, projectileDelayTime)
};

// How a round of the storm is announced.
struct StormArtData : ArtData {
	std::string stormDescription;

	// The card that is shown for the storm.
	const CardData* stormCardData = nullptr;
	std::vector<const CosmeticObject*> stormCosmetics;

	// Listed in the source file, where a card is a complete type.
	FieldView Fields() const override;
};

// The progress display of a victory condition.
struct VictoryConditionArtData : ArtData {
	std::string title;

	// The variables that are shown as progress and goal.
	const VariableNameObject* currentValue = nullptr;
	const VariableNameObject* targetValue = nullptr;

	FIELDS_WITH_BASE(ArtData, title, currentValue, targetValue)
};

struct QuestArtData : ArtData {
	SpriteReference questIcon;

	FIELDS_WITH_BASE(ArtData, questIcon)
};

// Every art record, and the pictures that all cards share.
struct AllArtData : DataAsset {
	const ArtData* GetArtDataWithId(int64_t id) const { return allArtData.Find(id); }

	Catalogue<ArtData> allArtData;

	SpriteReference activeGoldSprite;
	SpriteReference usedGoldSprite;
	Color activeGoldColour;
	SpriteReference activePlimptoniumSprite;
	SpriteReference usedPlimptoniumSprite;
	Color activePlimptoniumColour;
	SpriteReference classicCardSetIcon;
	SpriteReference ironveilCardSetIcon;
	SpriteReference shadeveilCardSetIcon;

	FIELDS(activeGoldSprite, usedGoldSprite, activeGoldColour, activePlimptoniumSprite, usedPlimptoniumSprite,
		activePlimptoniumColour, classicCardSetIcon, ironveilCardSetIcon, shadeveilCardSetIcon)
};
