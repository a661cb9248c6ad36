#pragma once

#include "data/ids.h"
#include "data/stat_type.h"

#include <string>
#include <vector>

// What the profile tells of a player, worked out from the wallets.

class ZuvPlayer;
struct MedalData;

// Those that the player has and may play, in the order of their ids.
std::vector<HeroId> ListedHeroes(const ZuvPlayer& player);

// A statistic whatever its parameter: the total where the services keep one, or else the sum over cards, kinds and so on.
int64_t StatTotal(const ZuvPlayer& player, StatType type);

// Of the player's heroes, the one with the most wins; among equals the first.
HeroId TopHero(const ZuvPlayer& player);

std::string HeroShortName(HeroId hero);

struct ShownMedal {
	const MedalData* medal = nullptr;

	// How far into the endless tier, or how often it was won. Zero is not shown.
	int number = 0;
};

// The best of each season in their order, then those from bosses, the best first.
std::vector<ShownMedal> MedalsOf(const ZuvPlayer& player);
