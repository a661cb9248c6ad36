/*
 * Names the currencies of one wallet and gives access to their balances, on top of the cached
 * table with text keys. New balances enter through SetCurrencyCache or a refresh; the private
 * OnReplaced override then compares the tables and sends CurrencyBalanceChanged for the
 * differences. The getters read the table in memory, or the device's copy when none is loaded yet.
 */
#pragma once

#include "common/basics/messaging.h"
#include "data/wallet_keys.h"
#include "user/wallets/cached_wallet.h"

namespace User {

// The player's coins, tokens and card packs. Every change of a balance is announced.
class PlayerCurrencyManager : public CachedWallet<std::string> {
public:
	struct CurrencyNames {
		static constexpr const char* PrimaryToken = "PrimaryToken";
		static constexpr const char* MilitaryToken = "MilitaryToken";
		static constexpr const char* MagicToken = "MagicToken";
		static constexpr const char* SupportToken = "SupportToken";
		static constexpr const char* BasicPlimpToken = "BasicPlimpToken";
		static constexpr const char* AdvancedPlimpToken = "AdvancedPlimpToken";
		static constexpr const char* LargePlimpToken = "LargePlimpToken";
		static constexpr const char* BasicPowerToken = "BasicPowerToken";
		static constexpr const char* AdvancedPowerToken = "AdvancedPowerToken";
		static constexpr const char* ExoticPowerToken = "ExoticPowerToken";
		// This name and the next come from WalletKeys, so their text is defined there and not
		// here.
		static constexpr const char* DuziviRudid = WalletKeys::kDuziviRudid;
		static constexpr const char* UniversalToken = WalletKeys::kUniversalToken;
		static constexpr const char* ClassicCardPack = "ClassicCardPack";
		static constexpr const char* IronveilCardPack = "IronveilCardPack";
		static constexpr const char* ShadeveilCardPack = "ShadeveilCardPack";

		// The lists are written out by hand: a new token must be added here and, to count among
		// all currencies, in AllCurrencies too.
		static constexpr std::array AllNonUniversalCurrencies = {PrimaryToken, MilitaryToken, MagicToken, SupportToken,
			BasicPlimpToken, AdvancedPlimpToken, LargePlimpToken, BasicPowerToken, AdvancedPowerToken, ExoticPowerToken};
		// The ten above plus DuziviRudid and UniversalToken. Card packs are not in it.
		static constexpr std::array AllCurrencies = {PrimaryToken, MilitaryToken, MagicToken, SupportToken, BasicPlimpToken,
			AdvancedPlimpToken, LargePlimpToken, BasicPowerToken, AdvancedPowerToken, ExoticPowerToken, DuziviRudid,
			UniversalToken};
		// GetTotalCardPacks sums exactly these, so a pack left out here is missing from the total.
		static constexpr std::array CardPackCurrencies = {ClassicCardPack, IronveilCardPack, ShadeveilCardPack};
	};

	// The currency, its balance, and the balance before.
	struct CurrencyBalanceChanged : Message<const std::string&, int32_t, int32_t> {};

	static constexpr const char* kLancersAdventureClaimTokenPrefix = WalletKeys::kBattlegroundClaimPrefix;
	static constexpr const char* kLancersAdventurePurchaseRewardPrefix = WalletKeys::kBattlegroundRewardPrefix;
	static constexpr const char* kDailyBossBattleRewardToken = WalletKeys::kDailyBossBattleToken;

	explicit PlayerCurrencyManager(ZuvPlayer& player);

	const Table* CachedCurrencies() const { return Cached(); }
	void SetCurrencyCache(const Wallet& serverCurrencies) { SetCache(serverCurrencies); }
	Task<bool> TryRefreshAllCurrencies() { return TryRefresh(); }

	// Empty both when no table is known and when the table lacks the name; GetCurrency turns both
	// cases into 0.
	std::optional<int32_t> TryGetCurrency(const std::string& name) const { return Find(name); }
	int32_t GetCurrency(const std::string& name) const { return Find(name).value_or(0); }
	// A copy, which stays valid when the next wallet is set, unlike the pointer from
	// CachedCurrencies.
	Table GetCurrencies() const { return Cached() ? *Cached() : Table(); }

	int32_t GetUniversalTokens() const { return GetCurrency(CurrencyNames::UniversalToken); }
	int32_t GetClassicCardPacks() const { return GetCurrency(CurrencyNames::ClassicCardPack); }
	int32_t GetIronveilCardPack() const { return GetCurrency(CurrencyNames::IronveilCardPack); }
	int32_t GetTotalCardPacks() const;

private:
	void OnReplaced(const Table& previous) override;
	static void CheckAndReportBalanceChanges(const Table& previousValues, const Table& currentValues);
};

} // namespace User
