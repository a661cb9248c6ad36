/*
 * Supplies the tables that a settings document leaves out. Validate looks at each optional on its
 * own and fills it only if it has no value, so a second run changes nothing. The bans are not
 * among them and may stay unset.
 */
#include "orvel/boss_rush/boss_rush_randomizer.h"

namespace Orvel {
namespace {

using Chances = BossRushRandomizerSettings::Chances;

constexpr size_t kUsualBossCount = 3;
constexpr float kUsualRelicChance = 0.1f;

// A difficulty with a chance of 0 still gets its entry in the table.
Chances Difficulties(float beginner, float intermediate, float advanced, float expert)
{
	using Names = BossRushRandomizerSettings::DefaultValues;
	return {{Names::kBeginner, beginner}, {Names::kIntermediate, intermediate}, {Names::kAdvanced, advanced},
		{Names::kExpert, expert}};
}

std::vector<Chances> DefaultMapDifficultyChances()
{
	const Chances early = Difficulties(2, 1, 0, 0);
	// One table for each of the stages 0 to 4. The numbers are relative weights, adding up to 3 in
	// the first three stages, then to 5 and 4.
	return {early, early, early, Difficulties(1, 2, 2, 0), Difficulties(1, 1, 1, 1)};
}

// The territory contest's towers, under this event's names for their traits.
OrderedMap<std::string, BossRushTowerSettings> DefaultTowerSettings()
{
	OrderedMap<std::string, BossRushTowerSettings> towers;
	for (const auto& [name, tower] : CtDefaults::GetDefaultTowerSettings()) {
		// The chance comes from the tower's proportion there, not from the 0.16 that the struct
		// starts with.
		towers[name] = {.chance = tower.proportion,
			.isBoostedByWaterMap = tower.isAdjustedByMapWater,
			.canPopMetal = tower.isOnMetalList,
			.canPopCamo = tower.isOnCamoList,
			.canRevealCamo = tower.isOnCamoRevealList,
			.isCheapTower = tower.isOnRequiredTowerList};
	}
	return towers;
}

OrderedMap<TerritoryContestRelicType, float> DefaultRelicChances()
{
	OrderedMap<TerritoryContestRelicType, float> chances;
	for (const TerritoryContestRelicType relic : CtRelics::BaseRelics())
		chances[relic] = kUsualRelicChance;
	return chances;
}

} // namespace

void BossRushRandomizerSettings::Validate()
{
	if (!MapDifficultyChances)
		MapDifficultyChances = DefaultMapDifficultyChances();
	if (!TowerSettings)
		TowerSettings = DefaultTowerSettings();
	// Takes the first three of kBosses, the same three for which the balance settings have figures
	// by default. The list must hold at least that many.
	if (!AvailableBosses)
		AvailableBosses.emplace(CtDefaults::kBosses.begin(), CtDefaults::kBosses.begin() + kUsualBossCount);
	if (!BossSpecialTowers)
		BossSpecialTowers = CtDefaults::GetDefaultBossSpecialTowers();
	if (!RelicChances)
		RelicChances = DefaultRelicChances();
	if (!HeroChances)
		HeroChances = Chances{{"ChosenPrimaryHero", 0.5f}};
}

} // namespace Orvel
