#pragma once

#include "menus/modes/game_mode_button.h"
#include "menus/widgets/kit.h"
#include "menus/widgets/scrolling_text.h"

struct BaseServerEvent;
struct BossBattleEvent;
struct RankedSeasonEvent;

// A mode that is on only while a timed event runs. Its poster counts down to the end of this one or the start of the next,
// and refreshes itself then. Its template is "modes/event_poster".
class EventGameModeButton : public EarnedGameModeButton {
public:
	// Over the picture while an event runs, and between events.
	Ref<SceneObject> availableObject;
	Ref<SceneObject> lockedObject;
	Ref<SceneObject> comingSoonObject;
	Ref<SceneObject> countdownObject;
	Ref<SceneObject> countdownWarning;
	Ref<Countdown> countdownTimer;
	Ref<ScrollingText> scrollingBanner;

	FIELDS_WITH_BASE(GameModeButton, availableObject, lockedObject, comingSoonObject, countdownObject, countdownWarning,
		countdownTimer, scrollingBanner)

protected:
	using EarnedGameModeButton::EarnedGameModeButton;

	void OnUpdate() override;

	// The event counts as over for the length of its grace time.
	void ShowRunning(const BaseServerEvent& event, TimeSpan graceTime);
	void ShowUpcoming(const BaseServerEvent& event);
	void ShowComingSoon();
	void ShowBanner(const std::string& text);

private:
	enum class Phase { Running, Upcoming, ComingSoon };

	void ShowPhase(Phase phase);
	void ShowTimeLeft();

	std::optional<DateTime> shownEnd;
	std::optional<DateTime> refreshTime;
};

// Leads to the ranked season.
class RankedGameModeButton : public EventGameModeButton {
public:
	RankedGameModeButton() : EventGameModeButton(GameType::RankedSeason) {}

	Task<> UpdateUI() override;
	void SeenNotifications() override;

	Ref<Image> seasonBackground;
	Ref<Image> seasonBannerIcon;

	FIELDS_WITH_BASE(EventGameModeButton, seasonBackground, seasonBannerIcon)

protected:
	int RequiredLevel() const override;
	void Clicked() override;

private:
	// Null for no season in particular.
	void ShowSeason(const RankedSeasonEvent* season);
};

// Leads to the boss event.
class BossBattleGameModeButton : public EventGameModeButton {
public:
	BossBattleGameModeButton() : EventGameModeButton(GameType::BossBattle) {}

	Task<> UpdateUI() override;
	void SeenNotifications() override;

	Ref<Image> bossBG;

	// Stands there while no boss does.
	Ref<SceneObject> bossShadow;

	Ref<SceneObject> currentBossStage;
	Ref<Image> currentBossStageIcon;
	Ref<QM_TextUI> currentBossStageText;

	FIELDS_WITH_BASE(EventGameModeButton, bossBG, bossShadow, currentBossStage, currentBossStageIcon, currentBossStageText)

protected:
	int RequiredLevel() const override;
	void Clicked() override;

private:
	Task<> ShowBoss(std::shared_ptr<const BossBattleEvent> event);

	int bossStage = 0;
};
