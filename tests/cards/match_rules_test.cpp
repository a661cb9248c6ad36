// What maps, storms, bosses, match effects and consumables add to a match.

#include "cards/real_match.h"
#include "data/card_id.h"
#include "simbridge/model/premade_setups.h"
#include "simulation/match/storm.h"

namespace {

using enum VariableId;

// Ids are looked up by record name, so the tests hold no numbers that would have to follow the
// shipped records.
int IdOfChild(std::string_view name)
{
	return GameData::Shipped().store.Get<ChildObjectData>(name).uniqueId;
}

// Each game type keeps only the effects that are meant for it.
MatchOptions WithEffects(GameType type, std::string_view ours, std::string_view theirs)
{
	// Starting from RealMatch::Options keeps card draws and storms out, so that they don't blur
	// what the two effects do.
	MatchOptions options = RealMatch::Options();
	options.gameInfo.GameType = type;
	options.setups[0].matchEffectIds = {{IdOfChild(ours)}};
	options.setups[1].matchEffectIds = {{IdOfChild(theirs)}};
	return options;
}

MatchOptions OnMap(std::string_view name)
{
	MatchOptions options = RealMatch::Options();
	// Both setups name the same map, so it doesn't matter which side's setup the match reads.
	options.setups[0].mapId = options.setups[1].mapId = GameData::Shipped().store.Get<MapData>(name).uniqueId;
	return options;
}

TEST(Maps, ChangeBothSidesAlike)
{
	for (const int side : {0, 1}) {
		MatchOptions options = RealMatch::Options();
		// Each call overwrites both map ids in the shared options and builds a fresh match from a
		// copy of them, so the second map isn't played on a board left by the first.
		const auto playOn = [&](std::string_view map) {
			options.setups[0].mapId = options.setups[1].mapId = GameData::Shipped().store.Get<MapData>(map).uniqueId;
			return RealMatch(options);
		};
		// The temporary match lives until the end of this statement. Its hero can be read here,
		// but a reference kept for a later line would dangle.
		EXPECT_EQ(playOn("LanternMarket").HeroOf(side).GetCurrentPlimptonium(), 3);
		EXPECT_EQ(playOn("CrookedRooftops").FieldOf(side).monkeyBlockers.size(), 1u);
	}
}

// Each side gets two Plimps of 1 health, and only the one placed first carries MustPop. Popping it
// must hand the mark to the next one.
TEST(Maps, TheBeaconLightsTheFrontPlimpOfEachSideInTurn)
{
	RealMatch match(OnMap("BeaconRock"));
	for (const int side : {0, 1}) {
		auto& front = match.PlaceDummy(side, 1, 3);
		auto& next = match.PlaceDummy(side, 1, 3);
		EXPECT_TRUE(front.GetBool(MustPop) && !next.GetBool(MustPop));

		auto& monkey = match.PlaceMonkey(1 - side, "Deckhand");
		// The monkey belongs to the other side and can attack only in that side's turn. With side
		// 0 the match is still in side 0's turn, so one pass is needed, and the same holds for
		// side 1 in the second round of the loop.
		match.PassTurns(match.sim.playerTurn == side ? 1 : 0);
		// The refused attack has to come before the allowed one. Once the front Plimp is popped,
		// the next one is a lawful target and the refusal could no longer be seen.
		EXPECT_FALSE(match.Attack(monkey, next));
		EXPECT_TRUE(match.Attack(monkey, front));
		EXPECT_TRUE(next.GetBool(MustPop));
	}
}

TEST(Maps, TheBeaconStaysOnAPlimpThatTurnsIntoAnother)
{
	RealMatch match(OnMap("BeaconRock"));
	match.PassTurn();
	// RealMatch gives its gold to side 0 alone, so side 1 needs some before it can play a card.
	match.HeroOf(1).SetValue(CurrentGold, RealMatch::kGold);
	ASSERT_TRUE(match.Play(match.GiveCard(1, "Mirageling", {{CurrentDelay, 1}})));
	// This reference is used again after the attack. The Plimp is expected to stay the same object
	// and only swap its data, and the mark must survive that swap.
	Simulation::Plimp& plimp = *match.FieldOf(1).plimps.front();
	Simulation::Monkey& monkey = match.PlaceMonkey(0, "Deckhand");
	match.PassTurn();
	EXPECT_TRUE(match.Attack(monkey, plimp));
	EXPECT_EQ(plimp.data->DataId, CardId::Puffling);
	EXPECT_TRUE(plimp.GetBool(MustPop));
}

TEST(Maps, TheFountainReturnsOneOfTheGoldThatWasLeft)
{
	RealMatch match(OnMap("WishingFountain"));
	match.HeroOf(0).SetValue(CurrentGold, 5);
	match.PassTurn();
	match.HeroOf(1).SetValue(CurrentGold, 0);
	// The first pass begins side 0's turn, which had 5 gold left and gets 1 on top of its turn
	// gold. The second begins side 1's turn, which had 0 left and gets nothing extra.
	for (const int extra : {1, 0}) {
		match.PassTurn();
		const Hero& hero = match.HeroOf(match.sim.playerTurn);
		EXPECT_EQ(hero.GetInt(CurrentGold), hero.GetInt(CurrentTurnGold) + extra);
	}
}

TEST(Maps, TheFountainAndABarrelReturnNoMoreThanWasLeft)
{
	RealMatch match(OnMap("WishingFountain"));
	ASSERT_TRUE(match.PlayNew("RainBarrel"));
	// The gold is set after the barrel is played, since paying for the card would change it. With
	// 2 left, the fountain and the barrel together may add 2 and no more.
	match.HeroOf(0).SetValue(CurrentGold, 2);
	match.PassTurns(2);
	EXPECT_EQ(match.HeroOf(0).GetInt(CurrentGold), match.HeroOf(0).GetInt(CurrentTurnGold) + 2);
}

TEST(Maps, AZephyrlingTakesNoChimneyForAGap)
{
	RealMatch match(OnMap("CrookedRooftops"));
	const int health = HealthOf(match.HeroOf(1));
	ASSERT_TRUE(match.PlayNew("Zephyrling"));
	const auto& plimp = *match.FieldOf(0).plimps.front();
	// The expected damage is worked out before the turn passes, while the Plimp is still on the
	// field. It is the Plimp's health plus HealthAmount for each empty monkey slot. This map puts
	// one blocker on each side, so one slot less than kMonkeySlots counts as a gap.
	const int hit = HealthOf(plimp) + (PlayField::kMonkeySlots - 1) * plimp.GetInt(HealthAmount);
	match.PassTurn();
	EXPECT_EQ(HealthOf(match.HeroOf(1)), health - hit);
}

// Side 0 has nothing to draw in either case. With the storm enabled the match must go on, and
// without it the empty deck must end the match.
TEST(Decks, NobodyLosesByWaitingForACardUnlessNoStormWouldEndTheMatch)
{
	for (const bool storm : {true, false}) {
		RealMatch match;
		match.Side(0).hand->cards.clear();
		match.Side(0).deck->cards.clear();
		// CurrentDeckCount is set by hand to agree with the deck that was just emptied, and
		// TurnDrawCount undoes the 0 from the options so that the hero tries to draw at all.
		SetVariables(match.HeroOf(0), {{CurrentDeckCount, 0}, {TurnDrawCount, 1}, {EnableStorm, storm}});

		// As the enemy's Plimps attack, the guard pops one that sneezes at another, which brings a card.
		match.PlaceMonkey(0, "NightWatch");
		match.PlacePlimp(1, "Sneezle", {{CurrentDelay, 0}});
		match.PlacePlimp(0, "Dampsquib", {{CurrentHealth, 1}});
		// Six passes bring the turn back to side 0 three times, as long as the match goes on.
		match.PassTurns(6);
		EXPECT_EQ(match.sim.matchEnded, !storm);
		EXPECT_EQ(match.Side(0).hand->cards.size(), storm ? 3 : 0);
	}
}

// The Plimp with delay 0 attacks as side 0's turn ends and fells the hero, who has 1 health,
// before side 1 can draw. The storm is enabled because an empty deck alone would otherwise end the
// match, and the test would prove nothing about the attack.
TEST(Decks, NobodyFindsAPennyWhoHasJustBeenFelled)
{
	RealMatch match;
	match.Side(1).deck->cards.clear();
	SetVariables(match.HeroOf(1), {{CurrentDeckCount, 0}, {TurnDrawCount, 1}, {EnableStorm, 1}, {CurrentHealth, 1}});
	match.PlaceDummy(0, 5, 0);
	match.PassTurn();
	EXPECT_TRUE(match.sim.matchEnded);
	EXPECT_TRUE(match.Side(1).deck->cards.empty());
}

// Every storm of the default list is tried in a match of its own, placed in the first round
// whatever its usual round is.
TEST(Storms, EveryRoundOfTheDefaultStormStrikesThePlayerWhoseTurnEnds)
{
	for (const auto& [round, name] : DefaultStorm()) {
		SCOPED_TRACE(name);
		RealMatch match;
		const auto& storm = match.data.store.Get<StormChildObjectData>(name);
		const auto& monkey = match.PlaceMonkey(0, "Deckhand");
		const int health = HealthOf(match.HeroOf(0));
		match.HeroOf(0).SetValue(EnableStorm, 1);
		// Two rounds are filled with the same single storm, in place of whatever the match had
		// planned.
		match.sim.stormIds.assign(2, {storm.uniqueId});
		match.PassTurn();

		// This is null for a storm that sends no Plimps. The count below is then 0 and must equal
		// the record's SpawnAmount, and such a storm is expected to stun the monkey instead.
		const CardData* plimp = storm.stormArtData->stormCardData;
		EXPECT_EQ(std::ranges::count(match.FieldOf(1).plimps, plimp, &Simulation::Plimp::data), storm.StartingValue(SpawnAmount));
		EXPECT_EQ(health - HealthOf(match.HeroOf(0)), storm.StartingValue(DamageAmount));
		EXPECT_EQ(monkey.GetBool(IsStunned), !plimp);
		// The storm works through a child object of the hero, which must be gone once it has
		// struck.
		EXPECT_TRUE(match.HeroOf(0).children.empty());

		// They are as the forecast says.
		for (const Simulation::Plimp* sent : match.FieldOf(1).plimps) {
			// The storm's record also holds variables that mean nothing to a Plimp. Only those
			// that the Plimp's card has too are compared, and there the value from the storm must
			// win. The card pointer isn't null here, as the loop runs only over Plimps that were
			// sent.
			for (const auto& [variable, value] : storm.AllVariables())
				EXPECT_TRUE(!plimp->AllVariables().contains(variable) || sent->GetInt(variable) == value) << ToString(variable);
		}
	}
}

using BothSides = std::pair<bool, bool>;

// The first value stands for side 0 and the second for side 1, in the same order as AreInDanger
// and MeetTheStorm, so that the three can be compared directly.
BothSides DrawTheStorm(const HeadlessMatch& match)
{
	const int64_t badge = GameData::Shipped().store.Get<InfoObjectData>("DrawsTheStorm").uniqueId;
	return {match.HeroOf(0).HasInfo(badge), match.HeroOf(1).HasInfo(badge)};
}

// In a round in which late storms are foretold, and with gold for any card.
struct LateMatch : RealMatch {
	LateMatch()
	{
		// The options turn the storm off, so it is enabled again here. The high health keeps
		// attacks over many turns from ending the match early.
		for (const int side : {0, 1})
			SetVariables(HeroOf(side), {{EnableStorm, 1}, {CurrentHealth, 999}});
		sim.stormIds.clear();
		sim.currentRound = 20;
		// Two passes let a turn of each side begin under the new settings and bring the turn back
		// to side 0.
		PassTurns(2);
	}

	// Passes the turn first if the other side is playing, so a test can list its plays in any
	// order. Turns that pass this way have their usual effects on the board.
	void PlayFor(int side, std::string_view card, const SimulationObject* target = nullptr)
	{
		if (sim.playerTurn != side)
			PassTurn();
		// The gold is refilled before each play, so the cost of earlier cards doesn't matter.
		HeroOf(side).SetValue(CurrentGold, kGold);
		EXPECT_TRUE(PlayNew(card, target)) << card;
	}

	// Ends one turn of each side and reports whom the late storm struck. What counts is Cyclonius,
	// not the storm named in the list.
	BothSides MeetTheStorm()
	{
		sim.stormIds = BuildStormIds({{1, "CreateVorrak"}});
		PassTurns(2);
		// A storm against one side puts its Plimps on the field of the other, so side 0 was met if
		// Cyclonius stands on field 1.
		const auto isMet = [&](int side) {
			return std::ranges::count(FieldOf(1 - side).plimps, "Cyclonius", &VariableObject::dataName) > 0;
		};
		return {isMet(0), isMet(1)};
	}
};

// "They come only for the hero who has played fewer Plimps. On a draw, whoever played the last one is safe."
BothSides AreInDanger(std::string_view players)
{
	// The string holds one digit per Plimp played, in order. For "0" only side 1 is in danger. For
	// "01" the counts are equal and side 1 played last, so only side 0 is. For an empty string
	// nobody played last, and both are.
	const auto first = std::ranges::count(players, '0');
	const auto second = std::ranges::count(players, '1');
	return {first < second || (first == second && !players.ends_with('0')),
		second < first || (first == second && !players.ends_with('1'))};
}

// Counts how many Plimps the side would have to play in a row to be out of danger. For "11" and
// side 0, "110" is still 1 against 2, but "1100" is a draw that side 0 played last, so the answer
// is 2. The string is taken by value because the loop extends it.
int PlimpsUntilTheyTurn(std::string players, int side)
{
	int count = 0;
	for (; side == 0 ? AreInDanger(players).first : AreInDanger(players).second; ++count)
		players += static_cast<char>('0' + side);
	return count;
}

// Tries all 256 orders in which two sides can play eight Plimps. After each play, the badges and
// TargetCount must agree with the rule as written in AreInDanger, and at the end the storm itself
// must as well.
TEST(Storms, LateOnesKeepTheirWordInEveryOrderOfPlimps)
{
	constexpr int kPlimps = 8;
	for (int order = 0; order < 1 << kPlimps; ++order) {
		LateMatch match;
		std::string players;
		const auto expectTruth = [&] {
			EXPECT_EQ(DrawTheStorm(match), AreInDanger(players)) << players;
			// TargetCount falls below zero for a side that is ahead, so it is cut off at 0 before
			// it is compared with the number of Plimps still needed.
			for (const int side : {0, 1})
				EXPECT_EQ(std::max(0, match.HeroOf(side).GetInt(TargetCount)), PlimpsUntilTheyTurn(players, side))
					<< players << side;
		};
		expectTruth();
		for (int played = 0; played < kPlimps; ++played) {
			// Bit number "played" of the order picks the side. Order 5 is 101 in binary, so side 1
			// plays first, then side 0, then side 1, and side 0 plays the other five.
			const int side = order >> played & 1;
			match.PlayFor(side, "PinkPlimp");
			players += static_cast<char>('0' + side);
			expectTruth();
		}
		EXPECT_EQ(match.MeetTheStorm(), AreInDanger(players)) << players;
	}
	// The loop meets the storm only after eight plays, so the case without any Plimp is checked on
	// its own. Both sides must be struck.
	EXPECT_EQ(LateMatch().MeetTheStorm(), AreInDanger(""));
}

TEST(Storms, LateOnesSayOnTheirPlimpsThatNothingHastensThem)
{
	const int64_t box = GameData::Shipped().store.Get<InfoObjectData>("LeavesATurn").uniqueId;
	LateMatch match;
	// Side 1 is ahead by this play, so the storm strikes side 0 and its Plimp lands beside the
	// Puffling, which must not have the box.
	match.PlayFor(1, "Puffling");
	match.MeetTheStorm();
	for (const Simulation::Plimp* plimp : match.FieldOf(1).plimps)
		EXPECT_EQ(plimp->HasInfo(box), plimp->dataName == "Cyclonius") << plimp->dataName;
	// Without this check the loop would also pass if no Cyclonius had come.
	EXPECT_EQ(match.FieldOf(1).plimps.back()->dataName, "Cyclonius");
}

TEST(Storms, LateOnesKeepTheirMannersInOtherHands)
{
	const int64_t box = GameData::Shipped().store.Get<InfoObjectData>("LeavesATurn").uniqueId;
	RealMatch match(RealMatch::Options(HeroId::Pyralis));
	// Switcheroo brings the enemy's Plimp over to side 0. A DelayReduction of 0 is what marks it
	// as one that can't be hastened, and that must hold under its new owner.
	match.PlayNew("Switcheroo", &match.PlaceDummy(1, 4, 1, {{DelayReduction, 0}}));
	EXPECT_TRUE(match.FieldOf(0).plimps.back()->HasInfo(box));

	match.PlayNew("Cyclonius");
	// The hero gets exactly what the ability costs, so a refusal below can't come from a lack of
	// Plimptonium.
	match.Side(0).SetPlayerPlimptonium(match.HeroOf(0).GetAbilityCost(2));
	for (const Simulation::Plimp* plimp : match.FieldOf(0).plimps)
		EXPECT_FALSE(match.UseAbility(match.HeroOf(0), 2, plimp)) << plimp->dataName;
}

// Side 0 has played one Plimp and side 1 two, so side 0 needs one more. None of these cards may
// change that, whatever they do to Plimps on the field, in the hand or in the graveyard.
TEST(Storms, OnlyWhatWasPlayedTurnsLateOnes)
{
	for (const char* card : {"PaperMoon", "GatheringClouds", "SecondShower", "SkyFisher", "Deckhand"}) {
		LateMatch match;
		match.PlayFor(0, "Puffling");
		match.PlayFor(1, "Puffling");
		match.PlayFor(1, "Puffling");
		// One Plimp in a graveyard and one in a hand would upset the numbers if anything but
		// played Plimps were counted.
		match.Side(0).graveyard->AddPlimp(*match.FieldOf(1).plimps.front());
		match.GiveCard(1, "Puffling");
		// The string_view compares the letters of the name, where comparing the bare pointers
		// would compare addresses.
		match.PlayFor(0, card, std::string_view(card) == "PaperMoon" ? match.FieldOf(1).plimps.front() : nullptr);
		EXPECT_EQ(match.HeroOf(0).GetInt(TargetCount), 1) << card;
		EXPECT_EQ(DrawTheStorm(match), BothSides(true, false)) << card;
	}
}

TEST(Storms, NothingTakesTheTurnToAnswerThatLateOnesLeave)
{
	for (const bool isLate : {false, true}) {
		// The flag is turned around: a late Plimp gets DelayReduction 0, an ordinary one 1.
		const VariableMap variables = {{DelayReduction, !isLate}};
		for (const auto& [hero, ability] : {std::pair(HeroId::Pyralis, 2), {HeroId::Nocturna, 3}}) {
			RealMatch match(RealMatch::Options(hero));
			match.Side(0).SetPlayerPlimptonium(match.HeroOf(0).GetAbilityCost(ability));
			const Simulation::Plimp& plimp = match.PlaceDummy(0, 70, 1, variables);
			const bool picks = match.HeroOf(0).DoesHeroAbilityRequiresTarget(ability);
			// The ability must work on the ordinary Plimp and bring its delay from 1 to 0. On the
			// late one it must be refused and leave the delay at 1.
			EXPECT_EQ(match.UseAbility(match.HeroOf(0), ability, picks ? &plimp : nullptr), !isLate) << ToString(hero);
			EXPECT_EQ(plimp.GetInt(CurrentDelay), isLate) << ToString(hero);
		}

		RealMatch match;
		match.PlacePlimp(0, "Downdraught");
		match.GiveChild(match.HeroOf(1), "ThinAir");
		// Here nobody picks a target. One source of haste sits on each side, and both act as soon
		// as a Plimp is placed, so the ordinary Plimp shows 0 at once and the late one keeps 1.
		for (const int side : {0, 1})
			EXPECT_EQ(match.PlaceDummy(side, 70, 1, variables).GetInt(CurrentDelay), isLate) << side;
	}
}

TEST(Storms, ABadgeForetellsForWhomTheyWillCome)
{
	for (const bool isBossBattle : {false, true}) {
		RealMatch match(isBossBattle ? WithEffects(GameType::BossBattle, "BossScore", "HardenedShell") : RealMatch::Options());
		for (const int side : {0, 1})
			match.HeroOf(side).SetValue(EnableStorm, 1);
		match.sim.stormIds.clear();
		match.sim.currentRound = 12;
		ASSERT_TRUE(match.PlayNew("Puffling"));
		match.PassTurn();
		// Side 0 has played the only Plimp, so side 1 is in danger already, but the badge must not
		// appear before both sides have ended their turn.
		EXPECT_EQ(DrawTheStorm(match), BothSides(false, false));
		match.PassTurn();
		EXPECT_EQ(DrawTheStorm(match), BothSides(false, !isBossBattle));

		match.PassTurn();
		match.HeroOf(1).SetValue(CurrentGold, RealMatch::kGold);
		ASSERT_TRUE(match.PlayNew("Puffling"));
		// The counts are now equal and side 1 played last, so the badge moves to side 0. In a boss
		// battle it appears on neither side at any time.
		EXPECT_EQ(DrawTheStorm(match), BothSides(!isBossBattle, false));
	}
}

TEST(Storms, AStoredBoardKnowsForWhomTheyWillCome)
{
	// The Constructed stage leaves the match unstarted, so the stored state can be loaded before
	// the players report ready.
	TestMatch match("{}", {.stage = MatchOptions::Stage::Constructed}, GameData::Shipped());
	match.sim.ValidateAndInitializePlayers().Result();
	match.sim.LoadTutorialState(FromJsonText<GameState>(R"({
		"currentPlayerTurn": 0, "startingPlayer": 0, "currentRound": 14, "mapSaveStateData": {"mapId": 1},
		"playerOneSaveData": {"heroSaveStateData": {"heroDataId": "Harrow", "modifiedVariables": {"TargetCount": -3}}},
		"playerTwoSaveData": {"heroSaveStateData": {"heroDataId": "Harrow", "modifiedVariables": {"TargetCount": 3}}}
	})"));
	for (Simulation::Player* player : match.sim.players)
		player->PlayerReady();
	// The stored board lists no Plimps that were played. The badge can only come from the stored
	// TargetCount, where 3 means that side 1 is still three short.
	EXPECT_EQ(DrawTheStorm(match), BothSides(false, true));
}

TEST(Storms, PassByWhereTheirPlimpsHaveNoRoom)
{
	for (const auto& [name, strikes] : {std::pair("CreateGargant", 0), {"CreateVorrak", 0}, {"CreateFourDoubleClayPlimps", 1}}) {
		RealMatch match;
		match.HeroOf(0).SetValue(EnableStorm, 1);
		// The storm strikes side 0 and would send its Plimps to side 1, whose field is closed by a
		// limit of 0.
		match.HeroOf(1).SetValue(PlimpLimit, 0);
		match.sim.stormIds = BuildStormIds({{1, name}});
		match.PassTurn();
		EXPECT_EQ(match.Count<StormIncreasesStartEvent>(), strikes) << name;
	}
}

TEST(Storms, ACustomEntrySendsItsOwnPlimps)
{
	RealMatch match;
	match.HeroOf(0).SetValue(EnableStorm, 1);
	// The entry names the kind of storm, the Plimp to send and how many of them, parted by colons.
	match.sim.stormIds = BuildStormIds({{1, "CreateCustomPlimp:Fogling:3"}});
	match.PassTurn();
	EXPECT_EQ(std::ranges::count(match.FieldOf(1).plimps, "Fogling", &VariableObject::dataName), 3);
}

TEST(Bosses, AreShotAtAndFallOncePerPhase)
{
	const AllData& all = GameData::Shipped().All();
	MatchOptions options = WithEffects(GameType::BossBattle, "BossScore", "HardenedShell");
	options.setups[0].deck = MakeCopy(all.startingData.harrowStarterDeck);
	options.setups[1].deck = MakeCopy(all.bossBattleData.possibleBosses.at(0).deck);
	RealMatch match(options);
	const Hero& boss = match.HeroOf(1);
	const int health = HealthOf(boss);
	// The damage is far above the boss's health and there is ammo for two shots, one for each
	// phase.
	auto& cannon = match.PlaceMonkey(0, "Deckhand", 0, {{BasicDamage, 999}, {CurrentAmmo, 2}});

	ASSERT_TRUE(match.Attack(cannon, boss));
	// What the first shot had to spare is lost. The second phase begins with half the health,
	// whatever the damage was.
	EXPECT_EQ(HealthOf(boss), health / 2);
	EXPECT_EQ(boss.GetInt(CurrentArmor), 1);
	EXPECT_EQ(match.Events<BossPhaseChangeEvent>().at(1).phaseEffectIds, std::vector{IdOfChild("HardenedShell")});

	match.Attack(cannon, boss);
	EXPECT_TRUE(match.sim.matchEnded);
	// The score counts the health taken and not the 999 of each shot. A boss with 100 health would
	// give 100 for the first phase and 50 for the second.
	EXPECT_EQ(match.HeroOf(0).GetInt(PlayerScore), health + health / 2);
}

TEST(Bosses, APhaseEffectWorksAsItsPhaseBegins)
{
	const std::tuple<const char*, VariableId, int> cases[] = {{"HealToFull", CurrentHealth, 50},
		{"GatheringGale", CurrentPlimptonium, 10}, {"FoulTemper", PlimpCount, 2}, {"Tantrum", PlimpCount, 2}};
	for (const auto& [effect, variable, expected] : cases) {
		// Felling the boss once begins phase 2. An effect meant for phase 2 must have worked by
		// then, and the same effect meant for phase 3 must not.
		for (const int phase : {2, 3}) {
			RealMatch match(RealMatch::Options(HeroId::DreadPlimpArmouredCore));
			match.GiveChild(match.HeroOf(0), effect, {{TargetBossPhase, phase}});
			match.Side(0).SetPlayerHealth(0);
			match.sim.RunChecks();
			EXPECT_EQ(match.HeroOf(0).GetInt(variable) == expected, phase == 2) << effect;
		}
	}
}

TEST(Bosses, TheArmouredOneBecomesAWreckerWithWhatItHad)
{
	RealMatch match(RealMatch::Options(HeroId::DreadPlimpArmouredCore));
	Hero& boss = match.HeroOf(0);
	// The values are set on the boss before it falls and must still be there afterwards. The deck
	// and hand counts keep their present values, since they have to agree with the real piles.
	const VariableMap kept = {{MaxHealth, 70}, {CurrentTurnGold, 3}, {MaxTurnGold, 3}, {CurrentPlimptonium, 7}, {MaxBossPhase, 2},
		{CurrentDeckCount, boss.GetInt(CurrentDeckCount)}, {CurrentHandCount, boss.GetInt(CurrentHandCount)},
		{CurrentMonkeyGraveyardCount, 1}, {CurrentPlimpGraveyardCount, 2}, {CurrentPowersGraveyardCount, 3}, {TargetCount, -4},
		{EnableStorm, 0}};
	for (const auto& [variable, value] : kept)
		boss.SetValue(variable, value);
	match.sim.currentRound = 20;
	match.Side(0).SetPlayerHealth(0);
	match.sim.RunChecks();

	EXPECT_EQ(boss.data->heroId, HeroId::DreadPlimpBoardDestruction);
	// Half of the MaxHealth of 70 that was carried over.
	EXPECT_EQ(HealthOf(boss), 35);
	for (const auto& [variable, value] : kept)
		EXPECT_EQ(boss.GetInt(variable), value) << ToString(variable);
	EXPECT_EQ(DrawTheStorm(match), BothSides(false, false));
	EXPECT_TRUE(boss.children.empty() && !match.sim.matchEnded);

	// MaxBossPhase is 2, so the second fall is the last one and must end the match.
	match.Side(0).SetPlayerHealth(0);
	match.sim.RunChecks();
	EXPECT_TRUE(match.sim.matchEnded);
}

TEST(Bosses, TheHailCaptainsPlimpsStandShieldToShield)
{
	RealMatch match(RealMatch::Options(HeroId::RomanLegionaryPlimp));
	EXPECT_EQ(match.PlaceDummy(0, 5, 3).GetInt(CurrentArmor), 1);
	// The armour is added to what the Plimp has, so 1 becomes 2 and isn't merely set to 1.
	EXPECT_EQ(match.PlaceDummy(0, 5, 3, {{CurrentArmor, 1}}).GetInt(CurrentArmor), 2);
	EXPECT_EQ(match.PlaceDummy(1, 5, 3).GetInt(CurrentArmor), 0);
}

TEST(Bosses, AreUnaffectedByWhatIsMeantForPlimps)
{
	RealMatch match(RealMatch::Options(HeroId::DreadPlimpArmouredCore));
	Hero& boss = match.HeroOf(0);
	boss.SetValue(CurrentArmor, 1);
	match.PassTurn();
	for (const char* monkey : {"Lamplighter", "BellRinger", "Kettlesmith"})
		EXPECT_TRUE(match.Attack(match.PlaceMonkey(1, monkey), boss));
	EXPECT_FALSE(boss.GetBool(IsOnFire) || boss.GetBool(IsStunned));
	EXPECT_EQ(boss.GetInt(CurrentArmor), 1);
	// No Plimp is on the field, so an empty list shows that the card doesn't accept the boss in
	// place of one.
	EXPECT_TRUE(match.GiveCard(1, "PinPrick").GetPlayTargets().empty());
}

TEST(Bosses, TheAIPlaysBothSidesOfABattleToItsEnd)
{
	const AllData& all = GameData::Shipped().All();
	size_t battles = 0;
	for (const auto& [bossId, deck] : all.bossBattleData.possibleBosses) {
		MatchOptions options = WithEffects(GameType::BossBattle, "BossScore", "HardenedShell");
		// The counter walks through the default decks and starts over when there are more bosses
		// than decks.
		options.setups[0].deck = MakeCopy(all.deckData.defaultDecks[battles++ % all.deckData.defaultDecks.size()]);
		options.setups[1].deck = MakeCopy(deck);
		options.setups[0].isAIControlled = options.setups[1].isAIControlled = true;
		// Without the overrides from the options, hands, draws and storms follow the normal rules.
		// With them, the AI would have no cards to play.
		options.heroVariables.clear();
		TestMatch match("{}", options, GameData::Shipped());
		PlayOutWithAI(match);
		EXPECT_TRUE(match.sim.matchEnded);
		EXPECT_GT(match.HeroOf(0).GetInt(PlayerScore), 0) << deck.deckName;
	}
}

TEST(MatchEffects, ChangeOnlyTheirOwnSide)
{
	RealMatch match(WithEffects(GameType::DailyChallenge, "WellOiled", "ThickAir"));
	for (const int side : {0, 1}) {
		const auto& monkey = match.PlaceMonkey(side, "Deckhand");
		EXPECT_EQ(monkey.GetInt(BasicDamage) - monkey.GetBaseValue(BasicDamage), side == 0 ? 1 : 0);
		EXPECT_EQ(HealthOf(match.PlaceDummy(side, 5, 3)), side == 1 ? 6 : 5);
	}

	RealMatch early(WithEffects(GameType::DailyChallenge, "EarlyPost", "Payday"));
	early.PassTurns(2);
	// The options set both the starting hand and the draw to 0, so both cards are owed to the
	// effect.
	EXPECT_EQ(early.Side(0).hand->cards.size(), 2u);
}

TEST(MatchEffects, PaydayBringsGoldAndABountyCanBeClaimed)
{
	RealMatch match(WithEffects(GameType::DailyChallenge, "BountyOnPlimps", "Payday"));
	EXPECT_EQ(match.HeroOf(1).GetInt(CurrentTurnGold), 2);

	// The win is looked for as a turn progresses. After seven Plimps the match must still be
	// running, and only the call after the eighth may find the bounty earned.
	for (int popped = 0; popped < 8; ++popped) {
		match.Side(0).PlayerProgressTurn();
		ASSERT_FALSE(match.sim.matchEnded);
		match.Use(match.GiveConsumable(0, "PocketFirework"), &match.PlaceDummy(1, 6, 1));
	}
	match.Side(0).PlayerProgressTurn();
	EXPECT_TRUE(match.Side(0).HasWon());
}

TEST(MatchEffects, WhatARootHasPoppedDoesNothingMore)
{
	RealMatch match;
	match.GiveChild(match.HeroOf(0), "GrowingRoots");
	for (int position = 0; position < PlayField::kPlimpPositions; ++position)
		match.PlacePlimp(0, "Soakling");
	match.sim.currentRound = 2;
	match.PassTurns(2);

	ObjectId popped = ObjectId::Default;
	// Walks through the events in order and remembers the latest Plimp or other object that died.
	// No later change of a variable may name it.
	for (const SimEventPtr& event : match.events) {
		if (const auto* death = event->As<DiedEvent>())
			popped = death->id;
		else if (const auto* change = event->As<TargetVariableChangedEvent>())
			EXPECT_NE(change->id, popped) << ToString(change->variable);
	}
	// If nothing had died, the loop would have had nothing to check.
	EXPECT_NE(popped, ObjectId::Default);
}

} // namespace
