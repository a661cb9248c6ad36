#pragma once

#include "engine/ui/toggle.h"
#include "menus/collection/card_info.h"
#include "menus/collection/card_packs_tab.h"
#include "menus/collection/cards.h"
#include "menus/collection/decks/deck_cosmetics_select.h"
#include "menus/collection/heroes/hero_info_controller.h"
#include "menus/common/top_bar.h"
#include "menus/rewards/purchase_popups.h"

// The library: all cards, the player's decks, the heroes and the unopened packs.
class CardCollection : public Menu, public CollectionHost {
public:
	struct Tab {
		Ref<Toggle> toggle;
		Ref<SceneObject> panel;

		FIELDS(Required(toggle), Required(panel))
	};

	Task<> OnOpen(MenuDataPtr openData) override;
	bool HasCustomEscKey() override;

	const CardCollectionMenuData& Record() const override { return *record; }
	void CardClicked(const CardData& card, Mute mute) override;
	void CloseCardInfo() override;
	Task<> CraftCard(const CardCraftingInfo& info) override;
	void SetCurrencies(const std::vector<const CurrencyObject*>& currencies) override;
	void AddCard(const CardData&) override {}
	void RemoveCard(const CardData&) override {}
	bool IsEditingDeck() const override { return false; }
	bool IsViewingDeck() const override { return false; }
	bool IsMouseOverDeck() const override { return false; }
	void DeckClicked(const DeckSaveData&, Mute) override {}
	void EditDeck(const DeckSaveData&, Mute) override {}
	void CloseDeckInfo() override {}
	void DeckChanged(const DeckSaveData&) override {}
	void ComfirmedDeck(const DeckSaveData&) override {}
	void DeleteDeck(const DeckSaveData&) override {}
	void ShowCreateDeck(HeroId, Mute) override {}
	void ShowPurchaseDeckSlotPopup() override {}
	void OnHeroClicked(HeroId, bool) override {}
	void OnCloseHeroInfo() override {}
	void MoveToCreateDeck(HeroId) override {}
	void ShowStore(StoreTab tab) override;
	void GoToTutorial() override;

	// In the order of CardCollectionTab.
	std::array<Tab, 4> tabs;
	Ref<TopBar> topBar;
	Ref<Collection::Cards> cardController;
	Ref<CardInfo> cardInfo;
	Ref<CardPacks> cardPackController;
	Ref<HeroInfoController> heroController;
	Ref<BusyCover> processing;
	Ref<PurchaseResult> purchaseFailed;

	FIELDS_WITH_BASE(Menu, tabs, topBar, cardController, cardInfo, cardPackController, heroController, processing, purchaseFailed)

protected:
	void OnCreate() override;

private:
	void ShowTab(CardCollectionTab tab);

	std::shared_ptr<const CardCollectionMenuData> record;
	std::optional<Task<Collection::CraftingCosts>> cardsCraftingCostsTask;
};
