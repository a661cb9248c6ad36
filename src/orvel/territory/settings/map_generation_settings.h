#pragma once

#include "orvel/territory/settings/game_settings.h"
#include "orvel/territory/settings/towers.h"

namespace Orvel {

struct TerritoryContestMapSettings {
	OrderedMap<std::string, float> waterTowerModifiers;

	FIELDS(waterTowerModifiers)
};

struct TerritoryContestInjectedSettings {
	Vessa::Texts mapsWithHardPricing;
	Vessa::Texts mapsWithEasyPricing;

	FIELDS(mapsWithHardPricing, mapsWithEasyPricing)
};

// How many special tiles a map gets, how fairly they must lie, and what the tiles' games are made from.
struct CtMapGenerationSettings {
	using NamesByGameType = OrderedMap<TerritoryContestGameType, Vessa::Texts>;

	// Fills every missing section with its default. A partial one is not completed.
	void Validate();
	void AfterRead(JsonReader&) { Validate(); }

	int32_t BannerTileCount = 24;
	int32_t RelicTileCount = 24;
	int32_t TeamStartAreaRange = 3;
	float MapCentralAreaProportion = 0.75f;
	float MinTileProportionInCenter = 0.7f;
	int32_t MaxTeamScoreSeparation = 3;
	std::optional<CtTowerSettings> TowerSettings;
	std::optional<TerritoryContestMapSettings> MapSettings;
	std::optional<TerritoryContestInjectedSettings> InjectedSettings;
	std::optional<NamesByGameType> BannedHeroes;
	std::optional<OrderedMap<CtTileType, TerritoryContestTileGameSettings>> GameSettings;
	NamesByGameType BannedTowers;
	std::optional<TowerListsByBoss> BossSpecialTowers;

	FIELDS(BannerTileCount, RelicTileCount, TeamStartAreaRange, MapCentralAreaProportion, MinTileProportionInCenter,
		MaxTeamScoreSeparation, TowerSettings, MapSettings, InjectedSettings, BannedHeroes, GameSettings, BannedTowers,
		BossSpecialTowers)
};

} // namespace Orvel
