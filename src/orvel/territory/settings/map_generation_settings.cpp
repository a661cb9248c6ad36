/*
 * Fills the empty sections of the map generation settings from CtDefaults. A section that holds a
 * value is kept, even an empty list, so running Validate again changes nothing. BannedTowers is
 * not optional and simply starts empty.
 */
#include "orvel/territory/settings/map_generation_settings.h"

#include "orvel/territory/settings/ct_defaults.h"

namespace Orvel {

void CtMapGenerationSettings::Validate()
{
	if (!TowerSettings)
		TowerSettings = CtDefaults::GetDefaultTowerSettings();
	if (!MapSettings)
		MapSettings = CtDefaults::GetDefaultMapSettings();
	if (!InjectedSettings)
		InjectedSettings = CtDefaults::GetDefaultInjectedSettings();
	if (!BannedHeroes)
		BannedHeroes = CtDefaults::GetDefaultBannedHeroes();
	if (!GameSettings) {
		// Only these three types get games; GetRewardTileType turns TeamFirstCapture into Regular.
		GameSettings = {
			{CtTileType::Regular, CtDefaults::GetDefaultRegularTileGameSettings()},
			{CtTileType::Banner, CtDefaults::GetDefaultBannerTileGameSettings()},
			{CtTileType::Relic, CtDefaults::GetDefaultRelicTileGameSettings()},
		};
	}
	if (!BossSpecialTowers)
		BossSpecialTowers = CtDefaults::GetDefaultBossSpecialTowers();
}

} // namespace Orvel
