#pragma once

#include "common/localisation/localised_text.h"
#include "menus/profile/options_sub_panel.h"
#include "menus/startup/quit_popup.h"
#include "menus/widgets/busy.h"

// The top bar's options: a page with the volumes and a few buttons, and the sub-panels that take its place one at a time.
class OptionsPanel : public Component {
public:
	// Screens set these. An open panel follows only the first, which also stands for the way to the account.
	static inline bool CanQuit = true;
	static inline bool CanChangeLanguage = true;

	void Show();
	void Hide();

	// One step back; false when there was nothing to close.
	bool TryHide();

	// These work while the panel is hidden too.
	void ToggleQuit();
	void ToggleNexus();
	void SetNexusClosed(std::function<void()> callback) { OnNexusClosed = std::move(callback); }

	// The page.
	Ref<SceneObject> optionsPanel;
	Ref<Button> closeBtn;
	Ref<Button> closeBG;
	Ref<Button> accountBtn;
	Ref<QM_TextUI> copyrightText;

	Ref<Button> backupBtn;
	Ref<SceneObject> backupLoadingSpinner;
	Ref<SceneObject> backupTick;

	Ref<Button> screenSizeBtn;
	Ref<OptionsSubPanel> screenSizePanel;
	Ref<Button> languageBtn;
	Ref<OptionsSubPanel> languagePanel;
	Ref<Button> creatorSupportBtn;
	Ref<OptionsSubPanel> nexusCreatorPanel;
	Ref<Button> quitBtn;

	// Lies outside the panel, since it is also shown without it; the owner of both names it.
	Ref<QuitPopup> quitPopup;

	FIELDS(optionsPanel, closeBtn, closeBG, accountBtn, copyrightText, backupBtn, backupLoadingSpinner, backupTick, screenSizeBtn,
		screenSizePanel, languageBtn, languagePanel, creatorSupportBtn, nexusCreatorPanel, quitBtn, Optional(quitPopup))

protected:
	void OnCreate() override;
	void OnEnable() override;
	void OnUpdate() override { FollowSwitches(); }
	void OnDisable() override;

private:
	void FollowSwitches();
	void ShowVersionLine();

	// Null shows the page.
	void TurnTo(OptionsSubPanel* subPanel);
	void OpenSubPanel(OptionsSubPanel& subPanel);
	void ShowQuitConfirm();
	void GoToAccount();
	Task<> BackupAsync();

	Ref<OptionsSubPanel> openSubPanel;
	std::function<void()> OnNexusClosed;
	BusyFlag backingUp;

	// The tick is shown until then, in real time.
	TimeSpan backupTickEnd = {};
};
