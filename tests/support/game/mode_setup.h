#pragma once

#include "data/campaign_id.h"

// Installs the shipped records without the campaigns.
void RemoveCampaigns();

// Puts small ones in their place, each of two steps: three starter campaigns, the training and both adventures. The
// battleground has two decks.
void AddTestCampaigns();

// In the save of the signed-in player.
void CompleteCampaign(CampaignId campaign);
