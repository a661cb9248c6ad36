#include "common/random/random.h"
#include "data/card_id.h"
#include "programs/match/search/card_worths.h"

#include <gtest/gtest.h>

namespace {

DeckSaveData DeckOf(OrderedMap<CardId, int> cards)
{
	return {.Cards = std::move(cards)};
}

} // namespace

TEST(CardWorths, TellACardFromThoseThatItIsSeenWith)
{
	// Noon Bell wins by itself. Old Almanac only keeps it company, and the decks of the second batch are stronger for other
	// reasons.
	Random random(1);
	CardWorths worths;
	for (const double strength : {0.2, 0.6}) {
		std::vector<DeckSaveData> decks;
		std::vector<bool> wins;
		for (int match = 0; match < 4000; ++match) {
			const bool bell = random.Next(2) == 0;
			const bool almanac = random.Next(10) < (bell ? 9 : 1);
			decks.push_back(DeckOf({{CardId::TownCrier, strength < 0.5 ? 1 : 3}}));
			if (bell)
				decks.back().Cards[CardId::NoonBell] = 3;
			if (almanac)
				decks.back().Cards[CardId::OldAlmanac] = 1;
			wins.push_back(random.NextDouble() < strength + (bell ? 0.3 : 0));
		}
		worths.Learn(decks, wins);
	}
	EXPECT_NEAR(worths.Of(CardId::NoonBell), 0.1, 0.015);
	EXPECT_NEAR(worths.Of(CardId::OldAlmanac), 0, 0.04);
	EXPECT_NEAR(worths.Of(CardId::TownCrier), 0, 0.01);
	EXPECT_EQ(worths.Of(CardId::Sneezle), 0);
}
