#pragma once

#include "data/campaign_id.h"

class TestServices;

// Puts small campaigns in the place of the shipped ones, each of two steps: three starter campaigns, the training and both
// adventures. The battleground has two decks.
void AddTestCampaigns();

// For the signed-in player, in the save and with the services, which then give the step's reward.
void WinLesson(TestServices& services, CampaignId campaign, CampaignStepId step);
void CompleteCampaign(TestServices& services, CampaignId campaign);
