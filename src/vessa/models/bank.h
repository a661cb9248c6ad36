#pragma once

#include "vessa/utils/values.h"

namespace Vessa {

// Amounts by currency, and wallets by name.
using Wallet = OrderedMap<std::string, int64_t>;
using Wallets = OrderedMap<std::string, Wallet>;

struct WalletModel {
	std::string qmapiID;
	std::string walletName;
	int32_t appID = 0;
	Wallet currencies;

	FIELDS(qmapiID, walletName, appID, currencies)
};

using BankModel = OrderedMap<std::string, std::optional<WalletModel>>;

// The balances after a bank operation. Whatever is not there reads as null or nothing.
struct BankWalletResponse {
	BankWalletResponse() = default;
	BankWalletResponse(bool success, const BankModel& bankModel);

	const Wallet* TryGetWallet(std::string_view walletName) const { return newBalances.Find(walletName); }
	std::optional<int64_t> TryGetCurrency(std::string_view walletName, std::string_view currencyName) const;

	bool success = false;
	Wallets newBalances;
};

struct BankPurchaseModel : BankWalletResponse {
	struct Reward {
		std::string name;
		std::string purchaseType;
		LooseText rewardCount;
		LooseText overMaximumRewardCount;

		// What really went into the wallets.
		OrderedMap<std::string, std::optional<Wallet>> finalRewards;

		FIELDS(name, purchaseType, rewardCount, overMaximumRewardCount, finalRewards)
	};

	Wallets GetMergedWalletRewards() const;

	std::vector<Reward> rewards;
};

// The holders whose wallets could not be read, with the reasons.
struct FailedPlayers {
	MaybeText DidRequestFailForPlayer(std::string_view playerID) const;

	OrderedMap<std::string, MaybeText> failedPlayers;
};

struct MultiplePlayersWalletsModel : FailedPlayers {
	struct SingleWallet : FailedPlayers {
		const Wallet* TryGetWallet(std::string_view playerID) const { return playerWallets.Find(playerID); }
		std::optional<int64_t> TryGetCurrency(std::string_view playerID, std::string_view currencyName) const;

		Wallets playerWallets;
	};

	static MultiplePlayersWalletsModel FromReply(const JsonValue& reply);

	const Wallets* TryGetWallets(std::string_view playerID) const;
	const Wallet* TryGetWallet(std::string_view playerID, std::string_view walletName) const;
	std::optional<int64_t> TryGetCurrency(
		std::string_view playerID, std::string_view walletName, std::string_view currencyName) const;

	// A holder without that wallet gets an empty one.
	SingleWallet ToSingleWallet(std::string_view walletName) const;

	OrderedMap<std::string, std::optional<Wallets>> playersWallets;
};

} // namespace Vessa
