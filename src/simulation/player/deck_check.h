#pragma once

#include "simulation/match/match_services.h"

struct DeckVerdict {
	bool valid = true;

	// Those of the set-up that the player may show.
	std::vector<CosmeticId> cosmetics;
};

// Tests a set-up's deck against the rules of deck building and, on a dedicated server, against what the
// account owns. Every fault is reported to the match's services. Fails with TaskCancelled when the match
// is gone before the wallets arrive.
Task<DeckVerdict> ValidateDeck(Simulation::Player& player, const SimBridge::PlayerInfo& setup);

SetupContext SetupContextOf(const Simulation::Player& player);
