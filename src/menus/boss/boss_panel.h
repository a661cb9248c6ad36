#pragma once

#include "engine/ui/widget.h"
#include "ingame_ui/panels/boss_panels.h"
#include "menus/boss/stage_widgets.h"
#include "menus/rewards/hero_displays.h"
#include "menus/widgets/tooltip.h"

// A panel over the boss's screen. Its cross, a click beside it and Escape close it. Its template is based on "kit/popup".
class BossPanel : public Component {
public:
	void Show();
	void Hide();

	Ref<Button> closeButton;
	Ref<Button> backgroundButton;
	Ref<Tooltip> tooltip;

	FIELDS(closeButton, backgroundButton, Optional(tooltip))

protected:
	void OnCreate() override;
};

// What the stage being fought is like: the boss's abilities, the effects of the match and its phases, and the cards that are
// banned.
class BossInfoPopup : public BossPanel {
public:
	// Once.
	void Init(const BossProgress& progress);

	Ref<QM_TextUI> bossStageName;
	Ref<HeroAbilityInfoDisplay> heroAbilityDisplay;

	// Gives way to the banned cards.
	Ref<SceneObject> introduction;
	Ref<Image> bossIcon;
	Ref<QM_TextUI> bossDescription;
	Ref<BossEffectList> effects;
	Ref<SceneObject> bannedCards;
	Ref<ItemList> bannedCardContainer;

	FIELDS_WITH_BASE(BossPanel, bossStageName, heroAbilityDisplay, introduction, bossIcon, bossDescription, effects, bannedCards,
		bannedCardContainer)

private:
	void SetBannedCards(const std::vector<CardId>& cards);
};

// All stages with what they pay, and how far the players have come.
class BossGlobalMilestones : public BossPanel {
public:
	void Init(const BossProgress& progress);

	Ref<Countdown> timerText;
	Ref<QM_TextUI> globalScoreText;
	Ref<ItemList> stages;

	FIELDS_WITH_BASE(BossPanel, timerText, globalScoreText, stages)
};

// Tells that a stage has been beaten, or with the last one the boss itself.
class BossDefeatPopup : public BossPanel {
public:
	// Ends when the player has closed it.
	Task<> Show(BossProgress progress, int stageIndex);

	Ref<QM_TextUI> heading;
	Ref<QM_TextUI> description;
	Ref<Image> icon;
	Ref<Button> confirmButton;

	FIELDS_WITH_BASE(BossPanel, heading, description, icon, confirmButton)

protected:
	void OnCreate() override;
};
