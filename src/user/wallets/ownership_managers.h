#pragma once

// The wallets that say what the player owns. Until one is known, the player owns nothing of it.

#include "data/wallet_keys.h"
#include "user/wallets/cached_wallet.h"

namespace User {

// The copies of each card.
class PlayerCardManager : public CachedWallet<CardId> {
public:
	static const std::vector<CardId> kAllCardIds;

	explicit PlayerCardManager(ZuvPlayer& player);

	const Table* CachedCards() const { return Cached(); }
	void SetCardCountCache(const Wallet& cardWallet) { SetCache(cardWallet); }
	Task<bool> TryRefreshCardCounts() { return TryRefresh(); }

	std::optional<int32_t> TryGetCardCount(CardId cardId) const { return Find(cardId); }
	const Table& GetAllCardCounts() const;
};

// The heroes that are unlocked.
class PlayerHeroManager : public CachedWallet<HeroId> {
public:
	static const std::vector<HeroId> kAllHeroIds;

	explicit PlayerHeroManager(ZuvPlayer& player);

	const Table* CachedHeroes() const { return Cached(); }
	void SetHeroCountCache(const Wallet& heroWallet) { SetCache(heroWallet); }
	Task<bool> TryRefreshHeroes() { return TryRefresh(); }

	bool TryGetHeroUnlocked(HeroId heroId) const { return Holds(heroId); }
};

// The cosmetics that were bought or won.
class PlayerCosmeticManager : public CachedWallet<CosmeticId> {
public:
	static const std::vector<CosmeticId> kAllCosmeticIds;

	explicit PlayerCosmeticManager(ZuvPlayer& player);

	const Table* CachedCosmetics() const { return Cached(); }
	void SetCosmeticCache(const Wallet& cosmetics) { SetCache(cosmetics); }
	Task<bool> TryRefreshCosmetics() { return TryRefresh(); }

	bool HasPurchasedCosmetic(CosmeticId cosmeticId) const { return Holds(cosmeticId); }

	// Logs an error for a hero that players cannot have.
	bool HasUnlockedHeroCardCosmetic(HeroId hero) const;
};

// The adventures that were bought, and the lessons that the services saw won. What the save lacks of those is completed there.
class PlayerAdventureManager : public CachedWallet<std::string> {
public:
	static constexpr const char* PurchaseKey = WalletKeys::kPurchasedPrefix;

	explicit PlayerAdventureManager(ZuvPlayer& player);

	const Table* CachedAdventures() const { return Cached(); }
	void SetAdventureCache(const Wallet& adventures) { SetCache(adventures); }
	Task<bool> TryRefreshAdventures() { return TryRefresh(); }

	bool HasPurchasedAdventure(CampaignId campaignId) const { return Holds(PurchaseKey + ToString(campaignId)); }

	// The bank pays only for a lesson that it lists as won. Older services do not list them.
	bool PaysForLesson(CampaignStepId lesson) const
	{
		return !TellsWhatWasPaid() || Holds(WalletKeys::kWonPrefix + ToString(lesson));
	}

	// Whether the services say what the bank has given but once, or once a day.
	bool TellsWhatWasPaid() const { return Find(std::string(WalletKeys::kPaidPrefix) + WalletKeys::kDailyReward).has_value(); }

	// 0 for what it has not. For a daily gift it is the latest day.
	int32_t Paid(const std::string& product) const { return Find(WalletKeys::kPaidPrefix + product).value_or(0); }

private:
	void OnReplaced(const Table&) override;
};

// Deck slots, pre-built decks, and freedom from advertisements.
class PlayerMiscManager : public CachedWallet<std::string> {
public:
	static constexpr const char* kDeckSlotKey = WalletKeys::kDeckSlot;
	static constexpr const char* kRemoveAdsKey = WalletKeys::kRemoveAds;
	static constexpr const char* kPreBuiltDeckKey = WalletKeys::kPreBuiltPrefix;

	explicit PlayerMiscManager(ZuvPlayer& player);

	const Table* CachedMisc() const { return Cached(); }
	void SetMiscCache(const Wallet& serverMisc) { SetCache(serverMisc); }
	Task<bool> TryRefreshAllMisc() { return TryRefresh(); }

	std::optional<int32_t> TryGetMiscItem(const std::string& name) const { return Find(name); }
	bool HasRemovedAds() const { return Holds(kRemoveAdsKey); }
	bool HasPreBuiltDeck(const std::string& deckName) const { return Holds(kPreBuiltDeckKey + deckName); }

private:
	void OnReplaced(const Table&) override;
};

} // namespace User
