// The AI, on the shipped weights, in positions where a player would laugh at a wrong move. benchmarks/ai.cpp counts such
// moves in whole matches.

#include "cards/real_match.h"
#include "simulation/ai/ai_player.h"

namespace {

using enum VariableId;
using enum HeroId;

// Side 0's turn, to its end.
void LetTheAIMove(RealMatch& match)
{
	AIDude ai(match.Side(0), false, 1);
	match.Side(0).CompileAndSendAvailableActions();
	ai.StartTurn();
	// The second condition ends the loop when a move wins the match, whatever that does to
	// isActive.
	while (match.Side(0).isActive && !match.sim.matchEnded) {
		// The test moves the clock itself, one step for each update, so the turn does not depend
		// on real time.
		++match.services.now;
		ai.Update();
	}
}

MatchOptions WithGoldInTurnTwo(HeroId hero, int gold)
{
	MatchOptions options = RealMatch::Options(hero);
	// A hero's turn gold grows by one per round, so two less than wanted at the start comes out
	// right in round two: 5 is given as 3, and 0 as -2.
	options.heroVariables[CurrentTurnGold] = gold - 2;
	return options;
}

// Enough Plimptonium for an ability, but for what the Plimps in hand still bring.
struct Savings {
	// With {2, 5} the hero is 5 short of ability 2 until it plays a Plimp that costs 5, since a
	// Plimp earns as much Plimptonium as was paid for it.
	int ability = 0, missing = 0;
};

void Save(RealMatch& match, const Savings& savings)
{
	match.Side(0).SetPlayerPlimptonium(match.HeroOf(0).GetAbilityCost(savings.ability) - savings.missing);
}

// In each case the winning line has to be found within one turn. In the first, 6 from the Plimp on
// the board, 3 from PinkPlimp and 2 from Gustling make exactly the 11 that the enemy has left; two
// SunThroughGlass add 3 each to the 6 and make 12.
TEST(AIWeights, ItTakesAWinThatDearerMovesWouldSpoil)
{
	struct Held {
		const char* card;
		VariableMap numbers;
	};
	const auto plimp = [](const char* card, int cost, int health, int delay) -> Held {
		return {card, {{CostToPlayCard, cost}, {MaxHealth, health}, {CurrentHealth, health}, {CurrentDelay, delay}}};
	};
	const auto other = [](const char* card, int cost, VariableId variable, int amount) -> Held {
		return {card, {{CostToPlayCard, cost}, {variable, amount}}};
	};
	const Held burst = other("Cloudburst", 2, HealthAmount, 0);
	const Held sun = other("SunThroughGlass", 3, DamageAmount, 3);
	struct Case {
		HeroId hero;
		std::vector<Held> hand;
		int gold;
		// Our one Plimp has 6 health.
		int delay, enemyHealth;
		Savings savings = {};
		const char* defender = nullptr;
	};
	// clang-format off
	const Case cases[] = {
		{Harrow, {plimp("PinkPlimp", 2, 3, 0), plimp("Gustling", 1, 2, 0)}, 5, 0, 11},
		{Harrow, {sun}, 5, 0, 9},
		{Harrow, {other("TallTale", 2, HealthAmount, 3)}, 5, 0, 9},
		{Harrow, {sun, sun}, 6, 0, 12},
		{Pyralis, {}, 5, 1, 7, {2}},
		{Pyralis, {plimp("Thunderloaf", 5, 10, 1)}, 5, 2, 11, {2, 5}},
		{Nocturna, {}, 5, 1, 6, {3}},
		{Fernwald, {}, 5, 0, 12, {3}},
		{Kestrel, {plimp("Whirligig", 3, 5, 1)}, 5, 0, 7, {2, 3}},
		{LancerVane, {}, 5, 1, 4, {3}},
		{Lunet, {plimp("Gustling", 1, 2, 0), burst, burst}, 5, 1, 8},
		{Solenne, {other("CurfewBell", 3, AmmoAmount, 0)}, 5, 0, 6, {}, "EvenMoreSpikes"},
		{Lunet, {other("Fabulist", 4, HealthAmount, 1), other("WarmSoup", 2, HealAmount, 4)}, 6, 0, 7},
	};
	// clang-format on
	for (const Case& test : cases) {
		SCOPED_TRACE(test.hand.empty() ? ToString(test.hero) : test.hand.front().card);
		RealMatch match(WithGoldInTurnTwo(test.hero, test.gold));
		match.Side(1).SetPlayerHealth(test.enemyHealth);
		// The two passes below take one off the delay, so the extra one leaves test.delay for the
		// turn that the AI plays.
		match.PlaceDummy(0, 6, test.delay + 1);
		match.PlaceDummy(1, 30, 9);
		if (test.defender)
			match.PlaceMonkey(1, test.defender);
		for (const auto& [card, numbers] : test.hand)
			match.GiveCard(0, card, numbers);
		// The tempting wrong move: at 5 gold it uses up the whole turn in the cases that have 5 to
		// spend.
		match.GiveCard(0, "HarbourMaster", {{CostToPlayCard, 5}});
		Save(match, test.savings);
		match.PassTurns(2);
		LetTheAIMove(match);
		EXPECT_TRUE(match.HeroOf(1).IsDead());
	}
}

TEST(AIWeights, ItPopsACracklepuffUnlessThatWouldBeItsEnd)
{
	for (const int health : {3, 20}) {
		RealMatch match;
		match.Side(0).SetPlayerHealth(health);
		// The amount matches the lower health of the loop. At 3 health popping it would be fatal,
		// so it has to survive; at 20 the AI can afford the loss and has to pop it.
		const auto& cracklepuff = match.PlacePlimp(1, "Cracklepuff", {{TriggerAmountOpponent, 3}});
		match.PlaceDummy(1, 1, 3);
		match.PlaceMonkey(0, "AnchorHauler");
		for (const char* power : {"PinPrick", "PepperCloud", "HatpinVolley", "HotKettle"})
			match.GiveCard(0, power);
		LetTheAIMove(match);
		EXPECT_EQ(cracklepuff.IsAlive(), health == 3);
		EXPECT_FALSE(match.HeroOf(0).IsDead());
	}
}

TEST(AIWeights, ItSpendsTheLuckyPennyOnlyOnWhatItThenPlays)
{
	for (const auto& [card, isWanted] : {std::pair{"Fogling", true}, {"Doldrum", false}, {"KiteCourier", false}}) {
		RealMatch match;
		match.GiveCard(0, "LuckyPenny");
		// One gold short, so the card can be played only with the penny's help. A hand of 0 means
		// that both were played, 2 that both were kept; 1 would be a wasted penny.
		match.Side(0).SetPlayerGold(match.GiveCard(0, card).GetInt(CostToPlayCard) - 1);
		LetTheAIMove(match);
		EXPECT_EQ(match.Side(0).hand->cards.size(), isWanted ? 0u : 2u) << card;
	}
}

TEST(AIWeights, ItDrawsFirstWhenThereIsGoldForTheWholeHand)
{
	// The two cards cost 2 + 3 = 5. With 4 gold, drawing first would leave 2 and shut out the
	// PotScrubber.
	for (const auto& [gold, isFirst] : {std::pair{RealMatch::kGold, true}, {4, false}}) {
		RealMatch match;
		// The id is kept, not the card, because the card has left the hand by the time the events
		// are read.
		const ObjectId ink = match.GiveCard(0, "FreshInk", {{CostToPlayCard, 2}}).id;
		match.GiveCard(0, "PotScrubber", {{CostToPlayCard, 3}});
		match.Side(0).SetPlayerGold(gold);
		LetTheAIMove(match);
		EXPECT_EQ(match.Events<PlayerPlayCardEvent>().front().cardObjectId == ink, isFirst) << gold;
	}
}

TEST(AIWeights, ItFearsAnEmptyDeckOnlyWhereThereIsNoStorm)
{
	for (const bool storm : {false, true}) {
		RealMatch match;
		SetVariables(match.HeroOf(0), {{EnableStorm, storm}, {TurnDrawCount, 1}});
		// Two cards stay in the deck, few enough for a power that draws to matter.
		while (match.Side(0).deck->cards.size() > 2)
			match.Side(0).deck->DrawCard();
		const ObjectId ink = match.GiveCard(0, "FreshInk").id;
		LetTheAIMove(match);
		EXPECT_EQ(match.Side(0).hand->HasCard(ink), !storm);
	}
}

TEST(AIWeights, ItNeitherPopsItsOwnNewPlimpNorDoublesWhatIsEnough)
{
	// Without a Plimp of its own the AI should ring the bell first and play Thunderloaf after it,
	// which leaves one Plimp. With one of 25 health on the board it should keep the bell and end
	// with two.
	for (const int own : {0, 25}) {
		RealMatch match;
		const auto& enemy = match.PlaceDummy(1, 40, 3);
		if (own > 0)
			match.PlaceDummy(0, own, 3);
		match.GiveCard(0, "NoonBell");
		match.GiveCard(0, "Thunderloaf", {{CurrentDelay, 1}});
		LetTheAIMove(match);
		EXPECT_EQ(enemy.IsAlive(), own > 0);
		EXPECT_EQ(match.FieldOf(0).GetAlivePlimpCount(), own > 0 ? 2 : 1) << "the new one was popped, too";
	}
	// The Plimp's 32 health falls short of 40 but is more than enough for 10, so doubling it to 64
	// pays only in the first case.
	for (const int enemyHealth : {40, 10}) {
		RealMatch match(RealMatch::Options(Fernwald));
		match.Side(1).SetPlayerHealth(enemyHealth);
		match.Side(0).SetPlayerPlimptonium(11);
		const auto& plimp = match.PlaceDummy(0, 32, 2);
		LetTheAIMove(match);
		EXPECT_EQ(HealthOf(plimp) >= 64, enemyHealth == 40);
	}
}

TEST(AIWeights, ItStopsTheBlowThatWouldKillIt)
{
	struct Case {
		HeroId hero;
		std::vector<const char*> hand;
		int gold;
		Savings savings = {};
		int blow = 10;
	};
	// Each hand also holds a giant, which is worth more on any other turn.
	const Case cases[] = {
		{Solenne, {"CompassMaker"}, 8},
		{Solenne, {"DroppedAnchor"}, 8},
		{Solenne, {"StickyJam"}, 8},
		{Solenne, {"TurnBackTheClock"}, 8},
		{Solenne, {"WarmSoup", "WarmSoup"}, 8},
		{Nocturna, {}, 0, {1}},
	};
	for (const Case& test : cases) {
		SCOPED_TRACE(test.hand.empty() ? ToString(test.hero) : test.hand.front());
		RealMatch match(WithGoldInTurnTwo(test.hero, test.gold));
		match.Side(0).SetPlayerHealth(10);
		// The blow equals the hero's health of 10. A delay of 1 carries the Plimp through side 1's
		// first turn, so it strikes at the end of the second, which is the one passed after the
		// AI's move.
		match.PlaceDummy(1, test.blow, 1);
		for (const char* card : test.hand)
			match.GiveCard(0, card);
		match.GiveCard(0, "CumulusRex");
		Save(match, test.savings);
		match.PassTurns(2);
		LetTheAIMove(match);
		match.AcknowledgeHandOver();
		match.PassTurns(1);
		EXPECT_FALSE(match.HeroOf(0).IsDead());
	}
}

TEST(AIWeights, ItDoesNotTryToHastenALateStorm)
{
	for (const bool isLate : {false, true}) {
		RealMatch match(RealMatch::Options(Nocturna));
		// DelayReduction is all that differs between the two positions.
		match.PlaceDummy(0, 30, 1, {{DelayReduction, !isLate}});
		match.PlaceDummy(1, 2, 5);
		// Exactly the price of the ability is saved, so any Plimptonium left at the end shows that
		// it was not used.
		Save(match, {3});
		LetTheAIMove(match);
		EXPECT_EQ(match.HeroOf(0).GetCurrentPlimptonium() > 0, isLate);
	}
}

TEST(AIWeights, ItUndoesNoneOfItsOwnWork)
{
	for (const char* power : {"HappilyEverAfter", "ButterflyNet", "WashingLine"}) {
		RealMatch match;
		match.PlacePlimp(1, "Lingerling");
		match.GiveCard(0, power);
		match.GiveCard(0, power);
		LetTheAIMove(match);
		// One copy has to be played and the other kept. An empty hand would mean that the second
		// was spent on the result of the first.
		EXPECT_EQ(match.Side(0).hand->cards.size(), 1u) << power;
	}
}

} // namespace
