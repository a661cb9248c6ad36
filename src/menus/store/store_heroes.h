#pragma once

#include "data/ids.h"
#include "menus/rewards/hero_displays.h"
#include "menus/store/store.h"

struct VessaBankData;

// Asks whether to take a hero on, and does. Of a hero who is there already, it only tells.
class StoreHeroPurchasePopup : public Component {
public:
	// Reads the price anew each time.
	Task<> Show(HeroId hero);

	// Both do nothing while a purchase is under way.
	Task<> ConfirmClicked();
	void CancelClicked();

	Event<> onEnded;
	Ref<PurchaseResult> purchaseFailed;

	Ref<Button> confirm;
	Ref<Button> cancel;
	Ref<Button> closeButton;
	Ref<Button> bgCancel;
	Ref<BusyCover> processing;

	Ref<SceneObject> card;
	Ref<QM_TextUI> heroName;
	Ref<QM_TextUI> heroDescription;
	Ref<HeroAbilityInfoDisplay> heroAbilityInfo;
	Ref<Price> price;
	Ref<SceneObject> canPurchaseObject;
	Ref<SceneObject> hasPurchasedObject;

	FIELDS(confirm, cancel, closeButton, bgCancel, processing, card, heroName, heroDescription, heroAbilityInfo, price,
		canPurchaseObject, hasPurchasedObject)

protected:
	void OnCreate() override;

private:
	Task<> ShowCard(HeroId hero);
	void ShowState();

	Ref<HeroCard> shownCard;
	HeroId heroId = HeroId::None;

	// As shown.
	int32_t heroCost = 0;
};

// A hero who is for hire.
class HeroPurchaseButton : public Component {
public:
	void Init();
	void UpdateDetails(const VessaBankData& bank);

	HeroId heroId = HeroId::None;
	Ref<Button> button;
	Ref<SceneObject> card;
	Ref<QM_TextUI> deckName;
	Ref<Price> price;
	Ref<SceneObject> canPurchaseSash;
	Ref<SceneObject> hasPurchasedSash;

	FIELDS(heroId, button, card, deckName, price, canPurchaseSash, hasPurchasedSash)
};

// Sells the heroes whom no campaign and no starter pack brings.
class StoreHeroes : public StoreSection {
public:
	void Init(Store& store) override;
	void Show() override;

	// As soon as there is a catalogue.
	Task<> UpdateHeroItems();

	std::vector<Ref<HeroPurchaseButton>> heroes;
	Ref<StoreHeroPurchasePopup> purchasePopup;

	FIELDS(heroes, purchasePopup)
};
