/*
 * Stands in for the match's outside services, with plain public fields as both its settings and
 * its records. A test sets the fields before or during a match, and the simulator reads them
 * through the overrides at each call. Where wallets or rewards are unset, the base class answers.
 * Reports of faults are appended to lists, which nothing here clears.
 */
#pragma once

#include "simulation/match/match_services.h"

// Services whose answers a test sets, and which note what they are told. Their clock moves only by hand.
class FakeMatchServices : public MatchServices {
public:
	// Real time and game time are one value, so they cannot drift apart.
	double RealTime() const override { return now; }
	double GameTime() const override { return now; }
	// Successive calls give 0, 1, 2 and so on, which keeps runs repeatable.
	int NextAISeed() override { return aiSeed++; }
	bool IsDedicatedServer() const override { return dedicatedServer; }
	bool EnforcesValidDecks() const override { return enforceValidDeck; }
	bool IsOnNaughtyList(std::string_view vessaId) const override { return vessaId == naughtyAccount; }
	std::string RankedSeasonStormId() const override { return rankedSeasonStormId; }
	std::string EventStormId() const override { return eventStormId; }
	// Points into this object, so replacing stormSets changes what an earlier caller sees.
	const StormSets* GetStormSets() const override { return stormSets ? &*stormSets : nullptr; }

	Task<PlayerWalletsResult> RequestWallets(std::string vessaId) override
	{
		// Counted before the answer is chosen, so failed requests are included.
		++walletRequests;
		return wallets ? wallets(vessaId) : MatchServices::RequestWallets(vessaId);
	}

	Task<std::array<EndGameXp, 2>> TryGiveXpAndStats(MatchSimulator& sim, EndMatchWinner winner) override
	{
		// Each call gets a copy of the same task, which a test may leave unfinished to delay the
		// end.
		return rewards ? *rewards : MatchServices::TryGiveXpAndStats(sim, winner);
	}

	void DeckValidationFailed(const SetupContext&, const std::string& reason) override { deckFaults.push_back(reason); }
	// Both kinds of escape share one list: this one adds the limit, the next the iteration count.
	void LoopEscaped(const EscapedLoop& loop) override { escapedLoopLimits.push_back(loop.limit); }
	void EscapedInfiniteLoop(const VariableObject&, int iterationCount) override { escapedLoopLimits.push_back(iterationCount); }

	void DeckCountValidationFailed(const SetupContext&, const std::vector<MissingCopies>& cards, bool) override
	{
		missingCopies.insert(missingCopies.end(), cards.begin(), cards.end());
	}

	double now = 0;
	int aiSeed = 0;
	bool dedicatedServer = false;
	bool enforceValidDeck = false;
	std::string naughtyAccount;
	std::string rankedSeasonStormId;
	std::string eventStormId;
	std::optional<StormSets> stormSets;

	// Without it every request fails.
	std::function<Task<PlayerWalletsResult>(const std::string& vessaId)> wallets;
	std::optional<Task<std::array<EndGameXp, 2>>> rewards;

	int walletRequests = 0;
	std::vector<std::string> deckFaults;
	std::vector<MissingCopies> missingCopies;
	std::vector<int> escapedLoopLimits;
};
