/*
 * Checks the ways a Plimp comes into a row: from a card, as a token or clone, from the graveyard,
 * by revival, or through a storm. The tables compare which values the new Plimp keeps from its
 * source, what happens to that source and how far PlimpLimit holds the number down. The last two
 * tests attach the action themselves, because they need storm data on the simulation or the order
 * of single variable changes.
 */
#include "data/card_id.h"
#include "simulation/behaviours/game_actions/action_board.h"

namespace {

// CreatePlimp places its Plimp even with a PlimpLimit of 0, whereas CreatePlimpFromCard then does
// nothing. From a card with 2 charges, one is spent and the card stays in hand; a card on its last
// charge is removed. An opponent's card still fills the owner's row. The 77 from the metadata
// reaches the add event, which shows -1 without metadata. givePlimptonium turns the number after
// "placed" from 0 into 10000.
TEST(PlimpActions, FromCards)
{
	// clang-format off
	ExpectCases({
		{"hero: Harrow(PlimpLimit=0); hand: Puffling(owner CurrentHealth=5 CardPlayCharges=0)",
			R"({"kind": "CreatePlimp", "givePlimptonium": true, "plimpPlacementEffect": "Spark"})",
			"row: Puffling(CardPlayCharges=1 CurrentHealth=5)",
			"AddPlimpToPlayField 0 Puffling Puffling 77, TargetPlayEffect Puffling 11, placed 10000",
			PlayfieldIndexParameterMetaData{0, 77}},
		{"hand: Puffling(owner)",
			R"({"kind": "CreatePlimp", "startingPlimpData": "GoldenPlimp"})",
			"row: GoldenPlimp", "AddPlimpToPlayField 0 GoldenPlimp GoldenPlimp -1, placed 0"},
		{"hand: Lookout(owner)", R"("CreatePlimp")", "", "error Lookout: a rule needs a Plimp card, refused"},
		{"hand: Puffling(CardPlayCharges=2 CurrentDelay=3)",
			R"({"kind": "CreatePlimpFromCard", "targetGatherer": "@Hand"})",
			"row: Puffling(CardPlayCharges=1 CurrentDelay=3); hand: Puffling(CardPlayCharges=1 CurrentDelay=3)",
			"PlayerPlayCard 0 Puffling -1 1, AddPlimpToPlayField, placed 0"},
		{"their hand: Puffling(target)",
			R"({"kind": "CreatePlimpFromCard", "targetGatherer": "TargetSelected"})",
			"row: Puffling; their hand: -",
			"OpponentPlayCard 1 Puffling Puffling 0 -1, RemoveCardFromHand, AddPlimpToPlayField 0, placed 0"},
		{"hero: Harrow(PlimpLimit=0); hand: Puffling", R"({"kind": "CreatePlimpFromCard", "targetGatherer": "@Hand"})", "", ""},
	});
	// clang-format on
}

// With a limit of 2 and one Plimp present, one of three tokens is placed, its CurrentHealth
// overridden by the owner's DamageAmount of 7. An index with no Plimp behind it, such as 137, logs
// an error. A clone keeps the health of 1 and lands on the owner's side, whose limit of 1 stops
// the second copy.
TEST(PlimpActions, TokensAndClones)
{
	// clang-format off
	ExpectCases({
		{"hero: Harrow(PlimpLimit=2 DamageAmount=7); row: Hailstone",
			R"({"kind": "CreatePlimpToken", "plimpData": "Puffling", "plimpCount": "ConstantValueThree",
				"overrideVariableLookup": [{"toCopy": "DamageAmount", "toOverride": "CurrentHealth"}]})",
			"row: Hailstone Puffling(CurrentHealth=7)", "created Puffling, AddPlimpToPlayField, placed 0"},
		{"hero: Harrow(CardIndex=2)",
			R"({"kind": "CreatePlimpTokenFromPlimpIndex", "targetGatherer": "TargetOpponentHero",
				"plimpIndex": "CardIndex", "plimpCount": "ConstantValueOne", "givePlimptonium": true})",
			"their row: Puffling", "created, AddPlimpToPlayField 1, placed 10000"},
		{"hero: Harrow(CardIndex=137)",
			R"({"kind": "CreatePlimpTokenFromPlimpIndex", "plimpIndex": "CardIndex", "plimpCount": "ConstantValueOne"})",
			"", "error Harrow: a rule needs a Plimp card"},
		{"hero: Harrow(PlimpLimit=1); their row: GoldenPlimp(CurrentHealth=1)",
			R"({"kind": "ClonePlimp", "targetGatherer": "@TheirPlimps", "plimpCount": "ConstantValueTwo"})",
			"row: GoldenPlimp(GoldAmount=0 CurrentHealth=1 TriggerCount=1)", "AddPlimpToPlayField 0, placed 0"},
	});
	// clang-format on
}

// The amalgam asks for three but uses up the two Plimps there are. Resummoning stops at the limit
// and leaves the rest in the graveyard; an empty graveyard changes nothing. A revived Plimp is a
// new one beside the dead one: it keeps the CurrentDelay of 2 but has its health back and Revive
// at 0, so it does not return again. In a full row neither the Plimp nor the effect appears.
TEST(PlimpActions, FromTheDead)
{
	// clang-format off
	ExpectCases({
		{"graveyard: Puffling Hailstone",
			R"({"kind": "CreatePlimpAmalgam", "startingPlimpData": "Puffling", "plimpCount": "ConstantValueThree"})",
			"row: Puffling(CurrentHealth=5 MaxHealth=5 CurrentDelay=3); graveyard: -", "AddPlimpToPlayField, placed 10000"},
		{"hero: Harrow(PlimpLimit=1); graveyard: Puffling Puffling",
			R"({"kind": "ResummonPlimpFromGraveyard", "plimpCount": "ConstantValueTwo", "turnPlimpUndead": true})",
			"row: Puffling(IsUndead=1); graveyard: Puffling", "AddPlimpToPlayField, placed 0, draws 1"},
		{"", R"({"kind": "ResummonPlimpFromGraveyard", "plimpCount": "ConstantValueTwo"})", "", ""},
		{"row: Hailstone(owner CurrentHealth=0 CurrentDelay=2)",
			R"({"kind": "RevivePlimp", "plimpReviveEffect": "Spark"})",
			"row: Hailstone(CurrentHealth=0 CurrentDelay=2) Hailstone(CurrentDelay=2 Revive=0)",
			"created, AddPlimpToPlayField, TargetPlayEffect Hailstone 11, placed 0"},
		{"hero: Harrow(PlimpLimit=1); row: Hailstone(owner)", R"({"kind": "RevivePlimp", "plimpReviveEffect": "Spark"})", "", ""},
	});
	// clang-format on
}

// SpawnAmount is count times multiplier plus additive: a customCount of 4 gives 4 * 3 + 1 = 13,
// and without one the count is 2, giving 7. A custom card is also recorded as CardIndex.
TEST(PlimpActions, TheStormChildSpawnsAScaledNumber)
{
	const std::pair<StormInfo, const char*> cases[] = {
		{{}, ""},
		{{.stormDataId = 1}, "effects: Curse(SpawnAmount=7)"},
		{{.stormDataId = 1, .customCardId = CardId::Hailstone, .customCount = 4}, "effects: Curse(SpawnAmount=13 CardIndex=33)"},
	};
	for (const auto& [storm, after] : cases) {
		ActionBoard board;
		// Both entries hold the same storm, so the result does not depend on which one is read.
		board.sim.stormIds = {storm, storm};
		GameAction& action = board.Attach(
			R"({"kind": "CreateStormPlimp", "stormMultiplier": "ConstantValueThree", "stormAdditive": "ConstantValueOne"})");
		// An id of -1 stands for no storm; the action then returns false and creates nothing.
		const bool hasStorm = storm.stormDataId != -1;
		EXPECT_EQ(action.PerformAction({}), hasStorm);
		EXPECT_EQ(board.Changes(), after);
		ExpectHappenings(board.TakeHappenings(), hasStorm ? "created Curse" : "");
	}
}

// The modifier is changed before the Plimp turns undead and again afterwards, so IsUndead must be
// reported between the two. Moving the undead step outside that span would break this order.
TEST(PlimpActions, AResummonedPlimpTurnsUndeadWhileItsPlimptoniumIsHeld)
{
	using enum VariableId;
	ActionBoard board("graveyard: Puffling");
	board.Attach(R"({"kind": "ResummonPlimpFromGraveyard", "plimpCount": "ConstantValueOne", "turnPlimpUndead": true})")
		.PerformAction({});

	std::vector<VariableId> reported;
	// Other variables may change along the way; filtering them out leaves the order of these two
	// as the sole thing tested.
	for (const auto& change : board.Events<TargetVariableChangedEvent>()) {
		if (change.variable == PlimptoniumModifier || change.variable == IsUndead)
			reported.push_back(change.variable);
	}
	EXPECT_EQ(reported, (std::vector{PlimptoniumModifier, IsUndead, PlimptoniumModifier}));
}

} // namespace
