/*
 * Shows what the run holds and keeps the counts beside it up to date. InitInventory rebuilds
 * potions, items and deck from the save, and AddItem, AddPotion and AddNewCard then add to what is
 * shown without writing to the save. Potions are kept in a vector from which ShowPotions rebuilds
 * their rows, while items exist here only as rows. Both kinds of change end in CountItems, so the
 * panel and the pips on the opening button agree.
 */
#include "menus/campaigns/battleground/inventory.h"

#include "analytics/events/analytics_manager.h"
#include "audio/audio.h"
#include "common/assets/resource_loader.h"
#include "common/basics/debug.h"
#include "common/localisation/text_of.h"
#include "data/all_data.h"
#include "user/game.h"
#include "user/zuv_player.h"

REGISTER_KINDS(LancersInventory);

namespace {

// "2 of 2 +1", since three of two would look like a mistake.
void ShowCount(QM_TextUI& heading, const char* key, QM_TextUI& pip, SceneObject& fullPip, size_t count, int most)
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	const int number = static_cast<int>(count);
	// With three potions and a most of 2, goingAlong is 2 and others is " +1". With one potion it
	// is 1 and others stays empty.
	const int goingAlong = std::min(number, most);
	const std::string others = number > most ? " +" + texts.FormatInt(number - most) : "";
	heading.SetText(texts.Format(key, goingAlong, most) + others);
	pip.SetText(texts.Format("QuantityOfQuantity", goingAlong, most));
	fullPip.SetActive(number >= most);
}

} // namespace

void LancersInventory::OnCreate()
{
	const auto hide = [this] {
		Audio::PlayClick();
		inventoryPanel->SetActive(false);
	};
	for (const Ref<Button>& button : inventoryBtns)
		Listen(button->onClick, &LancersInventory::Toggle);
	Listen(closeButton->onClick, hide);
	Listen(backgroundButton->onClick, hide);
}

void LancersInventory::Toggle()
{
	Audio::PlayClick();
	inventoryPanel->SetActive(!inventoryPanel->IsActive());
	AnalyticsManager::OpenPopup(inventoryPanel->name, Object().GetScene()->name);
}

void LancersInventory::InitInventory()
{
	const LancersBattlegroundMayhemSaveData run = Game::Player()->Data().lancersBattlegroundSaveData;
	itemInventory->Clear();
	potions.clear();
	for (const int id : run.potionIds) {
		// An id that the content does not know is passed over, so the vector holds no null and
		// ShowPotions can dereference each entry.
		if (const ConsumableData* potion = AllData::Get().allConsumableData.GetConsumableWithId(id))
			potions.push_back(potion);
	}
	ShowPotions();
	for (const int id : run.itemIds) {
		// The cast also gives null for a child that is not a match effect, and such an id gets no
		// row.
		if (const auto* item = dynamic_cast<const MatchEffectData*>(AllData::Get().allChildrenData.GetChildWithId(id)))
			AddItem(*item);
	}
	CountItems();
	SetDeck();
}

void LancersInventory::SetDeck()
{
	const auto& chosenDeck = Game::Player()->Data().lancersBattlegroundSaveData.chosenDeck;
	if (!chosenDeck)
		return;
	deck->Show(chosenDeck->Cards);
	deckName->SetText(TextOf(chosenDeck->deckName));
	if (const HeroData* hero = AllData::Get().allHeroesData.GetHero(chosenDeck->heroId))
		ResourceLoader::LoadSpriteFromSpriteReference(hero->heroArtData->heroBanner, deckBanner.Get());
	CountCards();
}

void LancersInventory::AddNewCard(CardId card)
{
	deck->AddCopy(card);
	CountCards();
}

void LancersInventory::CountCards()
{
	const LocalizationManager& texts = LocalizationManager::Instance();
	monkeyCount->SetText(texts.FormatInt(deck->CountOf(CardType::Monkey)));
	plimpCount->SetText(texts.FormatInt(deck->CountOf(CardType::Plimp)));
	powerCount->SetText(texts.FormatInt(deck->CountOf(CardType::Power)));
}

void LancersInventory::AddItem(const MatchEffectData& item)
{
	LabelledItem& row = itemInventory->Add<LabelledItem>();
	row.Init(RunItem::Of(item));
	// Items cannot be thrown away, so only potion rows keep their button.
	row.button->Object().SetActive(false);
	CountItems();
}

void LancersInventory::AddPotion(const ConsumableData& potion)
{
	// Only the address is kept, so the record has to outlive this list.
	potions.push_back(&potion);
	ShowPotions();
}

void LancersInventory::ShowPotions()
{
	potionInventory->Clear();
	for (size_t index = 0; index < potions.size(); ++index) {
		LabelledItem& row = potionInventory->Add<LabelledItem>();
		row.Init(RunItem::Of(*potions[index]));
		// The index stays right because each deletion builds all rows anew. When the first of
		// three potions goes, the other two get new rows with the indices 0 and 1.
		Listen(row.button->onClick, [this, index] { DeletePotion(index); });
	}
	CountItems();
}

void LancersInventory::CountItems()
{
	ShowCount(*itemCountTxt, "ItemsQuantity", *itemCountPip, *itemsFullPip, itemInventory->Rows().size(), MaxItems);
	ShowCount(*potionCountTxt, "PotionsQuantity", *potionCountPip, *potionsFullPip, potions.size(), MaxPotions);
	// Exactly two potions fill the pip but leave the note hidden; it takes a third to show it.
	potionsNote->SetActive(potions.size() > MaxPotions);
}

// One that was taken in a drop that is still open is not in the save yet.
void LancersInventory::DeletePotion(size_t index)
{
	Audio::PlayClick();
	// The id is read first, since the entry is gone after the erase.
	const int id = potions.at(index)->uniqueId;
	potions.erase(potions.begin() + static_cast<ptrdiff_t>(index));
	ShowPotions();

	const auto player = Game::Player();
	auto& run = player->Data().lancersBattlegroundSaveData;
	// For a potion that the save does not hold, erase returns 0, and neither potionsActive nor the
	// save is touched. With two saved and potionsActive at 2, removing one sets it to 1, so
	// HasSpentPotion compares 1 with 1 and stays false.
	if (run.potionIds.erase(id)) {
		// Otherwise it would count as one that was drunk.
		run.potionsActive = static_cast<int>(run.potionIds.size());
		player->Save();
	}
	// Raised for unsaved potions too, and only once the list and the save are up to date.
	potionDeleted(id);
}
