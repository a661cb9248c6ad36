#pragma once

#include "data/campaign_id.h"

// Installs small campaigns over the shipped records, each of two steps: three starter campaigns, the training and both
// adventures. The battleground has two decks.
void AddTestCampaigns();

// In the save of the signed-in player.
void CompleteCampaign(CampaignId campaign);
