/*
 * Reads balances, changes wallets and buys items, by turning arguments into named request members
 * and replies into models. The forms for a single wallet wrap those for several and pick their
 * wallet out of the result. For changes of different kinds, WalletActions gathers a list per
 * wallet and sends them all in one request.
 */
#include "vessa/endpoints/bank.h"

namespace Vessa {
namespace {

// The flag is fixed at true because a reply that carries an error has already ended in an
// exception before a receiver runs.
BankWalletResponse ReadBalances(const JsonValue& reply)
{
	return {true, reply["wallets"].As<BankModel>()};
}

BankWalletResponse ReadChange(const JsonValue& reply)
{
	return {reply["success"].As<bool>(), reply["values"].As<BankModel>()};
}

BankPurchaseModel ReadPurchase(const JsonValue& reply)
{
	BankPurchaseModel purchase{{reply["purchaseSuccess"].As<bool>(), reply["wallets"].As<BankModel>()}};
	// Entries may be null. They are read as empty optionals and left out, so the result can hold
	// fewer rewards than the reply lists.
	for (const auto& reward : reply["wholePurchaseRewardList"].As<std::vector<std::optional<BankPurchaseModel::Reward>>>()) {
		if (reward)
			purchase.rewards.push_back(*reward);
	}
	return purchase;
}

// Takes its parameters by value: the callers return this task at once, and their own arguments may
// be gone by the time it resumes.
Task<Wallet> OneWallet(Task<BankWalletResponse> response, std::string walletName)
{
	co_return (co_await response).newBalances[walletName];
}

Task<MultiplePlayersWalletsModel::SingleWallet> OneWallet(Task<MultiplePlayersWalletsModel> response, std::string walletName)
{
	co_return (co_await response).ToSingleWallet(walletName);
}

} // namespace

// Passes withoutReply on explicitly, which replaces the SendAgain that SendUntilAnswered would
// use. Unless the caller asks otherwise, a balance request therefore runs with Fail.
Task<BankWalletResponse> Bank_GetWallet::Call(
	const std::string& accountHolderID, const Texts& walletNames, WithoutReply withoutReply) const
{
	return SendUntilAnswered<BankWalletResponse>(
		"/bank/balances", {{"accountHolder", accountHolderID}, {"wallets", walletNames}}, ReadBalances, withoutReply);
}

Task<Wallet> Bank_GetWallet::Call(const std::string& accountHolderID, const std::string& walletName) const
{
	return OneWallet(Call(accountHolderID, Texts{walletName}), walletName);
}

Task<MultiplePlayersWalletsModel> Bank_GetWalletMulti::Call(const Texts& accountHolderIDs, const Texts& walletNames) const
{
	return Send<MultiplePlayersWalletsModel>("/bank/balances/multi",
		{{"accountHolders", accountHolderIDs}, {"wallets", walletNames}}, MultiplePlayersWalletsModel::FromReply);
}

Task<MultiplePlayersWalletsModel::SingleWallet> Bank_GetWalletMulti::Call(
	const Texts& accountHolderIDs, const std::string& walletName) const
{
	return OneWallet(Call(accountHolderIDs, Texts{walletName}), walletName);
}

Task<BankWalletResponse> Bank_WriteWallet::Call(
	const std::string& accountHolderID, const Wallets& wallets, bool returnBalances) const
{
	return Send<BankWalletResponse>(
		path, {{"accountHolder", accountHolderID}, {"wallets", wallets}, {"returnBalances", returnBalances}}, ReadChange);
}

Task<Wallet> Bank_WriteWallet::Call(
	const std::string& accountHolderID, const std::string& walletName, const Wallet& currencies, bool returnBalances) const
{
	// Only the wallet is passed on. A caller that needs the success flag of the reply has to use
	// the form that takes Wallets.
	return OneWallet(Call(accountHolderID, Wallets{{walletName, currencies}}, returnBalances), walletName);
}

Task<Wallet> Bank_WriteWallet::Call(const std::string& accountHolderID, const std::string& walletName,
	const std::string& currencyName, int64_t currencyValue, bool returnBalances) const
{
	return Call(accountHolderID, walletName, Wallet{{currencyName, currencyValue}}, returnBalances);
}

Task<BankWalletResponse> Bank_ChangeWallets::Call(
	const std::string& accountHolderID, const Changes& changes, bool returnBalances) const
{
	return Send<BankWalletResponse>("/bank/change",
		{{"accountHolder", accountHolderID}, {"changes", changes}, {"returnBalances", returnBalances}}, ReadChange);
}

// The builder gets its own copy of the endpoint, so it can be kept after this one is gone.
Bank_ChangeWallets::WalletActions Bank_ChangeWallets::ForPlayer(const std::string& playerID) const
{
	return {*this, playerID};
}

auto Bank_ChangeWallets::WalletActions::WithWallet(const std::string& walletName) -> WalletActions&
{
	currentWallet = walletName;
	// Creates the wallet's list if there is none yet, so a wallet that is named but never changed
	// still goes into the request. Naming a wallet again carries on with its earlier list.
	walletActions[walletName];
	return *this;
}

auto Bank_ChangeWallets::WalletActions::Change(Action action, const std::string& currency, int64_t amount) -> WalletActions&
{
	auto& list = CurrentList();
	// Neighbouring changes of the same kind share an entry: Add("Wins", 1).Add("Losses", 2) makes
	// one. A further Add("Wins", 3) starts a second, since writing it into the first would replace
	// the 1. Another kind of action also starts a new entry, which keeps the order of the calls.
	if (list.empty() || list.back().action != action || list.back().currencies.contains(currency))
		list.push_back({action});
	list.back().currencies[currency] = amount;
	return *this;
}

// Starts a new entry each time, whatever came before. A single change of the same action that
// follows can still join it, if its currency is not in there yet.
auto Bank_ChangeWallets::WalletActions::Change(Action action, const Wallet& currencies) -> WalletActions&
{
	CurrentList().push_back({action, currencies});
	return *this;
}

auto Bank_ChangeWallets::WalletActions::CurrentList() -> std::vector<CurrencyChanges>&
{
	if (!currentWallet)
		throw InvalidOperationException("A change needs a wallet: call WithWallet first");
	return walletActions[*currentWallet];
}

// The optional values are left out of the request when they are not set, rather than sent as null.
Task<BankPurchaseModel> Bank_PurchaseItem::Call(const std::string& accountHolderID, const std::string& itemName, int32_t quantity,
	const MaybeText& referenceCode, const Between& wallets, std::optional<int64_t> price) const
{
	return SendUntilAnswered<BankPurchaseModel>("/bank/purchase/item",
		{{"accountHolder", accountHolderID}, {"item", itemName}, {"quantity", quantity}, IfNotNull("from", wallets.from),
			IfNotNull("to", wallets.to), IfNotNull("referenceCode", referenceCode), IfNotNull("price", price)},
		ReadPurchase);
}

Task<bool> Payment_NexusCreator::Call(const std::string& nexusCreatorIdOrSlug) const
{
	return Send<bool>("/payment/nexus/creator", {{"nexusCreator", nexusCreatorIdOrSlug}}, "valid");
}

} // namespace Vessa
