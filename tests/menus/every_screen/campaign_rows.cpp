#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "support/game/mode_setup.h"
#include "user/zuv_player.h"

namespace {

auto Chart(const char* sceneName, std::vector<CampaignId> completed)
{
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		for (const CampaignId campaign : completed)
			CompleteCampaign(campaign);
		game.WaitFor(MenuManager::Instance()->OpenMenu(sceneName, nullptr, {.unloadCurrentScene = true}));
		game.WaitForScreen(sceneName);
	};
}

void OpenHalfWay(EveryScreen& game)
{
	game.BootToMainMenu();
	game.Player().CompleteCampaignStep(CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step1);
	game.Player().CompleteCampaignStep(CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step2);
	game.Player().ClaimRewardStep(CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step1);
	game.Player().ClaimRewardStep(CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step2);
	game.WaitFor(MenuManager::Instance()->OpenMenu("Campaign1", nullptr, {.unloadCurrentScene = true}));
	game.WaitForScreen("Campaign1");
}

} // namespace

SCREEN_ROWS(StarterCampaigns, {"Campaign1", "Campaign1", OpenHalfWay},
	{"Campaign2", "Campaign2", Chart("Campaign2", {CampaignId::Campaign1})},
	{"Campaign3Locked", "Campaign3", Chart("Campaign3", {})},
	{"Campaign4", "Campaign4", Chart("Campaign4", {CampaignId::Campaign3})});
