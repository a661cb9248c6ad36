#pragma once

#include "data/campaigns.h"
#include "engine/animation/animator.h"
#include "engine/ui/widget.h"
#include "menus/rewards/reward_item.h"

// One lesson on a campaign's chart: what it is about, what it pays, and whether it is open. Its template is "campaigns/step".
class StarterCampaignStep : public Component {
public:
	using OnPlay = std::function<void(const CampaignStepData&)>;

	// Ends when the reward is on show. The rest is there at once.
	Task<> Init(int stage, CampaignId campaignId, const CampaignStepData& stepData, bool unlocked, OnPlay newOnPlay);
	bool GetCompleted() const { return completed; }
	void SetClaimed(bool claimed) { animator->SetBool("Claimed", claimed); }

	// Empty until Init has ended, and for a lesson without a reward.
	std::shared_ptr<const User::RewardGroup> rewards;

	// Tells about a reward; the screen has one for all.
	Ref<Tooltip> tooltip;

	Ref<Image> stepIcon;
	Ref<QM_TextUI> stepTitle;
	Ref<QM_TextUI> stepNumber;
	Ref<Button> clickBtn;

	// Hears the bools "Locked", "Complete" and "Claimed".
	Ref<Animator> animator;

	// A hero has a portrait in the place of the icons.
	Ref<ItemList> normalRewards;
	Ref<ItemList> specialRewards;

	FIELDS(stepIcon, stepTitle, stepNumber, clickBtn, animator, normalRewards, specialRewards)

protected:
	void OnCreate() override { Listen(clickBtn->onClick, &StarterCampaignStep::Click); }

private:
	void Click();
	void ShowRewards();

	const CampaignStepData* step = nullptr;
	OnPlay onPlay;
	bool completed = false;
	bool locked = false;
};
