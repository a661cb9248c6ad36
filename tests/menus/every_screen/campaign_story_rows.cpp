/*
 * Plays matches of the starter campaigns up to a moment of their story. FirstTurn prepares the
 * progress, starts the match from the chart and stops at the first message. MoveIn goes on from
 * there, ending turns until the wanted round. These are real matches, so the waits for the other
 * side's turns are long.
 */
#include "data/all_data.h"
#include "ingame_ui/screen/in_game_ui.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "menus/widgets/kit.h"
#include "support/game/mode_setup.h"
#include "user/zuv_player.h"

namespace {

// A match of a starter campaign, at what is said first. The steps before it are complete.
auto FirstTurn(CampaignId campaign, int step)
{
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		for (const CampaignId each : {CampaignId::Campaign1, CampaignId::Campaign2, CampaignId::Campaign3}) {
			// Compares the campaigns by their order: for Campaign3 this completes the first two,
			// for Campaign4 all three.
			if (each < campaign)
				CompleteCampaign(game, each);
		}
		const CampaignData& data = *AllData::Get().allCampaignData.GetCampaignById(campaign);
		// Steps count from 1. For step 4 the first three are completed and claimed, and the row at
		// index 3 is clicked below.
		for (const CampaignStepData* before : data.campaignSteps | std::views::take(step - 1)) {
			game.Player().CompleteCampaignStep(campaign, before->campaignStepId);
			game.Player().ClaimRewardStep(campaign, before->campaignStepId);
		}
		game.WaitFor(MenuManager::Instance()->OpenMenu(data.name, nullptr, {.unloadCurrentScene = true}));
		game.WaitForScreen(data.name);
		game.Wait(1s);
		game.player.Click(ScriptedPlayer::PositionOf(*game.Find<ItemList>("stepContainer").Rows().at(step - 1)));
		game.WaitForScreen("Lobby");
		game.Press("confirmMap");
		game.WaitUntil([&] { return game.IsShown("confirmHandBtn"); });
		game.Press("confirmHandBtn");
		game.WaitUntil([&] { return game.IsShown("messageObject"); }, 5min);
		game.Wait(6s);
	};
}

// The player's move in that round, after turns without a card.
auto MoveIn(int round, CampaignId campaign, int step)
{
	return [=](EveryScreen& game) {
		FirstTurn(campaign, step)(game);
		const InGameUI& screen = *InGameUI::Instance();
		// More than a question: each time it is asked while a message is up, it clicks the message
		// away.
		const auto hasMove = [&] {
			if (game.IsShown("messageObject"))
				game.player.Click({640, 360});
			return screen.IsIdle() && game.IsShown("endTurnBtn") && game.Find<Button>("endTurnBtn").IsInteractable();
		};
		// In round 1 the body doesn't run if the player can move at once.
		for (game.WaitUntil(hasMove); screen.CurrentRound() < round; game.WaitUntil(hasMove, 5min)) {
			game.Press("endTurnBtn");
			// Gives the button time to go, so that the turn just ended isn't taken for the next
			// one.
			game.Wait(1s);
		}
		game.Wait(2s);
	};
}

} // namespace

SCREEN_ROWS(CampaignStories, {"TollBooth", "messageObject", FirstTurn(CampaignId::Campaign2, 1)},
	{"WideNet", "endTurnBtn", MoveIn(1, CampaignId::Campaign3, 4)}, {"Roots", "endTurnBtn", MoveIn(5, CampaignId::Campaign3, 5)},
	{"Inspection", "endTurnBtn", MoveIn(2, CampaignId::Campaign4, 1)},
	{"Washing", "endTurnBtn", MoveIn(1, CampaignId::Campaign4, 2)});
