#include "menus/campaigns/starter_campaign.h"

#include "data/all_data.h"
#include "menus/framework/menu_manager.h"
#include "support/game/game_test.h"
#include "user/zuv_player.h"

namespace {

class StarterCampaignTest : public GameTest {
protected:
	void SetUp() override { BootToMainMenu(); }

	void Open(const char* sceneName)
	{
		WaitFor(MenuManager::Instance()->OpenMenu(sceneName, nullptr, {.unloadCurrentScene = true}));
		WaitForScreen(sceneName);
	}
};

} // namespace

TEST_F(StarterCampaignTest, Opens)
{
	Open("Campaign1");
}
