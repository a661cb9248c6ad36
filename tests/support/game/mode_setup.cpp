/*
 * Swaps the shipped campaigns for small ones and marks their steps as won. The test campaigns are
 * laid over a copy of the shipped records that has lost its campaigns folder, so none from there
 * remain beside them. Winning a step needs a loaded player, and is recorded both in the save and
 * in the services' database.
 */
#include "support/game/mode_setup.h"

#include "data/game_data.h"
#include "engine/core/paths.h"
#include "local_services/bank/bank.h"
#include "local_services/claims.h"
#include "support/local_services/local_services_test.h"
#include "user/game.h"
#include "user/zuv_player.h"

#include <filesystem>

namespace {

const GameData& RecordsWithoutCampaigns()
{
	// Built once and kept, as the test campaigns are laid over it. The temporary folder is gone
	// when the lambda returns.
	static const auto records = [] {
		const TemporaryFolder folder;
		std::filesystem::copy(ContentPath("records"), folder.path, std::filesystem::copy_options::recursive);
		std::filesystem::remove_all(folder.path + "/campaigns");
		return GameData::LoadFolder(folder.path);
	}();
	return *records;
}

} // namespace

// The records are built on the first call, while later calls only install them again. A campaign's
// $like fills in its template: Deckhand turns "$like.Name" into "Deckhand.Name".
void AddTestCampaigns()
{
	// Their names and words are borrowed from other things.
	static const GameData campaigns(R"({
		"Act1": {"kind": "CampaignRewardStep"},
		"Act2": {"kind": "CampaignRewardStep"},
		"@TestCampaign": {"kind": "Campaign", "campaignSteps": ["Act1", "Act2"], "titleLocs": "$like.Name",
			"descriptionLocs": "Harrow.Description", "largeIcon": "pictures/cards/figures/$like.svg"},
		"Campaign1": {"extends": "@TestCampaign", "$like": "Deckhand"},
		"Campaign2": {"extends": "@TestCampaign", "$like": "KiteCourier"},
		"Campaign3": {"extends": "@TestCampaign", "$like": "BellRinger"},
		"TrainingCampaign": {"extends": "@TestCampaign", "$like": "Drummer"},
		"LunetTheAmazing": {"extends": "@TestCampaign", "$like": "Juggler"},
		"LancersBattleground": {"extends": "@TestCampaign", "$like": "GateWarden", "kind": "CampaignLancersBattleground",
			"playableDecks": [{"kind": "PlayableDeck", "uniqueId": 1}, {"kind": "PlayableDeck", "uniqueId": 2}]}})",
		RecordsWithoutCampaigns());
	campaigns.Install();
}

void WinLesson(TestServices& services, CampaignId campaign, CampaignStepId step)
{
	const auto player = Game::Player();
	player->CompleteCampaignStep(campaign, step);
	// The claim is filed under the step's name, and its result is dropped, so a step that was won
	// before raises no complaint here.
	std::ignore = Local::Claims::Take(services.Services().database, player->ID(), Local::Bank::kLessonWon, ToString(step));
}

void CompleteCampaign(TestServices& services, CampaignId campaign)
{
	for (const CampaignStepData* step : AllData::Get().allCampaignData.GetCampaignById(campaign)->campaignSteps)
		WinLesson(services, campaign, step->campaignStepId);
}
