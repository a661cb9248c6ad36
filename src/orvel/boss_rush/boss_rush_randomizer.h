#pragma once

#include "orvel/territory/settings/relics.h"
#include "orvel/territory/settings/towers.h"

namespace Orvel {

struct BossRushTowerSettings {
	float chance = 0.16f;
	bool isBoostedByWaterMap = false;
	bool canPopMetal = false;
	bool canPopCamo = false;
	bool canRevealCamo = false;
	bool isCheapTower = false;

	FIELDS(chance, isBoostedByWaterMap, canPopMetal, canPopCamo, canRevealCamo, isCheapTower)
};

// What the map, boss, relics, hero and towers of each stage are drawn from.
struct BossRushRandomizerSettings {
	using Chances = OrderedMap<std::string, float>;

	struct DefaultValues {
		static constexpr const char* kBeginner = "Beginner";
		static constexpr const char* kIntermediate = "Intermediate";
		static constexpr const char* kAdvanced = "Advanced";
		static constexpr const char* kExpert = "Expert";
	};

	// Fills in the chances, the towers and the bosses where they are missing. An empty one stays empty.
	void Validate();
	void AfterRead(JsonReader&) { Validate(); }

	// For each stage, by difficulty.
	std::optional<std::vector<Chances>> MapDifficultyChances;
	float ReversePercentageChance = 0.15f;
	int32_t FinalStageTowerCount = 6;
	int32_t StageTowerIncrement = 1;
	std::optional<Vessa::Texts> AvailableBosses;
	std::optional<Vessa::Texts> BannedMaps;
	std::optional<std::vector<TerritoryContestRelicType>> BannedRelics;
	std::optional<Vessa::Texts> BannedHeroes;
	std::optional<Vessa::Texts> BannedTowers;
	std::optional<OrderedMap<TerritoryContestRelicType, float>> RelicChances;
	std::optional<Chances> HeroChances;
	std::optional<OrderedMap<std::string, BossRushTowerSettings>> TowerSettings;
	std::optional<TowerListsByBoss> BossSpecialTowers;

	FIELDS(MapDifficultyChances, ReversePercentageChance, FinalStageTowerCount, StageTowerIncrement, AvailableBosses, BannedMaps,
		BannedRelics, BannedHeroes, BannedTowers, RelicChances, HeroChances, TowerSettings, BossSpecialTowers)
};

// Fixed choices in place of the drawn ones. The lists named Stage go by stage.
struct BossRushRandomSettingsOverrides {
	std::optional<std::vector<Vessa::MaybeText>> StageMap;
	std::optional<std::vector<Vessa::MaybeText>> StageBoss;
	std::optional<std::vector<int32_t>> StageBossHealth;
	std::optional<std::vector<int32_t>> StageStartingCash;
	std::optional<std::vector<std::optional<std::vector<TerritoryContestRelicType>>>> StageRelics;
	Vessa::MaybeText Hero;
	std::optional<Vessa::Texts> BaseTowerSet;

	FIELDS(StageMap, StageBoss, StageBossHealth, StageStartingCash, StageRelics, Hero, BaseTowerSet)
};

} // namespace Orvel
