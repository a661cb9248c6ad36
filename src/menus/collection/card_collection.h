/*
 * Declares the collection screen, which is both a menu and the host of its panels. They get a
 * reference to it and report clicks through the CollectionHost methods, and it passes changes on
 * to the other panels. Through Record they can read what is open.
 */
#pragma once

#include "engine/ui/toggle.h"
#include "menus/collection/card_info.h"
#include "menus/collection/card_packs_tab.h"
#include "menus/collection/cards.h"
#include "menus/collection/decks/create_deck.h"
#include "menus/collection/decks/deck_info.h"
#include "menus/collection/decks/deck_slot_popup.h"
#include "menus/collection/decks/decks.h"
#include "menus/collection/heroes/hero_info_controller.h"
#include "menus/common/top_bar.h"

// The library: all cards, the player's decks, the heroes and the unopened packs.
class CardCollection : public Menu, public CollectionHost {
public:
	// A toggle with the panel it brings up. ShowViews keeps at most one of the panels active.
	struct Tab {
		Ref<Toggle> toggle;
		Ref<SceneObject> panel;

		FIELDS(Required(toggle), Required(panel))
	};

	Task<> OnOpen(MenuDataPtr openData) override;
	void OnClose() override;
	Task<> Close() override;
	bool HasCustomEscKey() override;

	// Needs a record, so it may be called only once OnOpen has set one.
	const CardCollectionMenuData& Record() const override { return *record; }
	void SetCurrencies(const std::vector<const CurrencyObject*>& currencies) override;

	void CardClicked(const CardData& card, Mute mute) override;
	void CloseCardInfo() override;
	Task<> CraftCard(const CardCraftingInfo& info) override;
	void AddCard(const CardData& card) override;
	void RemoveCard(const CardData& card) override;

	bool IsMouseOverDeck() const override { return deckInfo->IsMouseOverDeck(); }
	void DeckClicked(const DeckSaveData& deck, Mute mute) override;
	void EditDeck(const DeckSaveData& deck, Mute mute) override;
	void CloseDeckInfo() override;
	void DeckChanged(const DeckSaveData& deck) override;
	void ComfirmedDeck(const DeckSaveData& deck) override;
	void DeleteDeck(const DeckSaveData& deck) override;

	void ShowCreateDeck(Mute mute) override;
	void CloseCreateDeck() override;
	// Shows the offer without a check of its own; OfferDeckSlot asks first whether a slot can be
	// bought.
	void ShowPurchaseDeckSlotPopup() override { deckSlotPurchasePopup->Show(); }

	void OnHeroClicked(HeroId hero, bool open) override;
	void OnCloseHeroInfo() override;
	void MoveToCreateDeck(HeroId hero) override;
	void ShowStore(const StoreMenuData& where) override;
	void GoToTutorial() override;

	// In the order of CardCollectionTab. The row of toggles makes room for a deck or a hero.
	std::vector<Tab> tabs;
	Ref<SceneObject> tabRow;
	Ref<NotificationPip> cardPacksPip;
	Ref<Button> backBtn;
	Ref<TopBar> topBar;

	Ref<Collection::Cards> cardController;
	Ref<CardInfo> cardInfo;
	Ref<Decks> deckController;
	Ref<DeckInfo> deckInfo;
	Ref<CreateDeck> createDeckPopup;
	Ref<DeckSlotPopup> deckSlotPurchasePopup;
	Ref<CardPacks> cardPackController;
	Ref<HeroInfoController> heroController;
	// Shared by crafting, deck slots and pack opening. CraftCard gives up if it cannot begin on
	// it, so a second craft does not start over a running one.
	Ref<BusyCover> processing;
	Ref<PurchaseResult> purchaseFailed;

	FIELDS_WITH_BASE(Menu, tabs, tabRow, cardPacksPip, backBtn, topBar, cardController, cardInfo, deckController, deckInfo,
		createDeckPopup, deckSlotPurchasePopup, cardPackController, heroController, processing, purchaseFailed)

protected:
	void OnCreate() override;

private:
	void TabChosen(CardCollectionTab tab);
	void ShowTab(CardCollectionTab tab);
	void ShowViews();
	void OpenDeck(const DeckSaveData& deck, bool isEditing);
	void Restore();
	void BackClicked();
	void Leave();
	void SetCardPackAmounts();
	void OfferNewDeck();
	Task<> OfferDeckSlot();
	void OnCreateDeck(std::string deckName, HeroId selectedHero);
	void ConfirmDeleteDeck(const std::string& deckId);
	void OnDeckSlotClosed(bool purchased);

	// Shared with whoever passed it to OnOpen, so what the screen writes here can outlast it and
	// be read by Restore next time. Null before OnOpen.
	std::shared_ptr<const CardCollectionMenuData> record;
	// Filled in OnOpen, before Restore can open a card.
	std::optional<Task<Collection::CraftingCosts>> cardsCraftingCostsTask;
	// Not part of the record: Restore starts with no hero open.
	bool isShowingHero = false;
};
