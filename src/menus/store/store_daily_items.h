#pragma once

#include "menus/store/store.h"
#include "orvel/models/responses.h"

// A crate of the day, with cards or with tokens.
class DailyItem : public Component {
public:
	void UpdateDetails(bool available, int price, std::string title);

	Ref<Button> button;
	Ref<Price> price;
	Ref<QM_TextUI> rewardQuantity;
	Ref<Image> icon;
	Ref<SceneObject> canPurchase;
	Ref<SceneObject> hasPurchased;

	FIELDS(button, price, rewardQuantity, icon, canPurchase, hasPurchased)
};

// What may be in the crates, and how likely that is.
class DailyItemsInfo : public Component {
public:
	Ref<QM_TextUI> mediumPackTitle;
	Ref<QM_TextUI> mediumPackDescription;
	Ref<QM_TextUI> rareRarityDescription;

	FIELDS(mediumPackTitle, mediumPackDescription, rareRarityDescription)

protected:
	void OnCreate() override;
};

// Three crates of cards and three of tokens, which the services stock for the player every day.
class StoreDailyItems : public StoreSection {
public:
	void Init(Store& owner) override;
	void Show() override;

	// Shows this stock, or else fetches it. False when it could not.
	Task<bool> RefreshDailies(std::optional<Orvel::DailyStoreInfo> dailyStoreInfo = {}, bool tellsOfFailure = true);

	void AttemptForcedRefresh();
	Task<> ForcedRefreshAsync(bool watchAd);

	// A crate's slot is also the rarity that it is claimed as.
	Task<> PurchaseCardAsync(int slot) { return PurchaseAsync(Orvel::DailyStoreClaimType::Card, slot); }
	Task<> PurchaseTokenAsync(int slot) { return PurchaseAsync(Orvel::DailyStoreClaimType::Token, slot); }

	void ToggleInfoPanel();

	// A crate of up to five cards is small.
	Ref<SceneObject> smallCardPackTemplate;
	Ref<SceneObject> largeCardPackTemplate;
	Ref<SceneObject> dailyTokensTemplate;

	// From the first crate to the last, whose picture any further one has too.
	std::vector<SpriteReference> cardPackPictures;

	Ref<SceneObject> stock;
	Ref<SceneObject> cardContainer;
	Ref<SceneObject> tokenContainer;

	// In place of the stock while that cannot be fetched.
	Ref<SceneObject> lateNote;

	Ref<Countdown> timer;
	Ref<Button> refreshDailies;
	Ref<BusyCover> processing;

	Ref<Button> infoBtn;
	Ref<SceneObject> infoPanel;
	Ref<Button> infoBackgroundTint;
	Ref<Button> infoClosePanelBtn;

	FIELDS(smallCardPackTemplate, largeCardPackTemplate, dailyTokensTemplate, cardPackPictures, stock, cardContainer,
		tokenContainer, lateNote, timer, refreshDailies, processing, infoBtn, infoPanel, infoBackgroundTint, infoClosePanelBtn)

private:
	using ClaimType = Orvel::DailyStoreClaimType;

	void AddSlots(ClaimType type);
	Task<> KeepStocked();
	Task<std::optional<Orvel::DailyStoreInfo>> FetchStock(bool tellsOfFailure);
	void ShowStock();
	void UpdateRefreshButton();

	Task<> Reroll(std::shared_ptr<ZuvPlayer> player);

	bool IsAvailable(ClaimType type, int slot) const;
	static int PriceOf(ClaimType type, int slot);
	Vessa::Wallets TokensIn(int slot) const;
	Task<Orvel::DailyStoreClaimResponse> Claim(const ZuvPlayer& player, ClaimType type, int slot) const;
	Task<> PurchaseAsync(ClaimType type, int slot);
	Task<bool> ShowIfBought(std::shared_ptr<ZuvPlayer> player, ClaimType type, int slot, OrderedMap<CardId, int32_t> cardsBefore);

	// Why a request has not succeeded.
	template <class Reply>
	void ShowFailure(std::string_view logLine, const Task<Reply>& request, bool tells = true);
	void ShowRefusal(const std::string& code, bool tells);
	void ShowError(std::string text);

	Ref<Store> store;
	std::optional<Orvel::DailyStoreInfo> storeInfo;

	// By their slots.
	OrderedMap<ClaimType, std::vector<Ref<DailyItem>>> items;
};
