#include "orvel/models/ranked.h"

#include <cmath>

namespace Orvel {

RankedSeasonTierSettings::InnerTier RankedSeasonTierSettings::GetInnerTier(int32_t points) const
{
	int32_t tier = 0;
	for (const int32_t step : InnerTiersStepPoints) {
		if (step < 1 || points < step)
			return {tier, points};
		points -= step;
		++tier;
	}
	if (!HasEndlessInnerTiers || InnerTiersStepPoints.empty())
		return {tier, points};
	return {tier + points / InnerTiersStepPoints.back(), points % InnerTiersStepPoints.back()};
}

int64_t RankedSeasonSettings::PointsForWin(const RankedSeasonTierSettings& tier, int64_t winStreak) const
{
	const bool hasBonus = winStreak >= WinStreak && tier.HasWinStreakBonus;
	return std::llround(tier.VictoryPoints * (hasBonus ? double{WinStreakMultiplier} : 1));
}

} // namespace Orvel
