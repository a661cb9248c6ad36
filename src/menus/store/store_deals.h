#pragma once

#include "engine/ui/scroll_view.h"
#include "menus/store/store.h"
#include "user/save/seen_saves.h"

class StoreDeals;

// One of the deals. Its template is named after it in the settings.
class StoreDealItem : public Component {
public:
	virtual void Init(StoreDeals& deals) { storeDeals = &deals; }
	virtual void UpdateDetails() {}

protected:
	Ref<StoreDeals> storeDeals;
};

// The day's gift from the harbour, which the bank gives once a day.
class StoreDealDaily : public StoreDealItem {
public:
	void Init(StoreDeals& deals) override;
	void UpdateDetails() override;
	Task<> OnClick();

	Ref<Button> button;
	Ref<BusyCover> processing;
	Ref<SceneObject> canClaim;
	Ref<SceneObject> hasClaimed;
	Ref<Countdown> nextAdTime;

	// Formatted with the time.
	std::string timerKey;

	FIELDS(button, processing, canClaim, hasClaimed, nextAdTime, timerKey)

protected:
	// What the player does for it. False when that came to nothing.
	virtual Task<bool> Earn() { co_return true; }

private:
	Task<> Claim(std::shared_ptr<ZuvPlayer> player);
};

// For a rewarded video.
class StoreDealAd : public StoreDealDaily {
protected:
	Task<bool> Earn() override;
};

// For whoever is free of adverts.
class StoreDealFree : public StoreDealDaily {
public:
	void UpdateDetails() override;
};

// The front of the stall, with the deals that the settings list.
class StoreDeals : public StoreSection {
public:
	void Init(Store& owner) override;
	void Show() override;
	void PointOut(CosmeticId cosmetic) override { pointedOut = cosmetic; }

	// Neighbours of the same layout share one.
	void AddStoreItem(const std::string& itemName, const std::string& layoutName);

	// Exchanges the deal for a video when the player need not watch any more.
	void UpdateStore();

	Ref<Store> store;

	// As it was when the screen opened, so that a cosmetic stays new for the whole of the first visit.
	SeenStoreCosmeticsData seenBefore;

	// Known by their names.
	std::vector<Ref<SceneObject>> layoutReferences;
	std::vector<Ref<SceneObject>> storeItemReferences;
	Ref<SceneObject> layoutContainer;
	Ref<ScrollView> scrollView;

	FIELDS(layoutReferences, storeItemReferences, layoutContainer, scrollView)

private:
	void Add(const SceneObject& deal, SceneObject& layout);

	std::vector<Ref<StoreDealItem>> storeItems;
	CosmeticId pointedOut = CosmeticId::NoCosmetic;
	std::string currentLayoutName;
	Ref<SceneObject> currentLayout;
};
