#pragma once

#include "menus/common/hero_stand.h"
#include "menus/end_of_match/end_game_levelling.h"
#include "menus/end_of_match/match_exit.h"
#include "menus/widgets/tooltip.h"

#include <deque>

// The screen after a match. It buys the levels that the match has paid for and shows the experience, then a page of the quests
// that moved and one of the feats that were completed. A click anywhere cuts short what is counting up.
class EndGameRewards : public Menu, public PressHandler {
public:
	Task<> OnOpen(MenuDataPtr openData) override;
	void OnClose() override;
	bool HasCustomEscKey() override;
	void OnClick(const PointerEvent&) override { SkipClicked(); }

	Ref<HeroStand> heroContainer;
	Ref<SceneObject> victoryObject;
	Ref<SceneObject> defeatObject;
	Ref<QM_TextUI> defeatTitle;

	// Now and then after a number of defeats in a row.
	Ref<SceneObject> lossStreakTip;

	// Why a lesson that was not won has earned nothing.
	Ref<SceneObject> lessonTip;

	// Why the match has earned only experience.
	Ref<SceneObject> metOftenTip;

	// Hears the bool "XP" when the match earns any, and the trigger "Press" when a page is turned.
	Ref<Animator> panelAnimator;
	Ref<SceneObject> xpPage;
	Ref<EndGameLevelling> playerLevelling;
	Ref<EndGameLevelling> heroLevelling;
	Ref<SceneObject> questsPage;
	Ref<ItemList> questContainer;
	Ref<SceneObject> featsPage;
	Ref<ItemList> featContainer;
	Ref<Tooltip> tooltip;

	Ref<Button> nextBtn;
	Ref<Button> confirmBtn;
	Ref<Button> skipBtn;
	Ref<SceneObject> spinner;

	FIELDS_WITH_BASE(Menu, heroContainer, victoryObject, defeatObject, defeatTitle, lossStreakTip, lessonTip, metOftenTip,
		panelAnimator, xpPage, playerLevelling, heroLevelling, questsPage, questContainer, featsPage, featContainer, tooltip,
		nextBtn, confirmBtn, skipBtn, spinner)

protected:
	void OnCreate() override;

private:
	void ShowWhetherItEarns(bool earns);
	bool HasCounted() const;
	Task<> ShowEarnings();
	Task<> TryLevelUp(EndGameLevelling& panel, HeroId hero);
	Task<> ShowLevelRewards();
	Task<> InitQuests();
	Task<> InitFeats();

	// Lets the player leave while the request takes long. Levels that are due can still be bought later.
	Task<> WaitForServices(Task<> request);

	void ShowButtons();
	Task<> NextClicked();
	void SkipClicked();
	void ConfirmClicked();

	std::shared_ptr<const EndGameMenuData> result;
	std::shared_ptr<ZuvPlayer> player;

	Ref<SceneObject> shownPage;
	std::deque<Ref<SceneObject>> pagesLeft;

	// Each shows one quest at its new score.
	std::vector<std::function<void()>> finishQuests;

	bool isPageReady = false;
	bool isStalled = false;
	bool canSkip = false;
	bool hasSkipped = false;
};
