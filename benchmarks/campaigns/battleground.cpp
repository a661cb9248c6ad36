#include "campaigns/steps.h"

std::vector<CampaignStep> BattlegroundSteps()
{
	return {};
}
