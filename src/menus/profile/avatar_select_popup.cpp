/*
 * Lets the player look at avatars before settling on one. A tap changes only selectedAvatar, and
 * Apply writes its id to the save. UpdateAvatars redraws the tiles and the foot from those two
 * values, so it has to run after either changes.
 */
#include "menus/profile/avatar_select_popup.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "engine/scene/scene.h"
#include "menus/common/navigation.h"
#include "menus/common/open_records.h"
#include "menus/framework/menu_manager.h"
#include "menus/profile/cosmetic_rules.h"
#include "user/zuv_player.h"

namespace {

std::string HowToUnlock(const CosmeticObject& avatar)
{
	// An avatar without a text of its own gets the general one.
	return LocalizationManager::Instance().Format(
		avatar.lockedKey.empty() ? "Cosmetic.Locked" : avatar.lockedKey, avatar.lockedValue);
}

} // namespace

void AvatarSelectPopup::OnCreate()
{
	ProfilePage::OnCreate();
	Listen(closeBtn->onClick, &AvatarSelectPopup::HideClicked);
	Listen(closeBG->onClick, &AvatarSelectPopup::HideClicked);
	Listen(applyBtn->onClick, &AvatarSelectPopup::Apply);
	Listen(storeBtn->onClick, [this] {
		Audio::PlayClick();
		// Carries the avatar being looked at, which the save does not know, and is handed over
		// before GoTo leaves this menu.
		const auto wayBack = std::make_shared<MainMenuData>();
		wayBack->showAvatar = selectedAvatar;
		MenuManager::Instance()->SetRecord(wayBack);
		GoTo(MenuNames::Store, std::make_shared<StoreMenuData>(selectedAvatar->cosmeticId));
	});
}

void AvatarSelectPopup::Show(const CosmeticObject* chosen)
{
	// Set before the popup becomes active, because Fill keeps a choice that is already there. Show
	// without an argument drops one left unapplied earlier.
	selectedAvatar = chosen;
	Object().SetActive(true);
	AnalyticsManager::OpenPopup(Object().name, Object().GetScene()->name);
}

void AvatarSelectPopup::HideClicked()
{
	Audio::PlayClick();
	Hide();
}

void AvatarSelectPopup::Fill()
{
	// Without this, a second Fill would add every tile again.
	avatarContainer->Clear();
	for (const AvatarCosmeticObject* avatar : OfferedAvatars(*player)) {
		auto& tile = avatarContainer->Add<CosmeticTile>();
		tile.Init(*avatar);
		Listen(tile.onClick, [this, avatar] { SelectAvatar(*avatar); });
	}
	if (!selectedAvatar)
		selectedAvatar = AllData::Get().allCosmeticData.GetAvatarFromId(player->Data().selectedAvatarId);
	UpdateAvatars();
}

void AvatarSelectPopup::SelectAvatar(const CosmeticObject& avatar)
{
	Audio::PlaySelect();
	selectedAvatar = &avatar;
	UpdateAvatars();
}

void AvatarSelectPopup::UpdateAvatars()
{
	const CosmeticId saved = player->Data().selectedAvatarId;
	for (CosmeticTile* tile : avatarContainer->Object().FindAllBelow<CosmeticTile>()) {
		const CosmeticObject& avatar = tile->Cosmetic();
		// Compared by address, so selectedAvatar must point at the very record that the tile was
		// given.
		tile->Mark({.selected = &avatar == selectedAvatar,
			.locked = !IsAvailable(*player, avatar),
			.inUse = avatar.cosmeticId == saved});
	}

	const bool isLocked = selectedAvatar && !IsAvailable(*player, *selectedAvatar);
	lockedMessageTxt->SetText(isLocked ? HowToUnlock(*selectedAvatar) : "");
	// A locked avatar that the store does not lead to gets neither button, only the message.
	storeBtn->Object().SetActive(isLocked && selectedAvatar->gotoStore);
	applyBtn->Object().SetActive(!isLocked);
	// With avatar A saved, a tap on an available B enables the button; once B is applied it equals
	// the saved one and the button goes dead. With no selection at all it is shown but disabled.
	applyBtn->interactable = selectedAvatar && selectedAvatar->cosmeticId != saved;
}

void AvatarSelectPopup::Apply()
{
	Audio::PlayClick();
	// Needs a selection. UpdateAvatars sees to that by enabling the button only when there is one,
	// and by hiding it for a locked avatar.
	player->Data().selectedAvatarId = selectedAvatar->cosmeticId;
	player->Save();
	AnalyticsManager::SetAvatar(ToString(selectedAvatar->cosmeticId));
	UpdateAvatars();
}

REGISTER_KINDS(AvatarSelectPopup);
