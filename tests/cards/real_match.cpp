/*
 * Builds quiet matches on the shipped data and drives them for the card tests. The options take
 * away the starting hand, the draws and the storm, and the constructor then gives side 0 its gold.
 */
#include "cards/real_match.h"

using enum VariableId;

MatchOptions RealMatch::Options(HeroId hero)
{
	MatchOptions options{.heroVariables = {{StartingHandCount, 0}, {TurnDrawCount, 0}, {EnableStorm, 0}}};
	options.setups[0].deck.heroId = hero;
	options.setups[1].deck.heroId = HeroId::Harrow;
	return options;
}

RealMatch::RealMatch(MatchOptions options, std::string_view moreRecords)
	: TestMatch(moreRecords, std::move(options), GameData::Shipped())
{
	Side(0).SetPlayerGold(kGold);
}

bool RealMatch::PlayNew(std::string_view card, const SimulationObject* target, int slot)
{
	return Play(GiveCard(sim.playerTurn, card), target, slot);
}

Simulation::Plimp& RealMatch::PlaceDummy(int side, int health, int delay, VariableMap variables)
{
	// These four values replace any that the caller passed for the same variables.
	variables[CurrentHealth] = health;
	variables[MaxHealth] = health;
	variables[CurrentDelay] = delay;
	variables[PlimptoniumModifier] = 0;
	return PlacePlimp(side, "Drizzlet", variables);
}

void RealMatch::PassTurns(int count)
{
	for (int turn = 0; turn < count; ++turn)
		PassTurn();
}

std::optional<int> PlayOutWithAI(HeadlessMatch& match)
{
	// The limit of 5000 ticks keeps a match that never ends from hanging the tests. It fails the
	// expectation below instead.
	constexpr int kMostSeconds = 5000;
	for (int second = 0; second < kMostSeconds && !match.sim.matchEnded; ++second)
		match.Tick(1);
	EXPECT_TRUE(match.sim.matchEnded);

	for (const EndMatchEvent& end : match.Events<EndMatchEvent>()) {
		if (end.endMatchWinner != EndMatchWinner::Draw)
			return end.endMatchWinner == EndMatchWinner::Player0 ? 0 : 1;
	}
	return std::nullopt;
}
