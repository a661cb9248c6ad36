/*
 * Checks that a seed gives the same opponent each time, that thirty seeds give more than one, and
 * that a hero who is unknown or not on offer is refused.
 */
#include "app/match_setup.h"
#include "data/game_data.h"
#include "support/support.h"

TEST(MatchSetup, TheSeedChoosesTheHeroesThatAreNotNamed)
{
	GameData::Shipped().Install();
	std::set<HeroId> opponents;
	for (int seed = 0; seed < 30; ++seed) {
		const MatchSetup setup = MatchSetup::Between(seed, "Harrow");
		EXPECT_EQ(setup.player.deck.heroId, HeroId::Harrow);
		EXPECT_EQ(setup.opponent, MatchSetup::Between(seed, "Harrow").opponent);
		// The set keeps each hero once, so its size counts different opponents.
		opponents.insert(setup.opponent.deck.heroId);
	}
	EXPECT_GT(opponents.size(), 1u);
	EXPECT_FALSE(opponents.contains(HeroId::Harrow) || opponents.contains(HeroId::DreadPlimpArmouredCore));

	EXPECT_THROW(MatchSetup::Between(1, "Harrow", "Nobody"), UnknownHero);
	EXPECT_THROW(MatchSetup::Between(1, "DreadPlimpArmouredCore"), UnknownHero);
}
