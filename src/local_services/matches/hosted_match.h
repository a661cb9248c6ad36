#pragma once

#include "local_services/matches/match_terms.h"
#include "simbridge/configured/configured_services.h"

namespace Local {

// Joins one match to the services: it answers the rules from the calendar and the wallets, and pays the people at the end.
class HostedMatch final : public ConfiguredServices {
public:
	HostedMatch(LocalServices& services, MatchTerms terms);

	int CurrentDailyChallengeId() const override { return terms.challengeDay; }
	bool IsDedicatedServer() const override { return true; }
	std::string RankedSeasonStormId() const override { return terms.season.stormId; }
	std::string EventStormId() const override { return terms.stormId; }
	Task<PlayerWalletsResult> RequestWallets(std::string vessaId) override;

	void MatchEnded(const EndMatchEvent& end) override { wasGivenUp = end.hasConceded && !end.wasDeckOut; }

	// Never waits: a session whose player dropped is gone right after this call.
	Task<std::array<EndGameXp, 2>> TryGiveXpAndStats(MatchSimulator& sim, EndMatchWinner winner) override;

	const MatchTerms terms;

private:
	LocalServices& services;
	bool wasGivenUp = false;
};

} // namespace Local
