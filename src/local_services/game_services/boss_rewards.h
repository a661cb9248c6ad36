#pragma once

#include "local_services/bank/bank.h"
#include "local_services/economy/calendar.h"

namespace Local {

class Leaderboards;

// Pays for the stages of a boss that all players have beaten together, and after the event for each one's place.
class BossRewards final : public Module {
public:
	explicit BossRewards(LocalServices& services);

private:
	Json ClaimStages(const Call& call);
	Json ClaimEnd(const Call& call);
	BossEvent ClaimableEvent(const Call& call) const;

	Database& database;
	const Economy& economy;
	const Leaderboards& boards;
	Bank& bank;
};

} // namespace Local
