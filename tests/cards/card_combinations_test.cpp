// What cards do beside other cards' keywords and auras, and on boards that leave them nothing to do.

#include "cards/real_match.h"

#include <map>

namespace {

using enum VariableId;

TEST(CardCombinations, AllHandsFiresAtAPlimpThatMonkeysMayAimAt)
{
	// Either way the Plimp at the back is the right target: once because the nearer one hides,
	// once because the farther one must be popped.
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
		// The card lends spare ammo for its volley. None of it may be left over for ordinary
		// attacks.
		EXPECT_EQ(gunner.GetInt(TempAmmo) + guard.GetInt(TempAmmo), 0);
	}
}

TEST(CardCombinations, AllHandsLetsEachMonkeyFireAtWhatItCanAimAt)
{
	RealMatch match;
	const auto& gunner = match.PlaceMonkey(0, "Deckhand", 0);
	const auto& lookout = match.PlaceMonkey(0, "Lookout", 1);
	const auto& open = match.PlaceDummy(1, 30, 3);
	// The Deckhand cannot see this Plimp, so the duty to pop it first does not bind the Deckhand,
	// which fires at the open one. The Lookout sees it and has to obey.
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
	// This removes the TollKeeper while the discount is in force. Taking the toll off a cost that
	// is already 0 must not turn it negative.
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
	// Setting the health to 0 pops nobody by itself; the checks remove the Plimp and end its aura.
	match.sim.RunChecks();

	ASSERT_EQ(match.FieldOf(0).plimps.size(), 2u);
	// The original and its copy are left. The copy was made while the aura was on, so it could
	// have taken the armour for its own.
	for (const Simulation::Plimp* plimp : match.FieldOf(0).plimps)
		EXPECT_EQ(plimp->GetInt(CurrentArmor), 0);
}

TEST(CardCombinations, EchoingThunderCopiesNoPlimpOfTheStorm)
{
	RealMatch match;
	EXPECT_FALSE(match.PlayNew("EchoingThunder", &match.PlacePlimp(0, "StormDrizzlet")));
	EXPECT_TRUE(match.PlayNew("EchoingThunder", &match.PlacePlimp(0, "Drizzlet")));
}

TEST(CardCombinations, SwitcherooLeavesATurnToAnswerWhomItTakes)
{
	RealMatch match;
	ASSERT_TRUE(match.PlayNew("Switcheroo", &match.PlaceDummy(1, 4, 0)));
	ASSERT_TRUE(match.PlayNew("Switcheroo", &match.PlaceDummy(1, 4, 3)));
	match.PlacePlimp(0, "Downdraught", {{CurrentDelay, 9}});
	ASSERT_TRUE(match.PlayNew("Switcheroo", &match.PlaceDummy(1, 4, 1)));
	match.PlaceDummy(0, 4, 1);

	std::vector<int> delays;
	for (const Simulation::Plimp* plimp : match.FieldOf(0).plimps)
		delays.push_back(plimp->GetInt(CurrentDelay));
	// A Plimp taken at delay 0 is raised to 1, and one at 3 stays at 3. Downdraught would speed up
	// the one taken at 1, which is held at 1 all the same; the dummy placed last shows that it
	// does work on others and drops to 0.
	EXPECT_THAT(delays, testing::UnorderedElementsAre(1, 3, 9, 1, 0));
}

TEST(CardCombinations, AKnotfumblerThatChangedSidesTanglesTheNextPower)
{
	RealMatch match;
	const auto& fumbler = match.PlacePlimp(1, "Knotfumbler");
	Simulation::Card& switcheroo = match.GiveCard(0, "Switcheroo");
	// The same card is played twice because the fumbler foils the first attempt. The second
	// succeeds and takes the fumbler over.
	ASSERT_FALSE(match.Play(switcheroo, &fumbler));
	ASSERT_TRUE(match.Play(switcheroo, &fumbler));
	match.PassTurn();
	// Plenty of gold, so that the refusal below can come only from the fumbler, which now works
	// for side 0.
	match.Side(1).SetPlayerGold(RealMatch::kGold);
	EXPECT_FALSE(match.PlayNew("FreshInk"));
}

TEST(CardCombinations, InkIsForetoldOnAPlimpThatChangedSides)
{
	RealMatch match;
	// With no damage of its own the shot leaves just the ink, and the Plimp survives to change
	// sides.
	auto& mixer = match.PlaceMonkey(0, "InkMixer", -1, {{BasicDamage, 0}});
	const auto& plimp = match.PlaceDummy(1, 5, 3);
	ASSERT_TRUE(match.Attack(mixer, plimp));
	ASSERT_TRUE(match.PlayNew("Switcheroo", &plimp));
	EXPECT_EQ(match.FieldOf(0).plimps.front()->GetInt(HealthModifier), mixer.GetInt(DamageAmount));
}

TEST(CardCombinations, CamoThatWasGivenOutlastsAnAuraOfCamo)
{
	RealMatch match(RealMatch::Options(HeroId::ModernCamoPlimp));
	auto& plimp = match.PlaceDummy(0, 4, 3);
	auto& mist = match.PlacePlimp(0, "Hushmist");
	match.Side(0).SetPlayerPlimptonium(match.HeroOf(0).GetAbilityCost(1));
	// The Plimp already has camo from the aura at this point, so what the hero gives must be kept
	// apart from it to survive the aura's end.
	ASSERT_TRUE(match.UseAbility(match.HeroOf(0), 1, &plimp));
	mist.SetValue(CurrentHealth, 0);
	match.sim.RunChecks();
	EXPECT_TRUE(plimp.GetBool(HasCamo));
}

TEST(CardCombinations, ALanternShowsWhomAnAuraHidesForOneTurn)
{
	RealMatch match;
	match.PlacePlimp(1, "Hushmist");
	const auto& hidden = match.PlaceDummy(1, 30, 3);
	ASSERT_TRUE(match.PlayNew("LanternFlare", &hidden));
	EXPECT_TRUE(match.Attack(match.PlaceMonkey(0, "Deckhand"), hidden));
	// The flare lasts for this turn only; the aura is still there and hides the Plimp again.
	match.PassTurn();
	EXPECT_TRUE(hidden.GetBool(HasCamo));
}

TEST(CardCombinations, StickyJamNeedsAPlimpThatMoves)
{
	RealMatch match;
	match.PlacePlimp(1, "Doldrum");
	EXPECT_FALSE(match.PlayNew("StickyJam"));
	match.PlaceDummy(1, 5, 1);
	EXPECT_TRUE(match.PlayNew("StickyJam"));
}

TEST(CardCombinations, ALooseCogNeedsAPlimpThatItCanDent)
{
	RealMatch match;
	const int hit = match.data.store.Get<CardData>("LooseCog").StartingValue(DamageAmount);
	// Armour equal to the hit stops it entirely, so the card has no target. One less lets 1 damage
	// through and makes it playable.
	match.PlaceDummy(1, 5, 3, {{CurrentArmor, hit}});
	EXPECT_FALSE(match.PlayNew("LooseCog"));
	match.PlaceDummy(1, 5, 3, {{CurrentArmor, hit - 1}});
	EXPECT_TRUE(match.PlayNew("LooseCog"));
}

TEST(CardCombinations, ATrapLetsGoOfWhomAnotherOvertakes)
{
	RealMatch match;
	auto& first = match.PlaceDummy(0, 5, 2);
	const auto& second = match.PlaceDummy(0, 5, 3);
	ASSERT_TRUE(match.PlayNew("KiteStrings", &first));
	ASSERT_TRUE(first.GetBool(HasCamo));
	// Raising the delay from 2 to 4 puts this Plimp behind the one at 3, and the checks then move
	// the trap, with its camo, to the new front.
	first.SetValue(CurrentDelay, 4);
	match.sim.RunChecks();
	EXPECT_FALSE(first.GetBool(HasCamo));
	EXPECT_TRUE(second.GetBool(HasCamo));
}

TEST(CardCombinations, ATrapKeepsHoldOfAPlimpThatTurnsIntoAnother)
{
	RealMatch match;
	match.PlacePlimp(1, "Hushmist");
	const auto& plimp = match.PlacePlimp(1, "Mirageling");
	ASSERT_TRUE(match.PlayNew("FlypaperBunting", &plimp));
	// The reference is still good after the change: the Plimp keeps its identity and takes on
	// other data. That it shows no camo in spite of Hushmist proves that the trap still holds it.
	EXPECT_EQ(plimp.data->name, "Puffling");
	EXPECT_FALSE(plimp.GetBool(HasCamo));
}

TEST(CardCombinations, TwoSmogwortsLeaveAWeakMonkeyHarmlessAndNoWorse)
{
	RealMatch match;
	const auto& juggler = match.PlaceMonkey(1, "Juggler");
	match.PlacePlimp(0, "Smogwort");
	match.PlacePlimp(0, "Smogwort");
	// Together they would take away more than the Juggler has; the damage stops at 0.
	EXPECT_EQ(juggler.GetInt(BasicDamage), 0);
}

TEST(CardCombinations, FerrymonkeysLeaveEachOtherOnTheBoard)
{
	RealMatch match;
	ASSERT_TRUE(match.PlayNew("Ferrymonkey", nullptr, 0) && match.PlayNew("Deckhand", nullptr, 2));
	// Empty Monkeys are the ones a Ferrymonkey sends back to the hand, so both neighbours of slot
	// 1 qualify by their ammo.
	for (Simulation::Monkey* monkey : match.FieldOf(0).monkeys)
		monkey->SetValue(CurrentAmmo, 0);

	ASSERT_TRUE(match.PlayNew("Ferrymonkey", nullptr, 1));
	// Only the Deckhand goes back, which is the one card in hand. The two Ferrymonkeys stay.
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
		auto& chef = match.GiveCard(0, "HeadChef", {{DamageAmount, 2}});
		auto& puller = match.GiveCard(0, "NoodlePuller", {{BasicDamage, 5}, {TriggerAmount, 20000}});
		ASSERT_TRUE(chefFirst ? match.Play(chef, nullptr, 4) : match.Play(puller, nullptr, 0));
		ASSERT_TRUE(chefFirst ? match.Play(puller, nullptr, 0) : match.Play(chef, nullptr, 4));
		// The doubling covers the chef's share in either order: (5 + 2) * 2 = 14, and not 5 * 2 +
		// 2 = 12.
		EXPECT_EQ(match.FieldOf(0).FindAliveMonkeyAt(0)->GetInt(BasicDamage), 14);
	}
}

// A power that a Glassblower doubles, and what it may leave behind.
struct DoubledCase {
	std::string_view power;
	int cost;
	// Whom it is played on: "monkey" or "plimp" of either side, or nobody.
	std::string_view on;
	// Units on both boards, and cards in both hands, once it is over.
	int units;
	int cards;
};

TEST(CardCombinations, ADoubledPowerLeavesAloneWhoHasLeftAndIsPaidForOnce)
{
	const DoubledCase cases[] = {
		{"ReturnToSender", 2, "enemy plimp", 4, 2},
		{"PaperMoon", 2, "enemy plimp", 5, 1},
		{"Switcheroo", 2, "enemy plimp", 5, 1},
		{"MovingDay", 2, "enemy monkey", 4, 2},
		{"Apprenticeship", 1, "own monkey", 5, 1},
		{"ShiftChange", 0, "own monkey", 5, 1},
		{"ClearSkies", 2, "", 3, 1},
		{"GatheringClouds", 2, "", 6, 1},
		{"WarmSoup", 2, "", 5, 1},
		{"Lullaby", 2, "enemy monkey", 5, 3},
		{"RollingFog", 1, "own plimp", 5, 3},
	};
	for (const auto& [power, cost, on, units, cards] : cases) {
		SCOPED_TRACE(power);
		RealMatch match;
		// Popped by the checks before anything else is set up, so that the graveyard holds exactly
		// one Plimp. GatheringClouds can then bring back one, even when doubled.
		match.PlacePlimp(0, "Puffling", {{CurrentHealth, 0}, {PlimptoniumModifier, 0}});
		match.sim.RunChecks();
		match.PlaceMonkey(0, "Glassblower", 4);
		// All four targets are placed in every case, whichever is used. With the Glassblower that
		// makes 5 units, and the Juggler is the 1 card, so a row with 5 and 1 means that the
		// totals have not changed.
		const std::map<std::string_view, VariableObject*> targets = {{"", nullptr},
			{"own monkey", &match.PlaceMonkey(0, "Deckhand", 0)}, {"enemy monkey", &match.PlaceMonkey(1, "Deckhand", 0)},
			{"own plimp", &match.PlaceDummy(0, 4, 3)}, {"enemy plimp", &match.PlaceDummy(1, 4, 3)}};
		match.GiveCard(0, "Juggler");

		ASSERT_TRUE(match.Play(match.GiveCard(0, power, {{CostToPlayCard, cost}}), targets.at(on)));
		// The second run of the power is free.
		EXPECT_EQ(match.HeroOf(0).GetInt(CurrentGold), RealMatch::kGold - cost);
		int standing = 0, held = 0;
		for (const int side : {0, 1}) {
			standing += static_cast<int>(match.FieldOf(side).monkeys.size() + match.FieldOf(side).plimps.size());
			held += static_cast<int>(match.Side(side).hand->cards.size());
		}
		EXPECT_EQ(standing, units);
		EXPECT_EQ(held, cards);
	}
}

TEST(CardCombinations, ADoubledForecastOffersCardsTwice)
{
	for (const bool isHurried : {false, true}) {
		RealMatch match;
		Simulation::Player& player = match.Side(0);
		match.PlaceMonkey(0, "Glassblower");
		ASSERT_TRUE(match.PlayNew("ChartTheSkies"));
		// The second offer opens only after a pick from the first, so the hand grows to 1 and then
		// to 2.
		for (const int held : {1, 2}) {
			ASSERT_EQ(player.offeredCards.size(), 3u);
			ASSERT_TRUE(player.IsPickingCards());
			if (isHurried)
				break;
			ASSERT_TRUE(player.PlayerPickPreviewCard(player.offeredCards.front()));
			EXPECT_EQ(player.hand->cards.size(), held);
		}
		// A turn that runs out of time must settle both offers. In the hurried case nothing has
		// been picked by then, and the hand still has to reach 2; in the other it is 2 already and
		// must not grow.
		match.Side(0).PlayerEndTurn(/*timeout=*/true);
		EXPECT_EQ(player.hand->cards.size(), 2u);
		EXPECT_TRUE(player.offeredCards.empty());
	}
}

TEST(CardCombinations, TwoGlassblowersDoubleTwoPowers)
{
	RealMatch match;
	match.Side(0).SetPlayerHealth(10);
	match.PlaceMonkey(0, "Glassblower");
	match.PlaceMonkey(0, "Glassblower");
	// These are running totals of soups at 4 health each. Each Glassblower doubles one power and
	// they do not add up on the same one, so the plays heal twice, twice and once: 18, 26 and 30
	// health.
	for (const int heals : {2, 4, 5}) {
		ASSERT_TRUE(match.PlayNew("WarmSoup"));
		EXPECT_EQ(HealthOf(match.HeroOf(0)), 10 + heals * 4);
	}
}

// A drawn card makes the game look anew at whose cards are cheaper, which a card that is being played no longer is.
TEST(CardCombinations, APowerCostsWhatItShowedBesideAPigeonKeeper)
{
	for (const auto& [monkey, side, change] : {std::tuple{"Librarian", 0, -1}, {"TollKeeper", 1, +1}}) {
		RealMatch match;
		match.PlaceMonkey(side, monkey);
		match.PlaceMonkey(0, "PigeonKeeper");
		Simulation::Card& coat = match.GiveCard(0, "CurfewBell");
		// The Librarian makes a power cheaper by one, the enemy TollKeeper dearer by one.
		const int price = coat.data->StartingValue(CostToPlayCard) + change;
		match.PlaceMonkey(1, "Deckhand");
		ASSERT_TRUE(match.Play(coat));
		EXPECT_EQ(match.HeroOf(0).GetInt(CurrentGold), RealMatch::kGold - price) << monkey;
		// The card that the PigeonKeeper drew, without which the test would not reach the moment
		// it is about.
		EXPECT_EQ(match.Side(0).hand->cards.size(), 1u);
	}
}

TEST(CardCombinations, APigeonKeeperDrawsOnceTheLastCardsHaveBeenChosenFrom)
{
	for (const int cards : {1, 3}) {
		RealMatch match;
		Simulation::Player& player = match.Side(0);
		// The deck is cut to a known size: with 1 card the pick takes the last one, with 3
		// something is left for the keeper.
		player.deck->cards.resize(cards);
		match.PlaceMonkey(0, "PigeonKeeper");
		ASSERT_TRUE(match.PlayNew("MessageInABottle"));
		const size_t hand = player.hand->cards.size();
		ASSERT_TRUE(player.PlayerPickPreviewCard(player.offeredCards.at(0)));
		// One card comes from the pick and one from the keeper's draw, if the deck still has any:
		// 1 for a deck of 1, 2 for a deck of 3.
		EXPECT_EQ(player.hand->cards.size(), hand + std::min(cards, 2));
		EXPECT_TRUE(player.offeredCards.empty());
	}
}

// The draw of this power itself takes the discount away.
TEST(CardCombinations, APowerThatWasCheapStaysCheapInTheEyesOfOthers)
{
	RealMatch match;
	match.PlaceMonkey(0, "Librarian");
	match.PlaceMonkey(0, "PigeonKeeper", -1, {{GoldThreshold, 3}});
	// The Librarian lowers the 3 to 2, which is below the keeper's threshold. The one card in hand
	// is the power's own draw, so the keeper has to have added nothing.
	ASSERT_TRUE(match.Play(match.GiveCard(0, "FreshInk", {{CostToPlayCard, 3}, {CardDrawAmount, 1}})));
	EXPECT_EQ(match.Side(0).hand->cards.size(), 1u);
}

TEST(CardCombinations, TheFrontPlimpIsNoneThatWasJustPopped)
{
	RealMatch match;
	match.Side(0).SetPlayerHealth(20);
	const int nettles = match.PlaceMonkey(0, "NettlePicker").GetInt(DamageAmount);
	match.PlaceMonkey(0, "Herbalist");
	match.PlaceMonkey(0, "PancakeFlipper");
	// Its health is exactly one sting of the NettlePicker, so later hits at the end of the same
	// turn have to find the Plimp behind it. That one takes a full sting and 1 more.
	match.PlaceDummy(1, nettles, 3);
	const auto& next = match.PlaceDummy(1, 30, 4);
	match.PassTurn();
	EXPECT_EQ(HealthOf(next), 30 - nettles - 1);
}

TEST(CardCombinations, ARainBarrelKeepsOnlyWhatOthersHaveSeen)
{
	for (const bool barrelFirst : {true, false}) {
		RealMatch match;
		match.Side(0).SetPlayerHealth(20);
		if (barrelFirst)
			ASSERT_TRUE(match.PlayNew("RainBarrel"));
		match.PlaceMonkey(0, "NightBaker");
		const auto& polisher = match.PlaceMonkey(0, "CoinPolisher", -1, {{GoldThreshold, 2}});
		const int damage = polisher.GetBaseValue(BasicDamage);
		if (!barrelFirst)
			ASSERT_TRUE(match.PlayNew("RainBarrel"));
		// Just the threshold of the CoinPolisher, so the barrel must not put the gold away before
		// the others have looked at what is unspent.
		match.Side(0).SetPlayerGold(2);
		match.PassTurn();
		EXPECT_EQ(HealthOf(match.HeroOf(0)), 21);
		EXPECT_EQ(polisher.GetInt(BasicDamage), damage + 1);
		match.PassTurn();
		// The 2 gold carried over come on top of the income of the new turn, whichever was placed
		// first.
		EXPECT_EQ(match.HeroOf(0).GetInt(CurrentGold), match.HeroOf(0).GetInt(CurrentTurnGold) + 2);
	}
}

TEST(CardCombinations, ExtraDamageIsTheDoingOfTheMonkeyThatHit)
{
	for (const std::string_view marked : {"flare", "ink", "both"}) {
		SCOPED_TRACE(marked);
		RealMatch match;
		auto& narrator = match.PlaceMonkey(0, "GrandNarrator");
		auto& mixer = match.PlaceMonkey(0, "InkMixer", -1, {{BasicDamage, 0}});
		auto& plimp = match.PlaceDummy(1, 50, 3);
		// A shot that was foiled before changes nothing.
		match.PlaceMonkey(1, "Whistler");
		// The enemy Whistler foils this first shot, which uses it up before the shots that count.
		ASSERT_FALSE(match.Attack(match.PlaceMonkey(0, "Deckhand"), plimp));
		int extra = 0;
		if (marked != "ink") {
			ASSERT_TRUE(match.PlayNew("LanternFlare", &plimp));
			extra += 4;
		}
		if (marked != "flare") {
			ASSERT_TRUE(match.Attack(mixer, plimp));
			extra += mixer.GetInt(DamageAmount);
		}
		// The health is set to the narrator's damage plus all the extra, so the Plimp pops only if
		// every part arrives. The card in hand then shows that the pop was counted as the
		// narrator's own.
		plimp.SetValue(CurrentHealth, narrator.GetInt(BasicDamage) + extra);
		ASSERT_TRUE(match.Attack(narrator, plimp));
		EXPECT_TRUE(plimp.IsDestroyed());
		EXPECT_EQ(match.Side(0).hand->cards.size(), 1u);
	}
}

TEST(CardCombinations, ACandleWaitsForAPlimpThatSurvivesTheWholeHit)
{
	RealMatch match;
	match.PlayNew("Candlemaker");
	auto& shooter = match.PlaceMonkey(0, "Deckhand", -1, {{BasicDamage, 1}, {CurrentAmmo, 4}});
	auto& inked = match.PlaceDummy(1, 5, 3);
	// The shot of 1 alone would leave the Plimp alive, but with the two stains it takes 1 + 2 + 2
	// = 5, its whole health.
	for (const int damage : {2, 2})
		match.GiveChild(inked, "InkStain", {{DamageAmount, damage}});
	match.Attack(shooter, inked);
	ASSERT_FALSE(inked.IsAlive());
	// All three candles must still be there, as none may have been spent on the Plimp that popped.
	// The four shots of ammo cover that one and these three.
	for (int candle = 0; candle < 3; ++candle) {
		const auto& survivor = match.PlaceDummy(1, 5, 3);
		match.Attack(shooter, survivor);
		EXPECT_TRUE(survivor.GetBool(IsOnFire));
	}
}

TEST(CardCombinations, AButterflyNetBringsACardAndNothingElse)
{
	RealMatch match;
	match.PassTurn();
	match.HeroOf(1).SetValue(CurrentGold, RealMatch::kGold);
	ASSERT_TRUE(match.PlayNew("Boltbiter"));
	const auto& caught = *match.FieldOf(1).plimps.front();
	match.PassTurn();
	match.HeroOf(0).SetValue(CurrentGold, RealMatch::kGold);
	// Side 0's row is filled, with Plimps that neither strike nor pop while the turns below pass.
	while (match.FieldOf(0).HasSpaceForPlimps())
		match.PlaceDummy(0, 30, 9);
	ASSERT_TRUE(match.PlayNew("ButterflyNet", &caught));
	match.PassTurns(2);
	ASSERT_EQ(match.Side(0).hand->cards.size(), 1u);
	EXPECT_EQ(match.Side(0).hand->cards.front()->data->name, "Boltbiter");
	// The card must belong to its new holder and not to the side that first played it.
	EXPECT_EQ(&match.Side(0).hand->cards.front()->player, &match.Side(0));
	EXPECT_TRUE(match.FieldOf(1).plimps.empty() && match.FieldOf(1).traps.empty());
}

TEST(CardCombinations, TurningBackTheClockLeavesWhomNoHandHasRoomFor)
{
	RealMatch match;
	// Seven cards leave room for one more, while two units are to be sent back. The Plimp gets the
	// place, and the Monkey has to stay on the board and not vanish.
	for (int card = 0; card < 7; ++card)
		match.GiveCard(1, "Puffling");
	match.PlaceMonkey(1, "Deckhand");
	match.PlaceDummy(1, 5, 3);
	ASSERT_TRUE(match.PlayNew("TurnBackTheClock"));
	EXPECT_EQ(match.Side(1).hand->cards.size(), 8u);
	EXPECT_EQ(match.FieldOf(1).monkeys.size(), 1u);
}

TEST(CardCombinations, AFerrymonkeyLeavesBehindWhoFindsNoRoom)
{
	RealMatch match;
	for (const int slot : {0, 2})
		match.PlaceMonkey(0, "Deckhand", slot, {{CurrentAmmo, 0}});
	for (int card = 0; card < 7; ++card)
		match.GiveCard(0, "Puffling");
	// Both neighbours are empty but the hand has one free place, so one goes back as the eighth
	// card and the other stays beside the Ferrymonkey.
	ASSERT_TRUE(match.PlayNew("Ferrymonkey", nullptr, 1));
	EXPECT_EQ(match.FieldOf(0).monkeys.size(), 2u);
	EXPECT_EQ(match.Side(0).hand->cards.size(), 8u);
}

TEST(CardCombinations, AShiftChangeThatStaysInAFullHandLosesNobody)
{
	RealMatch match;
	// It also draws, but only if there is room after all.
	const auto& leaver = match.PlaceMonkey(0, "MapRunner");
	// With two charges the card stays in hand after the first play, so together with the seven
	// Jugglers the hand of 8 is full when the swap begins.
	Simulation::Card& change = match.GiveCard(0, "ShiftChange", {{CardPlayCharges, 2}});
	for (int card = 0; card < 7; ++card)
		match.GiveCard(0, "Juggler");
	ASSERT_TRUE(match.Play(change, &leaver));
	EXPECT_EQ(match.Side(0).hand->cards.back()->data->name, "MapRunner");
	// Whatever room the swap needs, the limit of the hand has to be what it was.
	EXPECT_EQ(match.HeroOf(0).GetInt(MaxHandSize), 8);
}

TEST(CardCombinations, AMapRunnerDrawsForWhoeverAPowerPutsInItsPlace)
{
	for (const std::string_view power : {"ShiftChange", "Apprenticeship"}) {
		RealMatch match;
		const auto& runner = match.PlaceMonkey(0, "MapRunner");
		match.GiveCard(0, "Juggler");
		ASSERT_TRUE(match.PlayNew(power, &runner));
		// Either power alone would leave one card in hand, so the second is the one that the
		// MapRunner drew.
		EXPECT_EQ(match.Side(0).hand->cards.size(), 2u) << power;
	}
}

TEST(CardCombinations, ASaleThatIsHeldTwicePaysForEachCard)
{
	RealMatch match;
	// No cost and no draw, so the gold changes by what the sale pays and nothing else.
	Simulation::Card& sale = match.GiveCard(0, "RummageSale", {{CardPlayCharges, 2}, {CostToPlayCard, 0}, {CardDrawAmount, 0}});
	match.GiveCard(0, "Drizzlet");
	match.GiveCard(0, "Puffling");
	// Running totals: the first play brings 2 gold, the second 1 more.
	for (const int earned : {2, 3}) {
		ASSERT_TRUE(match.Play(sale));
		EXPECT_EQ(match.HeroOf(0).GetInt(CurrentGold), RealMatch::kGold + earned);
	}
}

TEST(CardCombinations, AnApprenticeIsNotMissed)
{
	RealMatch match;
	match.PlaceMonkey(0, "Patchworker");
	const auto& apprentice = match.PlaceMonkey(0, "Deckhand");
	ASSERT_TRUE(match.PlayNew("Apprenticeship", &apprentice));
	// The Patchworker must not treat a Monkey that a power exchanges as one that was lost, so no
	// card comes.
	EXPECT_TRUE(match.Side(0).hand->cards.empty());
}

TEST(CardCombinations, AKnotTierHearsOfAPlotTwist)
{
	RealMatch match;
	match.PlaceMonkey(0, "KnotTier");
	const auto& own = match.PlaceDummy(0, 5, 0);
	const auto& front = match.PlaceDummy(1, 9, 3);
	ASSERT_TRUE(match.PlayNew("PlotTwist", &own));
	// The twist swaps the delays, 0 and 3. The KnotTier then answers on the enemy's Plimp, with 1
	// more delay and 1 damage: 0 becomes 1, and 9 health become 8.
	EXPECT_EQ(front.GetInt(CurrentDelay), 1);
	EXPECT_EQ(own.GetInt(CurrentDelay), 3);
	EXPECT_EQ(HealthOf(front), 8);
}

TEST(CardCombinations, ASparkletThatADowndraughtSpeedsUpStillTossesItsCoin)
{
	bool grew = false;
	for (int toss = 0; toss < 20; ++toss) {
		RealMatch match;
		// Skipping a different count of random numbers each time gives the matches different
		// tosses.
		for (int draws = 0; draws < toss; ++draws)
			match.sim.random.Next();
		match.PlacePlimp(0, "Downdraught");
		ASSERT_TRUE(match.PlayNew("Sparklet"));
		// One win in the twenty tosses is enough; without the toss the health would stay at 1 in
		// all of them.
		grew |= match.FieldOf(0).plimps.back()->GetInt(CurrentHealth) > 1;
	}
	EXPECT_TRUE(grew);
}

} // namespace
