#pragma once

#include "menus/rewards/purchase_popups.h"

// Sells one more deck slot.
class DeckSlotPopup : public Component {
public:
	// Both covers are the screen's. The callback hears how each showing ends.
	void Init(
		Ref<BusyCover> newProcessing, Ref<PurchaseResult> newPurchaseFailed, std::function<void(bool purchased)> newOnClosed);
	void Show();

	Ref<Price> deckSlotPurchasePrice;
	Ref<SceneObject> tooLittleNote;
	Ref<Button> deckSlotPurchaseConfirm;
	Ref<BusyCover> askingPrice;
	Ref<Button> closeButton;
	Ref<Button> backgroundButton;

	FIELDS(deckSlotPurchasePrice, tooLittleNote, deckSlotPurchaseConfirm, askingPrice, closeButton, backgroundButton)

protected:
	void OnCreate() override;

private:
	Task<> UpdatePrice();
	Task<> TryPurchaseDeckSlot();
	void Cancel();
	void End(bool purchased);

	Ref<BusyCover> processing;
	Ref<PurchaseResult> purchaseFailed;
	std::function<void(bool purchased)> onClosed;
	int price = 0;
	int slotsBefore = 0;
};
