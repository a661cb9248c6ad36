#pragma once

#include "common/random/random.h"
#include "simulation/ai/ai_moves.h"

#include <limits>

// Plays one side of a match through the commands that a person uses. About once a second it weighs
// everything that its legal actions offer and does the best, until nothing is worth doing.
class AIDude {
public:
	// The seed is for its own choices, which are no part of the match's random sequence.
	AIDude(Simulation::Player& player, bool friendly, int seed);

	void WaitingForConfirmMap();
	void WaitingForPlayerReady();
	void WaitingForConfirmHand();
	void StartTurn();

	// Every tick, on both sides' turns.
	void UpdateHoverCards();

	// Every tick of its own turn.
	void Update();

private:
	bool HasValidAction() const;
	void DoRandomAction();
	bool Run(const AIMove& move);
	bool RunPlayCardAction(const AIMove& move);
	bool RunSelectTargets();
	void WaitBeforeNextAction();
	void EndTurn();
	void PlayGoodLuckEmote();

	Simulation::Player& player;
	const bool friendly;

	// Hovers depend on the length of frames, so they must not disturb the generator that breaks ties.
	Random random;
	Random hoverRandom;

	bool activePlayer = false;
	bool noGoodActions = false;
	int cardsPlayed = 0;
	double lastHoverTime = 0;
	double delayTime = -std::numeric_limits<double>::infinity();
	std::vector<AIMove> refusedThisTurn;
};
