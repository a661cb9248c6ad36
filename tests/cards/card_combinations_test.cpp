// What cards do beside other cards' keywords and auras, and on boards that leave them nothing to do.

#include "cards/real_match.h"

namespace {

using enum VariableId;

TEST(CardCombinations, AllHandsFiresAtAPlimpThatMonkeysMayAimAt)
{
	for (const bool frontHides : {true, false}) {
		SCOPED_TRACE(frontHides ? "Camo" : "Must pop");
		RealMatch match;
		const auto& gunner = match.PlaceMonkey(0, "Deckhand", 0);
		const auto& guard = match.PlaceMonkey(0, "UmbrellaGuard", 1);
		const auto& front = match.PlaceDummy(1, 30, 3, {{HasCamo, frontHides}});
		const auto& back = match.PlaceDummy(1, 30, 4, {{MustPop, !frontHides}});

		ASSERT_TRUE(match.PlayNew("AllHands"));
		EXPECT_EQ(HealthOf(front), 30);
		EXPECT_EQ(HealthOf(back), 30 - gunner.GetInt(BasicDamage) - guard.GetInt(BasicDamage));
		EXPECT_EQ(gunner.GetInt(TempAmmo) + guard.GetInt(TempAmmo), 0);
	}
}

TEST(CardCombinations, AllHandsLetsEachMonkeyFireAtWhatItCanAimAt)
{
	RealMatch match;
	const auto& gunner = match.PlaceMonkey(0, "Deckhand", 0);
	const auto& lookout = match.PlaceMonkey(0, "Lookout", 1);
	const auto& open = match.PlaceDummy(1, 30, 3);
	const auto& hidden = match.PlaceDummy(1, 30, 4, {{HasCamo, 1}, {MustPop, 1}});

	ASSERT_TRUE(match.PlayNew("AllHands"));
	EXPECT_EQ(HealthOf(open), 30 - gunner.GetInt(BasicDamage));
	EXPECT_EQ(HealthOf(hidden), 30 - lookout.GetInt(BasicDamage));
	EXPECT_EQ(gunner.GetInt(TempAmmo) + lookout.GetInt(TempAmmo), 0);
}

TEST(CardCombinations, ADiscountLeavesNoCostBelowZeroWhenATollEnds)
{
	RealMatch match;
	const auto& keeper = match.PlaceMonkey(1, "TollKeeper");
	const auto& penny = match.GiveCard(0, "LuckyPenny");
	ASSERT_TRUE(match.PlayNew("MarketDay"));
	ASSERT_TRUE(match.PlayNew("StageTrapdoor", &keeper));
	EXPECT_EQ(penny.GetInt(CostToPlayCard), 0);
}

TEST(CardCombinations, ACopyKeepsNothingOfAnAuraThatHasEnded)
{
	RealMatch match;
	const auto& model = match.PlaceDummy(0, 4, 3);
	auto& dame = match.PlacePlimp(0, "Blizzardame");
	ASSERT_TRUE(match.PlayNew("EchoingThunder", &model));
	dame.SetValue(CurrentHealth, 0);
	match.sim.RunChecks();

	ASSERT_EQ(match.FieldOf(0).plimps.size(), 2u);
	for (const Simulation::Plimp* plimp : match.FieldOf(0).plimps)
		EXPECT_EQ(plimp->GetInt(CurrentArmor), 0);
}

TEST(CardCombinations, CamoThatWasGivenOutlastsAnAuraOfCamo)
{
	RealMatch match(RealMatch::Options(HeroId::ModernCamoPlimp));
	auto& plimp = match.PlaceDummy(0, 4, 3);
	auto& mist = match.PlacePlimp(0, "Hushmist");
	match.Side(0).SetPlayerPlimptonium(match.HeroOf(0).GetAbilityCost(1));
	ASSERT_TRUE(match.UseAbility(match.HeroOf(0), 1, &plimp));
	mist.SetValue(CurrentHealth, 0);
	match.sim.RunChecks();
	EXPECT_TRUE(plimp.GetBool(HasCamo));
}

TEST(CardCombinations, StickyJamNeedsAPlimpThatMoves)
{
	RealMatch match;
	match.PlacePlimp(1, "Doldrum");
	EXPECT_FALSE(match.PlayNew("StickyJam"));
	match.PlaceDummy(1, 5, 1);
	EXPECT_TRUE(match.PlayNew("StickyJam"));
}

TEST(CardCombinations, ATrapLetsGoOfWhomAnotherOvertakes)
{
	RealMatch match;
	auto& first = match.PlaceDummy(0, 5, 2);
	const auto& second = match.PlaceDummy(0, 5, 3);
	ASSERT_TRUE(match.PlayNew("KiteStrings", &first));
	ASSERT_TRUE(first.GetBool(HasCamo));
	first.SetValue(CurrentDelay, 4);
	match.sim.RunChecks();
	EXPECT_FALSE(first.GetBool(HasCamo));
	EXPECT_TRUE(second.GetBool(HasCamo));
}

TEST(CardCombinations, TwoSmogwortsLeaveAWeakMonkeyHarmlessAndNoWorse)
{
	RealMatch match;
	const auto& juggler = match.PlaceMonkey(1, "Juggler");
	match.PlacePlimp(0, "Smogwort");
	match.PlacePlimp(0, "Smogwort");
	EXPECT_EQ(juggler.GetInt(BasicDamage), 0);
}

TEST(CardCombinations, FerrymonkeysLeaveEachOtherOnTheBoard)
{
	RealMatch match;
	ASSERT_TRUE(match.PlayNew("Ferrymonkey", nullptr, 0) && match.PlayNew("Deckhand", nullptr, 2));
	for (Simulation::Monkey* monkey : match.FieldOf(0).monkeys)
		monkey->SetValue(CurrentAmmo, 0);

	ASSERT_TRUE(match.PlayNew("Ferrymonkey", nullptr, 1));
	EXPECT_EQ(match.FieldOf(0).monkeys.size(), 2u);
	EXPECT_EQ(match.HeroOf(0).GetInt(CurrentHandCount), 1);
}

TEST(CardCombinations, AnUnderstudyLeavesItsPlaceToItsStarAndIsNotPatchedUp)
{
	RealMatch match;
	match.GiveCard(0, "GrandNarrator");
	ASSERT_TRUE(match.PlayNew("Patchworker", nullptr, 0) && match.PlayNew("Understudy", nullptr, 3));
	EXPECT_EQ(match.FieldOf(0).FindAliveMonkeyAt(3)->data->name, "GrandNarrator");
	EXPECT_EQ(match.HeroOf(0).GetInt(CurrentHandCount), 1);
}

TEST(CardCombinations, ANoodlePullerAlsoDoublesWhatAHeadChefAdds)
{
	for (const bool chefFirst : {true, false}) {
		RealMatch match;
		ASSERT_TRUE(match.PlayNew(chefFirst ? "HeadChef" : "NoodlePuller", nullptr, chefFirst ? 4 : 0));
		ASSERT_TRUE(match.PlayNew(chefFirst ? "NoodlePuller" : "HeadChef", nullptr, chefFirst ? 0 : 4));
		EXPECT_EQ(match.FieldOf(0).FindAliveMonkeyAt(0)->GetInt(BasicDamage), 14);
	}
}

} // namespace
