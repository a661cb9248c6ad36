#pragma once

#include "engine/animation/animator.h"
#include "menus/framework/menu.h"
#include "menus/ranked/ranked_rewards.h"
#include "user/save/seen_saves.h"

class ZuvPlayer;

// The running season: the player's rank, the way to the next one, the rewards along it, and the start of a ranked match.
class Ranked : public Menu {
public:
	Task<> OnOpen(MenuDataPtr openData) override;

	// Hears the integer "Tier".
	Ref<Animator> towerAnimator;
	Ref<Image> seasonBackground;
	Ref<SeasonHeading> seasonHeading;
	Ref<QM_TextUI> timerText;

	Ref<RankEmblem> emblem;
	Ref<SceneObject> winStreakObject;

	// The bar is for a regular tier, the text for a paragon tier.
	Ref<SceneObject> nextRankTierFillbarObject;
	Ref<ProgressBar> rankPointsBar;
	Ref<ItemList> rankSubRewardParent;
	Ref<Button> rankButton;
	Ref<Image> nextTierIcon;
	Ref<QM_TextUI> nextRankTierText;
	Ref<QM_TextUI> paragonText;
	Ref<QM_TextUI> stakesText;

	Ref<SceneObject> hoverObject;
	Ref<ItemList> hoverParent;

	Ref<Button> playButton;
	Ref<Button> rankedRewardsButton;
	Ref<NotificationPip> rewardPip;
	Ref<RankedRewardsPopup> rankedRewardsPopup;

	// Its animator hears the bool "Rewards".
	Ref<Button> rankUpObject;
	Ref<RankEmblem> rankUpEmblem;
	Ref<BusyCover> claiming;

	FIELDS_WITH_BASE(Menu, towerAnimator, seasonBackground, seasonHeading, timerText, emblem, winStreakObject,
		nextRankTierFillbarObject, rankPointsBar, rankSubRewardParent, rankButton, nextTierIcon, nextRankTierText, paragonText,
		stakesText, hoverObject, hoverParent, playButton, rankedRewardsButton, rewardPip, rankedRewardsPopup, rankUpObject,
		rankUpEmblem, claiming)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	using Progress = PlayerSeasonRankedCache::Progress;

	void SetUpRankInfo();
	void ShowRungs(const Rank& rank);
	void ShowPointsBar(const Rank& rank, int from, int to, int needed);
	void ShowParagonText(const Rank& rank, int points, const Orvel::RankedSeasonTierSettings& settings);
	bool IsRankUp(const Rank& rank, Progress lastSeen) const;
	Task<> ShowRankUp(Rank rank);
	void OnHoveredReward(bool hovered, const SceneObject& anchor, const Orvel::RewardTable& rewards);

	Task<> RefreshRankWalletAndUpdateUi();
	Task<> ShowPreviousRewardsToClaim();
	bool HasPreviousRewardsToClaim() const;
	void ShowTimeLeft();
	void RankedPlayClicked();
	Task<> ChooseDeck();

	std::shared_ptr<const RankedSeasonEvent> season;
	std::shared_ptr<ZuvPlayer> player;
	Orvel::RewardTable nextTierRewards;

	// The ended seasons that this screen has told of, whether the player claimed their rewards or put that off.
	std::vector<std::string> toldOfSeasons;
	TimeSpan nextTimeUpdate = {};
};
