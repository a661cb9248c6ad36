#pragma once

#include "data/wallet_keys.h"
#include "local_services/database.h"
#include "vessa/models/bank.h"

namespace Local {

using Vessa::Wallet;
using Vessa::Wallets;

// The wallets of one account, read from the database and written straight to it, inside the caller's transaction.
// An account that does not exist has empty ones, and cannot be written to.
class AccountWallets {
public:
	static void Declare(Database& database);

	// The game reads most amounts as 32 bits, so they stop there.
	static int64_t MostIn(std::string_view wallet);

	AccountWallets(Database& database, std::string account) : account(std::move(account)), database(database) {}

	Wallet Read(std::string_view wallet) const;
	int64_t Amount(std::string_view wallet, std::string_view item) const;

	// Amounts stay between 0 and MostIn. Rewards go through Bank::Grant, which knows the limits of cards and currencies too.
	void Set(std::string_view wallet, std::string_view item, int64_t amount);
	void Add(std::string_view wallet, std::string_view item, int64_t change);

	// Takes all of it, or nothing when one amount falls short.
	[[nodiscard]] bool TrySpend(const Wallets& costs);

	// Every wallet that was written or asked to pay, whole, since the game replaces its copy with it.
	Wallets Touched() const;

	const std::string account;

private:
	void Touch(std::string_view wallet);

	Database& database;
	std::vector<std::string> touched;
};

} // namespace Local
