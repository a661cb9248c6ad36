#pragma once

#include "data/ids.h"
#include "menus/common/top_bar.h"
#include "menus/rewards/hero_displays.h"

struct CardCollectionMenuData;
struct DeckSaveData;

// Where the player picks one of their complete decks for a match. Whoever opens it says what happens next.
class DeckSelect : public Menu {
public:
	struct DeckSelectMenuData : MenuData {
		// It is given the player's own deck, and copies what it keeps.
		using Callback = std::function<void(const DeckSaveData& deck)>;

		// Throws std::invalid_argument without a callback.
		DeckSelectMenuData(Callback onDeckSelected, GameType gameType, std::vector<CardId> bannedCards = {});

		Callback onDeckSelected;

		// Gives the title.
		GameType gameType;
		std::vector<CardId> bannedCards;
	};

	Task<> OnOpen(MenuDataPtr openData) override;

	Ref<TopBar> topBar;
	Ref<ItemList> deckButtonContainer;
	Ref<Button> newDeckButton;
	Ref<SceneObject> noValidDecks;
	Ref<SceneObject> hasValidDecks;

	// Names the decks that still lack cards, and so are not on offer, and leads to them.
	Ref<Button> unfinishedDecks;
	Ref<QM_TextUI> unfinishedNote;
	Ref<QM_TextUI> deckName;
	Ref<QM_TextUI> heroName;
	Ref<HeroAbilityInfoDisplay> heroAbilityInfoDisplay;
	Ref<SceneObject> bannedNote;
	Ref<Button> confirmDeckButton;

	FIELDS_WITH_BASE(Menu, topBar, deckButtonContainer, newDeckButton, noValidDecks, hasValidDecks, unfinishedDecks,
		unfinishedNote, deckName, heroName, heroAbilityInfoDisplay, bannedNote, confirmDeckButton)

protected:
	void OnCreate() override;

private:
	void ShowUnfinishedDecks();
	void AddEntry(const DeckSaveData& deck, bool isSelected);
	void DeckSelected(std::string deckId);
	Task<> ConfirmDeck();
	void CardCollectionClicked();
	void EditDeckClicked(const DeckSaveData& deck);
	void OpenCollection(std::shared_ptr<CardCollectionMenuData> record) const;

	std::shared_ptr<const DeckSelectMenuData> deckSelectData;
	std::string activeDeckId;
};
