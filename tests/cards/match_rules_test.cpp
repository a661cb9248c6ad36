// What maps, storms, bosses, match effects and consumables add to a match.

#include "cards/real_match.h"
#include "simbridge/model/premade_setups.h"
#include "simulation/objects/storm.h"

namespace {

using enum VariableId;

int IdOfChild(std::string_view name)
{
	return GameData::Shipped().store.Get<ChildObjectData>(name).uniqueId;
}

// Each game type keeps only the effects that are meant for it.
MatchOptions WithEffects(GameType type, std::string_view ours, std::string_view theirs)
{
	MatchOptions options = RealMatch::Options();
	options.gameInfo.GameType = type;
	options.setups[0].matchEffectIds = {{IdOfChild(ours)}};
	options.setups[1].matchEffectIds = {{IdOfChild(theirs)}};
	return options;
}

TEST(Maps, ChangeBothSidesAlike)
{
	for (const int side : {0, 1}) {
		MatchOptions options = RealMatch::Options();
		const auto playOn = [&](std::string_view map) {
			options.setups[0].mapId = options.setups[1].mapId = GameData::Shipped().store.Get<MapData>(map).uniqueId;
			return RealMatch(options);
		};
		EXPECT_EQ(playOn("LanternMarket").HeroOf(side).GetCurrentPlimptonium(), 3);
		EXPECT_EQ(playOn("CrookedRooftops").FieldOf(side).monkeyBlockers.size(), 1u);
	}
}

TEST(Storms, EveryRoundOfTheDefaultStormStrikesThePlayerWhoseTurnEnds)
{
	for (const auto& [round, name] : DefaultStorm()) {
		SCOPED_TRACE(name);
		RealMatch match;
		const auto& storm = match.data.store.Get<StormChildObjectData>(name);
		const auto& monkey = match.PlaceMonkey(0, "Deckhand");
		match.HeroOf(0).SetValue(EnableStorm, 1);
		match.sim.stormIds.assign(2, {storm.uniqueId});
		match.PassTurn();

		const CardData* plimp = storm.stormArtData->stormCardData;
		EXPECT_EQ(std::ranges::count(match.FieldOf(1).plimps, plimp, &Simulation::Plimp::data), storm.StartingValue(SpawnAmount));
		EXPECT_EQ(monkey.GetBool(IsStunned), plimp == nullptr);
		EXPECT_TRUE(match.HeroOf(0).children.empty());
	}
}

TEST(Storms, ACustomEntrySendsItsOwnPlimps)
{
	RealMatch match;
	match.HeroOf(0).SetValue(EnableStorm, 1);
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
	auto& cannon = match.PlaceMonkey(0, "Deckhand", 0, {{BasicDamage, 999}, {CurrentAmmo, 2}});

	ASSERT_TRUE(match.Attack(cannon, boss));
	EXPECT_EQ(HealthOf(boss), health);
	EXPECT_EQ(boss.GetInt(CurrentArmor), 1);
	EXPECT_EQ(match.Events<BossPhaseChangeEvent>().at(1).phaseEffectIds, std::vector{IdOfChild("HardenedShell")});

	match.Attack(cannon, boss);
	EXPECT_TRUE(match.sim.matchEnded);
	EXPECT_EQ(match.HeroOf(0).GetInt(PlayerScore), 2 * health);
}

TEST(Bosses, TheAIPlaysBothSidesOfABattleToItsEnd)
{
	const AllData& all = GameData::Shipped().All();
	for (const StarterDeckData& deck : all.deckData.defaultDecks) {
		MatchOptions options = WithEffects(GameType::BossBattle, "BossScore", "HardenedShell");
		options.setups[0].deck = MakeCopy(deck);
		options.setups[1].deck = MakeCopy(all.bossBattleData.possibleBosses.at(0).deck);
		options.setups[0].isAIControlled = options.setups[1].isAIControlled = true;
		options.heroVariables.clear();
		TestMatch match("{}", options, GameData::Shipped());
		PlayOutWithAI(match);
		EXPECT_TRUE(match.sim.matchEnded);
		EXPECT_GT(match.HeroOf(0).GetInt(PlayerScore), 0) << deck.deckName;
	}
}

TEST(MatchEffects, PaydayBringsGoldAndABountyCanBeClaimed)
{
	RealMatch match(WithEffects(GameType::DailyChallenge, "BountyOnPlimps", "Payday"));
	EXPECT_EQ(match.HeroOf(1).GetInt(CurrentTurnGold), 2);

	for (int popped = 0; popped < 8; ++popped) {
		match.Side(0).PlayerProgressTurn();
		ASSERT_FALSE(match.sim.matchEnded);
		match.Use(match.GiveConsumable(0, "PocketFirework"), &match.PlaceDummy(1, 6, 1));
	}
	match.Side(0).PlayerProgressTurn();
	EXPECT_TRUE(match.Side(0).HasWon());
}

} // namespace
