#pragma once

#include "data/campaign_id.h"
#include "engine/scene/component.h"
#include "user/purchases.h"

class ZuvPlayer;
struct CampaignStepData;

// The campaigns of lessons, each of which opens the next.
constexpr CampaignId kStarterCampaigns[] = {
	CampaignId::Campaign1, CampaignId::Campaign2, CampaignId::Campaign3, CampaignId::Campaign4};

// Buys what a won lesson pays. The save follows also when the player has left meanwhile, and when an earlier reply was lost.
Task<VessaPurchaseResult> ClaimLessonReward(std::shared_ptr<ZuvPlayer> player, CampaignId campaign, const CampaignStepData& step);

// Claims what is left of all lessons won, for whoever did not come back to their page from the match, and shows it while the
// asker exists. What fails is tried again the next time. Gives the campaigns whose last lesson was among them.
Task<std::vector<CampaignId>> ClaimMissedLessonRewards(std::shared_ptr<ZuvPlayer> player, Ref<Component> asker);
