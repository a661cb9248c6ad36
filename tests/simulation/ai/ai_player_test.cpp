/*
 * Checks how the AI weighs and times its moves, in small matches where its liking for a card or
 * target is a variable set by the test. AIMatch puts the AI on side 1 and brings the match to side
 * 0's turn; a test then arranges the board, and RunTurn passes the turn and ticks until the AI is
 * done. Some tests skip the turn and ask WeighMoves or ChooseMonkeyIndex directly. A finished turn
 * leaves the hand-over open, so AcknowledgeHandOver is needed before the next one.
 */
#include "data/card_id.h"
#include "simulation/ai/ai_moves.h"
#include "support/match/test_match.h"
#include "support/support.h"

#include <gmock/gmock.h>

using enum VariableId;
using testing::ElementsAre;

namespace {

// Every weight is a variable in hundredths, so that a test sets it where it gives the card.
constexpr std::string_view kRecords = R"({
	"@Liking": {"kind": "BasedOnVariable", "variableOwner": "$of", "variableKey": "$key", "expressionString": "X / 100"},
	"@OwnLiking": {"extends": "@Liking", "$of": "Owner", "$key": "GenericAmount"},
	"@TargetLiking": {"extends": "@Liking", "$of": "Target", "$key": "GenericAmount"},

	"PinPrick": {"kind": "PowerCard", "variables": {"CardPlayCharges": 1, "GenericAmount": 100}, "playCardCalulators": "@OwnLiking"},
	"Lookout": {"kind": "MonkeyCard", "attackCalulators": "@TargetLiking", "replaceCalculators": "@TargetLiking",
		"variables": {"CardPlayCharges": 1, "CostToPlayCard": 2, "CurrentAmmo": 1, "IsAttacker": true, "GenericAmount": 0}},
	"Pyralis": {"kind": "Hero",
		"variables": {"CurrentHealth": 30, "MonkeyLimit": 5, "PlimpLimit": 8, "MaxHandSize": 8, "TurnTime": 60, "AbilityCount": 3,
			"CurrentPlimptonium": 9, "FirstAbilityPlimptoniumCost": 2, "SecondAbilityPlimptoniumCost": 4,
			"SecondAbilityPlimptoniumCap": 4, "ThirdAbilityPlimptoniumCap": 6},
		"firstAbilityCalulators": {"extends": "@Liking", "$of": "Owner", "$key": "FirstAbilityAmount"},
		"secondAbilityCalulators": {"extends": "@Liking", "$of": "Owner", "$key": "SecondAbilityAmount"},
		"thirdAbilityCalulators": {"extends": "@Liking", "$of": "Owner", "$key": "ThirdAbilityAmount"}},

	"Rules": {"kind": "DeckData", "deckSize": 3},
	"Hello": {"kind": "Audio", "uniqueId": 31},
	"EmoteGoodLuck": {"kind": "EmoteCosmeticObject", "voiceLines": {"hero": "Pyralis", "audioData": "Hello"}}
})";

MatchOptions AgainstAI(GameType type = GameType::Tutorial, bool friendly = false, int aiSeed = 0)
{
	MatchOptions options;
	options.gameInfo.GameType = type;
	for (SimBridge::PlayerInfo& setup : options.setups) {
		// Three cards, as many as the Rules record asks of a deck.
		setup.deck.Cards = {{CardId::Puffling, 3}};
		setup.deck.cardBackId = CosmeticId::CardBackDefault;
	}
	options.setups[1].isAIControlled = true;
	options.setups[1].friendlyAI = friendly;
	// A fixed seed makes the AI's choices repeatable.
	options.services.aiSeed = aiSeed;
	return options;
}

// Side 1 is the AI. A tutorial has no turn timer that would end its turn for it.
struct AIMatch : TestMatch {
	explicit AIMatch(MatchOptions options = AgainstAI()) : TestMatch(kRecords, std::move(options))
	{
		// If the AI begins, its first turn is played out here, so that tests start from the same
		// side.
		if (sim.playerTurn == 1)
			RunTurn();
		AcknowledgeHandOver();
	}

	// Returns whether the AI ended its turn within a minute.
	bool RunTurn()
	{
		if (sim.playerTurn == 0)
			PassTurn();
		// 120 ticks of half a second make the minute; the loop stops early once the AI has asked
		// to hand over.
		for (int tick = 0; tick < 120 && !sim.IsSwitchPending(); ++tick)
			Tick(0.5f);
		return sim.IsSwitchPending();
	}

	std::vector<float> Weights(AIMove::Kind kind)
	{
		std::vector<float> weights;
		// The weights keep the order in which WeighMoves lists the moves, which the test of the
		// abilities relies on.
		for (const auto& [move, weight] : WeighMoves(Side(1), true, {})) {
			if (move.kind == kind)
				weights.push_back(weight);
		}
		return weights;
	}
};

TEST(AIDude, PlaysItsBestCardEachSecondUntilNoneIsWorthIt)
{
	AIMatch match;
	// 25 hundredths are a weight of 0.25, which is not worth a card, while 0.26 is. The pair marks
	// the limit.
	const auto& poor = match.GiveCard(1, "PinPrick", {{GenericAmount, 25}});
	const auto& fair = match.GiveCard(1, "PinPrick", {{GenericAmount, 26}});
	match.GiveCard(1, "PinPrick", {{GenericAmount, 90}});
	match.PassTurn();
	match.Clear();

	match.Tick(1);
	// 1.9 seconds in all: the card with 90 was played, and the next one is not due before the
	// second second is over.
	match.Tick(0.9f);
	EXPECT_THAT(match.Side(1).hand->cards, ElementsAre(&poor, &fair));
	EXPECT_THAT(match.Trace(), testing::ContainsRegex("HoveredOverCard Delay StartPlayCard .* EndPlayCard Delay"));

	EXPECT_TRUE(match.RunTurn());
	EXPECT_THAT(match.Side(1).hand->cards, ElementsAre(&poor));
}

TEST(AIDude, AFriendlyOnePlaysTwoCardsInATurn)
{
	AIMatch match(AgainstAI(GameType::Tutorial, true));
	for (int count = 0; count < 5; ++count)
		match.GiveCard(1, "PinPrick");

	match.RunTurn();
	// Five cards worth playing go down to three and then to one, so the limit counts anew each
	// turn.
	EXPECT_EQ(match.Side(1).hand->cards.size(), 3u);
	match.AcknowledgeHandOver();
	match.RunTurn();
	EXPECT_EQ(match.Side(1).hand->cards.size(), 1u);
}

TEST(AIDude, AttacksTheEarlierOfTwoEqualTargets)
{
	AIMatch match;
	match.PassTurn();
	auto& monkey = match.PlaceMonkey(1, "Lookout");
	// Liked, but less than the two that follow.
	match.PlacePlimp(0, "Puffling", {{GenericAmount, 110}});
	const auto& first = match.PlacePlimp(0, "Puffling", {{GenericAmount, 200}});
	match.PlacePlimp(0, "Puffling", {{GenericAmount, 200}});
	// The monkey and its targets were placed during the turn, so the possible actions have to be
	// worked out again.
	match.Side(1).CompileAndSendAvailableActions();
	std::vector<int> attacked;
	match.sim.onMonkeyAttackActions.Add({}, [&](Simulation::Monkey&, VariableObject& target) {
		attacked.push_back(target.id.value);
		// Uses up the ammunition, as otherwise the monkey would go on attacking and the turn would
		// not end.
		monkey.SetValue(CurrentAmmo, 0);
	});

	EXPECT_TRUE(match.RunTurn());
	EXPECT_THAT(attacked, ElementsAre(first.id.value));
}

TEST(AIDude, SavesUpForABetterAbility)
{
	struct Case {
		int plimptonium;
		std::array<int, 3> likings;
		std::vector<float> thirdToFirst;
	};
	// An ability's weight is halved when paying for it would put a better one out of reach. With
	// 6, the second costs 4 and leaves the 2 for the first, which keeps 0.8; with 5 it leaves 1,
	// so the first drops to 0.4, and the third, at 6, is not offered. In the same way 10 covers 6
	// + 4 and 9 does not. With 20 the first is halved all the same.
	const Case cases[] = {
		{20, {80, 0, 90}, {0.9f, 0, 0.4f}},
		{6, {80, 90, 0}, {0, 0.9f, 0.8f}},
		{5, {80, 90, 0}, {0.9f, 0.4f}},
		{10, {0, 80, 90}, {0.9f, 0.8f, 0}},
		{9, {0, 80, 90}, {0.9f, 0.4f, 0}},
	};
	for (const auto& [plimptonium, likings, expected] : cases) {
		AIMatch match;
		SetVariables(match.HeroOf(1),
			{{CurrentPlimptonium, plimptonium}, {FirstAbilityAmount, likings[0]}, {SecondAbilityAmount, likings[1]},
				{ThirdAbilityAmount, likings[2]}});
		match.PassTurn();
		EXPECT_EQ(match.Weights(AIMove::Kind::UseHeroAbility), expected) << plimptonium;
	}
}

TEST(AIDude, FillsTheBoardFromTheMiddleAndThenOnlyTradesUp)
{
	AIMatch match;
	auto& card = match.GiveCard(1, "Lookout");
	std::vector<int> slots;
	for (int count = 0; count < PlayField::kMonkeySlots; ++count) {
		slots.push_back(ChooseMonkeyIndex(card));
		// Slot 4 gets the monkey with the highest replacement weight, 0.9 against 0.5.
		match.PlaceMonkey(1, "Lookout", slots.back(), {{GenericAmount, slots.back() == 4 ? 90 : 50}});
	}
	// From the middle outwards, the higher slot before the lower one.
	EXPECT_THAT(slots, ElementsAre(2, 3, 1, 4, 0));
	// The board is full now, so the index names the monkey to be replaced.
	EXPECT_EQ(ChooseMonkeyIndex(card), 4);

	match.PassTurn();
	// The card costs 2 like the monkey it would replace, which is no gain. At 3 it is offered.
	EXPECT_THAT(match.Weights(AIMove::Kind::PlayCard), ElementsAre());
	card.SetValue(CostToPlayCard, 3);
	EXPECT_THAT(match.Weights(AIMove::Kind::PlayCard), ElementsAre(1));
}

TEST(AIDude, PutsNoMonkeyOnAClosedSlot)
{
	AIMatch match;
	auto& card = match.GiveCard(1, "Lookout");
	match.FieldOf(1).AddMonkeyBlocker(2, 0);
	// With the middle blocked, the next in the usual order is 3.
	EXPECT_EQ(ChooseMonkeyIndex(card), 3);
	// A limit of 3 leaves slots 0 to 2. Slot 2 is blocked, so 1 is the best of the rest.
	match.HeroOf(1).SetValue(MonkeyLimit, 3);
	EXPECT_EQ(ChooseMonkeyIndex(card), 1);
}

TEST(AIDude, PicksOnlyTheTargetsThatItLikesWhenItMayPickFewer)
{
	for (const bool upto : {false, true}) {
		AIMatch match;
		const ObjectId liked = match.HeroOf(0).id;
		const ObjectId disliked = match.HeroOf(1).id;
		size_t picked = 0;
		match.sim.onTargetPickedActions.Add({}, [&](TriggerHandler::PickedTargets targets, bool) {
			picked = targets.size();
			// The handler has to close the picking itself, or the AI could not go on to end its
			// turn.
			match.Side(1).StopTargetPicking();
		});
		match.PassTurn();
		match.Side(1).StartTargetPicking({.uniqueId = 1, .upto = upto, .targetCount = 2}, {{liked, 1}, {disliked, 0}}, liked);
		match.Side(1).CompileAndSendAvailableActions();

		EXPECT_TRUE(match.RunTurn());
		// The target with weight 0 is taken just when exactly two are required.
		EXPECT_EQ(picked, upto ? 1u : 2u);
	}
}

TEST(AIDude, DoesNotHangOnACancelledPlayOrAVetoedEndOfTurn)
{
	AIMatch match;
	const auto& cancelled = match.GiveCard(1, "PinPrick");
	match.GiveCard(1, "PinPrick", {{GenericAmount, 50}});
	int attempts = 0;
	// Each refused end of turn gives the AI another card worth playing, so it has to resume its
	// turn three times.
	int vetoes = 3;
	match.sim.checkCardPlayedCancel.Add([&](Simulation::Card& card, VariableObject*) {
		// Adds 1 when the refused card is tried; a second attempt in the turn would show here.
		attempts += &card == &cancelled;
		return &card != &cancelled;
	});
	match.PassTurn();
	// Added after PassTurn, because it would otherwise veto the end of side 0's turn too.
	match.sim.canEndTurn.Add([&](Hero&) { return vetoes == 0; });
	match.sim.onCancelledEndTurnActions.Add({}, [&](Simulation::Player&) {
		--vetoes;
		match.GiveCard(1, "PinPrick", {{GenericAmount, 50}});
	});

	EXPECT_TRUE(match.RunTurn());
	EXPECT_EQ(attempts, 1);
	EXPECT_EQ(vetoes, 0);
	EXPECT_THAT(match.Side(1).hand->cards, ElementsAre(&cancelled));
}

TEST(AIDude, GreetsOnAboutHalfOfItsFirstTurnsButNeverInATutorial)
{
	const auto greetings = [](GameType type) {
		int count = 0;
		for (int seed = 0; seed < 40; ++seed) {
			// Spreads the seeds apart, for forty different but repeatable matches.
			AIMatch match(AgainstAI(type, false, seed * 7919));
			for (int round = 0; round < 2; ++round) {
				match.RunTurn();
				match.AcknowledgeHandOver();
			}
			for (const PlayEmoteEvent& emote : match.Events<PlayEmoteEvent>())
				count += emote.playerNumber == 1 && emote.emoteId == 87 && emote.audioId == -1 && emote.voiceId == 31;
		}
		return count;
	};
	// Allows 12 to 28 greetings among 40 matches.
	EXPECT_NEAR(greetings(GameType::Training), 20, 8);
	EXPECT_EQ(greetings(GameType::Tutorial), 0);
}

TEST(AIPicks, PassOverACandidateThatLeftTheBoard)
{
	AIMatch match;
	match.PassTurn();
	auto& gone = match.PlacePlimp(0, "Puffling", {{CurrentHealth, 1}});
	auto& left = match.PlacePlimp(0, "Puffling", {{CurrentHealth, 1}});
	// The heavier candidate is the one about to die, so a choice by weight alone would pick it.
	match.Side(1).StartTargetPicking({.uniqueId = 1, .targetCount = 1}, {{gone.id, 2}, {left.id, 1}}, match.HeroOf(1).id);
	gone.SetValue(CurrentHealth, 0);
	// Takes the dead plimp off the board while the picking still lists it.
	match.sim.RunChecks();
	match.Side(1).CompileAndSendAvailableActions();

	std::vector<VariableObject*> picked;
	// Copies the targets, since the list is handed over for the length of the call.
	match.sim.onTargetPickedActions.Add({}, [&](auto targets, bool) { picked.assign(targets.begin(), targets.end()); });
	match.RunTurn();
	EXPECT_THAT(picked, ElementsAre(&left));
}

} // namespace
