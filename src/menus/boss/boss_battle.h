#pragma once

#include "menus/boss/boss_leaderboard.h"
#include "menus/boss/stage_claim.h"
#include "menus/framework/menu.h"

// The event in which all players drive a boss off together: the stage being fought, the way so far, the rewards for it, and the
// start of a match.
class BossBattle : public Menu {
public:
	Task<> OnOpen(MenuDataPtr openData) override;
	bool HasCustomEscKey() override;

	// Both are hidden until the players' progress is known.
	Ref<SceneObject> boss;
	Ref<SceneObject> page;
	Ref<BusyCover> loadingThrobber;

	// One for each form of the boss.
	Ref<SceneObject> BGDreadArmour;
	Ref<SceneObject> BGDreadDeck;
	Ref<SceneObject> BGDreadBoard;

	// Hears the integer "Stage".
	Ref<Animator> bossAnimator;
	Ref<Image> bossFigure;
	Ref<QM_TextUI> bossStageName;
	std::vector<Ref<Image>> bossAbilityIcon;
	Ref<ItemList> effectsContainer;
	Ref<Tooltip> tooltip;

	Ref<Countdown> timerText;
	Ref<QM_TextUI> globalScoreText;
	Ref<ItemList> stages;

	// Shown until the player has scored today.
	Ref<SceneObject> dailyRewardObject;
	Ref<Button> battleButton;

	Ref<Button> showLeaderboards;
	Ref<BossLeaderboard> leaderboards;
	Ref<Button> showBossInfo;
	Ref<BossInfoPopup> bossInfo;
	Ref<Button> showMilestones;
	Ref<BossGlobalMilestones> milestones;
	Ref<BossDefeatPopup> bossDefeatPopup;

	FIELDS_WITH_BASE(Menu, boss, page, loadingThrobber, BGDreadArmour, BGDreadDeck, BGDreadBoard, bossAnimator, bossFigure,
		bossStageName, bossAbilityIcon, effectsContainer, tooltip, timerText, globalScoreText, stages, dailyRewardObject,
		battleButton, showLeaderboards, leaderboards, showBossInfo, bossInfo, showMilestones, milestones, bossDefeatPopup)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	Task<> ShowEvent(std::shared_ptr<const BossBattleEvent> event);
	void SetUpGlobalProgress();
	void ShowBoss(const BossBattleEvent::Stage& stage);
	void BuildBossStageEffects(const Orvel::BossStageSettings& stage);
	void AddEffect(std::string_view name, VariableMap changes);
	Task<> ShowDailyHint();

	// First those of the stages, then that of the day.
	Task<> ClaimRewards();
	Task<> ShowBossDefeatedPopup(std::vector<StagePayment> payments);
	Task<> AttemptToClaimOutstandingRewards();
	void PlayBossBattle();

	std::shared_ptr<ZuvPlayer> player;
	BossProgress progress;
	BusyFlag showingRewards;
};
