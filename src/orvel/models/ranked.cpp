#include "orvel/models/ranked.h"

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

} // namespace Orvel
