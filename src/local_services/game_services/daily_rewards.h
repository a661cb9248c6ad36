#pragma once

#include "local_services/bank/bank.h"
#include "orvel/models/store.h"

namespace Local {

// Pays the next reward of the round on each day that the player comes by.
class DailyRewards final : public Module {
public:
	explicit DailyRewards(LocalServices& services);

	void BringBackDays(DateTime now) override;

private:
	Json Claim(const Call& call);

	Database& database;
	const Orvel::DailyRewardsSettings& settings;
	Bank& bank;
};

} // namespace Local
