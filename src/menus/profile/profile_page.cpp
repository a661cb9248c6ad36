/*
 * Fetches the player for the derived pages and passes changes on to Fill, except while the page is
 * hidden or there is no player.
 */
#include "menus/profile/profile_page.h"

#include "common/localisation/localization_manager.h"
#include "menus/common/player_info.h"
#include "user/game.h"

void ProfilePage::OnCreate()
{
	player = Game::PlayerWithWallets();
	Messaging<Common::PlayerInfo::LevelUpdated>::Register({this, &ProfilePage::Refresh});
	Listen(LocalizationManager::Instance().OnLanguageChanged, &ProfilePage::Refresh);
}

void ProfilePage::Refresh()
{
	if (player && Object().IsActiveInHierarchy())
		Fill();
}
