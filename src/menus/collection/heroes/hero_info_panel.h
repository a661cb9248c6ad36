#pragma once

#include "engine/ui/scroll_view.h"
#include "menus/collection/collection_host.h"
#include "menus/rewards/hero_displays.h"
#include "menus/rewards/reward_item.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/tooltip.h"

// One level of a hero, with what it pays.
class HeroLevelRewardsItem : public Component {
public:
	void Init(HeroId heroId, int rewardLevel, int currentLevel, RewardHoverCallback OnHovered);

	Ref<QM_TextUI> heroLevel;
	Ref<Image> heroLevelBanner;

	// One of these shows: for the next level, the later ones and those that were reached.
	Ref<SceneObject> active;
	Ref<SceneObject> locked;
	Ref<SceneObject> claimed;
	Ref<ItemList> rewardContainer;

	FIELDS(heroLevel, heroLevelBanner, active, locked, claimed, rewardContainer)

private:
	Task<> ShowRewards(HeroId heroId, int level, RewardHoverCallback OnHovered);
};

// The page of one hero: figure, card, abilities, and the rewards of every level.
class HeroInfoPanel : public Component {
public:
	void Init(CollectionHost& newHost) { host = &newHost; }

	// Ends when all has loaded. "open" is false for a step from one hero to the next. Does nothing while a hero loads.
	Task<> SetHeroAndShow(HeroId heroId, bool open);
	void NextHero() { Step(1); }
	void PrevHero() { Step(-1); }
	void Hide();

	// True when it was shown.
	bool TryClose();

	// What the page takes the place of.
	Ref<SceneObject> gallery;

	Ref<Button> closeButton;
	Ref<Button> nextHeroButton;
	Ref<Button> prevHeroButton;

	// The first is for a hero whom the player owns, the second for the others.
	Ref<Button> createDeck;
	Ref<Button> getHeroButton;

	Ref<QM_TextUI> heroName;

	// A hero who was never played has no level.
	Ref<SceneObject> levelLine;
	Ref<Image> heroLevelBanner;
	Ref<QM_TextUI> currentHeroLevel;
	Ref<ProgressBar> heroXpBar;
	Ref<SceneObject> maxXpObj;
	Ref<HeroAbilityInfoDisplay> heroAbilityDisplay;

	// Their scales are those of the board's units and of cards.
	Ref<SceneObject> heroContainer;
	Ref<SceneObject> playerHeroCardContainer;

	Ref<ScrollView> scrollRect;
	Ref<SceneObject> levelTemplate;

	// For the tenth and the last.
	Ref<SceneObject> greatLevelTemplate;
	Ref<Tooltip> tooltip;
	Ref<BusyCover> loadingPanel;

	FIELDS(Optional(gallery), closeButton, nextHeroButton, prevHeroButton, createDeck, getHeroButton, heroName, levelLine,
		heroLevelBanner, currentHeroLevel, heroXpBar, maxXpObj, heroAbilityDisplay, heroContainer, playerHeroCardContainer,
		scrollRect, levelTemplate, greatLevelTemplate, tooltip, loadingPanel)

protected:
	void OnCreate() override;

private:
	void Show(bool isShown);
	void Step(int direction);
	void GetHeroClicked();
	void CreateDeckClicked();
	Task<> ShowHero(HeroId heroId);
	void ShowLevels(HeroId heroId, int currentLevel);

	CollectionHost* host = nullptr;
	HeroId lastHero = HeroId::None;

	// What lastHero's page shows is complete.
	bool hasLoaded = false;
};
