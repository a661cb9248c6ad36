#pragma once

#include "local_services/bank/bank.h"
#include "local_services/economy/calendar.h"

namespace Local {

class Leaderboards;

// Pays for the stages of a boss that all players have beaten together, and after the event for each one's place.
class BossRewards final : public Module {
public:
	// What an account has not claimed yet of an event, and the claims that it takes.
	struct Due {
		const char* kind = nullptr;
		Vessa::Texts periods;
		Wallets rewards;
	};

	// Of an event in which the account fought, but for which the game no longer asks.
	struct Gift : Due {
		std::string code;

		// A key of the texts.
		const char* message = nullptr;
		DateTime arrival;
	};

	explicit BossRewards(LocalServices& services);

	// The game claims the stages of the present event and the place in the latest that has ended. What is left over from
	// earlier ones lies in the inbox, for as long as it can be claimed.
	std::vector<Gift> GiftsFor(const std::string& account, DateTime now) const;

	Granted Pay(AccountWallets& wallets, const Due& due);

private:
	Json ClaimStages(const Call& call);
	Json ClaimEnd(const Call& call);
	Json Claim(const Call& call, const Due& due, const std::string& firstPeriod);
	Due StagesOf(const BossEvent& event, const std::string& account) const;
	Due PlaceIn(const BossEvent& event, const std::string& account) const;
	BossEvent ClaimableEvent(const Call& call) const;
	bool HasLapsed(const BossEvent& event, DateTime now) const;

	Database& database;
	const Economy& economy;
	const Leaderboards& boards;
	Bank& bank;
};

} // namespace Local
