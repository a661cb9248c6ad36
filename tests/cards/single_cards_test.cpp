// Cards whose effect takes more than one step to see.

#include "cards/effect_board.h"
#include "data/card_id.h"
#include "simbridge/events/choice_events.h"

#include <gmock/gmock.h>

namespace {

using namespace EffectBoard;

TEST(CardEffects, SmudgeLeavesAMonkeyItsLastDamage)
{
	Board board(HeroId::Harrow);
	VariableObject& rival = *board.Find("rival");
	rival.SetBaseValue(BasicDamage, 1);
	rival.SetValue(BasicDamage, 1);
	board.PlayCard("Smudge", "");
	RivalShootsIt(board);
	EXPECT_EQ(rival.GetInt(BasicDamage), 1);
}

// Two of them, so each attack costs just one of them its ammo.
TEST(CardEffects, EachWhistlerFoilsOneAttackOfTheEnemy)
{
	Board board(HeroId::Harrow);
	board.PlayCard("Whistler", "");
	board.PlayCard("Whistler", "");
	board.PassTurn();

	Monkey& rival = *board.Find("rival")->As<Monkey>();
	const VariableObject& target = *board.Find("ally");
	rival.SetValue(CurrentAmmo, 3);
	for (const bool foiled : {true, true, false}) {
		const int health = HealthOf(target);
		EXPECT_EQ(board.Attack(rival, target), !foiled);
		EXPECT_EQ(HealthOf(target) == health, foiled);
	}
	EXPECT_EQ(rival.GetInt(CurrentAmmo), 0);
	EXPECT_EQ(board.ActionsOf(1).canAttackWithMonkeys.size(), 0u);
}

TEST(CardEffects, ShotsAtABossCountAsThoseAtPlimpsDo)
{
	MatchOptions options = RealMatch::Options();
	options.setups[1].deck.heroId = HeroId::MilitaryPlimp;
	RealMatch match(options);
	const Hero& boss = match.HeroOf(1);
	const Monkey& rival = match.PlaceMonkey(1, "Deckhand");
	const auto& master = match.PlaceMonkey(0, "CarillonMaster", -1, {{TriggerMax, 9}});
	auto& founder = match.PlaceMonkey(0, "BellFounder", -1, {{BasicDamage, 5}, {TriggerMax, 5}});
	auto& cutter = match.PlaceMonkey(0, "PrismCutter", -1, {{BasicDamage, 3}, {CurrentAmmo, 4}});
	const int health = HealthOf(boss);

	// The cutter's second shot pops the Plimp.
	match.PlaceDummy(1, 1, 3);
	ASSERT_TRUE(match.Attack(cutter, boss));
	EXPECT_EQ(HealthOf(boss), health - 3 * 3);
	EXPECT_EQ(cutter.GetInt(CurrentAmmo), 0);

	ASSERT_TRUE(match.Attack(founder, boss));
	EXPECT_TRUE(rival.GetBool(IsStunned));
	EXPECT_EQ(master.GetInt(TriggerCount), 5);
}

TEST(CardEffects, TwoBoundMonkeysLoadEachOtherOnceATurn)
{
	RealMatch match;
	std::vector<Monkey*> monkeys;
	for (int slot : {0, 1}) {
		ASSERT_TRUE(
			match.Play(match.GiveCard(0, "Bookbinder", {{CurrentAmmo, 1}, {MaxAmmo, 1}, {AmmoAmount, 1}}), nullptr, slot));
		monkeys.push_back(match.FieldOf(0).FindAliveMonkeyAt(slot));
		// The first one is alone, and has no choice.
		ASSERT_EQ(match.Pick(0, {monkeys.back()}), slot > 0);
	}

	int pops = 0;
	for (int shots = 0; shots < 8; ++shots)
		pops += match.Attack(*monkeys[shots % 2], match.PlaceDummy(1, 1, 3));
	EXPECT_EQ(pops, 4);
}

TEST(CardEffects, StorytellerReloadsOnceATurnForAPassiveAbilityToo)
{
	RealMatch match(RealMatch::Options(HeroId::Solenne));
	auto& teller = match.PlaceMonkey(0, "Storyteller", -1, {{CurrentAmmo, 1}, {MaxAmmo, 1}});
	const auto isReloadedBy = [&](int side) {
		match.PlaceDummy(side, 5, 3).Die();
		return teller.GetInt(CurrentAmmo) == 1;
	};

	// Loaded as it is, it keeps its turn's reload.
	EXPECT_TRUE(isReloadedBy(0));
	for (int turn = 0; turn < 2; ++turn) {
		teller.SetValue(CurrentAmmo, 0);
		EXPECT_FALSE(isReloadedBy(1));
		EXPECT_TRUE(isReloadedBy(0));
		teller.SetValue(CurrentAmmo, 0);
		EXPECT_FALSE(isReloadedBy(0));
		match.PassTurn();
	}
}

TEST(CardEffects, KnotfumblerTanglesOnePowerInEachTurn)
{
	RealMatch match;
	match.PlacePlimp(0, "Knotfumbler", {{CurrentDelay, 5}});
	match.PassTurn();
	Simulation::Card& soup = match.GiveCard(1, "WarmSoup");
	match.Side(1).SetPlayerGold(soup.GetInt(CostToPlayCard));
	EXPECT_FALSE(match.Play(soup));
	// What it cost leaves too little for another try, and the player is told so.
	EXPECT_FALSE(std::ranges::find(match.ActionsOf(1).playCards, soup.id, &PlayCard::id)->valid);

	match.PassTurns(2);
	match.Side(1).SetPlayerGold(RealMatch::kGold);
	EXPECT_FALSE(match.Play(soup));
	EXPECT_TRUE(match.Play(soup));
}

TEST(CardEffects, GlassblowerDoublesOnePlayForThePriceOfOne)
{
	RealMatch match;
	match.Side(0).SetPlayerHealth(10);
	match.PlaceMonkey(0, "Glassblower");
	Simulation::Card& soup = match.GiveCard(0, "WarmSoup", {{CardPlayCharges, 2}});
	const int heals = soup.GetInt(HealAmount), cost = soup.GetInt(CostToPlayCard);

	EXPECT_TRUE(match.Play(soup));
	EXPECT_EQ(HealthOf(match.HeroOf(0)), 10 + 2 * heals);
	EXPECT_EQ(match.HeroOf(0).GetInt(CurrentGold), RealMatch::kGold - cost);
	EXPECT_TRUE(match.Play(soup));
	EXPECT_EQ(HealthOf(match.HeroOf(0)), 10 + 3 * heals);
	EXPECT_EQ(match.HeroOf(0).GetInt(CurrentGold), RealMatch::kGold - 2 * cost);
}

TEST(CardEffects, ADoubledChoiceOffersOnlyWhatTheFirstOneLeft)
{
	RealMatch match;
	match.PlaceMonkey(0, "Glassblower");
	const ObjectId small = match.PlaceDummy(1, 1, 3).id, large = match.PlaceDummy(1, 30, 3).id;
	EXPECT_TRUE(match.PlayNew("HatpinVolley"));
	EXPECT_TRUE(match.Side(0).PlayerPickTargets({{small}}));
	EXPECT_THAT(match.Events<PlayerStartPickingTargets>().back().availableTargets, testing::ElementsAre(large));
}

TEST(CardEffects, AnchorfogHoldsPlimpsUpUntilItIsWornOut)
{
	RealMatch match;
	const auto& fog = match.PlacePlimp(0, "Anchorfog", {{DelayAmount, 1}});
	const int holds = (HealthOf(fog) + fog.GetInt(DamageAmount) - 1) / fog.GetInt(DamageAmount);
	match.PlaceDummy(1, 5, 1);
	const int health = HealthOf(match.HeroOf(0));
	match.PassTurns(2 * holds);
	EXPECT_TRUE(match.FieldOf(0).plimps.empty());
	match.PassTurns(2);
	EXPECT_EQ(HealthOf(match.HeroOf(0)), health);
	match.PassTurns(2);
	EXPECT_EQ(HealthOf(match.HeroOf(0)), health - 5);
}

TEST(CardEffects, RoadWorksBlocksAPlaceAndDraws)
{
	RealMatch match;
	EXPECT_TRUE(match.PlayNew("RoadWorks"));
	EXPECT_EQ(match.FieldOf(1).plimpBlockers.size(), 1u);
	EXPECT_EQ(match.Side(0).hand->cards.size(), 1u);
}

TEST(CardEffects, TwinsComeInPairsAndLeaveEachOtherHealth)
{
	RealMatch match;
	ASSERT_TRUE(match.Play(match.GiveCard(0, "DrizzletTwins", {{SpawnAmount, 1}})));
	const auto& plimps = match.FieldOf(0).plimps;
	ASSERT_EQ(plimps.size(), 2u);
	VariableObject& left = *plimps.back();
	const int health = left.GetInt(CurrentHealth);

	plimps.front()->SetValue(CurrentHealth, 0);
	match.sim.RunChecks();
	EXPECT_EQ(left.GetInt(CurrentHealth), health + left.GetInt(HealthAmount));

	ASSERT_TRUE(match.PlayNew("DrizzletTwins"));
	EXPECT_EQ(plimps.size(), 2u) << "this one found its twin";
}

// The wind changes its delay, and the knot pops it for that before it could send for its twin.
TEST(CardEffects, ATwinThatIsPoppedAsItArrivesComesAlone)
{
	RealMatch match;
	match.PlacePlimp(0, "Downdraught");
	match.PlaceMonkey(1, "KnotTier", -1, {{DamageAmount, 99}});
	ASSERT_TRUE(match.PlayNew("DrizzletTwins"));
	EXPECT_EQ(match.FieldOf(0).GetAlivePlimps().size(), 1u);
}

TEST(CardEffects, GatheredCloudsAddUpButNeverStrikeAtOnce)
{
	for (const std::string_view fallen : {"Gustling", "Puffling"}) {
		RealMatch match;
		const CardData& data = match.data.store.Get<CardData>(fallen);
		for (int count = 0; count < 2; ++count)
			match.PlacePlimp(0, fallen, {{CurrentHealth, 0}, {PlimptoniumModifier, 0}});
		match.sim.RunChecks();
		ASSERT_TRUE(match.PlayNew("GatheringClouds"));
		const VariableObject& merged = *match.FieldOf(0).plimps.front();
		EXPECT_EQ(merged.GetInt(CurrentHealth), 2 * data.StartingValue(CurrentHealth)) << fallen;
		EXPECT_EQ(merged.GetInt(CurrentDelay), std::max(1, 2 * data.StartingValue(CurrentDelay))) << fallen;
		EXPECT_EQ(match.HeroOf(0).GetInt(CurrentPlimptonium), 0) << fallen;
	}
}

TEST(CardEffects, AHastygustThatIsHeldUpBlowsOver)
{
	for (const bool heldUp : {false, true}) {
		RealMatch match;
		const int health = HealthOf(match.HeroOf(1));
		ASSERT_TRUE(match.Play(match.GiveCard(0, "Hastygust", {{CurrentDelay, 1}})));
		match.PassTurns(2);
		Simulation::Plimp& gust = *match.FieldOf(0).plimps.at(0);
		const int hit = HealthOf(gust);
		if (heldUp)
			gust.SetValue(CurrentDelay, 1);
		match.PassTurn();
		EXPECT_TRUE(match.FieldOf(0).plimps.empty());
		EXPECT_EQ(HealthOf(match.HeroOf(1)), heldUp ? health : health - hit);
	}
}

TEST(CardEffects, AHoneyPoulticeHealsFreshWoundsOnly)
{
	for (const bool large : {false, true}) {
		RealMatch match;
		auto& hero = match.HeroOf(0);
		auto& card = match.GiveCard(0, "HoneyPoultice");
		auto& kept = match.GiveCard(0, "HoneyPoultice");
		const int most = card.GetInt(HealAmount);
		EXPECT_FALSE(match.Play(card));

		match.PlaceDummy(1, large ? most + 5 : most - 1, 0);
		match.PassTurns(2);
		const int wounded = HealthOf(hero);
		EXPECT_TRUE(match.Play(card));
		EXPECT_EQ(HealthOf(hero), wounded + (large ? most : most - 1));
		match.PassTurns(2);
		EXPECT_FALSE(match.Play(kept));
	}
}

TEST(CardEffects, AGoodNightsSleepGivesTheNextTurnASecondEnd)
{
	RealMatch match;
	ASSERT_TRUE(match.Play(match.GiveCard(0, "GoodNightsSleep", {{CardDrawAmount, 2}})));
	const Monkey& monkey = match.PlaceMonkey(0, "Deckhand", 0, {{CurrentAmmo, 0}, {CurrentReloadDelay, 9}, {MaxReloadDelay, 9}});
	for (const auto& [turn, reloaded] : {std::pair{1, false}, {0, false}, {0, true}, {1, true}}) {
		const size_t cards = match.Side(0).hand->cards.size();
		match.PassTurn();
		EXPECT_EQ(match.sim.playerTurn, turn);
		EXPECT_EQ(monkey.GetInt(CurrentAmmo) > 0, reloaded);
		EXPECT_EQ(match.Side(0).hand->cards.size() - cards, turn == 0 && reloaded ? 2 : 0);
	}
}

TEST(CardEffects, AnOldAlmanacKeepsOneStormAway)
{
	RealMatch match;
	for (const int side : {0, 1})
		match.HeroOf(side).SetValue(EnableStorm, 1);
	ASSERT_TRUE(match.PlayNew("OldAlmanac"));
	EXPECT_FALSE(match.PlayNew("OldAlmanac"));
	const auto hits = [&](int round) {
		while (match.sim.currentRound <= round)
			match.PassTurn();
		return std::pair(match.HeroOf(0).GetInt(MaxHealth) - HealthOf(match.HeroOf(0)) > 0,
			match.HeroOf(1).GetInt(MaxHealth) - HealthOf(match.HeroOf(1)) > 0);
	};
	// The storms of rounds 4 and 7 take a round to arrive.
	EXPECT_EQ(hits(6), std::pair(false, true));
	EXPECT_EQ(hits(9), std::pair(true, true));
}

TEST(CardEffects, ALooseCogWastesNoHitOnAPoppedPlimp)
{
	RealMatch match;
	const VariableObjectData& card = match.data.store.Get<CardData>("LooseCog");
	const int hit = card.StartingValue(DamageAmount);
	for (int plimp = 0; plimp < card.StartingValue(RepeatCount); ++plimp)
		match.PlaceDummy(1, hit, 3);
	ASSERT_TRUE(match.PlayNew("LooseCog"));
	EXPECT_TRUE(match.FieldOf(1).plimps.empty());
}

TEST(CardEffects, ADustdancerKeepsNoDeckFromRunningOut)
{
	RealMatch match;
	while (match.Side(0).deck->cards.size() > 2)
		match.Side(0).deck->DrawCard();
	match.PlacePlimp(0, "Dustdancer", {{CurrentDelay, 0}});
	match.PassTurn();
	EXPECT_TRUE(match.FieldOf(0).plimps.empty());
	EXPECT_LE(match.Side(0).deck->cards.size(), 2u);
}

TEST(CardEffects, APlimpRisesOnOneUpdraughtOnly)
{
	RealMatch match;
	const auto& plimp = match.PlaceDummy(0, 5, 3);
	EXPECT_TRUE(match.PlayNew("Updraught", &plimp));
	EXPECT_FALSE(match.PlayNew("Updraught", &plimp));
}

TEST(CardEffects, TwoRainBarrelsKeepNoGoldTwice)
{
	for (const auto& [left, kept] : {std::pair{3, 3}, {9, 4}}) {
		RealMatch match;
		for (int barrel = 0; barrel < 2; ++barrel)
			ASSERT_TRUE(match.Play(match.GiveCard(0, "RainBarrel", {{GoldAmount, 2}})));
		match.Side(0).SetPlayerGold(left);
		match.PassTurns(2);
		EXPECT_EQ(match.HeroOf(0).GetInt(CurrentGold) - match.HeroOf(0).GetInt(CurrentTurnGold), kept);
	}
}

TEST(CardEffects, AnAlmanacWriterGetsCheaperWhileItWaitsInTheHand)
{
	RealMatch match;
	const auto& waiting = match.PutOnDeck(0, "AlmanacWriter");
	const auto& held = match.GiveCard(0, "AlmanacWriter", {{CardCostAmount, 1}});
	const int price = held.GetInt(CostToPlayCard);
	match.PassTurns(4);
	EXPECT_EQ(held.GetInt(CostToPlayCard), price - 2);
	EXPECT_EQ(waiting.GetInt(CostToPlayCard), price) << "in the deck";
	match.PassTurns(20);
	EXPECT_EQ(held.GetInt(CostToPlayCard), 0);
}

// The cards move up when one is played, but not before it is paid for.
TEST(CardEffects, ACompassMakerMakesEachCardCheaperThatIsPlayedInOrder)
{
	RealMatch match;
	constexpr int price = 2;
	match.PlaceMonkey(0, "CompassMaker", -1, {{CardCostAmount, 1}});
	const auto giveSoup = [&]() -> auto& { return match.GiveCard(0, "WarmSoup", {{CostToPlayCard, price}}); };
	auto &first = giveSoup(), &second = giveSoup(), &third = giveSoup();
	EXPECT_EQ(second.GetInt(CostToPlayCard), price);
	ASSERT_TRUE(match.Play(first));
	ASSERT_TRUE(match.Play(second));
	EXPECT_EQ(match.HeroOf(0).GetInt(CurrentGold), RealMatch::kGold - 2 * (price - 1));
	EXPECT_EQ(third.GetInt(CostToPlayCard), price - 1);
}

TEST(CardEffects, ADiscountCountsWhenTheCardIsPaidFor)
{
	RealMatch match;
	match.PlaceMonkey(0, "Librarian", -1, {{CardCostAmount, 1}});
	ASSERT_TRUE(match.Play(match.GiveCard(0, "WarmSoup", {{CostToPlayCard, 3}})));
	EXPECT_EQ(match.HeroOf(0).GetInt(CurrentGold), RealMatch::kGold - 2);
}

TEST(CardEffects, WhatLastsUntilTheEndOfTheTurnCountsInItsAttack)
{
	RealMatch match;
	const int health = HealthOf(match.HeroOf(1));
	ASSERT_TRUE(match.PlayNew("TallTale", &match.PlaceDummy(0, 1, 0)));
	match.PassTurn();
	EXPECT_EQ(HealthOf(match.HeroOf(1)), health - 1 - match.data.store.Get<CardData>("TallTale").StartingValue(HealthAmount));
}

TEST(CardEffects, TheTideBringsOneBottleAtATimeLate)
{
	MatchOptions options = RealMatch::Options();
	options.setups[0].deck.Cards = options.setups[1].deck.Cards = {{CardId::Puffling, 30}};
	RealMatch match(options);
	Simulation::Player& player = match.Side(0);
	const auto bottles = [&] { return std::ranges::count(player.hand->cards, "MessageInABottle", &VariableObject::dataName); };
	match.PassTurns(6);
	player.hero->SetValue(TurnDrawCount, 1);
	for (const int expected : {0, 1, 1}) {
		match.PassTurns(2);
		EXPECT_EQ(bottles(), expected) << "round " << match.sim.currentRound;
	}
}

TEST(CardEffects, AWashingLineWaitsForPlimpsAndWearsOut)
{
	RealMatch match;
	const VariableObjectData& card = match.data.store.Get<CardData>("WashingLine");
	auto& first = match.PlaceDummy(1, 1, 1);
	ASSERT_TRUE(match.PlayNew("WashingLine", &first));
	match.PassTurns(6);
	EXPECT_FALSE(first.IsAlive());

	const auto& second = match.PlaceDummy(1, 50, 8);
	match.PassTurns(12);
	EXPECT_EQ(HealthOf(second), 50 - (card.StartingValue(TriggerCount) - 1) * card.StartingValue(DamageAmount));
	EXPECT_TRUE(match.FieldOf(1).traps.empty());
}

TEST(CardEffects, AWindChimeSnareWakesTheMonkeysBeforeTheNextAttack)
{
	RealMatch match;
	for (const int damage : {1, 2})
		match.PlaceMonkey(0, "Deckhand", damage, {{CurrentAmmo, 0}, {BasicDamage, damage}});
	const auto& raider = match.PlaceDummy(1, 5, 1);
	ASSERT_TRUE(match.Play(match.GiveCard(0, "WindChimeSnare", {{TriggerCount, 1}}), &raider));
	match.PassTurns(2);
	EXPECT_EQ(HealthOf(raider), 5) << "nothing was about to attack";
	const int health = HealthOf(match.HeroOf(0));
	match.PassTurns(2);
	EXPECT_EQ(HealthOf(match.HeroOf(0)), health - 2);
	EXPECT_TRUE(match.FieldOf(1).traps.empty());
}

TEST(CardEffects, WhatATrapDoesStaysWithItsPlace)
{
	RealMatch match;
	Simulation::Plimp& first = match.PlaceDummy(1, 9, 1, {{HasCamo, 1}, {CurrentArmor, 2}});
	Simulation::Plimp& second = match.PlaceDummy(1, 9, 5, {{HasCamo, 1}, {CurrentArmor, 2}});
	ASSERT_TRUE(match.PlayNew("FlypaperBunting", &first));
	EXPECT_EQ(first.GetInt(CurrentArmor), 0);
	EXPECT_EQ(second.GetInt(CurrentArmor), 2);
	first.SetValue(CurrentHealth, 0);
	match.sim.RunChecks();
	EXPECT_EQ(second.GetInt(CurrentArmor), 0);
	EXPECT_EQ(second.GetInt(HasCamo), 0);
	match.PlaceDummy(1, 9, 1);
	EXPECT_EQ(second.GetInt(CurrentArmor), 2) << "it has been overtaken";
}

TEST(CardEffects, AWeddingWinsOnceEnoughPlimpsHaveComeThrough)
{
	RealMatch match;
	const auto guestsOf = [&](int side) { return match.HeroOf(side).victoryConditions.front()->GetInt(TriggerCount); };
	ASSERT_TRUE(match.PlayNew("HappilyEverAfter"));
	const int guests = match.HeroOf(0).victoryConditions.front()->GetInt(TriggerMax);
	for (int guest = 1; guest < guests; ++guest)
		match.PlaceDummy(0, 1, 0);
	match.PlaceDummy(1, 1, 0);
	match.PassTurns(2);
	EXPECT_EQ(guestsOf(0), guests - 1);
	EXPECT_EQ(guestsOf(1), guests - 1) << "the enemy sees the list too";
	EXPECT_FALSE(match.sim.matchEnded);

	match.PlaceDummy(0, 1, 0);
	match.PassTurn();
	ASSERT_TRUE(match.sim.matchEnded);
	EXPECT_EQ(match.Events<EndMatchEvent>().front().endMatchWinner, EndMatchWinner::Player0);
}

TEST(CardEffects, AWeddingCallsOffAnotherButNoGoalOfTheMatch)
{
	RealMatch match;
	ASSERT_TRUE(match.PlayNew("HappilyEverAfter"));
	match.PlaceDummy(0, 1, 0);
	match.PassTurn();
	match.Side(1).SetPlayerGold(RealMatch::kGold);
	ASSERT_TRUE(match.PlayNew("HappilyEverAfter"));
	for (const int side : {0, 1}) {
		ASSERT_EQ(match.HeroOf(side).victoryConditions.size(), 1u);
		EXPECT_EQ(match.HeroOf(side).victoryConditions.front()->GetInt(TriggerCount), 0);
	}

	match.PassTurn();
	match.GiveVictoryCondition(0, "PlimpBounty");
	match.Side(0).SetPlayerGold(RealMatch::kGold);
	EXPECT_FALSE(match.PlayNew("HappilyEverAfter"));
}

TEST(CardEffects, AnAuraFollowsItsNeighboursAndEndsWithItsOwner)
{
	RealMatch match;
	match.PlaceMonkey(0, "Drummer", 2);
	const auto bonusOf = [](const Monkey& monkey) { return monkey.GetInt(BasicDamage) - monkey.GetBaseValue(BasicDamage); };
	const Monkey& beside = match.PlaceMonkey(0, "Deckhand", 3);
	EXPECT_GT(bonusOf(beside), 0);
	EXPECT_EQ(bonusOf(match.PlaceMonkey(0, "Deckhand", 0)), 0);

	match.FieldOf(0).RemoveMonkey(*match.FieldOf(0).FindAliveMonkeyAt(2));
	EXPECT_EQ(bonusOf(beside), 0);
}

} // namespace
