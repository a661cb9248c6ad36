#pragma once

#include "menus/store/store_deals.h"

struct CosmeticObject;
struct VessaBankData;

// The coins that the bank asks for a cosmetic now. Nothing for one that it does not sell, or has no picture here.
std::optional<int32_t> PriceOfCosmetic(const CosmeticObject& cosmetic, const VessaBankData& bank);

// A cosmetic with its price.
class CosmeticForSale : public Component {
public:
	void Show(const CosmeticObject& cosmetic, int32_t cost, bool isOwned, bool isNew);

	Ref<Button> button;
	Ref<Image> picture;
	Ref<QM_TextUI> label;
	Ref<Price> price;
	Ref<SceneObject> owned;
	Ref<NotificationPip> newPip;
	Ref<Image> heroSign;

	FIELDS(button, picture, label, price, owned, newPip, heroSign)
};

// A shelf of cosmetics. Those on offer for a short time have a shelf of their own, and the others one for each kind.
class StoreDealCosmetics : public StoreDealItem {
public:
	void Init(StoreDeals& deals) override;
	void UpdateDetails() override;

	// The name of the records' kind. Empty for those on offer.
	std::string sells;
	Ref<ItemList> shelf;

	// How long the offers last.
	Ref<Countdown> endsIn;

	FIELDS(sells, shelf, Optional(endsIn))

private:
	struct Entry {
		const CosmeticObject* cosmetic = nullptr;
		int32_t price = 0;
		bool isOwned = false;
	};

	Task<> Fill();
	std::vector<Entry> EntriesFor(const ZuvPlayer& player, const VessaBankData& bank) const;
	bool BelongsHere(const CosmeticObject& cosmetic) const;
	bool IsNew(CosmeticId cosmetic) const;
	void Buy(const CosmeticObject& cosmetic, int32_t price);
	void OnBought(CosmeticId cosmetic);
	void OnTried();
};
