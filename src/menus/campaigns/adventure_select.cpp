/*
 * Shows the campaigns in tabs and keeps the choice in one shared record. OnOpen hands the opening
 * data to the tabs, which pass it on to their buttons. Selecting a button writes its campaign back
 * into that record, so opening the menu with the same record starts there again. Clicks lead on to
 * the campaign's own menu or to the store.
 */
#include "menus/campaigns/adventure_select.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/localisation/localization_manager.h"
#include "data/all_data.h"
#include "menus/common/navigation.h"
#include "menus/framework/menu_names.h"
#include "user/game.h"
#include "user/wallets/ownership_managers.h"
#include "user/zuv_player.h"

Task<> AdventureSelect::OnOpen(MenuDataPtr openData)
{
	co_await Menu::OnOpen(openData);
	const auto record = std::dynamic_pointer_cast<const AdventureSelectMenuData>(openData);
	if (!record)
		throw std::logic_error("AdventureSelectMenuData required when opening AdventureSelect menu!");
	for (CampaignTab* tab : Object().FindAllBelow<CampaignTab>())
		tab->Init(record);
	Audio::PlayMusic("MusicMainMenu");
}

// One campaign.

void AdventureButton::Init(AdventureSelect::Record menuData)
{
	adventureSelectMenuData = std::move(menuData);
	// An unknown id leaves the pointer null and ends Init before any listener is added.
	// HasCampaign is then false, and the tab keeps the button hidden.
	campaign = AllData::Get().allCampaignData.GetCampaignById(campaignId);
	if (!campaign)
		return;
	Listen(toggle->onValueChanged, &AdventureButton::AdventureToggled);
	Listen(playButton->onClick, &AdventureButton::OpenAdventure);
	Listen(lockedButton->onClick, &AdventureButton::OpenStore);
	ShowCampaign();

	const bool isSelected = adventureSelectMenuData->selectedCampaign == campaignId;
	// Set without notice, so that opening the menu plays no selection sound. The panel therefore
	// has to be switched by hand.
	toggle->SetIsOnWithoutNotify(isSelected);
	panel->SetActive(isSelected);
}

void AdventureButton::ShowCampaign()
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	title->SetText(texts.GetText(campaign->titleLocs));
	panelTitle->SetText(texts.GetText(campaign->titleLocs));
	description->SetText(campaign->descriptionLocs.empty() ? "" : texts.GetText(campaign->descriptionLocs));
	ResourceLoader::LoadSpriteFromSpriteReference(campaign->largeIcon, picture.Get());

	const auto player = Game::PlayerWithWallets();
	// A free campaign is playable even while there is no player; a paid one needs the player's
	// purchase.
	const bool isPlayable =
		campaign->freeCampaign || (player && player->PlayerAdventureManager->HasPurchasedAdventure(campaignId));
	playButton->Object().SetActive(isPlayable);
	lockedObject->SetActive(!isPlayable);
}

void AdventureButton::AdventureToggled(bool selected)
{
	// The exchange stores the new choice and returns the old one, so the sound plays only when the
	// choice changes. Deselecting leaves the record as it is.
	if (selected && std::exchange(adventureSelectMenuData->selectedCampaign, campaignId) != campaignId)
		Audio::PlaySelect();
	panel->SetActive(selected);
}

void AdventureButton::OpenAdventure()
{
	Audio::PlayClick();
	GoTo(campaign->name);
}

void AdventureButton::OpenStore()
{
	Audio::PlayClick();
	GoTo(MenuNames::Store);
}

void DemoAdventureButton::Init(AdventureSelect::Record menuData)
{
	AdventureButton::Init(std::move(menuData));
	Listen(demoButton->onClick, &DemoAdventureButton::OpenAdventure);
}

// One kind.

void CampaignTab::Init(AdventureSelect::Record menuData)
{
	Listen(toggle->onValueChanged, &CampaignTab::TabSelect);
	for (const Ref<AdventureButton>& adventure : adventures)
		adventure->Init(menuData);
	// Has to follow the Init calls above, because HasCampaign depends on the lookup they make.
	const bool hasSelection = std::ranges::any_of(adventures, [&](const Ref<AdventureButton>& adventure) {
		return adventure->HasCampaign() && adventure->campaignId == menuData->selectedCampaign;
	});
	if (hasSelection)
		toggle->SetIsOnWithoutNotify(true);
	ShowAdventures(hasSelection);
}

void CampaignTab::TabSelect(bool value)
{
	Audio::PlaySelect();
	ShowAdventures(value);
	const auto first = std::ranges::find_if(adventures, [](const auto& adventure) { return adventure->HasCampaign(); });
	if (!value || first == adventures.end())
		return;
	// Switching on a toggle that is on already would be no change to report, so the panel is
	// opened directly.
	if ((*first)->toggle->IsOn())
		(*first)->AdventureToggled(true);
	else
		(*first)->toggle->SetIsOn(true);
}

void CampaignTab::ShowAdventures(bool isShown)
{
	for (const Ref<AdventureButton>& adventure : adventures) {
		// Closes the panels of a tab that goes out of view, without forgetting the selected
		// campaign.
		if (!isShown && adventure->HasCampaign())
			adventure->AdventureToggled(false);
		adventure->Object().SetActive(isShown && adventure->HasCampaign());
	}
}

// The quiet place.

void SinglePlayer::OnCreate()
{
	Menu::OnCreate();
	Audio::PlayMusic("MusicMainMenu");
}

REGISTER_KINDS(AdventureSelect, AdventureButton, DemoAdventureButton, CampaignTab, SinglePlayer);
