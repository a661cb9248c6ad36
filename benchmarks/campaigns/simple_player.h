#pragma once

#include "simulation/match.h"

// Somebody who knows the rules and no more: shoots at the front, plays the dearest card, on any target, and then spends
// Plimptonium.
class SimplePlayer {
public:
	SimplePlayer(Simulation::Player& player, int seed) : player(player), random(seed) {}

	// Up to the end of the turn, unless a rule forbids that.
	void PlayTurn();

private:
	bool Move();
	bool PickTargets();
	bool Shoot();
	bool PlayDearestCard();
	bool UseAbility();
	bool HasRoomFor(const Simulation::Card& card) const;

	template <class Entry>
	ObjectId AnyTarget(const Entry& entry);

	Simulation::Player& player;
	Random random;
};
