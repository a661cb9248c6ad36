// What the bus tells those who count a player's deeds, on the shipped rules.

#include "cards/real_match.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace {

using enum VariableId;
using Simulation::Plimp;
using testing::ElementsAre;

int SideOf(const VariableObject& object)
{
	return object.player.playerIndex;
}

// Writes down each report with the side that it credits.
struct Reports {
	// The handlers capture this, so a Reports must stay where it was made, and the simulator must
	// raise no event after it is gone.
	explicit Reports(MatchSimulator& sim)
	{
		sim.onDrawCardActions.Add({}, [this](Simulation::Card& card) { Note(card, "draws"); });
		sim.onPlimpPlacedActions.Add({}, [this](Plimp& plimp) { Note(plimp, fmt::format("places {}", plimp.dataName)); });
		sim.onPlimpDamagedActions.Add(
			{}, [this](Plimp&, VariableObject& dealer, int damage, bool pops, DamageSource source, int) {
				// The credit goes to the dealer, not to the owner of the Plimp that was hit.
				Note(dealer, fmt::format("deals {} by {}{}", damage, ToString(source), pops ? " and pops" : ""));
			});
		sim.onHeroDamagedActions.Add({}, [this](Hero&, VariableObject& dealer, int damage, bool, DamageSource, int) {
			Note(dealer, fmt::format("hits the hero for {}", damage));
		});
		sim.onVariableInflictedActions.Add(
			{}, [this](VariableObject&, VariableObject& from, VariableId id, int change, bool rises) {
				// Drops, such as gold being spent, are left out, so the expected lists hold gains
				// only.
				if (rises)
					Note(from, fmt::format("raises {} by {}", ToString(id), change));
			});
		sim.onMatchEndActions.Add({}, [this](Simulation::Player* winner, const GameInfo&) { Note(*winner->hero, "wins"); });
	}

	void Note(const VariableObject& doer, std::string_view deed) { lines.push_back(fmt::format("{} {}", SideOf(doer), deed)); }
	// Taking the lines also empties the list, so each check sees just what happened since the one
	// before.
	std::vector<std::string> Take() { return std::exchange(lines, {}); }

	std::vector<std::string> lines;
};

TEST(BusReports, CreditEachDeedOfAShortMatchToItsSide)
{
	RealMatch match;
	match.PlaceDummy(1, 2, 3);
	// Created after the dummy, whose placing must not appear in the lists.
	Reports reports(match.sim);

	match.Play(match.GiveCard(0, "Gustling", {{CostToPlayCard, 1}, {CurrentHealth, 2}, {CurrentDelay, 0}}));
	match.PlayNew("ChimneySparks");
	match.PlayNew("ChimneySparks");
	// The second ChimneySparks adds no line, since the Plimp is already burning.
	EXPECT_THAT(reports.Take(), ElementsAre("0 raises CurrentPlimptonium by 1", "0 places Gustling", "0 raises IsOnFire by 1"));

	match.PassTurn();
	EXPECT_THAT(reports.Take(), ElementsAre("0 hits the hero for 2", "1 raises CurrentGold by 1"));

	match.PassTurn();
	// The fire burns in side 1's turn and on side 1's Plimp, yet the pop is credited to side 0,
	// which lit it.
	EXPECT_THAT(reports.Take(), ElementsAre("0 deals 2 by Fire and pops", "0 raises CurrentGold by 2"));

	match.Side(0).PlayerConcede();
	EXPECT_THAT(reports.Take(), ElementsAre("1 wins"));
}

TEST(BusReports, AMatchGivenUpBeforeItHasAMapReportsNoEnd)
{
	for (const auto stage : {MatchOptions::Stage::Constructed, MatchOptions::Stage::MapOffered}) {
		TestMatch match({.stage = stage});
		Reports reports(match.sim);
		match.sim.ConcedeMatch(0, {.wasDisconnect = true});
		EXPECT_EQ(match.Count<EndMatchEvent>(), 1);
		// Both stages send the event that ends the match, but the report on the bus is missing
		// only when no map has been offered yet.
		EXPECT_EQ(reports.lines.empty(), stage == MatchOptions::Stage::Constructed);
	}
}

} // namespace
