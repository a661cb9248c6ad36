/*
 * Follows choices a player is asked to make: picking targets on the field and picking cards from a
 * preview. Adding a trigger to the board opens the offer at once; the test then answers it, ends
 * the turn on it, or removes the trigger, and checks events and state. A side has one target pick
 * open at a time and later ones wait. An offer still unanswered at the end of the turn is settled
 * by the game, so the child actions run either way.
 */
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// By health the GoldenPlimp with 9 ranks first, then Hailstone, then Puffling. This differs from
// their order in the row, so a test can tell ranking from position.
constexpr const char* kThreePlimps = "hero: Harrow(TargetCount=2); their row: Puffling GoldenPlimp(CurrentHealth=9) Hailstone";

// The healthiest first. The trigger goes once it has been answered.
constexpr const char* kPick =
	R"([{"kind": "TargetPickedTrigger", "ownerOnly": true, "actions": [{"kind": "PickTarget",
		"targetType": ["OpponentPlimp"], "maxTargetCount": "TargetCount", "actions": ["@Mark", "@Wave"],
		"weightCalculators": [{"kind": "BasedOnVariable", "variableOwner": "Target", "variableKey": "CurrentHealth",
		"expressionString": "X"}]}, {"kind": "RemoveTriggerAfterCount", "triggerCount": 1}]}])";

// Builds a trigger that offers up to three cards from the given pile. The hero's TriggerCount
// holds the charges, and @Pause makes each pick countable as a DelayEvent.
std::string Preview(const std::string& source)
{
	return R"([{"kind": "CardPickedTrigger", "actions": [{"kind": "GivePreviewCard", "targetGatherer": "TargetFrom",
		"cardDrawCount": "ConstantValueThree", "drawCharges": "TriggerCount", "actions": ["@Pause"], "cardSource": ")" +
		source + R"("}]}])";
}

void EndTurnOnOpenChoice(ActionBoard& board)
{
	board.Side(0).CompileAndSendAvailableActions();
	board.TakeHappenings();
	// This hook runs before the turn ends and is what settles a choice still open.
	board.sim.onPreTurnEndActions.Fire(board.Side(0));
}

TEST(PickTarget, RunsEachChildOnAsManyTargetsAsItAskedFor)
{
	ActionBoard board(kThreePlimps);
	const auto& plimps = board.FieldOf(1).plimps;
	board.AddTriggers(board.HeroOf(0), kPick);
	ExpectHappenings(board.TakeHappenings(), "LockPlayerInputs 0 26, PlayerPickingTargets");
	const auto offer = board.Events<PlayerStartPickingTargets>().at(0);
	// The offer is sorted by weight, heaviest first, not by place in the row.
	EXPECT_EQ(offer.availableTargets, (std::vector{plimps[1]->id, plimps[2]->id, plimps[0]->id}));
	EXPECT_EQ(offer.maxTargetCount, 2);

	// Three targets are sent although two are allowed. The first two are kept in the order of the
	// answer, so the GoldenPlimp drops out despite its weight. @Mark runs on both before @Wave
	// starts.
	ASSERT_TRUE(board.Pick(0, {plimps[2], plimps[0], plimps[1]}));
	ExpectHappenings(board.TakeHappenings(),
		"TargetPlayEffect Hailstone, TargetPlayEffect Puffling, TargetPlayAnimation Hailstone, TargetPlayAnimation Puffling, "
		"PlayerStopPickingTargets, LockPlayerInputs 0 1, UpdateActions, UpdateActions");
	EXPECT_FALSE(board.Side(0).pickEvent.IsOpen());
}

// Three targets are wanted but two exist, so the maximum becomes 2 and is written back to the
// TargetCount of the effect that owns the trigger. The picker reported to the player is still the
// hero.
TEST(PickTarget, AsksForNoMoreTargetsThanThereAre)
{
	ActionBoard board("effects: Curse(owner TargetCount=3); their row: Puffling Hailstone");
	board.AddTriggers(*board.HeroOf(0).children[0], kPick);
	const auto offer = board.Events<PlayerStartPickingTargets>().at(0);
	EXPECT_EQ(offer.maxTargetCount, 2);
	EXPECT_EQ(offer.pickerSource, board.HeroOf(0).id);
	EXPECT_EQ(board.Changes(), "effects: Curse(TargetCount=2)");
}

TEST(PickTarget, TheEndOfTheTurnTakesWhatWasHighlightedOrElseTheBest)
{
	for (const bool highlighted : {true, false}) {
		ActionBoard board(kThreePlimps);
		const auto& plimps = board.FieldOf(1).plimps;
		board.AddTriggers(board.HeroOf(0), kPick);
		// This highlights a target without confirming it, so the pick stays open until the turn
		// ends.
		if (highlighted)
			board.Side(0).SendNewTargetPicked(std::vector{plimps[0]->id});
		EndTurnOnOpenChoice(board);

		std::vector<ObjectId> marked;
		for (const auto& effect : board.Events<TargetPlayEffectEvent>())
			marked.push_back(effect.id);
		// One highlighted target is taken alone, although two are allowed; the choice is not
		// filled up. With nothing highlighted, the two heaviest are taken.
		EXPECT_EQ(marked, (highlighted ? std::vector{plimps[0]->id} : std::vector{plimps[1]->id, plimps[2]->id}));
		EXPECT_FALSE(board.Side(0).IsPickingTargets());
	}
}

// Both triggers are added before any answer, yet one start event is sent. Answering the first pick
// sends the second start.
TEST(PickTarget, ASecondPickWaitsForTheFirst)
{
	ActionBoard board(kThreePlimps);
	board.AddTriggers(board.HeroOf(0), kPick);
	board.AddTriggers(board.HeroOf(0), kPick);
	EXPECT_EQ(board.Count<PlayerStartPickingTargets>(), 1);

	ASSERT_TRUE(board.Pick(0, {board.FieldOf(1).plimps[0]}));
	EXPECT_EQ(board.Count<PlayerStartPickingTargets>(), 2);
	EXPECT_EQ(board.Count<TargetPlayEffectEvent>(), 1);

	ASSERT_TRUE(board.Pick(0, {board.FieldOf(1).plimps[1]}));
	EXPECT_EQ(board.Count<TargetPlayEffectEvent>(), 2);
	EXPECT_FALSE(board.Side(0).pickEvent.IsOpen());
}

TEST(PickTarget, AnEffectMayOpenTheNextPick)
{
	// Cuts off the outer brackets of the list, leaving the bare trigger object that the "trigger"
	// field below takes.
	const std::string next = std::string(kPick).substr(1, std::string(kPick).size() - 2);
	ActionBoard board("hero: Harrow(TargetCount=1); their row: Puffling Hailstone");
	board.AddTriggers(board.HeroOf(0),
		R"([{"kind": "TargetPickedTrigger", "actions": [{"kind": "PickTarget",
		"targetType": ["OpponentPlimp"], "maxTargetCount": "TargetCount", "actions": [{"kind": "AddTriggerToTarget",
		"targetGatherer": "TargetOwnerHero", "trigger": )" +
			next + R"(}]},
		{"kind": "RemoveTriggerAfterCount", "triggerCount": 1}]}])");
	ASSERT_TRUE(board.Pick(0, {board.FieldOf(1).plimps[0]}));
	// The answer has already opened the nested pick, so picking goes on and no stop is sent until
	// that one is answered too.
	EXPECT_EQ(board.Count<PlayerStopPickingTargets>(), 0);

	ASSERT_TRUE(board.Pick(0, {board.FieldOf(1).plimps[1]}));
	EXPECT_EQ(board.Count<TargetPlayEffectEvent>(), 1);
	EXPECT_EQ(board.Count<PlayerStopPickingTargets>(), 1);
}

// The highlight belongs to the open pick and gives 1 mark. The waiting pick never sends a start
// but still takes its best 2 when the turn ends.
TEST(PickTarget, APickThatNeverOpenedStillChoosesAtTheEndOfTheTurn)
{
	ActionBoard board(kThreePlimps);
	board.AddTriggers(board.HeroOf(0), kPick);
	board.AddTriggers(board.HeroOf(0), kPick);
	board.Side(0).SendNewTargetPicked(std::vector{board.FieldOf(1).plimps[0]->id});
	EndTurnOnOpenChoice(board);
	EXPECT_EQ(board.Count<PlayerStartPickingTargets>(), 1);
	EXPECT_EQ(board.Count<TargetPlayEffectEvent>(), 1 + 2);
}

TEST(GivePreviewCard, EachPickCostsAChargeAndTheLastCardAllOfThem)
{
	ActionBoard board("hero: Harrow(TriggerCount=3); deck: Puffling Lookout");
	// Taken before the picks, because a picked card leaves the deck.
	const auto offered = board.Side(0).deck->cards;
	board.AddTriggers(board.HeroOf(0), Preview("PlayerDeck"));
	ExpectHappenings(
		board.TakeHappenings(), "LockPlayerInputs 0 58, GivePlayerPreviewCard 0 Puffling, GivePlayerPreviewCard 0 Lookout");

	ASSERT_TRUE(board.Side(0).PlayerPickPreviewCard(offered[1]->id));
	EXPECT_EQ(board.Changes(), "hero: Harrow(TriggerCount=2); hand: Lookout; deck: Puffling");
	ASSERT_TRUE(board.Side(0).PlayerPickPreviewCard(offered[0]->id));
	// Taking the last card on offer uses up both remaining charges, not just one, as nothing is
	// left to spend them on.
	EXPECT_EQ(board.Changes(), "hero: Harrow(TriggerCount=0); hand: Lookout Puffling; deck: -");
	EXPECT_EQ(board.Count<DelayEvent>(), 2);
}

TEST(GivePreviewCard, WhatWasNotPickedGoesToTheBottom)
{
	ActionBoard board("hero: Harrow(TriggerCount=1); deck: Puffling Lookout Hailstone PinPrick");
	board.AddTriggers(board.HeroOf(0), Preview("PlayerDeck"));
	board.Side(0).PlayerPickPreviewCard(board.Side(0).deck->cards[1]->id);
	board.TakeHappenings();

	// The trigger is still attached after its only charge is spent, which front() relies on.
	// Removing it closes the offer.
	board.HeroOf(0).RemoveCustomTrigger(*board.HeroOf(0).customTriggers.front());
	ExpectHappenings(board.TakeHappenings(), "LockPlayerInputs 0 1, RemovePreviewCard, UpdateActions");
	// The deck is listed from the top: the two cards passed over now lie below PinPrick, which was
	// never offered.
	EXPECT_EQ(board.Changes(), "hero: Harrow(TriggerCount=0); hand: Lookout; deck: PinPrick Puffling Hailstone");
}

// The top three cards are reserved by the offer. The first draw therefore gets PinPrick, and the
// second gets nothing rather than a card on offer.
TEST(GivePreviewCard, WhoDrawsMeanwhileGetsTheCardBelowTheOffer)
{
	ActionBoard board("hero: Harrow(TriggerCount=1); deck: Puffling Lookout Hailstone PinPrick");
	board.AddTriggers(board.HeroOf(0), Preview("PlayerDeck"));
	for (int draws = 0; draws < 2; ++draws)
		board.Side(0).DrawCard(true);
	EXPECT_EQ(board.Changes(), "hand: PinPrick; deck: Puffling Lookout Hailstone");
}

// The first turn end hands over the first card offered and clears both charges, so the second one
// gives nothing more. A deck card moves to the hand, while the graveyard stays as it was.
TEST(GivePreviewCard, TheEndOfTheTurnGivesTheFirstOfferOnceFromEitherSource)
{
	const std::pair<const char*, const char*> cases[] = {
		{"PlayerDeck", "hero: Harrow(TriggerCount=0); hand: Lookout; deck: PinPrick"},
		{"PlayerGraveyard", "hero: Harrow(TriggerCount=0); hand: Hailstone"},
	};
	for (const auto& [source, after] : cases) {
		ActionBoard board("hero: Harrow(TriggerCount=2); deck: Lookout PinPrick; graveyard: Hailstone Puffling");
		board.AddTriggers(board.HeroOf(0), Preview(source));
		EndTurnOnOpenChoice(board);
		EXPECT_EQ(board.Count<DelayEvent>(), 1);
		EndTurnOnOpenChoice(board);
		EXPECT_EQ(board.Changes(), after);
		EXPECT_FALSE(board.Side(0).IsOnOffer(board.Side(0).hand->cards.front()->id));
	}
}

// The PinPrick in the graveyard carries the same preview trigger as the one in hand, so offering
// it could lead to offering itself again without end. Each card given shows one preview, and the
// loop is logged once for both.
TEST(GivePreviewCard, ACopyDoesNotOfferCopiesOfItself)
{
	// The preview text refers to @Pause, so the match data has to define it.
	TestMatch match(R"({"@Pause": "EmptyAction", "PinPrick": {"extends": "PinPrick", "customCardTriggers": )" +
		Preview("PlayerGraveyard") + "}}");
	match.Side(0).graveyard->AddPower(match.data.store.Get<PowerCardData>("PinPrick"));
	const LogCapture log;
	match.GiveCard(0, "PinPrick");
	match.GiveCard(0, "PinPrick");
	EXPECT_EQ(match.Count<GivePlayerPreviewCardEvent>(), 2);
	EXPECT_EQ(log.Messages(LogSeverity::Error), std::vector<std::string>{"PinPrick: a rule depends on its own answer"});
}

} // namespace
