/*
 * Checks the forecast of the coming blows that a side gets from GetOutlook, on boards where the
 * numbers can be added up by hand. Both heroes start with 20 health, and each test places Plimps
 * or monkeys and reads the forecast through Seen, asking again after every change.
 */
#include "simulation/ai/outlook.h"
#include "support/match/test_match.h"

#include <gtest/gtest.h>

using enum VariableId;

namespace {

// Takes the map by value to extend it; health and delay replace entries of the same key in it.
VariableMap Flying(int health, int delay, VariableMap others = {})
{
	others[CurrentHealth] = health;
	others[CurrentDelay] = delay;
	return others;
}

struct OutlookOfAMatch : testing::Test {
	OutlookOfAMatch()
	{
		for (int side = 0; side < 2; ++side)
			match.HeroOf(side).SetValue(CurrentHealth, 20);
	}

	const Outlook& Seen(int side = 0) { return match.Side(side).GetOutlook(); }

	TestMatch match;
};

TEST_F(OutlookOfAMatch, CountsTheBlowsThatNothingHoldsBack)
{
	match.PlacePlimp(0, "Puffling", Flying(7, 0));
	match.PlacePlimp(0, "Puffling", Flying(5, 0, {{IsOnFire, 1}, {FireDamageAmount, 2}}));
	match.PlacePlimp(0, "Puffling", Flying(9, 1));
	// Together with the 9 above this exceeds 32 bits, so the sum must be kept in 64.
	match.PlacePlimp(0, "Puffling", Flying(INT32_MAX, 1));
	// If one of these were counted, its 50 would push the shortfall far below zero.
	for (const VariableId hold : {Immobile, IsStunned, IsFrozen})
		match.PlacePlimp(0, "Puffling", Flying(50, 0, {{hold, 1}}));
	EXPECT_EQ(Seen().attackers, 2);
	EXPECT_EQ(Seen().nextWave, int64_t{INT32_MAX} + 9);
	// The burning Plimp strikes with 5 - 2 = 3, so 20 - 7 - 3 leaves 10.
	EXPECT_EQ(Seen().shortfall, 20 - 7 - 5 + 2);
}

TEST_F(OutlookOfAMatch, CountsTheDefendersThatAreReady)
{
	const VariableMap ready = {{IsDefender, 1}, {BasicDamage, 3}, {CurrentAmmo, 2}, {IsStunned, 0}};
	match.PlaceMonkey(1, "Lookout", 0, ready);
	Simulation::Monkey& asleep = match.PlaceMonkey(1, "Lookout", 1, ready);
	// Each defender adds its damage of 3 once, although it has ammo for two shots.
	EXPECT_EQ(Seen().defence, 6);
	asleep.SetValue(IsStunned, 1);
	EXPECT_EQ(Seen().defence, 3) << "it must look again after what has happened";
	EXPECT_EQ(Seen().shortfall, 23);
}

TEST_F(OutlookOfAMatch, SeesDangerUnlessItWinsFirst)
{
	match.PlacePlimp(1, "Puffling", Flying(20, 0));
	match.HeroOf(0).SetValue(CurrentShield, 3);
	// The 23 is 20 health plus the shield of 3, which leaves a danger of 3.
	EXPECT_EQ(Seen().danger, 22 + 4 - 23);
	EXPECT_EQ(Seen(1).danger, 0);
	// Its 20 health matches the enemy hero's 20, so side 0 wins first and the same enemy Plimp is
	// no danger any more.
	match.PlacePlimp(0, "Puffling", Flying(20, 0));
	EXPECT_EQ(Seen().danger, 0);
}

} // namespace
