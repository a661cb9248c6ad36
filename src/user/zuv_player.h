#pragma once

#include "data/stat_type.h"
#include "user/purchases.h"
#include "user/save/player_save_data.h"
#include "vessa/client/player.h"

class StorageManager;
struct StarterDeckData;

namespace User {
class PlayerAdventureManager;
class PlayerCardManager;
class PlayerCosmeticManager;
class PlayerCurrencyManager;
class PlayerDailyChallengeManager;
class PlayerGiftManager;
class PlayerHeroManager;
class PlayerMedalManager;
class PlayerMiscManager;
class PlayerQuestsManager;
class PlayerRankSeasonManager;
class PlayerStatsManager;
class PlayerXPManager;
} // namespace User

// The one who plays: the save, the account, and the managers that mirror the account's wallets. Game::Player() gives it.
//
// A task that waits holds on to its player instead of asking the game again, which may have another by then. A player that was
// unloaded stays safe to use, and nothing that is done to it reaches a file, the cloud or the wallet caches.
class ZuvPlayer : public Vessa::Client::Player<PlayerSaveData> {
public:
	// Makes the managers, which are null until then. A second call changes nothing.
	void Setup();
	bool IsSetUp() const { return PlayerCurrencyManager != nullptr; }

	std::shared_ptr<ZuvPlayer> Shared() { return std::static_pointer_cast<ZuvPlayer>(shared_from_this()); }

	// The save

	// A sync may replace what is in it, so ask again after a wait.
	PlayerSaveData& Data() const;

	// These only mark; the player service does the work within half a second.
	void Save() override { IsPendingSave = true; }
	void Sync() { IsPendingSync = true; }
	void SaveAndSync() { IsPendingSave = IsPendingSync = true; }

	// A write that fails is logged, and stays pending.
	void SaveNow();

	// Unless it may throw, a failure of the connection or the service leaves the sync pending.
	Task<> SyncNow(bool canThrowInternetException);

	// The account

	bool HasVessaAccount() const { return GetVessaAccount() != nullptr; }
	bool IsChildAccount() const { return HasVessaAccount() && GetVessaAccount()->IsPersonalAccount(); }
	std::optional<std::string> DisplayName() const;

	// Claims the account's one play session; false while another device holds it.
	Task<bool> IsSingleSession();

	// Options and gates

	static bool UseMobileSettings();
	void EnableMobileSettings();
	void DisableMobileSettings();

	bool HasClaimedDailyAdWatch() const;
	void SetHasClaimedDailyAdWatch(bool claimed);
	TimeSpan GetTimeTillNextDailyAdWatch() const;

	// Today's film has been watched, so its reward can be asked for without another.
	bool IsDailyAdWatchPending() const;
	void SetDailyAdWatchPending();

	// True also while the settings lock nothing by level.
	bool IsLevelUnlocked(int requiredLevel) const;
	bool CanPlayBossBattle() const;
	bool CanPlayDailyChallenge() const;

	// What the player owns

	bool HasRemovedAds() const;
	int GetCardCount(CardId card) const { return TryGetCardCount(card).value_or(0); }
	std::optional<int> TryGetCardCount(CardId card) const;
	bool IsHeroUnlocked(HeroId hero) const;

	// Wallets

	// These log their failures and never fail.
	Task<> RefreshWalletCaches(Vessa::WithoutReply withoutReply = Vessa::WithoutReply::Fail);
	Task<> RefreshStatsAndXp(GameType gameType);

	// What becomes of the copy of a wallet that the bank's reply lacks.
	enum class IfAbsent { Keep, Empty };

	// Reads these wallets from the bank, and fails as the request does. A late reply never undoes what a newer one has brought.
	Task<> FetchWallets(Vessa::Texts names, IfAbsent ifAbsent, Vessa::WithoutReply withoutReply = Vessa::WithoutReply::Fail);

	// Reads all of them again. Fails as the request does, and then it is pending as before.
	Task<> MakeUpForFailedReading(Vessa::WithoutReply withoutReply = Vessa::WithoutReply::Fail);

	// For the balances in the reply to a purchase or a claim. Each wallet given replaces its manager's copy.
	void UpdateWalletCaches(const Vessa::Wallets& newBalances);

	// Without a reply, every wallet is read anew.
	Task<> UpdateWalletCaches(std::optional<Vessa::BankPurchaseModel> response);

	// The managers' copies on the device. Failures are logged; what cannot be read counts as absent.
	template <class T>
	std::optional<T> TryGetWalletStorageCache(const std::string& key)
	{
		T value{};
		return ReadWalletCache(key, ValueTypeOf<T>(), &value) ? std::optional(std::move(value)) : std::nullopt;
	}

	template <class T>
	void TryWriteWalletStorageCache(const std::string& key, const T& value)
	{
		WriteWalletCache(key, ValueTypeOf<T>(), &value);
	}

	StorageManager& WalletCacheStorage();
	static void TryClearWalletCacheStorage(const std::string& id);

	// Purchases and claims

	// One request to the bank, which may sell again what it has just sold: to sell something, call Buy. Requests go out one at a
	// time. Never fails: the result has the reason. No more than the price is paid for all of it.
	Task<VessaPurchaseResult> TryPurchaseProduct(
		std::string productID, int quantity, Vessa::MaybeText referenceCode = {}, std::optional<int64_t> price = {});

	// Buys it once, whichever replies are lost. The wallets are read before it and after a failure, and what has arrived by then
	// was bought. ProductIds makes the ids.
	Task<VessaPurchaseResult> Buy(ProductOrder order, ArrivalCheck hasArrived);

	// For a reward that the bank gives but once. Who has it already never heard of it, and is told now.
	Task<VessaPurchaseResult> TryClaimProduct(std::string productID);

	// What the catalogue lists for the product beyond the rewards given.
	static Task<Vessa::Wallets> GetSharedRewards(std::string productId, Vessa::Wallets mergedRewards);

	// Gives the reply to a claim at the game services when the wallets have what it paid. A refusal may mean that it was paid
	// before, so the wallets are read anew for it, and soon after a request without reply.
	template <class Reply>
	Task<Reply> Collect(Task<Reply> claim)
	{
		co_await WhenAny({claim});
		if (!claim.Succeeded())
			hasLostClaim = IsPendingWallets = true;
		else if (const auto balances = claim.Result().NewBalances; balances && !hasLostClaim)
			UpdateWalletCaches(*balances);
		else
			co_await RefreshWalletCaches();
		co_return claim.Result();
	}

	// Feats that only the client can see happen, and that the bank grants.
	Task<> CheckAndAwardAddedToDeckFeat();
	Task<> CheckAndAwardNoAdditivesNecessaryTask();

	// Decks. A pointer or reference to one is good until the list changes: to remember a deck, keep its id.

	enum class DeckFilter { All, Valid };

	struct DeckCounts {
		int decks = 0;
		int slots = 0;
	};

	std::vector<SavedDeck>& Decks() const { return Data().savedDecks; }

	// No more than the player has slots for.
	std::vector<SavedDeck*> GetDecks(DeckFilter filter) const;
	DeckCounts GetDeckCounts(DeckFilter filter) const;

	// Null when there is none.
	SavedDeck* FindDeck(std::string_view deckUniqueId) const;
	static bool ValidateDeck(const DeckSaveData& deck);

	SavedDeck& AddNewDeck();

	// That very deck; a copy of it removes nothing.
	void RemoveDeck(const DeckSaveData& deck);

	// The caller saves.
	void GiveHarrowStarterDeck();
	void GivePyrelStarterDeck();

	// Those that the bank has granted since the last time, such as with a hero who was hired. The wallet sees to it.
	void GivePreBuiltDecks();

	// What the player brings into a match beside the deck's own.
	std::vector<CosmeticId> BuildPlayerCosmetics() const;
	std::vector<CosmeticId> GetPurchasedVOCosmetics() const;
	std::vector<CosmeticId> GetPurchasedHeroCards() const;

	// Campaigns. One without a record is logged, has no progress and takes none.

	AdventureSaveData* GetAdventureSave(CampaignId campaign) const;
	void BeginCampaignStep(CampaignId campaign, CampaignStepId step);
	void CompleteCampaignStep(CampaignId campaign, CampaignStepId step);
	void ClaimRewardStep(CampaignId campaign, CampaignStepId step);
	bool HasCompletedCampaignStep(CampaignId campaign, CampaignStepId step) const;
	bool HasClaimedAdventureReward(CampaignId campaign, CampaignStepId step) const;
	StepNames GetCompletedSteps(CampaignId campaign) const;

	// Rewards that the save takes for claimed, and the bank has not paid, can be claimed again: an older copy of its database was
	// put back. Call this when the wallets have just been read.
	void TakeBackUnpaidClaims();

	void ClearCompletedCampaignSteps(CampaignId campaign);
	void ClearCompletedCampaignRewardSteps(CampaignId campaign);

	bool IsPendingSave = false;
	bool IsPendingSync = false;

	// A reading of wallets has failed, so that the copies may be old.
	bool IsPendingWallets = false;

	// They are parts of this player: whoever waits with one holds on to the player.
	std::shared_ptr<User::PlayerCurrencyManager> PlayerCurrencyManager;
	std::shared_ptr<User::PlayerCardManager> PlayerCardManager;
	std::shared_ptr<User::PlayerCosmeticManager> PlayerCosmeticManager;
	std::shared_ptr<User::PlayerHeroManager> PlayerHeroManager;
	std::shared_ptr<User::PlayerStatsManager> PlayerStatsManager;
	std::shared_ptr<User::PlayerXPManager> PlayerXPManager;
	std::shared_ptr<User::PlayerAdventureManager> PlayerAdventureManager;
	std::shared_ptr<User::PlayerMiscManager> PlayerMiscManager;
	std::shared_ptr<User::PlayerRankSeasonManager> PlayerRankSeasonManager;
	std::shared_ptr<User::PlayerMedalManager> PlayerMedalManager;
	std::shared_ptr<User::PlayerDailyChallengeManager> PlayerDailyChallengeManager;
	std::shared_ptr<User::PlayerQuestsManager> QuestsManager;
	std::shared_ptr<User::PlayerGiftManager> gifting;

	// The wallets that the managers mirror, and what takes their new balances. Each manager enters its own.
	OrderedMap<std::string, std::function<void(const Vessa::Wallet&)>> mirroredWallets;

protected:
	Vessa::MaybeText OwnerOfSave() const override;

private:
	struct PurchaseReply {
		VessaPurchaseFailedReason failure = VessaPurchaseFailedReason::None;
		std::optional<Vessa::BankPurchaseModel> response;
	};

	// When a wallet's copy was last replaced, counted in walletMoments: by a read that was sent then, and by a change heard of
	// then.
	struct WalletHistory {
		int64_t read = 0;
		int64_t changed = 0;
	};

	Task<VessaPurchaseResult> ConvertAndPurchase(ProductOrder order);
	Task<PurchaseReply> TrySendVessaBankItemPurchaseRequest(
		std::string productID, int quantity, Vessa::MaybeText referenceCode, std::optional<int64_t> price);
	Task<VessaPurchaseFailedReason> FollowUp(std::exception_ptr failure, std::string productID);
	Task<> SpendCurrencyAnalytics(std::string productId, int quantity);
	void GiveStarterDeck(const StarterDeckData& starter);
	Task<> AwardFeat(StatType proof, std::string productID, bool PlayerSaveData::* isPending);
	void ChangeCampaign(CampaignId campaign, const std::function<void(AdventureSaveData&)>& change);

	void RouteWallets(const Vessa::Wallets& wallets);
	bool ReadWalletCache(const std::string& key, const ValueType& type, void* value);
	void WriteWalletCache(const std::string& key, const ValueType& type, const void* value);

	// The next one like it may get its reply, with the balances of then.
	bool hasLostClaim = false;

	std::shared_ptr<StorageManager> walletCacheStorage;
	OrderedMap<std::string, WalletHistory> walletHistories;
	int64_t walletMoments = 0;
	Task<> bankItemPurchaseTask;
	Task<> changeOfPaceFeatTask;
	Task<> noAdditivesNecessaryTask;
};
