/*
 * Lists the matches of the training campaign and starts them with a deck of the player's choice. A
 * click on a step opens the deck selection, whose callback builds both players and opens the
 * lobby. Nothing is read from or written to the player's progress here.
 */
#include "menus/campaigns/training_campaign.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_manager.h"
#include "menus/lobby/lobby_records.h"
#include "menus/modes/deck_select.h"
#include "settings/setups/prepared_match.h"
#include "simbridge/model/premade_setups.h"

using SimBridge::PlayerInfo;

namespace {

PlayerInfo OpponentOf(const CampaignLevelStepData& step)
{
	// The step belongs to the shared campaign data, so its deck is copied before it is moved into
	// the opponent.
	DeckSaveData deck = MakeCopy(step.opponentDeck);
	// Collected before the deck is moved from, since the ids are read out of it.
	std::vector<CosmeticId> cosmetics = {deck.cardBackId, deck.heroPlatformId, deck.heroPetId, DefaultAvatarOf(deck.heroId)};
	PlayerInfo opponent = AIOpponent(std::move(deck), std::move(cosmetics));
	opponent.mapId = step.mapId();
	opponent.friendlyAI = true;
	return opponent;
}

void PlaySinglePlayerLevel(const CampaignLevelStepData& step, const DeckSaveData& deck)
{
	PlayerInfo own = PlayerWithDeck(deck);
	// Both players carry the map of the step; OpponentOf sets the same one.
	own.mapId = step.mapId();
	MenuManager::Instance()->OpenMenuAsync(MenuNames::Lobby,
		std::make_shared<TrainingLobbyMenuData>(std::move(own), OpponentOf(step), GameInfo::Training),
		{.transitional = true, .unloadCurrentScene = true});
}

} // namespace

void TrainingStep::Init(const CampaignLevelStepData& step)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	stepTitle->SetText(texts.GetText(step.stepName));
	// An empty description is no key, so it is shown as it is and not looked up.
	stepDescription->SetText(step.stepDescription.empty() ? "" : texts.GetText(step.stepDescription));
	ResourceLoader::LoadSpriteFromSpriteReference(step.icon, stepIcon.Get());
	// Both lambdas hold the step by reference and run long after Init has returned. The step must
	// therefore outlive the button, as the campaign data does; a temporary would not do.
	Listen(clickButton->onClick, [&step] {
		Audio::PlayClick();
		GoTo(MenuNames::DeckSelect,
			std::make_shared<DeckSelect::DeckSelectMenuData>(
				[&step](const DeckSaveData& deck) { PlaySinglePlayerLevel(step, deck); }, GameType::Training));
	});
}

void TrainingCampaign::OnCreate()
{
	Menu::OnCreate();
	// One handler serves all three buttons, as it flips whatever state the popup is in.
	for (const Ref<Button>& button : {trainingInfoBtn, trainingInfoBg, trainingInfoCloseBtn})
		Listen(button->onClick, &TrainingCampaign::ToggleTrainingInfo);
	Audio::PlayMusic("MusicMainMenu");

	const CampaignData* campaign = AllData::Get().allCampaignData.GetCampaignById(CampaignId::TrainingCampaign);
	if (!campaign)
		return;
	for (const CampaignStepData* step : campaign->campaignSteps) {
		// Steps of other kinds have no opponent to practise against and get no tile.
		if (const auto* match = dynamic_cast<const CampaignLevelStepData*>(step))
			steps->Add<TrainingStep>().Init(*match);
	}
}

void TrainingCampaign::ToggleTrainingInfo()
{
	Audio::PlayClick();
	trainingInfoPopup->SetActive(!trainingInfoPopup->IsActive());
}

REGISTER_KINDS(TrainingStep, TrainingCampaign);
