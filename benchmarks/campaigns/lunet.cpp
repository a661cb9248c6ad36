#include "campaigns/steps.h"

std::vector<CampaignStep> LunetSteps()
{
	return {};
}
