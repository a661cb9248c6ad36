#pragma once

#include "engine/ui/toggle.h"
#include "menus/common/open_records.h"
#include "menus/common/top_bar.h"
#include "menus/rewards/purchase_popups.h"
#include "user/ad_handler.h"

class Store;

// A counter of the store. It is shown by being active.
class StoreSection : public Component {
public:
	// Once, when the screen is made.
	virtual void Init(Store& store) = 0;
	virtual void Show() { Object().SetActive(true); }
	void Hide() { Object().SetActive(false); }

	// Where this is sold, its shelf is in view when the section is next shown.
	virtual void PointOut(CosmeticId) {}
};

// The market stall. Every price in it is the bank's or the settings', so it first reads the catalogue anew.
class Store : public Menu {
public:
	struct Section {
		Ref<StoreSection> section;
		Ref<Toggle> toggle;

		FIELDS(Required(section), Required(toggle))
	};

	Task<> OnOpen(MenuDataPtr openData) override;
	bool HasCustomEscKey() override;

	// The balances that purchases here change. Whoever puts others into the top bar brings these back with this.
	void ShowBalances() const;

	// Reveals what a purchase or a claim has given.
	static void ShowRewardsAsync(const Vessa::Wallets& rewards, const Vessa::Wallets& overpurchaseRewards, bool isIAP);

	// In coins. One that the player cannot pay now is red.
	static void ShowPrice(Price& label, int32_t cost);

	// True when the player has so many coins; otherwise a popup says that they are too few.
	static bool CanPay(int price);

	// Whether the player watches a video for what is given for one.
	static bool WatchesAds();

	// True when the player has earned it. Otherwise they have been told why not.
	Task<bool> ShowVideo(AdType adType);

	// In the order of StoreTab.
	std::array<Section, 3> sections;
	Ref<TopBar> topBar;
	Ref<BusyCover> loadingWheel;

	// For all sections, with the news of a failure in it.
	Ref<PurchaseItemPopup> purchaseItemPopup;
	Ref<Image> purchasePreview;
	Ref<QM_TextUI> purchaseDescription;

	// On the daily store's tab, until the player has looked at today's stock.
	Ref<SceneObject> dailyPip;

	// Leads to the page for a creator's code. The tick is for a valid one.
	Ref<Button> nexusButton;
	Ref<SceneObject> nexusTick;

	FIELDS_WITH_BASE(Menu, sections, topBar, loadingWheel, purchaseItemPopup, purchasePreview, purchaseDescription, dailyPip,
		nexusButton, nexusTick)

protected:
	void OnCreate() override;

private:
	Toggle& ToggleFor(const MenuData* record) const;
	Task<> ReadPrices(Ref<Toggle> first);
	void SelectToggle(Toggle& toggle);
	void OnSectionChanged(StoreSection& section);
	void HideSections();
	void CheckNexus();
};
