#pragma once

#include "data/campaign_id.h"

// Puts small campaigns in the place of the shipped ones, each of two steps: three starter campaigns, the training and both
// adventures. The battleground has two decks.
void AddTestCampaigns();

// In the save of the signed-in player.
void CompleteCampaign(CampaignId campaign);
