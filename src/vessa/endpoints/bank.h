#pragma once

#include "vessa/endpoints/endpoint.h"
#include "vessa/models/bank.h"

namespace Vessa {

// Here and below, the forms for one wallet give an empty one when the reply lacks it.
struct Bank_GetWallet : EndpointBase {
	Task<BankWalletResponse> Call(
		const std::string& accountHolderID, const Texts& walletNames, WithoutReply withoutReply = WithoutReply::Fail) const;
	Task<Wallet> Call(const std::string& accountHolderID, const std::string& walletName) const;
};

struct Bank_GetWalletMulti : EndpointBase {
	Task<MultiplePlayersWalletsModel> Call(const Texts& accountHolderIDs, const Texts& walletNames) const;
	Task<MultiplePlayersWalletsModel::SingleWallet> Call(const Texts& accountHolderIDs, const std::string& walletName) const;
};

// Sets amounts or adds to them, as its path says.
struct Bank_WriteWallet : EndpointBase {
	Task<BankWalletResponse> Call(const std::string& accountHolderID, const Wallets& wallets, bool returnBalances = false) const;
	Task<Wallet> Call(const std::string& accountHolderID, const std::string& walletName, const Wallet& currencies,
		bool returnBalances = false) const;
	Task<Wallet> Call(const std::string& accountHolderID, const std::string& walletName, const std::string& currencyName,
		int64_t currencyValue, bool returnBalances = false) const;

	const char* path;
};

// Several changes in one request, in order:
//     bank_ChangeWallets.ForPlayer(id).WithWallet("Stats").Add("Wins", 1).Max("BestRound", 9).Call();
struct Bank_ChangeWallets : EndpointBase {
	NESTED_ENUM(Action, int32_t, SET, UPDATE, MAX, MIN);

	struct CurrencyChanges {
		Action action = Action::SET;
		Wallet currencies;

		FIELDS(action, currencies)
	};

	using Changes = OrderedMap<std::string, std::vector<CurrencyChanges>>;
	class WalletActions;

	Task<BankWalletResponse> Call(const std::string& accountHolderID, const Changes& changes, bool returnBalances = false) const;
	WalletActions ForPlayer(const std::string& playerID) const;
};

class Bank_ChangeWallets::WalletActions {
public:
	WalletActions(Bank_ChangeWallets endpoint, std::string playerID)
		: endpoint(std::move(endpoint)), playerID(std::move(playerID))
	{}

	// The wallet that the next changes are for.
	WalletActions& WithWallet(const std::string& walletName);

	WalletActions& Add(const std::string& currency, int64_t amount) { return Change(Action::UPDATE, currency, amount); }
	WalletActions& Set(const std::string& currency, int64_t amount) { return Change(Action::SET, currency, amount); }
	WalletActions& Max(const std::string& currency, int64_t amount) { return Change(Action::MAX, currency, amount); }
	WalletActions& Min(const std::string& currency, int64_t amount) { return Change(Action::MIN, currency, amount); }
	WalletActions& Add(const Wallet& currencies) { return Change(Action::UPDATE, currencies); }
	WalletActions& Set(const Wallet& currencies) { return Change(Action::SET, currencies); }
	WalletActions& Max(const Wallet& currencies) { return Change(Action::MAX, currencies); }
	WalletActions& Min(const Wallet& currencies) { return Change(Action::MIN, currencies); }

	Task<BankWalletResponse> Call(bool returnBalances = false) const
	{
		return endpoint.Call(playerID, walletActions, returnBalances);
	}

private:
	WalletActions& Change(Action action, const std::string& currency, int64_t amount);
	WalletActions& Change(Action action, const Wallet& currencies);
	std::vector<CurrencyChanges>& CurrentList();

	Bank_ChangeWallets endpoint;
	std::string playerID;
	Changes walletActions;
	MaybeText currentWallet;
};

struct Bank_PurchaseItem : EndpointBase {
	// The wallets to pay from and into, where they are not the product's own.
	struct Between {
		MaybeText from;
		MaybeText to;
	};

	// For a higher price than this, the bank refuses.
	Task<BankPurchaseModel> Call(const std::string& accountHolderID, const std::string& itemName, int32_t quantity,
		const MaybeText& referenceCode = {}, const Between& wallets = {}, std::optional<int64_t> price = {}) const;
};

// Whether a code belongs to a content creator.
struct Payment_NexusCreator : EndpointBase {
	Task<bool> Call(const std::string& nexusCreatorIdOrSlug) const;
};

} // namespace Vessa
