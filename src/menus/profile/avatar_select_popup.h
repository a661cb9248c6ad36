#pragma once

#include "menus/profile/cosmetic_tile.h"
#include "menus/profile/profile_page.h"
#include "menus/widgets/kit.h"

// Chooses the player's avatar. One that is locked tells how to get it instead.
class AvatarSelectPopup : public ProfilePage {
public:
	// Begins with the player's own, or with the one given.
	void Show(const CosmeticObject* chosen = nullptr);
	void Hide() { Object().SetActive(false); }

	Ref<Button> closeBtn;
	Ref<Button> closeBG;
	Ref<ItemList> avatarContainer;
	Ref<Button> applyBtn;
	Ref<QM_TextUI> lockedMessageTxt;
	Ref<Button> storeBtn;

	FIELDS(closeBtn, closeBG, avatarContainer, applyBtn, lockedMessageTxt, storeBtn)

protected:
	void OnCreate() override;
	void Fill() override;

private:
	void HideClicked();
	void SelectAvatar(const CosmeticObject& avatar);
	void UpdateAvatars();
	void Apply();

	// Not the player's until it is applied.
	const CosmeticObject* selectedAvatar = nullptr;
};
