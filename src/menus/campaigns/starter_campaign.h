#pragma once

#include "menus/campaigns/starter_campaign_step.h"
#include "menus/framework/menu.h"
#include "menus/rewards/purchase_popups.h"
#include "menus/widgets/tooltip.h"

class ZuvPlayer;

// The chart of a starter campaign: its lessons in a row, each open once the one before is complete. The reward of a lesson
// that was won is claimed by itself on the way back from the match, and the last one is followed by a farewell.
class StarterCampaign : public Menu {
public:
	Task<> OnOpen(MenuDataPtr openData) override;
	bool HasCustomEscKey() override;

	// Goes back to the game modes, wherever the player came from.
	Task<> Close() override;

	CampaignId campaignId = CampaignId::NoCampaign;

	Ref<BusyCover> processing;
	Ref<PurchaseResult> purchaseFailed;
	Ref<ItemList> stepContainer;
	Ref<Tooltip> tooltip;

	// The neighbours along the coast. The campaign is closed until the previous one is complete.
	Ref<Button> prevBtn;
	CampaignId prevId = CampaignId::NoCampaign;
	Ref<Button> nextBtn;
	CampaignId nextId = CampaignId::NoCampaign;

	// Says that the campaign is over, and where to go from there.
	Ref<SceneObject> endOfCampaignPopup;
	Ref<Button> endCampaignBtn;

	FIELDS_WITH_BASE(Menu, campaignId, processing, purchaseFailed, stepContainer, tooltip, prevBtn, prevId, nextBtn, nextId,
		Optional(endOfCampaignPopup), Optional(endCampaignBtn))

protected:
	void OnCreate() override;

	// The last reward is about to be claimed.
	virtual void EndOfCampaign();

	// Where the farewell leads.
	virtual void LeaveCampaign() {}

	bool IsPreviousCampaignComplete() const;

	std::shared_ptr<ZuvPlayer> player;

private:
	void InitSteps();
	Task<> InitStep(Ref<StarterCampaignStep> tile, int stage, const CampaignStepData& step, bool unlocked);
	bool CampaignCompleted() const;
	void PlaySinglePlayerLevel(const CampaignStepData& step);
	Task<> ClaimStepReward(Ref<StarterCampaignStep> tile, const CampaignStepData& step);
	Task<> ShowEndAfterClaims();

	const CampaignData* campaign = nullptr;

	// One for each lesson. It ends when the reward has been claimed and put away, or there is none to claim.
	std::vector<Task<>> claims;

	// The bank does not know of a win. The farewell would send the player away from the lesson.
	bool mustWinAgain = false;
};

// The tutorial. Once it is over it sends the player off to the main menu, and points out the next campaign to whoever stays.
class Campaign1 : public StarterCampaign {
public:
	Ref<SceneObject> nextGlow;
	Ref<SceneObject> nextLabel;

	FIELDS_WITH_BASE(StarterCampaign, nextGlow, nextLabel)

protected:
	void EndOfCampaign() override;
	void LeaveCampaign() override;
};

// It ends with an invitation to a duel.
class Campaign2 : public StarterCampaign {
public:
	Task<> OnOpen(MenuDataPtr openData) override;

protected:
	void LeaveCampaign() override { GoToDuels(); }

private:
	void GoToDuels();
};
