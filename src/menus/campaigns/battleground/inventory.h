#pragma once

#include "menus/campaigns/battleground/deck_list.h"
#include "menus/campaigns/battleground/labelled_item.h"

// What the present run holds: its deck, its items and its potions, of which a player can throw one away. More than it calls
// full may be held, but a match takes only the first two potions.
class LancersInventory : public Component {
public:
	static constexpr int MaxItems = 4;
	static constexpr int MaxPotions = 2;

	// From the save.
	void InitInventory();

	// These show what a supply drop has given, which the save does not know before its end.
	void AddNewCard(CardId card);
	void AddItem(const MatchEffectData& item);
	void AddPotion(const ConsumableData& potion);

	// With its id.
	Event<int> potionDeleted;

	std::vector<Ref<Button>> inventoryBtns;
	Ref<Button> closeButton;
	Ref<Button> backgroundButton;
	Ref<SceneObject> inventoryPanel;

	Ref<ItemList> itemInventory;
	Ref<QM_TextUI> itemCountTxt;
	Ref<ItemList> potionInventory;
	Ref<QM_TextUI> potionCountTxt;

	// Says which of too many go along.
	Ref<SceneObject> potionsNote;

	// On the button that opens it.
	Ref<QM_TextUI> itemCountPip;
	Ref<QM_TextUI> potionCountPip;
	Ref<SceneObject> itemsFullPip;
	Ref<SceneObject> potionsFullPip;

	Ref<QM_TextUI> deckName;
	Ref<Image> deckBanner;
	Ref<QM_TextUI> monkeyCount;
	Ref<QM_TextUI> plimpCount;
	Ref<QM_TextUI> powerCount;
	Ref<DeckCardList> deck;

	FIELDS(Required(inventoryBtns), closeButton, backgroundButton, inventoryPanel, itemInventory, itemCountTxt, potionInventory,
		potionCountTxt, potionsNote, itemCountPip, potionCountPip, itemsFullPip, potionsFullPip, deckName, deckBanner,
		monkeyCount, plimpCount, powerCount, deck)

protected:
	void OnCreate() override;

private:
	void Toggle();
	void SetDeck();
	void CountCards();
	void CountItems();
	void ShowPotions();
	void DeletePotion(size_t index);

	std::vector<const ConsumableData*> potions;
};
