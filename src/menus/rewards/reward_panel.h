#pragma once

#include "engine/ui/widget.h"
#include "menus/rewards/reveal_panel.h"
#include "menus/rewards/reward_item.h"
#include "menus/rewards/reward_stage.h"
#include "menus/widgets/tooltip.h"
#include "user/wallets/reward_group.h"

#include <deque>

// Shows a grant: each notable reward on a stage of its own, then all of them in a summary. MenuPopups::ShowRewardsPanel makes
// one from "rewards/panel". The groups stay as they are.
class RewardPanel : public RevealPanel<RewardsPopup> {
public:
	using RewardGroup = User::RewardGroup;

	// With isIAP, a currency that has reached its limit still shows the amount that was bought.
	Task<> ShowAsync(std::string titleKey, RewardGroup::Ptr rewards, RewardGroup::Ptr overpurchaseRewards, bool isIAP) override;

	// Goes to the summary, and from there away.
	void OnEscape() override;

	// Not just after a stage has begun, so that a double click skips one; and not while a stage is being built.
	bool CanSkip() const;

	void CloseRewards();

	// What is copied for each kind of unlock.
	OrderedMap<UnlockKind, Ref<RewardStage>> stages;
	Ref<SceneObject> stageContainer;
	Ref<Button> skip;
	Ref<Button> skipAll;

	// Hears the bool "Show".
	Ref<Animator> summaryAnimator;
	Ref<QM_TextUI> summaryTitle;
	Ref<SceneObject> rewardList;
	Ref<ItemList> rewardContainer;
	Ref<Tooltip> tooltip;
	Ref<Button> confirmButton;

	FIELDS(rewardAnimator, stages, stageContainer, skip, skipAll, summaryAnimator, summaryTitle, rewardList, rewardContainer,
		tooltip, confirmButton)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	void OnSkip();
	void OnSkipAll();
	void UpdateRewards();
	Task<> ShowStage(Unlock unlock);

	void SetUpSummary(const RewardGroup& rewards, bool isIAP);
	void ShowSummary();

	std::deque<Unlock> unlocks;
	Ref<RewardStage> stage;
	bool buildingCard = false;
	TimeSpan lastAdvance = {};
};
