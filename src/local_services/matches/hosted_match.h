#pragma once

#include "local_services/matches/match_terms.h"
#include "simbridge/configured/configured_services.h"

namespace Local {

class Attendance;
class Throttle;
struct FinishedMatch;

// Joins one match to the services: it answers the rules from the calendar and the wallets, and pays the people at the end.
class HostedMatch final : public ConfiguredServices {
public:
	// The addresses are those of the two seats.
	HostedMatch(LocalServices& services, Attendance& attendance, Throttle& setupReports, MatchTerms terms,
		ZuvCollection<std::string> addresses);

	int CurrentDailyChallengeId() const override { return terms.challengeDay; }
	bool IsDedicatedServer() const override { return true; }
	std::string RankedSeasonStormId() const override { return terms.season.stormId; }
	std::string EventStormId() const override { return terms.stormId; }
	Task<PlayerWalletsResult> RequestWallets(std::string vessaId) override;

	// These are for the collector and, on a server, for the terminal: one line for each set-up, and now and then for an account.
	void DeckValidationFailed(const SetupContext& setup, const std::string& reason) override;
	void DeckCountValidationFailed(const SetupContext& setup, const std::vector<MissingCopies>& cards, bool enforced) override;
	void SetupTrimmed(const SetupContext& setup, const SetupRemoval& removal) override;
	void ClientRefused(const SetupContext& setup, const std::string& what) override;

	void MatchFailed(const std::string& report) override;
	void PlayerDropped(MatchSimulator& sim, int side) override;
	void MatchEnded(const EndMatchEvent& end) override
	{
		wasGivenUp = end.hasConceded && !end.wasDeckOut;
		wasLost = end.wasDisconnect;
	}

	// Never waits: a session whose player dropped is gone right after this call.
	Task<std::array<EndGameXp, 2>> TryGiveXpAndStats(MatchSimulator& sim, EndMatchWinner winner) override;

	const MatchTerms terms;

private:
	bool IsReported(const SetupContext& setup);
	void TellOperators(const SetupContext& setup, std::string_view what);
	void NoteLeaver(const MatchSimulator& sim, int side);

	LocalServices& services;
	Attendance& attendance;
	Throttle& setupReports;
	const ZuvCollection<std::string> addresses;
	bool wasGivenUp = false;
	bool wasLost = false;
	bool hasLeaver = false;

	// By account, whether its set-up is reported.
	std::map<std::string, bool> reports;
	std::string lastToldOf;

	// Whether the first to drop out did so before there was a match. What the rules have answered since makes it none.
	std::optional<bool> wasLeftBeforeStart;
};

} // namespace Local
