// The rules that all heroes and cards share, and the keywords.

#include "cards/real_match.h"
#include "data/card_id.h"

namespace {

using enum VariableId;
using Simulation::Monkey;
using Simulation::Plimp;

int GoldOf(const Hero& hero)
{
	return hero.GetInt(CurrentGold);
}

TEST(BaseRules, TurnsBringCardsAndGoldAndTheSecondPlayerGetsAmends)
{
	// The storm is switched off so that it has no part in the twelve rounds played here.
	TestMatch match("{}", {.heroVariables = {{EnableStorm, 0}}}, GameData::Shipped());
	EXPECT_EQ(match.Side(0).hand->cards.size(), 5u);
	EXPECT_EQ(match.Side(1).hand->cards.size(), 4u);

	match.PassTurn();
	// Six are the 4 cards dealt, the draw of the first turn and the LuckyPenny that comes last.
	ASSERT_EQ(match.Side(1).hand->cards.size(), 6u);
	EXPECT_EQ(match.Side(1).hand->cards.back()->data->DataId, CardId::LuckyPenny);

	for (int round = 2; round <= 12; ++round) {
		match.PassTurn();
		// Gold follows the round and stops growing at 10.
		EXPECT_EQ(GoldOf(match.HeroOf(0)), std::min(round, 10));
		match.PassTurn();
		// Nothing is played, so the hand grows by one a round, from 7 in round two, until it is
		// full at 8.
		EXPECT_EQ(std::ssize(match.Side(1).hand->cards), std::min(round + 5, 8));
	}
}

TEST(BaseRules, PlimpsCostGoldNeedRoomAndEarnPlimptonium)
{
	RealMatch match;
	const Hero& hero = match.HeroOf(0);
	EXPECT_TRUE(match.Play(match.GiveCard(0, "SwarmRedPlimp", {{CostToPlayCard, 7}})));
	EXPECT_EQ(GoldOf(hero), RealMatch::kGold - 7);
	EXPECT_EQ(hero.GetCurrentPlimptonium(), 7);
	EXPECT_EQ(match.HeroOf(1).GetCurrentPlimptonium(), 0);

	// The refused card costs one gold more than is left and the next one exactly what is left,
	// which pins the limit from both sides.
	EXPECT_FALSE(match.Play(match.GiveCard(0, "Puffling", {{CostToPlayCard, GoldOf(hero) + 1}})));
	EXPECT_TRUE(match.Play(match.GiveCard(0, "Puffling", {{CostToPlayCard, GoldOf(hero)}})));
	// The 7 from before and the rest of the gold add up to more than the hero can hold, so the
	// amount stops at the cap.
	EXPECT_EQ(hero.GetCurrentPlimptonium(), hero.GetAbilityCap(3));

	while (match.FieldOf(0).HasSpaceForPlimps())
		match.PlaceDummy(0, 1, 1);
	EXPECT_FALSE(match.PlayNew("RedPlimp"));
}

TEST(BaseRules, APlimpWaitsOutItsDelayAndHitsForTheHealthItHasLeft)
{
	for (const int delay : {0, 2}) {
		RealMatch match;
		Plimp& plimp = match.PlaceDummy(0, 9, delay);
		plimp.SetValue(CurrentHealth, 6);
		// A delay of 2 takes two full rounds, four passes, in which the hero keeps its 40 health.
		// The Plimp strikes as its owner's next turn ends, for the 6 health it has left and not
		// the 9 it began with.
		match.PassTurns(2 * delay);
		EXPECT_EQ(HealthOf(match.HeroOf(1)), 40);
		match.PassTurn();
		EXPECT_EQ(HealthOf(match.HeroOf(1)), 34);
		EXPECT_FALSE(plimp.IsAlive());
	}
}

TEST(BaseRules, AMonkeyFiresSpareAmmoFirstAndReloadsAfterItsDelay)
{
	RealMatch match;
	const Plimp& plimp = match.PlaceDummy(1, 50, 8);
	Monkey& monkey = match.PlaceMonkey(0, "Deckhand", 0,
		{{BasicDamage, 3}, {CurrentAmmo, 2}, {MaxAmmo, 2}, {TempAmmo, 1}, {CurrentReloadDelay, 2}, {MaxReloadDelay, 2}});
	// Neither the enemy hero nor a Plimp of one's own side is a target. Both attempts are refused
	// before any ammo is spent, as the counts below rely on.
	EXPECT_FALSE(match.Attack(monkey, match.HeroOf(1)));
	EXPECT_FALSE(match.Attack(monkey, match.PlaceDummy(0, 1, 8)));

	EXPECT_TRUE(match.Attack(monkey, plimp));
	// The first shot took the spare one, so the regular two are still there.
	EXPECT_EQ(monkey.GetInt(CurrentAmmo), 2);
	for (const bool hasAmmo : {true, true, false})
		EXPECT_EQ(match.Attack(monkey, plimp), hasAmmo);
	// Three shots of 3 landed: 50 - 9 = 41.
	EXPECT_EQ(HealthOf(plimp), 41);

	// A reload delay of 2 means two full rounds: still empty after one, back to the maximum of 2
	// after the other.
	match.PassTurns(2);
	EXPECT_EQ(monkey.GetAmmoCount(), 0);
	match.PassTurns(2);
	EXPECT_EQ(monkey.GetAmmoCount(), 2);
}

TEST(Keywords, ShieldAndArmourSoakUpShotsUnlessTheArmourIsPierced)
{
	// Of 6 damage the shield takes 2 and the armour 3, so 1 gets through and 19 health remain. The
	// other two Monkeys pass the armour but not the shield: 6 - 2 = 4 leaves 16. The shield is
	// used up, the armour is not.
	for (const auto& [name, healthLeft] : {std::pair("Deckhand", 19), {"LensGrinder", 16}, {"LighthouseWarden", 16}}) {
		RealMatch match;
		const Plimp& plimp = match.PlaceDummy(1, 20, 1, {{CurrentArmor, 3}, {CurrentShield, 2}});
		match.Attack(match.PlaceMonkey(0, name, 0, {{BasicDamage, 6}}), plimp);
		EXPECT_EQ(HealthOf(plimp), healthLeft) << name;
		EXPECT_EQ(plimp.GetInt(CurrentArmor), 3) << name;
		EXPECT_EQ(plimp.GetInt(CurrentShield), 0) << name;
	}
}

TEST(Keywords, ArmourFromAStatusIsPiercedAndStaysAsItWas)
{
	RealMatch match;
	Plimp& plimp = match.PlaceDummy(1, 20, 1);
	match.AddStatus(plimp, R"({"kind": "IncreaseFlatValueStatus", "variableName": "CurrentArmor", "increase": 2})");
	match.Attack(match.PlaceMonkey(0, "LensGrinder", 0, {{BasicDamage, 6}}), plimp);
	// The whole 6 gets through, and ignoring the armour for that shot must not change the value
	// that the status gives.
	EXPECT_EQ(HealthOf(plimp), 14);
	EXPECT_EQ(plimp.GetInt(CurrentArmor), 2);
}

TEST(Keywords, CloudnannyNeitherSavesWhatFirePoppedNorActsOnceBurnt)
{
	for (const bool nannyBurns : {false, true}) {
		RealMatch match;
		// The health of 2 is what the fire takes in one turn. Had Cloudnanny added its 1 before
		// the burning, this Plimp would have survived.
		const Plimp& burning = match.PlaceDummy(0, 2, 3, {{IsOnFire, 1}});
		const Plimp& other = match.PlaceDummy(0, 5, 3);
		match.PlacePlimp(0, "Cloudnanny", {{CurrentHealth, 2}, {HealthAmount, 1}, {IsOnFire, nannyBurns}});
		match.PassTurn();
		EXPECT_FALSE(burning.IsAlive());
		EXPECT_EQ(HealthOf(other), nannyBurns ? 5 : 6);
	}
}

TEST(Keywords, AStunnedHeroUsesNoAbility)
{
	RealMatch match;
	const Plimp& plimp = match.PlaceDummy(1, 20, 1);
	match.Side(0).SetPlayerPlimptonium(10);
	SetVariables(match.HeroOf(0), {{IsStunned, 1}});
	// The same ability on the same target succeeds once the stun is lifted, so neither Plimptonium
	// nor target can be the reason for the refusal, and the refusal costs nothing.
	EXPECT_FALSE(match.UseAbility(match.HeroOf(0), 1, &plimp));
	match.HeroOf(0).SetValue(IsStunned, 0);
	EXPECT_TRUE(match.UseAbility(match.HeroOf(0), 1, &plimp));
}

TEST(Keywords, CamoAndMustPopNarrowWhatMonkeysAimAt)
{
	RealMatch match;
	Monkey& plain = match.PlaceMonkey(0, "Deckhand");
	Monkey& detecting = match.PlaceMonkey(0, "Lookout");
	const ObjectId hidden = match.PlacePlimp(1, "Fogling").id;
	// Camo hides a Plimp only while there is another to aim at; alone it is a valid target.
	EXPECT_EQ(plain.GetAttackTargets(), std::vector{hidden});

	const ObjectId seen = match.PlaceDummy(1, 5, 2).id;
	EXPECT_EQ(plain.GetAttackTargets(), std::vector{seen});
	EXPECT_EQ(detecting.GetAttackTargets(), (std::vector{hidden, seen}));

	const ObjectId decoy = match.PlacePlimp(1, "Doldrum").id;
	// A Plimp that must be popped rules out the others even for a Monkey that sees through camo.
	EXPECT_EQ(detecting.GetAttackTargets(), std::vector{decoy});
}

TEST(Keywords, ADefenderFiresAtAnAttackerWhateverHidesIt)
{
	RealMatch match;
	const Monkey& guard = match.PlaceMonkey(1, "UmbrellaGuard", -1, {{CurrentAmmo, 1}});
	match.PlaceMonkey(1, "Deckhand");
	match.PlacePlimp(0, "Doldrum");
	match.PlaceDummy(0, 10, 0, {{HasCamo, 1}});
	EXPECT_FALSE(guard.CanAttack());

	match.PassTurn();
	// The guard's shot shrinks the attacker before it lands: the hero loses 10 less the guard's
	// damage, which leaves 30 plus that damage.
	EXPECT_EQ(HealthOf(match.HeroOf(1)), 30 + guard.GetInt(BasicDamage));
}

TEST(Keywords, ATemporaryMonkeyNeverReloadsAndLeavesWhenEmpty)
{
	RealMatch match;
	const Plimp& plimp = match.PlaceDummy(1, 50, 8);
	Monkey& courier = match.PlaceMonkey(0, "KiteCourier", 0, {{CurrentAmmo, 2}, {MaxAmmo, 2}});
	match.Attack(courier, plimp);
	match.PassTurns(4);
	// Four passes bring no reload: one of the two shots is still missing.
	EXPECT_EQ(courier.GetAmmoCount(), 1);

	EXPECT_TRUE(match.Attack(courier, plimp));
	match.PassTurn();
	EXPECT_FALSE(courier.IsAlive());
}

TEST(Keywords, AStunCostsItsVictimOneTurn)
{
	RealMatch match;
	const Plimp& waiting = match.PlaceDummy(1, 5, 2, {{IsStunned, 1}});
	const Plimp& ready = match.PlaceDummy(1, 5, 0, {{IsStunned, 1}});
	const Monkey& monkey = match.PlaceMonkey(1, "Deckhand", 0, {{IsStunned, 1}});
	match.PassTurn();
	EXPECT_FALSE(monkey.CanAttack());
	// This ends side 1's own turn, the one that the stun costs: the delay has not moved, the Plimp
	// that was ready has not struck, and the Monkey is free again.
	match.PassTurn();
	EXPECT_EQ(waiting.GetInt(CurrentDelay), 2);
	EXPECT_TRUE(ready.IsAlive());
	EXPECT_TRUE(monkey.CanAttack());

	match.PassTurns(2);
	EXPECT_EQ(waiting.GetInt(CurrentDelay), 1);
	EXPECT_FALSE(ready.IsAlive());
}

TEST(Keywords, FireBurnsEveryTurnAndBeforeTheAttack)
{
	RealMatch match;
	const int fire = match.PlaceDummy(0, 10, 1, {{IsOnFire, 1}}).GetInt(FireDamageAmount);
	match.PassTurns(3);
	// Without this the next line would also hold if fire did nothing at all.
	EXPECT_GT(fire, 0);
	// Three passes hold two turns of the burning Plimp. The second burn comes before it strikes,
	// so with a fire of 2 it hits for 10 - 4 = 6.
	EXPECT_EQ(HealthOf(match.HeroOf(1)), 40 - (10 - 2 * fire));
}

TEST(Keywords, AnImmobilePlimpStaysWhereItIs)
{
	RealMatch match;
	// With a delay of 0 an ordinary Plimp would strike at the first pass.
	const Plimp& doldrum = match.PlacePlimp(0, "Doldrum", {{CurrentDelay, 0}});
	match.PassTurns(4);
	EXPECT_TRUE(doldrum.IsAlive());
	EXPECT_EQ(HealthOf(match.HeroOf(1)), 40);
}

TEST(Keywords, RegrowMendsNoFurtherThanFullHealth)
{
	RealMatch match;
	const Plimp& moss =
		match.PlacePlimp(0, "Mossdrizzle", {{CurrentHealth, 6}, {MaxHealth, 9}, {RegrowAmount, 2}, {CurrentDelay, 8}});
	// It regrows when its owner's turn begins, so every other pass changes nothing. The last step
	// would reach 10 and stops at the maximum of 9.
	for (const int health : {6, 8, 8, 9}) {
		match.PassTurn();
		EXPECT_EQ(HealthOf(moss), health);
	}
}

TEST(Keywords, ReviveWorksOnceAndTheUndeadAreNotBuried)
{
	RealMatch match;
	const auto& row = match.FieldOf(1).plimps;
	const int fullHealth = HealthOf(match.PlacePlimp(1, "Lingerling"));
	match.PlayNew("DroppedAnchor", row.front());
	ASSERT_EQ(row.size(), 1u);
	EXPECT_EQ(HealthOf(*row.front()), fullHealth);

	match.PlayNew("DroppedAnchor", row.front());
	match.PlayNew("DroppedAnchor", &match.PlacePlimp(1, "StormDrizzlet"));
	EXPECT_TRUE(row.empty());
	// Three pops leave one body: neither the second end of Lingerling nor that of the
	// StormDrizzlet adds to the graveyard.
	EXPECT_EQ(match.Side(1).graveyard->plimps.size(), 1u);
}

// Else a deck without Plimps would win with those of the storm.
TEST(Keywords, NothingMakesTheUndeadLarger)
{
	RealMatch match;
	match.PlaceMonkey(0, "KiteFlyer");
	for (const char* name : {"Puffling", "StormDrizzlet"}) {
		const Plimp& plimp = match.PlacePlimp(0, name);
		// Both are placed beside the same KiteFlyer: the ordinary Plimp has to gain health, the
		// undead one has to keep the health of its data.
		EXPECT_EQ(HealthOf(plimp) > plimp.data->StartingValue(CurrentHealth), !plimp.GetBool(IsUndead)) << name;
	}

	match.PlaceDummy(0, 5, 3, {{IsOnFire, 1}});
	const Plimp& raised = match.PlacePlimp(0, "Scorchwind", {{IsUndead, 1}});
	EXPECT_EQ(HealthOf(raised), raised.data->StartingValue(CurrentHealth));
}

} // namespace
