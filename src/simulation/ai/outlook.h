#pragma once

#include "simulation/forward.h"

#include <cstdint>

// What the next blows will do, as one side sees it. The weights of the AI read these figures as words of their expressions
// (calculators.cpp). All speak of health, with shields, and count on nobody's next move.
struct Outlook {
	// How many own Plimps hit the enemy hero when this turn ends.
	int64_t attackers = 0;

	// What the enemy hero would keep if the turn ended now. Below 1 it wins.
	int64_t shortfall = 0;

	// The part of it that is only left because each defender will shoot once.
	int64_t defence = 0;

	// What the own Plimps bring along that are one turn from attacking.
	int64_t nextWave = 0;

	// What the own hero lacks to live through the enemy's next attack with a little to spare. None when this turn wins.
	int64_t danger = 0;
};

Outlook LookAhead(const Simulation::Player& player);
