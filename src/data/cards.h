#pragma once

#include "data/art.h"
#include "data/card_enums.h"
#include "data/trigger_object_data.h"

class Random;

// One card of the game. The inherited triggers belong to the unit that it puts on the board; the card
// triggers to the card itself, in the deck and in the hand.
struct CardData : TriggerObjectData {
	virtual CardType Type() const = 0;

	// Whether playing it needs a place on the board.
	bool GoesOnPlayfield() const { return Type() == CardType::Monkey || Type() == CardType::Plimp; }

	// "monkey", "plimp", "power" or "empty".
	std::string_view GetCardType() const;

	// How many copies a player may own.
	int MaxOwneable() const;

	bool IsUsableBy(HeroId hero) const;

	// The ids of the infos to show, given the current values of the card or its unit.
	std::vector<int64_t> GetActiveInfos(const VariableMap& variables, bool collectionScreen = false) const;

	bool availableToPlayer = true;

	// CardId::UNDEFINED until the record is read.
	CardId DataId = CardId(-1);
	Rarity cardRarity = Rarity::None;
	CardSet cardSet = CardSet::None;

	// Empty when any hero may use it.
	std::vector<HeroId> specificToHero;
	TriggerList coreCardTriggers;
	TriggerList customCardTriggers;
	const CardArtData* cardArtData = nullptr;

	// Always shown, whatever the variables say.
	std::vector<const InfoObjectData*> keywordInfo;

	// How much the AI likes playing it, a slot for it, and replacing a unit with it.
	CalculatorList playCardCalulators;
	CalculatorList placementCalculators;
	CalculatorList replaceCalculators;

	FIELDS_WITH_BASE(TriggerObjectData, availableToPlayer, DataId, cardRarity, cardSet, specificToHero, coreCardTriggers,
		customCardTriggers, cardArtData, keywordInfo, playCardCalulators, placementCalculators, replaceCalculators)
	void AfterRead(JsonReader& reader) override;
};

// A card that puts a unit on the board.
struct PlayAreaCardData : CardData {
	// How much the AI likes each attack of the unit.
	CalculatorList attackCalulators;

	FIELDS_WITH_BASE(CardData, attackCalulators)
};

// A unit that takes one of the five slots and fires at Plimps.
struct MonkeyCardData : PlayAreaCardData {
	CardType Type() const override { return CardType::Monkey; }

	MonkeyType monkeyType = MonkeyType::None;
	MonkeyClass monkeyClass = MonkeyClass::None;

	FIELDS_WITH_BASE(PlayAreaCardData, monkeyType, monkeyClass)
};

// A unit that drifts along the track towards the other hero.
struct PlimpCardData : PlayAreaCardData {
	CardType Type() const override { return CardType::Plimp; }

	PlimpType plimpType = PlimpType::None;

	FIELDS_WITH_BASE(PlayAreaCardData, plimpType)
};

// A card that takes effect at once and leaves no unit.
struct PowerCardData : CardData {
	CardType Type() const override { return CardType::Power; }

	PowerType powerType = PowerType::None;

	FIELDS_WITH_BASE(CardData, powerType)
};

// Stands for a card whose face is not known.
struct EmptyCardData : CardData {
	CardType Type() const override { return CardType::None; }
};

// Every card, in the order that random picks walk them.
struct AllCardsData {
	// These throw MissingRecord for an id without a card (allCards.Find does not). The typed ones give null
	// for a card of another kind.
	const CardData* GetCardWithId(CardId id) const { return allCards.Require(id, "card"); }
	const MonkeyCardData* GetMonkeyCardWithId(CardId id) const;
	const PlimpCardData* GetPlimpCardWithId(CardId id) const;
	const PowerCardData* GetPowerCardWithId(CardId id) const;

	// These draw once for each card that qualifies. With HeroId::None the cards of every hero do.
	std::optional<CardId> GetRandomCard(CardType type, Random& random, HeroId validHeroOnly, bool playerFacingOnly) const;
	std::optional<CardId> GetRandomMonkeyCard(Random& random, HeroId validHeroOnly, bool playerFacingOnly) const;
	std::optional<CardId> GetRandomPlimpCard(Random& random, HeroId validHeroOnly, bool playerFacingOnly) const;
	std::optional<CardId> GetRandomPowerCard(Random& random, HeroId validHeroOnly, bool playerFacingOnly) const;

	Catalogue<CardData, CardId> allCards;
};

// The card frame of each rarity.
struct AllRarity : DataAsset {
	const TemplateReference& GetRarityTemplate(Rarity rarity) const;

	TemplateReference commonRarityTemplate;
	TemplateReference unCommonRarityTemplate;
	TemplateReference rareRarityTemplate;
	TemplateReference superRareRarityTemplate;
	TemplateReference ultraRareRarityTemplate;

	FIELDS(commonRarityTemplate, unCommonRarityTemplate, rareRarityTemplate, superRareRarityTemplate, ultraRareRarityTemplate)
};

// The icon of each type of monkey, Plimp and power.
struct AllClassIcons : DataAsset {
	const SpriteReference& GetClassIcon(const CardData& card) const;

	SpriteReference basicPlimpClassIcon;
	SpriteReference advancedPlimpClassIcon;
	SpriteReference LargePlimpClassIcon;
	SpriteReference primarayMonkeyClassIcon;
	SpriteReference militaryMonkeyClassIcon;
	SpriteReference magicMonkeyClassIcon;
	SpriteReference supportMonkeyClassIcon;
	SpriteReference utilMonkeyClassIcon;
	SpriteReference basicPowerClassIcon;
	SpriteReference advancedPowerClassIcon;
	SpriteReference exoticPowerClassIcon;

	FIELDS(basicPlimpClassIcon, advancedPlimpClassIcon, LargePlimpClassIcon, primarayMonkeyClassIcon, militaryMonkeyClassIcon,
		magicMonkeyClassIcon, supportMonkeyClassIcon, utilMonkeyClassIcon, basicPowerClassIcon, advancedPowerClassIcon,
		exoticPowerClassIcon)
};
