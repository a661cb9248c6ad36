#pragma once

#include "local_services/local_services.h"
#include "local_services/matches/fair_play.h"

namespace Local {

// Pays both sides of a finished match in one transaction. What the database would not take is tried again until it does, or
// until the services stop. It needs the economy's modules and the Leaderboards.
class Payouts final : public Module {
public:
	static constexpr TimeSpan kRetryPause = 5s;

	explicit Payouts(LocalServices& services) : services(services), fairPlay(services) {}

	// The experience given at once, which is none when the match has to wait.
	std::array<EndGameXp, kSides> Pay(FinishedMatch match);

	void Step() override;
	void Stop() override;

private:
	std::array<EndGameXp, kSides> Store(const FinishedMatch& match);
	void PayWhatIsOwed();

	LocalServices& services;
	FairPlay fairPlay;
	std::vector<FinishedMatch> owed;
	TimeSpan nextRetry = {};
};

} // namespace Local
