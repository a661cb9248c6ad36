#include "campaigns/steps.h"

std::vector<CampaignStep> BossStages()
{
	return {};
}
