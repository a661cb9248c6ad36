/*
 * Supplies the table of training and adventure screens, pairing each row's names with a function
 * that brings the game there. Each opener boots to the main menu first and then replaces the
 * current scene, so a row needs nothing from the row before it.
 */
#include "menus/campaigns/adventure_select.h"
#include "menus/every_screen/every_screen.h"
#include "menus/framework/menu_manager.h"
#include "support/game/mode_setup.h"

namespace {

void Open(EveryScreen& game, const char* scene, MenuDataPtr data = nullptr)
{
	game.WaitFor(MenuManager::Instance()->OpenMenu(scene, std::move(data), {.unloadCurrentScene = true}));
}

void OpenTraining(EveryScreen& game)
{
	game.BootToMainMenu();
	Open(game, "TrainingCampaign");
}

void OpenTrainingInfo(EveryScreen& game)
{
	OpenTraining(game);
	game.Press("trainingInfoBtn");
}

auto List(CampaignId campaign)
{
	// Captures the campaign by value, since the returned function runs long after this call has
	// ended.
	return [=](EveryScreen& game) {
		game.BootToMainMenu();
		// The campaigns have to exist before the screen opens with one of them selected.
		AddTestCampaigns();
		auto record = std::make_shared<AdventureSelect::AdventureSelectMenuData>();
		record->selectedCampaign = campaign;
		Open(game, MenuNames::AdventureSelect, record);
	};
}

void OpenSinglePlayer(EveryScreen& game)
{
	game.BootToMainMenu();
	Open(game, "SinglePlayer");
}

} // namespace

SCREEN_ROWS(Training, {"Training", "TrainingCampaign", OpenTraining}, {"TrainingInfo", "trainingInfoPopup", OpenTrainingInfo},
	{"AdventureList", "AdventureSelect", List(CampaignId::NoCampaign)},
	{"AdventureFree", "AdventureSelect", List(CampaignId::Campaign2)},
	{"AdventureLocked", "AdventureSelect", List(CampaignId::LunetTheAmazing)},
	{"SinglePlayer", "SinglePlayer", OpenSinglePlayer});
