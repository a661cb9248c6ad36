#pragma once

#include "engine/ui/scroll_view.h"
#include "menus/boss/boss_panel.h"
#include "menus/common/final_brackets.h"
#include "user/leaderboards/boss_leaderboard_handler.h"

// What one bracket of places gets.
class BossLeaderboardRewardEntry : public Component {
public:
	void SetDetails(const FinalBracket& bracket, const BossBattleEvent& event, const RewardHoverCallback& OnHoveredReward);

	Ref<QM_TextUI> title;
	Ref<Image> medal;

	// Marks the one that the player is in.
	Ref<SceneObject> activeReward;
	Ref<ItemList> rewardContainer;

	FIELDS(title, medal, activeReward, rewardContainer)
};

// What the event's board pays in the end.
class BossLeaderboardRewardsPopup : public BossPanel {
public:
	void Init(const BossBattleEvent& event, const BossBattleLeaderboardHandler::BossBattleLeaderboardRank& own);

	Ref<ScrollView> scrollRect;
	Ref<ItemList> entries;

	FIELDS_WITH_BASE(BossPanel, scrollRect, entries)

protected:
	void OnCreate() override;
};
