/*
 * Takes matches from the offer of a map to their first turn and checks the records left, the
 * random draws taken and the answers accepted. The phases follow one another: map offer, loading,
 * reports of readiness, mulligan, first turn. The stage in the options sets the point at which a
 * test takes over, and from there it answers for the players or lets time pass with Tick.
 * StoredBoard goes another way and loads a saved state in place of the map choice and the
 * mulligan.
 */
#include "common/random/random_sequences.h"
#include "data/card_id.h"
#include "support/match/test_match.h"
#include "support/support.h"

#include <numeric>

namespace {

using enum VariableId;
using Stage = MatchOptions::Stage;

// An id of -1 leaves the map to the match's random numbers. The id goes into the setup of side 0
// alone.
MatchOptions OnMap(int mapId, Stage stage)
{
	MatchOptions options{.stage = stage};
	options.setups[0].mapId = mapId;
	return options;
}

std::vector<int> IdsOf(const std::vector<Simulation::Card*>& cards)
{
	std::vector<int> ids;
	for (const Simulation::Card* card : cards)
		ids.push_back(card->id.value);
	return ids;
}

// A match in its mulligan, in which side 0 holds three cards.
struct Mulligan : testing::Test {
	Mulligan()
	{
		for (int card = 0; card < 3; ++card)
			player.DrawCard(true, {.instant = true, .silent = true});
	}

	// Whether the oldest card of the hand was swapped.
	bool Swap()
	{
		const ObjectId card = player.hand->cards.front()->id;
		player.PlayerMulliganCard(card);
		return !player.hand->HasCard(card);
	}

	TestMatch match{{.stage = Stage::Mulligan}};
	Simulation::Player& player = match.Side(0);
};

TEST(SetUp, RunsThroughItsPhasesWithTheDrawsInTheirOrder)
{
	MatchOptions options = OnMap(-1, Stage::FirstTurn);
	options.seed = 2026;
	TestMatch match(options);
	EXPECT_EQ(match.Trace(),
		"WaitingForMapConfirmation MoveToInGame LoadMap StartMatch WaitingForHandConfirmation WaitingForHandConfirmation "
		"PlayersReady StartTurn");

	// A second generator with the same seed repeats the draws in their order: the map, the
	// starter, then two shuffles of each deck, in turns. A draw added, dropped or moved in the
	// setup shifts those after it and fails the test. The comparison at the end shows that no
	// further draw was taken.
	Random random(options.seed);
	EXPECT_EQ(match.sim.activeMap->uniqueId, random.Next(0, 2));
	EXPECT_EQ(match.sim.startingPlayer, random.Next(2));

	// The two sides and their five parts each come before the cards.
	ZuvCollection<std::vector<int>> decks(std::vector<int>(20), std::vector<int>(20));
	// The 2 sides and their 2 * 5 parts take the ids 0 to 11, so side 0 has the cards 12 to 31 and
	// side 1 has 32 to 51.
	std::iota(decks[0].begin(), decks[0].end(), 12);
	std::iota(decks[1].begin(), decks[1].end(), 32);
	for (int side : {0, 1, 0, 1})
		ShuffleInPlace(decks[side], random);
	EXPECT_EQ(IdsOf(match.Side(0).deck->cards), decks[0]);
	EXPECT_EQ(IdsOf(match.Side(1).deck->cards), decks[1]);
	EXPECT_EQ(match.sim.random.Next(), random.Next());
}

TEST(SetUp, GivesTheHeroesTheirEffectsConsumablesAndOverrides)
{
	MatchOptions options = OnMap(7, Stage::FirstTurn);
	options.gameInfo = {.GameType = GameType::Adventure, .CampaignId = CampaignId::LancersBattleground};
	// An id of -1 makes nothing, so just effect 5 and consumable 6 come from these lists. The
	// first child found below comes from the map.
	options.setups[1].matchEffectIds = {{-1}, {5, {{GenericAmount, 3}}}};
	options.setups[1].consumableIds = {{-1}, {6}};
	options.setups[1].heroVariableOverrides = {{CurrentHealth, 12}};
	options.services.naughtyAccount = "ada";
	TestMatch match(R"({
		"Breeze": {"kind": "ChildObject"},
		"Cliffs": {"kind": "Map", "uniqueId": 7, "mapEffectData": "Breeze"},
		"Drought": {"kind": "MatchEffect", "uniqueId": 5},
		"Tonic": {"kind": "Consumable", "uniqueId": 6}
	})",
		options);

	const Hero& hero = match.HeroOf(1);
	ASSERT_EQ(hero.children.size(), 2);
	EXPECT_EQ(hero.children[0]->dataName, "Breeze");
	EXPECT_EQ(hero.children[1]->GetInt(GenericAmount), 3);
	EXPECT_EQ(hero.consumables.size(), 1);
	EXPECT_EQ(match.Events<StartMatchEvent>().at(0).playerStartingValues[1].variables,
		(VariableMap{{CurrentHealth, 12}, {CurrentDeckCount, 20}}));
	EXPECT_EQ(match.HeroOf(0).GetInt(CurrentHealth), 50);
}

TEST(SetUp, AHerosTriggersFindTheOtherSideFromTheStart)
{
	TestMatch match(R"({"Harrow": {"extends": "@BareHero", "customTriggers": {
		"kind": "MatchLoadedTrigger", "triggerOnCreate": true,
		"actions": {"kind": "DoDamage", "targetGatherer": "TargetOpponentHero", "damageVariable": "ConstantValueTwo"}
	}}})");
	EXPECT_EQ(match.HeroOf(1).GetInt(CurrentHealth), 28);
}

TEST(SetUp, TheStartTellsWhatTheCardsOfEitherDeckHaveDone)
{
	MatchOptions options = OnMap(0, Stage::FirstTurn);
	options.gameInfo = {.GameType = GameType::Adventure, .CampaignId = CampaignId::LancersBattleground};
	options.setups[0].heroVariableOverrides = {{CurrentHealth, 25}};
	TestMatch match(R"({"Puffling": {"extends": "Puffling", "customCardTriggers": {
		"kind": "MatchLoadedTrigger", "triggerOnCreate": true,
		"actions": {"kind": "DoDamage", "targetGatherer": "TargetOpponentHero", "damageVariable": "ConstantValueOne"}
	}}})",
		options);
	const StartMatchEvent start = match.Events<StartMatchEvent>().at(0);
	// The 20 cards of a deck do 1 damage each to the opposing hero before the start is recorded.
	// That side 0 reads 5 also shows that its override is in place before the triggers fire;
	// written later, it would put the health back to 25.
	EXPECT_EQ(*start.playerStartingValues[0].variables.Find(CurrentHealth), 25 - 20);
	EXPECT_EQ(*start.playerStartingValues[1].variables.Find(CurrentHealth), 30 - 20);
}

TEST(SetUp, AnswersForADroppedSideAndForTheAI)
{
	TestMatch dropped({.stage = Stage::MapOffered});
	dropped.sim.PlayerDisconnected(1);

	TestMatch droppedWhileLoading({.stage = Stage::MapOffered});
	// The first argument asks for a veto, the second names the map being answered. Side 1 thus
	// drops out after both confirmations, but before it has reported ready.
	for (Simulation::Player* player : droppedWhileLoading.sim.players)
		player->PlayerConfirmMap(false, 0);
	droppedWhileLoading.sim.PlayerDisconnected(1);

	MatchOptions options{.seed = 2, .stage = Stage::MapOffered};
	options.setups[1].isAIControlled = true;
	HeadlessMatch local(options);
	local.Tick(100);

	for (HeadlessMatch* match : std::initializer_list<HeadlessMatch*>{&dropped, &droppedWhileLoading, &local}) {
		match->Side(0).PlayerConfirmMap(false, 0);
		match->Side(0).PlayerReady();
		EXPECT_FALSE(match->sim.matchStarted);
		match->Side(0).PlayerConfirmHand();
		EXPECT_TRUE(match->Side(0).IsPlayerTurn());
	}
}

TEST(SetUp, EarlyAndRepeatedAnswersDoNotDisturbThePhases)
{
	TestMatch match(OnMap(-1, Stage::MapOffered));
	const int map = match.sim.activeMap->uniqueId;
	for (Simulation::Player* player : match.sim.players) {
		player->PlayerReady();
		player->PlayerConfirmHand();
		player->PlayerTransitionReady(0, 0);
	}
	EXPECT_EQ(match.Trace(), "WaitingForMapConfirmation");

	// The map timer runs out at 30 seconds. Readiness reported during the offer is kept, so the
	// match goes straight on to its mulligan; the early confirmation of the hand is not kept, or
	// the mulligan would be over too.
	match.Tick(30);
	EXPECT_EQ(match.sim.matchState, MatchSimulator::MatchState::Mulligan) << "the early readiness counts";
	match.Tick(31);
	match.Clear();
	for (Simulation::Player* player : match.sim.players) {
		player->PlayerConfirmMap(false, map);
		player->PlayerConfirmMap(true, map);
		player->PlayerReady();
	}
	EXPECT_TRUE(match.events.empty()) << match.Trace();
}

TEST(MapChoice, EachSideHasOneVetoWhichRestartsTheTimer)
{
	TestMatch match(OnMap(-1, Stage::MapOffered));
	const auto offered = [&] { return match.sim.activeMap->uniqueId; };
	const auto vetoesLeft = [&] {
		const auto offer = match.Events<WaitingForMapConfirmationEvent>().back();
		return std::pair(offer.playerOneMapVetoCount, offer.playerTwoMapVetoCount);
	};
	const int first = offered();

	match.Tick(29);
	match.Side(0).PlayerConfirmMap(true, first);
	EXPECT_EQ(offered(), 1 - first);
	// Side 1 names the map that was just replaced, so its veto is ignored and not used up, and
	// side 0 has none left. That leaves two offers: the first, and the one after side 0's veto.
	match.Side(1).PlayerConfirmMap(true, first);
	match.Side(0).PlayerConfirmMap(true, offered());
	EXPECT_EQ(match.Count<WaitingForMapConfirmationEvent>(), 2) << "a late veto, and one too many";

	EXPECT_EQ(vetoesLeft(), std::pair(0, 1));
	match.Side(1).PlayerConfirmMap(true, offered());
	EXPECT_EQ(vetoesLeft(), std::pair(0, 0));
	EXPECT_LT(offered(), 2) << "only maps that players know are drawn";
	// Without the restart, 29 + 29 seconds would be well past the limit of 30. The map loads in
	// the 30th second after the last accepted veto.
	match.Tick(29);
	EXPECT_EQ(match.Count<LoadMapEvent>(), 0);
	match.Tick(1);
	EXPECT_EQ(match.Events<LoadMapEvent>().at(0).activeMap, offered());
}

TEST(MapChoice, ANamedMapAllowsNoVetoAndAnUnknownOneGivesWayToTheFirst)
{
	for (const auto& [named, played] : {std::pair(2, 2), {99, 0}}) {
		TestMatch match(OnMap(named, Stage::MapOffered));
		match.Side(0).PlayerConfirmMap(false, played);
		match.Side(1).PlayerConfirmMap(true, played);
		EXPECT_EQ(match.Trace(), "WaitingForMapConfirmation");
		// The refused veto brought neither a new offer nor the load. Side 0's repeated
		// confirmation now loads the map, although side 1 has sent nothing but that veto.
		match.Side(0).PlayerConfirmMap(false, played);
		EXPECT_EQ(match.Events<LoadMapEvent>().at(0).activeMap, played);
	}
}

TEST_F(Mulligan, TheLastSwapConfirmsTheHandAndReturnsTheCards)
{
	player.PlayerMulliganCard(player.deck->cards.front()->id);
	EXPECT_EQ(match.Events<MulliganCardEvent>().at(0).cardDataId, CardId::UNDEFINED);

	EXPECT_TRUE(Swap());
	// The deck held 20 - 3 = 17 cards. A swap draws one and sets the old card aside, which leaves
	// 16; the second swap, the last allowed, draws another and puts both back, 15 + 2 = 17.
	EXPECT_EQ(player.deck->cards.size(), 16);
	EXPECT_TRUE(Swap());
	EXPECT_FALSE(Swap());
	EXPECT_FALSE(match.Events<MulliganCardEvent>().back().valid);
	EXPECT_EQ(player.hero->GetInt(CurrentDeckCount), 17);

	match.Side(1).PlayerConfirmHand();
	EXPECT_TRUE(match.sim.matchStarted);
}

TEST_F(Mulligan, CardsSetAsideAreNotLostWhenTheTimerConfirms)
{
	Swap();
	// Side 1 swaps nothing, so its deck must keep its order when the timer confirms its hand.
	const std::vector<int> untouched = IdsOf(match.Side(1).deck->cards);
	match.Tick(30.5f);
	EXPECT_TRUE(match.sim.matchStarted);
	EXPECT_EQ(player.deck->cards.size(), 17);
	EXPECT_EQ(IdsOf(match.Side(1).deck->cards), untouched);
}

TEST_F(Mulligan, ASideThatWasConfirmedForCannotSwapOrShuffleLater)
{
	match.sim.PlayerDisconnected(0);
	match.Side(1).PlayerConfirmHand();
	// The mulligan is over from here on, and a refused swap leaves no record, unlike one refused
	// while the mulligan still runs.
	match.Clear();
	EXPECT_FALSE(Swap());
	player.PlayerConfirmHand();
	EXPECT_TRUE(match.events.empty());
}

TEST_F(Mulligan, AnEmptyDeckOffersNoSwap)
{
	player.deck->cards.clear();
	EXPECT_FALSE(Swap());
}

TEST_F(Mulligan, IsSkippedByHeroesThatHaveNone)
{
	HeadlessMatch without({.heroVariables = {{MulliganMax, 0}}, .stage = Stage::Mulligan});
	EXPECT_TRUE(without.Trace().ends_with("StartMatch PlayersReady StartTurn")) << without.Trace();
}

struct StoredBoard : testing::Test {
	// Kept apart from the constructor, so that a test can add handlers or change the state first.
	// The players have to be set up before the state is loaded into them.
	void Start()
	{
		match.sim.ValidateAndInitializePlayers().Result();
		match.sim.LoadTutorialState(state);
		for (Simulation::Player* player : match.sim.players)
			player->PlayerReady();
	}

	TestMatch match{R"({"Charm": {"kind": "ChildObject", "uniqueId": 4}})", {.stage = Stage::Constructed}};
	GameState state = FromJsonText<GameState>(R"({
		"currentPlayerTurn": 1, "startingPlayer": 0, "currentRound": 6, "mapSaveStateData": {"mapId": 1},
		"playerOneSaveData": {
			"heroSaveStateData": {"heroDataId": "Pyralis", "modifiedVariables": {"CurrentHealth": 9}},
			"monkeySaveStateDatas": [{"monkeyDataId": "Lookout", "boardPosition": 3,
				"childrenSaveStateDatas": [{"childDataId": 4}]}],
			"graveyardSaveStateData": {"powerDataIds": ["PinPrick"]}
		},
		"playerTwoSaveData": {
			"heroSaveStateData": {"heroDataId": "Harrow"},
			"deckSaveStateData": {"cardsInDeck": [{"cardDataId": "Puffling"}]},
			"handSaveStateData": {"cardsInHand": [{"cardDataId": "PinPrick", "modifiedVariables": {"CostToPlayCard": 0}}]},
			"plimpSaveStateDatas": [{"plimpDataId": "Puffling"}]
		}
	})");
};

TEST_F(StoredBoard, IsRestoredWithoutDrawsOrMulligan)
{
	std::string heard;
	match.sim.onMatchLoadedActions.Add({}, [&] { heard += "loaded"; });
	match.sim.onMatchStartActions.Add({}, [&] { heard += "started"; });
	match.sim.onMonkeyPlacedActions.Add({}, [&](auto&) { heard += "placed"; });
	Start();

	// Restoring a monkey does not count as placing it, and a loaded match does not start anew, so
	// the other two handlers must stay silent.
	EXPECT_EQ(heard, "loaded");
	EXPECT_EQ(match.Trace(),
		"LoadHero LoadMonkey LoadHero LoadCardInPlayerHand LoadCardInOpponentHand LoadPlimp LoadMatch PlayersReady StartTurn");
	// A fresh generator with the same seed still gives the same first number, so restoring took no
	// draws.
	EXPECT_EQ(match.sim.random.Next(), Random(match.sim.seed).Next());
	EXPECT_TRUE(match.Side(1).IsPlayerTurn());
	EXPECT_EQ(match.HeroOf(0).GetInt(CurrentHealth), 9);
	EXPECT_EQ(match.FieldOf(0).FindAliveMonkeyAt(3)->children.size(), 1);
	EXPECT_EQ(match.Side(0).graveyard->GetGraveyardSize(), 1);
	EXPECT_EQ(match.Side(1).hand->cards.at(0)->GetInt(CostToPlayCard), 0);
}

TEST_F(StoredBoard, ThatNamesACardOfTheWrongKindCannotStart)
{
	state.playerOneSaveData.monkeySaveStateDatas[0].monkeyDataId = "Puffling";
	EXPECT_THROW(Start(), MatchError);
}

TEST(MatchStart, AReadyReportRepeatedDuringTheStartIsIgnored)
{
	TestMatch match(OnMap(0, Stage::MapOffered));
	int starts = 0;
	// Runs in the middle of the start. The guard lets it report just once, so a match that did
	// start again would count 2 rather than call this without end.
	match.sim.onMatchStartActions.Add({}, [&] {
		if (++starts == 1)
			match.Side(0).PlayerReady();
	});
	for (const int side : {0, 1}) {
		match.Side(side).PlayerConfirmMap(false, match.sim.activeMap->uniqueId);
		match.Side(side).PlayerReady();
	}
	EXPECT_EQ(starts, 1);
}

} // namespace
