/*
 * Brings up the charts of the starter campaigns in several states, the popup at a campaign's end,
 * and the first lesson. Progress is written to the player first and the chart is opened after it,
 * so that it shows that progress. Whether rewards are claimed matters as much as whether steps are
 * complete: an unclaimed one starts the reward summary when the chart opens.
 */
#include "data/all_data.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "support/game/mode_setup.h"
#include "user/zuv_player.h"

namespace {

auto Chart(const char* sceneName, std::vector<CampaignId> completed)
{
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		// With an empty list nothing is completed, which leaves Campaign3 locked.
		for (const CampaignId campaign : completed)
			CompleteCampaign(game, campaign);
		game.WaitFor(MenuManager::Instance()->OpenMenu(sceneName, nullptr, {.unloadCurrentScene = true}));
		game.WaitForScreen(sceneName);
	};
}

void OpenHalfWay(EveryScreen& game)
{
	game.BootToMainMenu();
	WinLesson(game, CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step1);
	WinLesson(game, CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step2);
	// Both rewards are claimed, so that no summary covers the chart.
	game.Player().ClaimRewardStep(CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step1);
	game.Player().ClaimRewardStep(CampaignId::Campaign1, CampaignStepId::StarterCampaign1_Step2);
	game.WaitFor(MenuManager::Instance()->OpenMenu("Campaign1", nullptr, {.unloadCurrentScene = true}));
	game.WaitForScreen("Campaign1");
}

// The last reward is still to be claimed.
void OpenAtItsEnd(EveryScreen& game, CampaignId campaign)
{
	game.BootToMainMenu();
	CompleteCampaign(game, CampaignId::Campaign1);
	CompleteCampaign(game, campaign);
	const CampaignData& data = *AllData::Get().allCampaignData.GetCampaignById(campaign);
	// Leaves out the last step: of five steps, the first four would be claimed. The campaign needs
	// at least one step for this.
	for (const CampaignStepData* step : data.campaignSteps | std::views::take(data.campaignSteps.size() - 1))
		game.Player().ClaimRewardStep(campaign, step->campaignStepId);
	game.WaitFor(MenuManager::Instance()->OpenMenu(data.name, nullptr, {.unloadCurrentScene = true}));
	// Has no limit of its own and ends only when the summary can be confirmed. Whatever can be
	// skipped until then is skipped.
	while (!game.IsShown("summary/confirmButton")) {
		game.Wait(500ms);
		if (game.IsShown("skipAll"))
			game.Press("skipAll");
	}
	game.Press("summary/confirmButton");
	game.WaitUntil([] { return !MenuPopups::IsPopupActive(); });
}

void OpenLesson(EveryScreen& game)
{
	// Has to be set before the sign-in, so that the new player starts with the tutorial.
	game.startsWithTutorial = true;
	game.BootToTitle();
	game.SignIn(game.SignUp());
	game.Press("playBtn");
	game.Press("skipButton");
	game.WaitUntil([&] { return game.IsShown("messageObject"); });
	game.Wait(5s);
}

} // namespace

SCREEN_ROWS(StarterCampaigns, {"Campaign1", "Campaign1", OpenHalfWay},
	{"Campaign2", "Campaign2", Chart("Campaign2", {CampaignId::Campaign1})},
	{"Campaign3Locked", "Campaign3", Chart("Campaign3", {})},
	{"Campaign4", "Campaign4", Chart("Campaign4", {CampaignId::Campaign3})},
	{"Campaign1End", "endOfCampaignPopup", [](EveryScreen& game) { OpenAtItsEnd(game, CampaignId::Campaign1); }},
	{"Campaign1After", "Campaign1",
		[](EveryScreen& game) {
			OpenAtItsEnd(game, CampaignId::Campaign1);
			// The popup follows the summary with a delay, and Escape would miss it if pressed at
			// once.
			game.WaitUntil([&] { return game.IsShown("endOfCampaignPopup"); });
			game.PressKey(Key::Escape);
		}},
	{"Campaign2End", "endOfCampaignPopup", [](EveryScreen& game) { OpenAtItsEnd(game, CampaignId::Campaign2); }},
	{"Lesson", "messageObject", OpenLesson});
