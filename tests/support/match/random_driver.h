#pragma once

#include "support/match/headless_match.h"

// A deck of the installed catalogue's size, of cards that the hero may use, with at most three of each.
OrderedMap<CardId, int> RandomDeck(HeroId hero, Random& random);

// A match between two of the catalogue's playable heroes with such decks, on a drawn map. The seed decides all of it.
MatchOptions RandomMatchOptions(int seed);

// Plays both sides of a match with commands chosen at random among those that the legal actions offer.
// It has a generator of its own, and leaves the match's alone.
class RandomDriver {
public:
	RandomDriver(HeadlessMatch& match, int seed) : match(match), random(seed) {}

	// Gives one command, and acknowledges a hand-over that follows. Returns whether the rules accepted it.
	bool Step();

private:
	bool PickTargets(Simulation::Player& player, const AvailableActions& actions);
	bool Act(Simulation::Player& player, const AvailableActions& actions);
	int ChoosePosition(const Simulation::Player& player, ObjectId cardId);
	ObjectId ChooseTarget(bool requiresATarget, const TargetIds& targets);
	int Below(size_t count) { return random.Next(static_cast<int>(count)); }

	HeadlessMatch& match;
	Random random;
};
