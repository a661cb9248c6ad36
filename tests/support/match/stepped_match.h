#pragma once

#include "simulation/ai/ai_player.h"
#include "support/match/headless_match.h"

// A match whose AIs move only when they are told to.
class SteppedMatch : public HeadlessMatch {
public:
	explicit SteppedMatch(const MatchOptions& options)
		: HeadlessMatch(options), ais{AIDude(Side(0), false, options.seed), AIDude(Side(1), false, -options.seed)}
	{}

	Simulation::Player& Mover() const { return Side(sim.playerTurn); }

	// The observer is called after each move but the end of the turn.
	void PlayTurn(const std::function<void()>& observer = [] {})
	{
		const Simulation::Player& mover = Mover();
		AIDude& ai = ais[mover.playerIndex];
		ai.StartTurn();
		while (mover.isActive && !sim.matchEnded) {
			++services.now;
			ai.Update();
			if (mover.isActive)
				observer();
		}
		AcknowledgeHandOver();
	}

private:
	std::array<AIDude, kSides> ais;
};
