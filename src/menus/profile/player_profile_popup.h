#pragma once

#include "engine/ui/toggle.h"
#include "menus/profile/avatar_select_popup.h"

// The player's profile on the main menu: three tabs, each a ProfilePage, and the avatar picker over them.
class PlayerProfilePopup : public Component {
public:
	void Show();
	void Hide();
	void OpenEmotes();

	Ref<Button> closeBtn;
	Ref<Button> bgBtn;
	Ref<Button> changeAvatar;
	Ref<AvatarSelectPopup> avatarSelectPopup;

	Ref<Toggle> profileToggle;
	Ref<Toggle> statsToggle;
	Ref<Toggle> emotesToggle;
	Ref<SceneObject> profileTab;
	Ref<SceneObject> statsTab;
	Ref<SceneObject> emotesTab;

	FIELDS(closeBtn, bgBtn, changeAvatar, avatarSelectPopup, profileToggle, statsToggle, emotesToggle, profileTab, statsTab,
		emotesTab)

protected:
	void OnCreate() override;

private:
	void HideClicked();
	void ChangeAvatar();
	void ChangeTab();
};
