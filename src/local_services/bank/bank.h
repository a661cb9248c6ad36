#pragma once

#include "local_services/bank/account_wallets.h"
#include "local_services/local_services.h"
#include "orvel/models/rewards.h"

namespace Local {

class Economy;
struct Product;

// What came of a grant.
struct Granted {
	// What went into the wallets, also in place of spares.
	Wallets rewards;

	// What the player had enough of.
	Wallets spares;
};

// Keeps the wallets, sells the catalogue's products, and pays every reward there is. It needs the Economy.
class Bank final : public Module {
public:
	// The kind of claim that the first win of a lesson takes, with the step's name. It puts the lesson's product on sale.
	static constexpr const char* kLessonWon = "LessonXp";

	// That of the calendar's gifts, with their day.
	static constexpr const char* kDailyReward = "dailyReward";

	explicit Bank(LocalServices& services);

	void BringBackDays(DateTime now) override;

	AccountWallets WalletsOf(std::string account) const { return {database, std::move(account)}; }

	// Unpacks products without taking their costs, draws what is random, and keeps to the limits of cards and currencies.
	Granted Grant(AccountWallets& wallets, const Wallets& rewards);

	// Whether so many more copies can be crafted that count for one of these statistics.
	bool CanCraft(const AccountWallets& wallets, const Vessa::Texts& stats, int64_t copies) const;

private:
	Json Balances(const Call& call) const;
	void AddProgress(Wallet& adventures, const std::string& account) const;
	Json Purchase(const Call& call);
	Json FindCreator(const Call& call) const;
	const Product& ProductOnSale(const std::string& id, const Call& call) const;
	void ClaimWithinLimit(const std::string& id, int64_t quantity, const AccountWallets& wallets, DateTime now);

	Database& database;
	const Economy& economy;
};

} // namespace Local
