#pragma once

#include "data/all_data.h"
#include "support/match/test_match.h"
#include "support/support.h"

// A match on the shipped rules in its first turn, with empty hands, decks of Pufflings and plenty of gold.
class RealMatch : public TestMatch {
public:
	static constexpr int kGold = 20;

	// Side 0 plays the hero, and side 1 Harrow.
	static MatchOptions Options(HeroId hero = HeroId::Harrow);

	explicit RealMatch(MatchOptions options = Options(), std::string_view moreRecords = "{}");

	// Plays a new card from the hand of the side whose turn it is.
	bool PlayNew(std::string_view card, const SimulationObject* target = nullptr, int slot = 0);
	// A Plimp without effects or keywords, but for those among the variables.
	Simulation::Plimp& PlaceDummy(int side, int health, int delay, VariableMap variables = {});
	void PassTurns(int count);
};

inline int HealthOf(const VariableObject& object)
{
	return object.GetInt(VariableId::CurrentHealth);
}

// Lets the AI play both sides to the end. Returns the winner's side, or nothing after a draw.
std::optional<int> PlayOutWithAI(HeadlessMatch& match);
