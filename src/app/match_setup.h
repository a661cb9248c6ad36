#pragma once

#include "simbridge/model/player_info.h"

// A hero that has no premade deck, or no such hero at all.
struct UnknownHero : std::runtime_error {
	explicit UnknownHero(std::string_view name);
};

// All that decides a match against the AI.
struct MatchSetup {
	// Each hero brings its premade deck, and the seed chooses one that is not named. A boss as the opponent makes it a boss
	// battle. Throws UnknownHero.
	static MatchSetup Between(int seed, std::string_view hero = {}, std::string_view opponentHero = {});

	// The heroes that can be named, bosses last.
	static std::vector<std::string> HeroNames();

	int seed = 0;
	GameInfo gameInfo = GameInfo::Training;

	// The map is the player's; with -1 the seed draws it.
	SimBridge::PlayerInfo player;
	SimBridge::PlayerInfo opponent;
	int playerSeat = 0;
};
