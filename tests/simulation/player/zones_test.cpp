/*
 * Moves cards between deck, hand and graveyard and checks that the notices, the order of the cards
 * and the counters on the hero agree with the zones. The tests of drawing compare only the notice
 * that follows a card's arrival, or mark that no card arrived. Others repeat an action, overshoot
 * an index or act from within a hook, where a counter could drift from the cards it counts.
 */
#include "data/card_id.h"
#include "support/match/test_match.h"
#include "support/support.h"

namespace {

using enum VariableId;

constexpr std::string_view kDraw = "AddCardToPlayerHand AddCardToOpponentHand";

struct Zones : testing::Test {
	// What the records say besides the arrival of the card.
	std::string NoticeOf(const std::function<void()>& draw)
	{
		match.Clear();
		draw();
		std::string trace = match.Trace();
		// The extra 1 takes the space before the notice. Without a notice it goes past the end,
		// which erase allows, and the result is empty.
		return trace.starts_with(kDraw) ? trace.erase(0, kDraw.size() + 1) : "only " + trace;
	}

	void ShrinkDeckTo(size_t count)
	{
		while (deck.cards.size() > count)
			deck.DrawCard();
	}

	TestMatch match;
	Simulation::Player& player = match.Side(0);
	Deck& deck = *player.deck;
};

TEST_F(Zones, APlainDrawWarnsAtThreeCardsAndAtNone)
{
	ShrinkDeckTo(5);
	// From five cards the draws leave 4, 3, 2, 1 and 0, with notices at exactly 3 and at 0. The
	// sixth finds no card and gives the notice alone.
	for (const char* notice : {"", "PlayerDeckNearingEmpty", "", "", "PlayerDeckEmpty", "only PlayerDeckEmpty"})
		EXPECT_EQ(NoticeOf([&] { player.DrawCard(player.CanDraw()); }), notice);

	player.hero->SetValue(MaxHandSize, 5);
	// The five drawn cards fill the hand. The deck is empty as well, so the full hand must be
	// checked first.
	EXPECT_EQ(NoticeOf([&] { player.DrawCard(player.CanDraw()); }), "only PlayerHandFull");
}

TEST_F(Zones, ASearchedDrawWarnsFromThreeCardsDownAndIgnoresACardThatLeft)
{
	ShrinkDeckTo(3);
	const ObjectId bottom = deck.cards.back()->id;
	// This leaves 2 cards and warns, where a plain draw would be silent: a searched draw does not
	// wait for exactly 3.
	EXPECT_EQ(NoticeOf([&] { player.DrawCard(bottom); }), "PlayerDeckNearingEmpty");
	EXPECT_TRUE(player.hand->HasCard(bottom));

	EXPECT_EQ(NoticeOf([&] { player.DrawCard(bottom); }), "only ");
	EXPECT_EQ(player.hero->GetInt(CurrentDeckCount), 2);
}

TEST_F(Zones, ARandomInsertTakesOneDrawBelowTheCardCount)
{
	// A copy of the generator, which foretells its next numbers without using up any of the
	// match's.
	Random expected = match.sim.random;
	player.AddCardToDeck(CardId::PinPrick, 0, 1);
	// The deck holds 20 cards before the insert, so the index is from 0 to 19 and the new card is
	// never put last.
	EXPECT_EQ(deck.cards.at(expected.Next(20))->data->DataId, CardId::PinPrick);
	// Equal next numbers prove that the insert took exactly one draw.
	EXPECT_EQ(match.sim.random.Next(), expected.Next());
}

TEST_F(Zones, AnInsertAtAPositionKeepsTheCounterRight)
{
	player.AddCardToDeck(CardId::PinPrick, 2);
	EXPECT_EQ(deck.cards.at(2)->data->DataId, CardId::PinPrick);

	LogCapture log;
	player.AddCardToDeck(CardId::Lookout, 99);
	EXPECT_EQ(log.Count("Error: ReplaceCardInDeck, index 99 larger than deck size"), 1);
	// An index past the end is logged, but the card is still added, as the last one. With the
	// insert before it, 20 becomes 22.
	EXPECT_EQ(deck.cards.back()->data->DataId, CardId::Lookout);
	EXPECT_EQ(player.hero->GetInt(CurrentDeckCount), 22);
}

TEST_F(Zones, ACardThatTheCatalogueLacksIsLoggedAndSkipped)
{
	LogCapture log;
	player.AddCardToHand(CardId::Hailstone);
	EXPECT_EQ(log.Count("Hailstone"), 1);
	EXPECT_TRUE(player.hand->cards.empty());
}

TEST_F(Zones, TheGraveyardCountsThroughMonkeysPlimpsAndPowers)
{
	match.Play(match.GiveCard(0, "PinPrick"));
	match.PlacePlimp(0, "Puffling").Expire();
	match.PlaceMonkey(0, "Lookout").Die();

	Graveyard& graveyard = *player.graveyard;
	// The index runs through the kinds, not through time: PinPrick was buried first and still
	// comes last.
	EXPECT_EQ(graveyard.GetCardData(0)->name + graveyard.GetCardData(1)->name + graveyard.GetCardData(2)->name,
		"LookoutPufflingPinPrick");
	EXPECT_EQ(graveyard.GetCardData(3), nullptr);

	const PlimpCardData& plimp = *graveyard.GetTopmostPlimpCard();
	graveyard.RemovePlimp(plimp);
	// The plimp is already gone, so the counter must stay at 0 and not fall to -1.
	graveyard.RemovePlimp(plimp);
	EXPECT_EQ(player.hero->GetInt(CurrentPlimpGraveyardCount), 0);
}

TEST(Hand, ItsCountIsNeverNegativeWhenItIsDiscardedAsCardsArrive)
{
	TestMatch match({.heroVariables = {{VariableId::CurrentHandCount, 0}}});
	const auto count = [&] { return match.HeroOf(0).GetInt(VariableId::CurrentHandCount); };
	// Each arrival gives another card from within the hook until three are in the hand, and the
	// third discards them all. The outer calls then resume with their cards gone, and the count
	// must still be 0 at each level.
	match.sim.onCardAddedToHandActions.Add({}, [&](Hero&, Simulation::Card&) {
		if (match.Side(0).hand->cards.size() < 3)
			match.GiveCard(0, "Puffling");
		else
			match.Side(0).PlayerDiscardHand();
		EXPECT_EQ(count(), 0);
	});
	match.GiveCard(0, "Puffling");
	EXPECT_EQ(count(), 0);
}

} // namespace
