#pragma once

#include "data/rewards.h"
#include "engine/ui/widget.h"
#include "menus/widgets/busy.h"
#include "menus/widgets/kit.h"
#include "user/purchases.h"

// Tells why a purchase, a claim or a refresh failed. It lies hidden in its screen; its template is "rewards/purchase_result".
class PurchaseResult : public Component {
public:
	void SetupResult(std::string localizedTitleText, std::string localizedDescriptionText);

	// The same, with the usual texts of a purchase that the bank turned down.
	void ShowFailure(VessaPurchaseFailedReason reason);

	// The same for any other request. When the session has ended, the player is signed out instead.
	void ShowFailure(std::exception_ptr failure);

	void ConfirmClicked();

	std::function<void()> closed;

	Ref<QM_TextUI> title;
	Ref<QM_TextUI> description;
	Ref<Button> confirm;
	Ref<Button> confirmBG;

	FIELDS(title, Optional(description), confirm, Optional(confirmBG))

protected:
	void OnCreate() override;
};

// Asks whether to buy an item of the bank with the game's currencies, and buys it. Meanwhile the top bar shows those currencies.
// Its template is "rewards/purchase_item".
class PurchaseItemPopup : public Component {
public:
	// Each may be empty.
	struct Outcomes {
		std::function<void()> OnSuccess;
		std::function<void()> OnFailed;
		std::function<void()> OnCancelled;
	};

	// The title is a key. Universal tokens beside another currency make up for what is missing of that. Throws
	// std::invalid_argument for a blank title or product, and std::logic_error when nothing is to be paid.
	void SetupPurchase(const std::string& titleText, std::string productId, const std::vector<CraftingCost>& purchasingCosts,
		ArrivalCheck hasArrived, Outcomes newOutcomes = {});

	// Both do nothing while a purchase is under way.
	Task<> ConfirmClicked();
	void CancelClicked();

	bool IsProcessingPurchase() const { return processing->IsBusy(); }

	Ref<SceneObject> question;
	Ref<QM_TextUI> title;

	// Its row is a Price.
	Ref<ItemList> costDisplayContainer;
	Ref<Button> confirm;
	Ref<Button> cancel;
	Ref<Button> backgroundButton;
	Ref<BusyCover> processing;
	Ref<PurchaseResult> purchaseFailed;

	FIELDS(question, title, costDisplayContainer, confirm, cancel, backgroundButton, processing, purchaseFailed)

protected:
	void OnCreate() override;

private:
	void ShowCosts(const std::vector<CraftingCost>& costs);
	void End(std::function<void()> outcome);

	std::function<Task<VessaPurchaseResult>(ZuvPlayer&)> buy;
	Outcomes outcomes;
};
