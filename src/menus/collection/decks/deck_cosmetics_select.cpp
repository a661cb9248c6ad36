/*
 * Switches between the three pickers and shows the deck's sleeve or its hero with what is tried
 * on. SetDeck notes the deck's id and must come before Open, which does nothing for an unknown
 * deck. Pickers report through onPreviewed to Preview, which keeps the ids in shown and redraws
 * the stage.
 */
#include "menus/collection/decks/deck_cosmetics_select.h"

#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/task_extensions.h"
#include "data/all_data.h"
#include "user/game.h"
#include "user/zuv_player.h"

REGISTER_KINDS(DeckCosmeticsSelect);

using TaskExtensions::RunAsync;

void DeckCosmeticsSelect::OnCreate()
{
	for (const Ref<Button>& button : {closeBtn, closeBG}) {
		Listen(button->onClick, [this] {
			Audio::PlayClick();
			Close();
		});
	}
	// The index serves as Kind as well, so tabs and pickers must both stand in the order card
	// back, platform, pet.
	for (size_t tab = 0; tab < tabs.size(); ++tab) {
		Listen(tabs[tab]->onValueChanged, [this, tab](bool isOn) {
			if (!isOn)
				return;
			Audio::Play("CardPick");
			ShowTab(tab);
		});
		Listen(pickers[tab]->onPreviewed, [this, tab](CosmeticId cosmetic) { Preview(tab, cosmetic); });
	}
}

void DeckCosmeticsSelect::Init(CollectionHost& host)
{
	for (const Ref<CosmeticSelectPopup>& picker : pickers)
		picker->Init(host);
}

void DeckCosmeticsSelect::SetDeck(const DeckSaveData& deck)
{
	deckId = deck.deckUniqueId;
}

void DeckCosmeticsSelect::Open(CosmeticId sought)
{
	const auto player = Game::Player();
	const DeckSaveData* deck = player ? player->FindDeck(deckId) : nullptr;
	if (!deck)
		return;
	panel->SetActive(true);

	const auto& all = AllData::Get().allCosmeticData;
	// A pet's id gives tab 2 and a platform's tab 1; anything else, UNDEFINED included, gives the
	// card backs.
	const Kind tab = all.GetPetFromId(sought) ? Pet : all.GetPlatformFromId(sought) ? Platform : CardBack;
	// With a notice, the listener would play its sound and call ShowTab without what is sought.
	tabs[tab]->SetIsOnWithoutNotify(true);
	ShowTab(tab, sought);
	// Comes after ShowTab, which fills shown.
	RunAsync(heroContainer->ShowHero(deck->heroId, {shown[Platform], shown[Pet]}));
}

// What was tried on and not applied is off again.
void DeckCosmeticsSelect::ShowTab(size_t tab, CosmeticId sought)
{
	for (size_t index = 0; index < pickers.size(); ++index)
		pickers[index]->Object().SetActive(index == tab);
	deckBackImage->Object().SetActive(tab == CardBack);
	heroStage->SetActive(tab != CardBack);
	// Must come before the picker's Show, which through Preview puts the selected id into shown;
	// afterwards this would wipe it out. The order is that of Kind.
	if (const DeckSaveData* deck = Game::Player()->FindDeck(deckId))
		shown = {deck->cardBackId, deck->heroPlatformId, deck->heroPetId};
	pickers[tab]->Show(deckId, sought);
}

void DeckCosmeticsSelect::Preview(size_t kind, CosmeticId cosmetic)
{
	Audio::Play("CardPlayDefault");
	shown[kind] = cosmetic;
	// Both ids are passed on, so trying a pet keeps the platform that is shown.
	if (kind != CardBack)
		return RunAsync(heroContainer->Dress({shown[Platform], shown[Pet]}));
	if (const CosmeticObject* cardBack = AllData::Get().allCosmeticData.GetCardBackFromId(cosmetic))
		ResourceLoader::LoadSpriteFromSpriteReference(cardBack->largeIcon, deckBackImage);
}
