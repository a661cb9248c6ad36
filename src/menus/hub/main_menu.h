#pragma once

#include "menus/common/open_records.h"
#include "menus/common/shortcuts.h"
#include "menus/common/top_bar.h"
#include "menus/common/tracked_quest.h"
#include "menus/hub/last_game_played_button.h"
#include "menus/inbox/inbox_ui.h"
#include "menus/profile/player_profile_popup.h"
#include "menus/rewards/daily_reward_popup.h"

class ZuvPlayer;
struct Sku;

// The quay that every run comes to, and comes back to: the ways to all other screens, and what waits for the player today.
class MainMenu : public Menu {
public:
	using MainMenuData = ::MainMenuData;

	Task<> OnOpen(MenuDataPtr openData) override;
	void OnClose() override;
	bool HasCustomEscKey() override;

	Ref<TopBar> topBar;
	Ref<Shortcuts> leftButtons;
	Ref<Button> playBtn;
	Ref<Button> playerProfileBtn;
	Ref<PlayerProfilePopup> playerProfilePopup;
	Ref<InboxUI> inbox;
	Ref<LastGamePlayedButton> lastGamePlayedBtn;
	Ref<QM_TextUI> buildInfo;

	Ref<SceneObject> questsContainer;
	std::vector<Ref<TrackedQuest>> dailyQuests;
	std::vector<Ref<TrackedQuest>> weeklyQuests;

	Ref<Button> dailyChallengeBtn;
	Ref<SceneObject> dailyChallengeGlow;
	Ref<SceneObject> dailyChallengeTick;

	Ref<Button> dailyRewardBtn;
	Ref<SceneObject> dailyRewardGlow;
	Ref<SceneObject> dailyRewardTick;
	Ref<SceneObject> dailyRewardWarning;
	Ref<DailyRewardPopup> dailyRewardPopup;

	Ref<Button> bossBattleBtn;
	Ref<Image> bossBattleIcon;
	Ref<SceneObject> bossBattleGlow;
	Ref<SceneObject> bossBattleTick;

	// The market's, for whoever did not go back there from its last lesson.
	Ref<SceneObject> endOfCampaignPopup;
	Ref<Button> endCampaignBtn;
	Ref<Button> closeFarewellBtn;

	FIELDS_WITH_BASE(Menu, topBar, leftButtons, playBtn, playerProfileBtn, playerProfilePopup, inbox, lastGamePlayedBtn,
		buildInfo, questsContainer, dailyQuests, weeklyQuests, dailyChallengeBtn, dailyChallengeGlow, dailyChallengeTick,
		dailyRewardBtn, dailyRewardGlow, dailyRewardTick, dailyRewardWarning, dailyRewardPopup, bossBattleBtn, bossBattleIcon,
		bossBattleGlow, bossBattleTick, endOfCampaignPopup, endCampaignBtn, closeFarewellBtn)

protected:
	void OnCreate() override;
	void OnUpdate() override;

private:
	void PlayClicked();
	void ShowPlayerProfile();
	void DailyRewardClicked();
	void DailyChallengeClicked();
	void BossBattleClicked();

	void FollowTime();
	void OnSkuSettingsChanged(const Sku&) { RefreshState(); }
	void OnLocsChanged();
	void RefreshSettings();
	void RefreshState();
	void DailyRewardPipButton();
	void UpdateDailyChallengePipGlow();
	Task<> BossPipButton();
	Task<> InitQuests();
	Task<> RenewQuests();

	// These are in opening_popups.cpp.
	Task<> ShowMainMenuPopups();
	Task<> ShowFarewell();
	Task<> TryShowBossBattleEndedPopup();
	Task<> ClaimBossEnd();

	// The screen lasts no longer than its player's run.
	std::shared_ptr<ZuvPlayer> player;

	bool IsUnderMaintenance = false;
	bool HasOpened = false;
	DateTime LastSkuRefresh;

	// What the marks of the day stand for, and when the services have other quests.
	int shownChallenge = 0;
	bool isRewardReady = false;
	std::optional<DateTime> nextQuests;

	// Until the services have told them, there is nothing to list.
	bool hasQuests = false;
};
