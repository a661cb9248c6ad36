#pragma once

#include "menus/common/top_bar.h"
#include "menus/quests/goal_tab.h"
#include "menus/quests/quest_button.h"
#include "menus/widgets/busy.h"

class ZuvPlayer;

// The notice board: today's quests and this week's, where they are claimed and replaced.
class Quests : public Menu {
public:
	// How long until the next quests of a period.
	static std::string GetLocalizedTimer(TimeSpan timeRemaining);

	Task<> OnOpen(MenuDataPtr openData) override;

	// One for each QuestPeriod.
	std::array<GoalTab, 2> tabs;
	Ref<TopBar> topBar;
	Ref<BusyCover> loadingThrobber;
	Ref<Countdown> newQuestTimerTxt;
	Ref<Tooltip> tooltip;

	// For a board whose quests could not be had.
	Ref<SceneObject> emptyNote;

	FIELDS_WITH_BASE(Menu, tabs, topBar, loadingThrobber, newQuestTimerTxt, tooltip, emptyNote)

protected:
	void OnCreate() override;

private:
	enum class Refresh { No, Yes };

	Task<> TrySetAllQuests();
	Task<> SetAllQuests(Refresh refresh);
	void ShowQuests();
	void ShowTab(Orvel::QuestPeriod period);

	Task<> ClaimQuest(Ref<QuestButton> row);
	Task<> RerollQuest(Ref<QuestButton> row);

	// After a refusal, or when the reply was lost: the quest may have been settled all the same, or on another device.
	Task<> CatchUp();

	// Lets the player repeat a failed request. True when it has succeeded and the screen is still there.
	Task<bool> Ask(const char* failureLine, std::function<Task<>()> request);

	std::shared_ptr<ZuvPlayer> player;
	std::optional<Orvel::ActiveQuests> activeQuests;
	Orvel::QuestPeriod shownPeriod = Orvel::QuestPeriod::Daily;
};
