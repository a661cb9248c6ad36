#pragma once

#include "data/ids.h"
#include "menus/common/open_records.h"

struct CardCraftingInfo;
struct CardData;
struct CurrencyObject;
struct DeckSaveData;

enum class Mute { No, Yes };

// What the panels of the collection ask of its screen. The screen alone saves, buys and changes what is shown, and the panels
// know nothing of one another. A deck is the player's own; whoever waits keeps its id.
class CollectionHost {
public:
	virtual ~CollectionHost() = default;

	// What the screen was opened with, where it also notes what it shows.
	virtual const CardCollectionMenuData& Record() const = 0;
	const std::vector<CardId>& GetBannedCards() const { return Record().bannedCards; }

	// Cards.
	virtual void CardClicked(const CardData& card, Mute mute = Mute::No) = 0;
	virtual void CloseCardInfo() = 0;

	// Buys the next copy, or tells why not; ends when that is done.
	virtual Task<> CraftCard(const CardCraftingInfo& info) = 0;

	// In the top bar. None brings back the usual ones.
	virtual void SetCurrencies(const std::vector<const CurrencyObject*>& currencies) = 0;

	// In the deck that is being edited, under the rules of decks.
	virtual void AddCard(const CardData& card) = 0;
	virtual void RemoveCard(const CardData& card) = 0;

	// Decks. At most one is shown, either to look at or to edit.
	bool IsShowingDeck() const { return !Record().showDeckId.empty(); }
	bool IsEditingDeck() const { return IsShowingDeck() && Record().isEditingDeck; }
	bool IsViewingDeck() const { return IsShowingDeck() && !Record().isEditingDeck; }
	virtual bool IsMouseOverDeck() const = 0;
	virtual void DeckClicked(const DeckSaveData& deck, Mute mute = Mute::No) = 0;
	virtual void EditDeck(const DeckSaveData& deck, Mute mute = Mute::No) = 0;
	virtual void CloseDeckInfo() = 0;

	// Its cards have changed.
	virtual void DeckChanged(const DeckSaveData& deck) = 0;

	// Ends the editing and saves.
	virtual void ComfirmedDeck(const DeckSaveData& deck) = 0;

	// Asks first.
	virtual void DeleteDeck(const DeckSaveData& deck) = 0;
	virtual void ShowCreateDeck(Mute mute = Mute::No) = 0;
	virtual void CloseCreateDeck() = 0;
	virtual void ShowPurchaseDeckSlotPopup() = 0;

	// Heroes. "open" also plays the opening of the page.
	virtual void OnHeroClicked(HeroId hero, bool open) = 0;
	virtual void OnCloseHeroInfo() = 0;

	// Leads to a new deck with the hero, or to one more slot for it.
	virtual void MoveToCreateDeck(HeroId hero) = 0;

	virtual void ShowStore(const StoreMenuData& where) = 0;

	// To the lessons that are next on the way to Pyralis.
	virtual void GoToTutorial() = 0;
};
