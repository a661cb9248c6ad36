#pragma once

#include "data/art.h"
#include "menus/boss/boss_progress.h"
#include "menus/rewards/reward_item.h"

// When the screens show the event as over.
DateTime EndOfPlay(const BossBattleEvent& event);
void CountDownToEndOfPlay(Countdown& timer, const BossBattleEvent& event);

// The boss's name with the number of its stage.
std::string TitleOf(const BossBattleEvent::Stage& stage);

// The boss's picture for a stage, out of one of its lists. A stage beyond the pictures has the last.
SpriteReference PictureOf(
	const BossBattleEvent::Stage& stage, std::vector<SpriteReference> BossArtData::* pictures = &BossArtData::stagePortrait);

// One stage on the way: the sign of its storm, and a bar that the shared score fills.
class BossStageBar : public Component {
public:
	void Show(const BossProgress& progress, int stageIndex);

	Ref<Image> stageIcon;
	Ref<ProgressBar> stageFillbar;
	Ref<SceneObject> completedObject;

	FIELDS(stageIcon, stageFillbar, completedObject)
};

// The same with what the stage pays.
class BossStageInfo : public BossStageBar {
public:
	void Show(const BossProgress& progress, int stageIndex, const RewardHoverCallback& OnHoveredReward);

	Ref<QM_TextUI> stageTitle;
	Ref<ItemList> stageRewardContainer;
	Ref<SceneObject> claimedObject;

	FIELDS_WITH_BASE(BossStageBar, stageTitle, stageRewardContainer, claimedObject)
};
