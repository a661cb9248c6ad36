#pragma once

#include "local_services/bank/bank.h"
#include "orvel/models/achievements.h"

namespace Local {

// Pays once for each feat that a player's statistics have reached.
class Feats final : public Module {
public:
	explicit Feats(LocalServices& services);

private:
	Json Claim(const Call& call);

	Database& database;
	const Orvel::AchievementsSettings& settings;
	Bank& bank;
};

} // namespace Local
