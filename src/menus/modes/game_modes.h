#pragma once

#include "engine/ui/toggle.h"
#include "menus/common/open_records.h"
#include "menus/common/shortcuts.h"
#include "menus/modes/daily_challenge_button.h"
#include "menus/modes/duel_buttons.h"

enum class GameModeTab { Campaign, Multiplayer, Challenge, Adventure };

// Where that kind of match has its poster. None has the duel's.
GameModeTab TabOf(GameType gameType);

// The departure hall, from which every kind of match is started. It is opened with a GameModesMenuData.
class GameModes : public Menu {
public:
	// A wall of the hall. Whatever GameModeButton lies below its panel is one of its posters.
	struct Tab {
		std::vector<GameModeButton*> Posters() const { return panel->FindAllBelow<GameModeButton>(Search::IncludeInactive); }

		Ref<Toggle> toggle;
		Ref<NotificationPip> pip;
		Ref<SceneObject> panel;

		FIELDS(Required(toggle), Required(pip), Required(panel))
	};

	Task<> OnOpen(MenuDataPtr openData) override;

	// In the order of GameModeTab.
	std::array<Tab, 4> tabs;
	Ref<Shortcuts> shortcuts;
	Ref<DailyChallengeButton> dailyChallengeMode;
	Ref<PrivateMatchGameModeButton> privateMatchGameMode;

	FIELDS_WITH_BASE(Menu, tabs, shortcuts, dailyChallengeMode, privateMatchGameMode)

private:
	void Init();
	void InitTab(GameModeTab which);
	void OpenTab(GameModeTab which);
	void UpdateButtons();
	void UpdatePip(const Tab& tab);

	const Tab& Get(GameModeTab which) const { return tabs.at(size_t(which)); }

	std::shared_ptr<const GameModesMenuData> gameModesMenuData;
};
