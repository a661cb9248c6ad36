/*
 * Shows one of three tabs according to three toggles, and reports each opening to analytics.
 * Changes of the toggles lead to ChangeTab, which sets all three tabs from the toggles' present
 * state. Hiding closes the avatar picker along with the popup, and then saves the player.
 */
#include "menus/profile/player_profile_popup.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "engine/scene/scene.h"
#include "user/game.h"
#include "user/zuv_player.h"

void PlayerProfilePopup::OnCreate()
{
	Listen(closeBtn->onClick, &PlayerProfilePopup::HideClicked);
	Listen(bgBtn->onClick, &PlayerProfilePopup::HideClicked);
	Listen(changeAvatar->onClick, &PlayerProfilePopup::ChangeAvatar);
	for (const Ref<Toggle>& toggle : {profileToggle, statsToggle, emotesToggle}) {
		Listen(toggle->onValueChanged, [this](bool isOn) {
			if (!isOn)
				return;
			Audio::PlaySelect();
			ChangeTab();
		});
	}
}

void PlayerProfilePopup::Show()
{
	Object().SetActive(true);
	AnalyticsManager::OpenPopup(Object().name, Object().GetScene()->name);
}

void PlayerProfilePopup::Hide()
{
	avatarSelectPopup->Hide();
	Object().SetActive(false);

	// For the emotes that were looked at.
	if (const auto player = Game::Player())
		player->Save();
}

void PlayerProfilePopup::OpenEmotes()
{
	// Set silently, so no select sound is played; for the same reason the listener does not run,
	// and ChangeTab has to be called here.
	emotesToggle->SetIsOnWithoutNotify(true);
	ChangeTab();
	Show();
}

void PlayerProfilePopup::HideClicked()
{
	Audio::PlayClick();
	Hide();
}

void PlayerProfilePopup::ChangeAvatar()
{
	Audio::PlayClick();
	avatarSelectPopup->Show();
}

void PlayerProfilePopup::ChangeTab()
{
	profileTab->SetActive(profileToggle->IsOn());
	statsTab->SetActive(statsToggle->IsOn());
	emotesTab->SetActive(emotesToggle->IsOn());
}

REGISTER_KINDS(PlayerProfilePopup);
