#pragma once

#include "engine/ui/input_field.h"
#include "engine/ui/layout_rules.h"
#include "engine/ui/scroll_view.h"
#include "menus/collection/decks/deck_cosmetics_select.h"
#include "menus/collection/decks/deck_popups.h"

// A deck's gold costs as five bars.
class CostGroupingsBreakdown : public Component {
public:
	void UpdateDeck(const DeckSaveData& deck);

	// One of each for each group.
	std::vector<Ref<QM_TextUI>> counts;
	std::vector<Ref<Image>> fills;

	FIELDS(counts, fills)
};

// One of the player's decks, open to be looked at or to be edited. It changes the player's own deck at once, and leaves the
// saving to its screen.
class DeckInfo : public Component {
public:
	void Init(CollectionHost& newHost);

	// Call it again when the screen begins or ends the editing.
	void SetDeck(const DeckSaveData& deck);

	// Null when none was shown yet, or when it is gone.
	DeckSaveData* GetActiveDeck() const;

	// Adds a copy, or tells why the deck takes none.
	void AddCard(const CardData& card);
	void RemoveCard(const CardData& card);

	// After a change of what the player owns.
	void RefreshDeck();

	// Cards that only other heroes may play leave the deck.
	void SetHero(HeroId hero);

	// Ends the editing.
	void ReturnToDeck();
	bool IsMouseOverDeck() const;

	// The left page, which gives way to the screen's cards while the deck is edited.
	Ref<SceneObject> portrait;
	Ref<LayoutItem> layout;
	Ref<QM_TextUI> heroName;
	Ref<SceneObject> heroCardContainer;
	Ref<Image> heroCardImage;
	Ref<HeroAbilityInfoDisplay> heroAbilityInfoExpanded;
	Ref<QM_TextUI> deckWins;

	// The right page.
	Ref<InputField> deckName;
	Ref<Button> heroButton;
	Ref<Image> heroIcon;
	Ref<QM_TextUI> cardCountTxt;
	Ref<QM_TextUI> monkeyCountTxt;
	Ref<QM_TextUI> plimpCountTxt;
	Ref<QM_TextUI> powerCountTxt;
	Ref<CostGroupingsBreakdown> costBreakdown;
	Ref<ScrollView> scrollView;
	Ref<ItemList> cardParent;
	Ref<Button> doneButton;
	Ref<Button> editButton;
	Ref<Button> deleteButton;
	Ref<QM_TextUI> keepsOneNote;
	Ref<Button> inspectButton;
	Ref<Button> cosmeticsBtn;

	// Whether the deck can be played. The explanation covers that for a moment, and hears the trigger "Shown".
	Ref<QM_TextUI> stateText;
	Ref<Animator> explanation;
	Ref<QM_TextUI> explanationText;

	// They lie over the whole screen, whose scene names them.
	Ref<HeroAbilityPopup> heroAbilityPopup;
	Ref<DeckInspectPopup> deckInspectPopup;
	Ref<DeckCosmeticsSelect> cosmetics;

	FIELDS(portrait, layout, heroName, heroCardContainer, heroCardImage, heroAbilityInfoExpanded, deckWins, deckName, heroButton,
		heroIcon, cardCountTxt, monkeyCountTxt, plimpCountTxt, powerCountTxt, costBreakdown, scrollView, cardParent, doneButton,
		editButton, deleteButton, keepsOneNote, inspectButton, cosmeticsBtn, stateText, explanation, explanationText,
		Optional(heroAbilityPopup), Optional(deckInspectPopup), Optional(cosmetics))

protected:
	void OnCreate() override;

private:
	void ShowHero(HeroId hero);
	void OnShowHeroInfo();

	void ShowCards(const DeckSaveData& deck);
	void Fill(DeckCardButton& row, const CardData& card, int copies);
	DeckCardButton& AddRow();
	DeckCardButton* FindRow(CardId card) const;
	void RemoveRow(DeckCardButton& row);
	void CardsChanged(const DeckSaveData& deck);
	void UpdateCardCount(const DeckSaveData& deck);
	void OrderCards(const DeckSaveData& deck);
	std::string StateOf(const DeckSaveData& deck) const;

	void Explain(std::string_view locsKey);
	Task<> SetName(std::string text);

	CollectionHost* host = nullptr;
	std::string deckId;
	std::vector<Ref<DeckCardButton>> cardButtons;
};
