/*
 * Keeps amounts as one row per account, wallet and item, where a missing row counts as 0. Add and
 * TrySpend end in Set, the one place that writes, holds the amount to its range and marks the
 * wallet as touched. Touched reads the marked wallets anew, so it tells the state at the time it
 * is called.
 */
#include "local_services/bank/account_wallets.h"

#include "orvel/models/ranked.h"

namespace Local {

void AccountWallets::Declare(Database& database)
{
	database.Declare(R"(
		CREATE TABLE IF NOT EXISTS wallets (
			account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
			wallet TEXT NOT NULL,
			item TEXT NOT NULL,
			amount INTEGER NOT NULL CHECK (amount >= 0),
			PRIMARY KEY (account, wallet, item)) WITHOUT ROWID)");
}

int64_t AccountWallets::MostIn(std::string_view wallet)
{
	const bool isWide = wallet == WalletKeys::kStats || wallet == Orvel::RankedSeasonSettings::WalletKeys::WalletId;
	return isWide ? INT64_MAX : INT32_MAX;
}

Wallet AccountWallets::Read(std::string_view wallet) const
{
	Wallet items;
	for (const auto& [item, amount] : database.All<std::string, int64_t>(
			 "SELECT item, amount FROM wallets WHERE account = ? AND wallet = ?", {account, wallet}))
		items[item] = amount;
	return items;
}

int64_t AccountWallets::Amount(std::string_view wallet, std::string_view item) const
{
	return database
		.One<int64_t>("SELECT amount FROM wallets WHERE account = ? AND wallet = ? AND item = ?", {account, wallet, item})
		.value_or(0);
}

void AccountWallets::Set(std::string_view wallet, std::string_view item, int64_t amount)
{
	// The key is account, wallet and item, so a second write replaces the amount. The clamp keeps
	// the table's CHECK from failing.
	database.Run("INSERT OR REPLACE INTO wallets VALUES (?, ?, ?, ?)",
		{account, wallet, item, std::clamp<int64_t>(amount, 0, MostIn(wallet))});
	Touch(wallet);
}

void AccountWallets::Add(std::string_view wallet, std::string_view item, int64_t change)
{
	// No amount is below 0, so a sum can only be too large.
	int64_t sum = 0;
	// In a 32-bit wallet, 2147483640 plus 10 is stored as 2147483647; 3 minus 5 is stored as 0. A
	// sum beyond 64 bits becomes INT64_MAX, which Set then lowers to the wallet's limit.
	Set(wallet, item, __builtin_add_overflow(Amount(wallet, item), change, &sum) ? INT64_MAX : sum);
}

bool AccountWallets::TrySpend(const Wallets& costs)
{
	bool canPay = true;
	for (const auto& [wallet, items] : costs) {
		// Marked before it is known whether the costs can be paid, so that a failed purchase
		// reports these wallets too. A negative cost counts as one that cannot be paid, since
		// taking it would add.
		Touch(wallet);
		for (const auto& [item, cost] : items)
			canPay = canPay && cost >= 0 && cost <= Amount(wallet, item);
	}
	if (!canPay)
		return false;
	// Starts only when every cost was found to be covered, so no amount is taken in part.
	for (const auto& [wallet, items] : costs) {
		for (const auto& [item, cost] : items)
			Add(wallet, item, -cost);
	}
	return true;
}

Wallets AccountWallets::Touched() const
{
	Wallets wallets;
	for (const std::string& wallet : touched)
		wallets[wallet] = Read(wallet);
	return wallets;
}

void AccountWallets::Touch(std::string_view wallet)
{
	if (std::ranges::count(touched, wallet) == 0)
		touched.emplace_back(wallet);
}

} // namespace Local
