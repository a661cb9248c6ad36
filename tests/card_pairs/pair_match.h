#pragma once

#include "data/cards.h"

// What side 0 does: it plays a card, or uses an ability of its hero.
struct PairAction {
	std::string Name() const;

	const CardData* card = nullptr;
	HeroId hero = HeroId::None;
	int ability = 0;
};

// An action beside a card that was played before it.
struct Pair {
	std::string Name() const;

	PairAction action;
	const CardData* neighbour = nullptr;

	// The enemy played the neighbour, in the turn before.
	bool isEnemys = false;

	// Which of the boards it happens on, from 0 to kBoards - 1.
	int board = 0;

	// It is aimed at the neighbour, if it may choose.
	bool aimsAtNeighbour = true;
};

constexpr int kBoards = 8;

// Plays the pair in a match of its own, and the two turns after it. Returns what goes wrong, one line for each fault.
std::string FaultsOf(const Pair& pair);
