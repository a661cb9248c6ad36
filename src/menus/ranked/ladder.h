#pragma once

// Where a player stands on the ladder of a season, and what lies along it.

#include "orvel/models/ranked.h"

struct RankedSeasonEvent;

namespace User {
class PlayerRankSeasonManager;
}

// A tier that cannot be completed is a paragon tier, and is counted in inner tiers from 0.
struct Rank {
	// A tier that the season lacks is logged, and counts as a regular one.
	static Rank Of(const RankedSeasonEvent& season, int tier, int points);

	bool operator==(const Rank&) const = default;
	bool IsParagon() const { return innerTier.has_value(); }

	// What its emblem says.
	int Number() const { return innerTier ? *innerTier + 1 : tier; }

	int tier = 0;
	std::optional<int> innerTier;
};

// The number at the end of the way: the next tier's, or in a paragon tier that of the level to reach or, if they never end, to
// fill.
int NextRankNumber(const RankedSeasonEvent& season, const Rank& rank);

// What is missing to the next inner tier. Nothing above the last.
std::optional<int> PointsToNextInnerTier(const Orvel::RankedSeasonTierSettings& settings, int points);

// A reward on the ladder: a step within a tier, or the completion of one.
struct Rung {
	enum class Kind { Step, Completion };

	Kind kind = Kind::Step;
	int tier = 0;
	int requiredPoints = 0;
	Orvel::RewardTable rewards;
	bool canClaim = false;
	bool hasClaimed = false;

	// How far the player has come from the rung below, and whether that is the stretch they are on.
	float progress = 0;
	bool isNext = false;
};

// From the bottom up. A broken table of tiers is logged, and gives the rungs below the break.
std::vector<Rung> RungsOf(const RankedSeasonEvent& season, const User::PlayerRankSeasonManager& standing);
