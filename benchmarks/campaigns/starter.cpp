#include "campaigns/steps.h"

std::vector<CampaignStep> StarterSteps()
{
	return {};
}
