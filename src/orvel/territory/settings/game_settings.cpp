/*
 * Gives the first two bosses of kBosses a default chance of 0.16 and the other four 0.17, which
 * adds up to 1.
 */
#include "orvel/territory/settings/game_settings.h"

#include "orvel/territory/settings/towers.h"

namespace Orvel {

OrderedMap<std::string, float> CTGameSettingBosses::kDefaultBossChances()
{
	using CtDefaults::kBosses;
	return {{kBosses[0], 0.16f}, {kBosses[1], 0.16f}, {kBosses[2], 0.17f}, {kBosses[3], 0.17f}, {kBosses[4], 0.17f},
		{kBosses[5], 0.17f}};
}

} // namespace Orvel
