#pragma once

#include "local_services/bank/bank.h"
#include "local_services/economy/calendar.h"

namespace Local {

// Pays the steps and tiers that a player has reached in a ranked season.
class RankedRewards final : public Module {
public:
	explicit RankedRewards(LocalServices& services);

	void BringBackDays(DateTime now) override;

	// Call this before a match changes the ranked wallet. One of an earlier season is paid what it has left unclaimed, and
	// starts anew at tier 0. False when the wallet is of a later season: the clock was set back, and the match counts for
	// nothing.
	[[nodiscard]] bool EnterSeason(AccountWallets& wallets, const Season& season);

private:
	void ChangeSeason(AccountWallets& wallets, const Season& season);
	Json Claim(const Call& call);
	std::optional<Granted> PayReached(AccountWallets& wallets, const Season& season);

	Database& database;
	const Calendar& calendar;
	Bank& bank;
};

} // namespace Local
