#pragma once

#include "engine/ui/widget.h"
#include "menus/boss/boss_progress.h"
#include "menus/framework/popup_panels.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/kit.h"
#include "user/leaderboards/boss_leaderboard_handler.h"

// How a boss event went for all players together and for this one, with what it has paid.
class BossBattleEndedPopup : public BossEndPopup {
public:
	Task<> ShowBossBattleEnded(
		std::shared_ptr<const BossBattleEvent> event, Vessa::Wallets paidRewards, Vessa::Wallets paidSharedRewards) override;
	void OnEscape() override { ClaimBossBattleRewards().IgnoreFailure(); }

	// Until everything is known.
	Ref<SceneObject> frame;
	Ref<Image> bossIcon;
	Ref<QM_TextUI> stageCompletedText;
	Ref<QM_TextUI> globalScore;
	Ref<QM_TextUI> currentRank;
	Ref<Image> currentMedal;
	Ref<QM_TextUI> rankText;
	Ref<QM_TextUI> currentScore;
	Ref<Button> claimAllButton;
	Ref<Button> closeButton;

	FIELDS(frame, bossIcon, stageCompletedText, globalScore, currentRank, currentMedal, rankText, currentScore, claimAllButton,
		closeButton)

protected:
	void OnCreate() override;

private:
	void ShowReachedStage(const BossProgress& progress);
	void ShowStanding(const BossBattleEvent& event, const BossBattleLeaderboardHandler::BossBattleLeaderboardRank& standing);

	// They are paid already; this reveals them.
	Task<> ClaimBossBattleRewards();

	Vessa::Wallets rewards;
	Vessa::Wallets sharedRewards;
	BusyFlag claiming;
};
