#pragma once

#include "engine/ui/scroll_view.h"
#include "engine/ui/widget.h"
#include "menus/ranked/season_widgets.h"
#include "menus/rewards/reward_item.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/tooltip.h"

// A line in the list of a season's rewards.
class RankedRewards : public Component {
public:
	virtual void Show(const RankedSeasonEvent& season, const Rung& rung, const RewardHoverCallback& OnHovered) = 0;

	Ref<QM_TextUI> title;
	Ref<ProgressBar> progressFillbar;
	Ref<ItemList> rewardContainer;
	Ref<SceneObject> activeProgressionObject;
	Ref<SceneObject> canClaimObject;
	Ref<SceneObject> hasClaimedObject;

	FIELDS(title, progressFillbar, rewardContainer, activeProgressionObject, canClaimObject, hasClaimedObject)

protected:
	void ShowProgress(const Rung& rung);
};

// For so many points within a tier.
class TierStepRewards : public RankedRewards {
public:
	void Show(const RankedSeasonEvent& season, const Rung& rung, const RewardHoverCallback& OnHovered) override;
};

// For reaching a tier. Card backs and avatars stand apart, as its bonus.
class TierRewards : public RankedRewards {
public:
	void Show(const RankedSeasonEvent& season, const Rung& rung, const RewardHoverCallback& OnHovered) override;

	Ref<RankEmblem> emblem;
	Ref<SceneObject> bonusRewardObject;
	Ref<ItemList> bonusRewardContainer;

	FIELDS_WITH_BASE(RankedRewards, emblem, bonusRewardObject, bonusRewardContainer)

private:
	Task<> ShowRewards(Orvel::RewardTable rewards, RewardHoverCallback OnHovered);
};

// All rewards of a season, from the bottom of the ladder up, and one claim for all that were reached.
class RankedRewardsPopup : public Component {
public:
	void Show(std::shared_ptr<const RankedSeasonEvent> shownSeason);

	// Not while it claims.
	void TryHide();

	// The standing in the wallet has changed.
	Event<> onClaimed;

	Ref<Button> closeButton;
	Ref<Button> backgroundButton;
	Ref<ScrollView> scrollRect;
	Ref<SceneObject> stepTemplate;
	Ref<SceneObject> tierTemplate;
	Ref<Tooltip> tooltip;
	Ref<Button> claimButton;
	Ref<BusyCover> busy;

	FIELDS(closeButton, backgroundButton, scrollRect, stepTemplate, tierTemplate, tooltip, claimButton, busy)

protected:
	void OnCreate() override;

private:
	void Hide();
	void UpdateTierRewards();
	RankedRewards& AddLine(Rung::Kind kind);
	Task<> ClaimRankedRewards();

	std::shared_ptr<const RankedSeasonEvent> season;

	// One for each rung.
	std::vector<Ref<RankedRewards>> rankedRewards;
};
