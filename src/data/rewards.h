#pragma once

// What a player earns: currencies, medals, feats and the trappings of a ranked season.

#include "common/records/asset_references.h"
#include "common/records/numbered.h"
#include "data/catalogue.h"

struct CurrencyObject;

// The price of one currency in another.
struct CraftingCost {
	const CurrencyObject* currency = nullptr;
	int cost = 0;

	FIELDS(currency, cost)
};

// Its name is its key in the wallet.
struct CurrencyObject : DataAsset {
	int id = -1;
	SpriteReference icon;
	std::string title;
	std::string description;
	std::vector<CraftingCost> craftingCost;
	SpriteReference smallGroupIcon;
	SpriteReference mediumGroupIcon;
	SpriteReference largeGroupIcon;

	FIELDS(Required(id), icon, title, description, craftingCost, smallGroupIcon, mediumGroupIcon, largeGroupIcon)
};

// An award for a placing, shown on the player's profile.
struct MedalData : Numbered<int32_t> {
	// The prefix and, when there is one, the suffix, each formatted with its value.
	std::string GetMedalName() const;

	SpriteReference medalIcon;
	SpriteReference largeMedalIcon;
	std::string locsPrefix;
	std::string locsSuffix;
	int prefixValue = 0;
	int suffixValue = 0;

	FIELDS_WITH_BASE(Numbered, medalIcon, largeMedalIcon, locsPrefix, locsSuffix, prefixValue, suffixValue)
};

// How a feat is listed.
struct FeatArtData : Numbered<int32_t> {
	NESTED_ENUM(FeatCategories, int32_t, Adventures, Progression, Hero, Crafting, Gameplay);

	std::string featName;
	std::string featDescription;
	FeatCategories featCategory = FeatCategories::Adventures;
	SpriteReference featIcon;

	FIELDS_WITH_BASE(Numbered, featName, featDescription, featCategory, featIcon)
};

// A lasting goal that a player can reach once.
struct FeatData : Numbered<int32_t> {
	const FeatArtData* artData = nullptr;

	FIELDS_WITH_BASE(Numbered, artData)
};

// Named "Season01" and so on.
struct RankedSeasonArtData : DataAsset {
	// Empty for a tier that the season has no picture for.
	SpriteReference GetIconForTier(int tier) const;
	SpriteReference GetBannerForTier(int tier) const;

	std::vector<SpriteReference> tierIcons;
	std::vector<SpriteReference> tierBanners;
	SpriteReference seasonBackground;
	SpriteReference seasonButton;

	FIELDS(tierIcons, tierBanners, seasonBackground, seasonButton)
};

// Pictures of the rewards that have no record of their own.
struct RewardArtData : DataAsset {
	// The common card's picture for an unknown type.
	const SpriteReference& GetRandomRewardImage(std::string_view type) const;

	SpriteReference noAdsImage;
	SpriteReference deckSlotImage;
	SpriteReference premadeDeckPyrelImage;
	SpriteReference randomCommonCardImage;
	SpriteReference randomUncommonCardImage;
	SpriteReference randomRareCardImage;
	SpriteReference randomSuperRareCardImage;

	FIELDS(noAdsImage, deckSlotImage, premadeDeckPyrelImage, randomCommonCardImage, randomUncommonCardImage, randomRareCardImage,
		randomSuperRareCardImage)
};

struct AllCurrencyData {
	const CurrencyObject* GetCurrencyFromName(std::string_view name) const { return allCurrencies.Find(name); }
	const CurrencyObject* GetDuziviRudid() const { return GetCurrencyFromName("DuziviRudid"); }
	const CurrencyObject* GetUniversalToken() const { return GetCurrencyFromName("UniversalToken"); }

	// Asks the installed data, and logs a miss.
	static const CurrencyObject* GetCurrencyWithName(std::string_view name);

	Catalogue<CurrencyObject> allCurrencies;
};

struct AllMedalData {
	// Throws MissingRecord, where TryGetMedal gives null.
	const MedalData* GetMedalFromID(int id) const { return allMedals.Require(id, "medal"); }
	const MedalData* TryGetMedal(int id) const { return allMedals.Find(id); }

	// Asks the installed data, and logs a miss unless the name is empty.
	static const MedalData* GetMedalWithName(std::string_view name);

	Catalogue<MedalData> allMedals;
};

struct AllFeatData {
	const FeatData* GetDataWithId(int id) const { return allFeatData.Find(id); }
	const FeatData* GetDataWithName(std::string_view name) const { return allFeatData.Find(name); }

	Catalogue<FeatData> allFeatData;
};

struct AllRankedSeasonArtData {
	// Null when the season has no art.
	const RankedSeasonArtData* GetRankedSeasonArtDataWithName(int seasonNumber) const;

	std::vector<const RankedSeasonArtData*> allRankedSeasonArtData;
};
