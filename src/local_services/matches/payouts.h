#pragma once

#include "local_services/local_services.h"
#include "local_services/matches/match_grant.h"
#include "simulation/match/zuv_collection.h"

namespace Local {

struct FinishedMatch {
	std::string id;
	MatchTerms terms;

	// Nothing for a side that earns nothing, as the AI does.
	ZuvCollection<std::optional<Performance>> sides;
};

// Pays both sides of a finished match in one transaction. What the database would not take is tried again until it does, or
// until the services stop. It needs the economy's modules and the Leaderboards.
class Payouts final : public Module {
public:
	static constexpr TimeSpan kRetryPause = 5s;

	explicit Payouts(LocalServices& services) : services(services) {}

	// The experience given at once, which is none when the match has to wait.
	std::array<EndGameXp, kSides> Pay(FinishedMatch match);

	void Step() override;
	void Stop() override;

private:
	std::array<EndGameXp, kSides> Store(const FinishedMatch& match);

	// Not for the winner when the other gave up before there was a match worth the name, except once a day against the same
	// account. Otherwise two could lift each other up the ladder by conceding.
	bool Counts(const FinishedMatch& match, int side);
	void PayWhatIsOwed();

	LocalServices& services;
	std::vector<FinishedMatch> owed;
	TimeSpan nextRetry = {};
};

} // namespace Local
