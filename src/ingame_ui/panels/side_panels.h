#pragma once

#include "ingame_ui/panels/boss_panels.h"
#include "ingame_ui/screen/in_game_ui.h"

struct MapData;

// A panel that slides over one side of the board. Its button's animator hears the bool "Open".
class SidePanel : public Component {
public:
	bool IsOpen() const { return Object().IsActive(); }
	void SetOpen(bool open);

	Ref<Button> button;
	Ref<Button> closeButton;

	FIELDS(button, closeButton)

protected:
	void OnDisable() override;
};

// The side panels of the match screen, of which one is open at a time. A press beside it closes it.
class SidePanels : public Component {
public:
	// Offers the panels that the kind of match has, and fills them.
	void Init(const InGameUI::InGameMenuData& match);
	void ShowMap(const MapData& map);

	void Toggle(SidePanel& panel);
	void CloseAll();
	bool IsAnyOpen() const { return blockerObject->Object().IsActive(); }

	Ref<Button> blockerObject;
	Ref<SidePanel> optionsPanel;
	Ref<SidePanel> historyPanel;

	Ref<SidePanel> mapInfoPanel;
	Ref<Image> mapIcon;
	Ref<Text> mapTitleText;
	Ref<Text> mapDescriptionText;

	Ref<SidePanel> matchEffectPanel;
	Ref<SceneObject> matchEffectContainer;
	Ref<Text> actName;
	Ref<Text> actDescription;

	Ref<SidePanel> itemsPanel;
	Ref<SceneObject> itemsContainer;
	Ref<SceneObject> itemsBattleEffectContainer;

	Ref<BossInGameInfoPanel> bossEffectsPanel;
	Ref<InfoPopup> effectTemplate;

	FIELDS(blockerObject, optionsPanel, historyPanel, mapInfoPanel, mapIcon, mapTitleText, mapDescriptionText, matchEffectPanel,
		matchEffectContainer, actName, actDescription, itemsPanel, itemsContainer, itemsBattleEffectContainer, bossEffectsPanel,
		effectTemplate)

protected:
	void OnCreate() override;

private:
	void ShowTitle(const GameInfo& gameInfo);
	void AddMatchEffectToList(const InGameUI::InGameMenuData& match, SceneObject& parent);

	std::vector<Ref<SidePanel>> panels;
};
