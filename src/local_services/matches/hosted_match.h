#pragma once

#include "local_services/matches/match_terms.h"
#include "simbridge/server/session_services.h"
#include "simulation/match/zuv_collection.h"

class PlayerProgressStats;
struct Sku;

namespace Local {

// Joins one match to the services: it answers the rules from the settings and the wallets, counts what the people do, and pays
// them at the end.
class HostedMatch final : public SessionServices {
public:
	HostedMatch(LocalServices& services, MatchTerms terms);

	int CurrentDailyChallengeId() const override { return terms.challengeDay; }
	bool IsDedicatedServer() const override { return true; }
	bool EnforcesValidDecks() const override;
	bool IsOnNaughtyList(std::string_view vessaId) const override;
	std::string RankedSeasonStormId() const override { return terms.season.stormId; }
	std::string EventStormId() const override { return terms.stormId; }
	const StormSets* GetStormSets() const override;
	Task<PlayerWalletsResult> RequestWallets(std::string vessaId) override;

	void TrackProgress(Simulation::Player& player) override;
	void MatchEnded(const EndMatchEvent& end) override { wasGivenUp = end.hasConceded && !end.wasDeckOut; }

	// Pays both sides in one transaction, and never waits: a session whose player dropped is gone right after this call.
	Task<std::array<EndGameXp, 2>> TryGiveXpAndStats(MatchSimulator& sim, EndMatchWinner winner) override;

	const MatchTerms terms;

private:
	LocalServices& services;
	const Sku& settings;

	// Null for the AI, and in a match that earns nothing.
	ZuvCollection<const PlayerProgressStats*> progress;
	bool wasGivenUp = false;
};

} // namespace Local
