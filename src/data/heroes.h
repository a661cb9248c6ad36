#pragma once

#include "data/art.h"
#include "data/trigger_object_data.h"

// A hero or a boss. Its triggers hold the rules of a turn as well as its abilities.
struct HeroData : TriggerObjectData {
	CosmeticId GetDefaultAvatar() const;

	HeroId heroId = HeroId::None;
	bool availableToPlayer = false;
	const HeroArtData* heroArtData = nullptr;

	// How much the AI likes each ability.
	CalculatorList firstAbilityCalulators;
	CalculatorList secondAbilityCalulators;
	CalculatorList thirdAbilityCalulators;

	FIELDS_WITH_BASE(TriggerObjectData, heroId, availableToPlayer, heroArtData, firstAbilityCalulators, secondAbilityCalulators,
		thirdAbilityCalulators)
	void AfterRead(JsonReader& reader) override;
};

// Every hero and boss.
struct AllHeroesData {
	// Null when there is none.
	const HeroData* GetHero(HeroId id) const { return allHeroes.Find(id); }

	// Both are false for an id without a record.
	bool IsHero(HeroId id) const;
	bool IsBoss(HeroId id) const;

	Catalogue<HeroData, HeroId> allHeroes;
	std::vector<HeroId> heroesOnly;
	std::vector<HeroId> bossesOnly;
};
