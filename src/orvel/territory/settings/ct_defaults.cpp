/*
 * Builds the sections of a territory event's settings that apply when a document leaves them out.
 * HexfallCtSettings::Validate asks for the rewards and the scoring,
 * CtMapGenerationSettings::Validate for the maps, pricing, banned heroes and tile games. Nothing
 * is cached or shared: each call makes a new value, which its caller may alter.
 */
#include "orvel/territory/settings/ct_defaults.h"

namespace Orvel::CtDefaults {

using enum TerritoryContestGameType;

ByTileType<TerritoryContestRewardSettings> GetDefaultRewardSettings()
{
	// First victory, replay, then the capture of a neutral tile, of the team's and of an opponent's.
	using Rewards = TerritoryContestRewardSettings;
	// Each pair is DuziviRudid, then TeamTrophies. Both levels go by member order, so reordering
	// the members of either struct would silently swap rewards. A first victory on a banner tile
	// gives 150 and 4, a replay 30 and 0.
	return {
		{CtTileType::Regular, Rewards{{100, 2}, {20, 0}, {0, 5}, {0, 10}, {0, 15}}},
		{CtTileType::Banner, Rewards{{150, 4}, {30, 0}, {0, 10}, {0, 20}, {0, 30}}},
		{CtTileType::Relic, Rewards{{150, 10}, {30, 0}, {0, 25}, {0, 50}, {0, 75}}},
	};
}

ByTileType<ScoringSettings> GetDefaultTileTypeScoring()
{
	// HoldInterval and HoldScoringPeriod are not named, so they keep the 1 hour and 24 hours of
	// ScoringSettings.
	return {
		{CtTileType::Regular, ScoringSettings{.Capture = 20, .Hold = 20}},
		{CtTileType::Banner, ScoringSettings{.Capture = 40, .Hold = 40}},
		{CtTileType::Relic, ScoringSettings{.Capture = 10, .Hold = 10}},
	};
}

TerritoryContestMapSettings GetDefaultMapSettings()
{
	const std::pair<float, std::vector<const char*>> mapsByModifier[] = {
		{-0.10f,
			{"AshFlats", "BoneQuarry", "CrowSteps", "DryGulch", "EmberPass", "FlintRidge", "GorseHeath", "HighKiln", "IronScree",
				"JackalMesa", "KestrelCrag", "LimePits", "MuleTrack", "NoonDunes"}},
		{-0.09f,
			{"OatTerraces", "PedlarsRest", "QuinceYard", "RookTower", "SheepFold", "TitheBarn", "UplandFair", "VineStairs",
				"WheatCross"}},
		{-0.08f,
			{"AlderCopse", "BadgerHollow", "CloverBank", "DoveCourt", "ElmParade", "FoxgloveLane", "GooseCommon", "HazelWalk",
				"IvyCloister", "JayThicket", "KingcupField", "LarchRise"}},
		{-0.07f, {"MillersFord", "NewtPond", "OldCistern", "PumpSquare", "QuietWell", "RainGarden"}},
		{-0.06f, {"SedgeDitch", "TroutBeck", "UnderBridge", "VoleBrook", "WashersWeir", "YewSpring"}},
		{-0.05f, {"AnglersBend"}},
		{-0.04f, {"BitternFen", "CootMarsh", "DrownedLane", "EelLocks"}},
		{-0.02f, {"FerryLanding", "GullStrand", "HeronDelta"}},
		{0, {"InletMarket", "JettyRow", "KelpShallows"}},
		{0.05f, {"LanternSound"}},
		{0.06f, {"MusselReef"}},
		{0.09f, {"NarwhalDeep"}},
	};

	TerritoryContestMapSettings settings;
	for (const auto& [modifier, maps] : mapsByModifier) {
		// Turns the table round, so that a map's name leads to its modifier: FerryLanding gets
		// -0.02. A map named in two groups would keep the later modifier.
		for (const char* map : maps)
			settings.waterTowerModifiers[map] = modifier;
	}
	return settings;
}

TerritoryContestInjectedSettings GetDefaultInjectedSettings()
{
	return {
		.mapsWithHardPricing = {"CloverBank", "GooseCommon", "WheatCross"},
		.mapsWithEasyPricing = {"IronScree", "KestrelCrag", "DrownedLane", "EelLocks", "NarwhalDeep"},
	};
}

CtMapGenerationSettings::NamesByGameType GetDefaultBannedHeroes()
{
	// Race has no entry and so bans nobody by default.
	return {{LeastTiers, {"Ysolde", "Brannock", "Tamsin"}}, {LeastCash, {"Ysolde"}}, {Boss, {"Corvane"}}};
}

TerritoryContestTileGameSettings GetDefaultRegularTileGameSettings()
{
	// The order of the game types counts in the pick, so changing it changes the games. Only
	// regular tiles enable knowledge; powersEnabled stays false for all three tile types.
	return {
		.tileType = CtTileType::Regular,
		.knowledgeEnabled = true,
		.tileSettings = {{Race, REGULAR_Race()}, {LeastCash, REGULAR_LeastCash()}, {LeastTiers, REGULAR_LeastTiers()},
			{Boss, REGULAR_Boss()}},
	};
}

TerritoryContestTileGameSettings GetDefaultBannerTileGameSettings()
{
	return {
		.tileType = CtTileType::Banner,
		.tileSettings = {{Race, BANNER_Race()}, {LeastCash, BANNER_LeastCash()}, {LeastTiers, BANNER_LeastTiers()},
			{Boss, BANNER_Boss()}},
	};
}

TerritoryContestTileGameSettings GetDefaultRelicTileGameSettings()
{
	return {
		.tileType = CtTileType::Relic,
		.tileSettings = {{Race, RELIC_Race()}, {LeastCash, RELIC_LeastCash()}, {LeastTiers, RELIC_LeastTiers()},
			{Boss, RELIC_Boss()}},
	};
}

} // namespace Orvel::CtDefaults
