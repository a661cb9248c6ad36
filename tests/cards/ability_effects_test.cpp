// Each ability does what its text says, and nothing else.

#include "cards/effect_board.h"
#include "data/card_text_converter.h"

namespace {

using namespace EffectBoard;
using enum HeroId;

// One ability and all that it may change, told by comparing a board where it was used with a twin
// where it was not.
struct AbilityCase {
	HeroId hero;
	int ability;
	// Names each change by unit or card, variable and amount. Braces are filled in from the hero's
	// own record, so a new balance value needs no new case. A plain number follows from the setup:
	// LancerVane's second deals 7 because the hero is given a shield of 7.
	std::string_view changes;
	// Holds both the target to use and the names of all targets that must be offered. Left empty,
	// it stands for an ability without a target.
	Aim aim = {};
	// Runs on both boards, so what it does is not part of the difference.
	Step before = {};
};

// clang-format off
const AbilityCase kAbilityCases[] = {
	{Harrow, 1, "middle CurrentHealth -{FirstAbilityDamage}", kEnemyPlimp},
	{Harrow, 2, "mate CurrentAmmo +1"},
	{Harrow, 3, "mate BasicDamage +{ThirdAbilityAmount}, new own Hailstone 1"},
	{Pyralis, 1, "middle IsOnFire +1", kEnemyPlimp},
	{Pyralis, 2, "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}, "
		"ally CurrentDelay -{SecondAbilityAmount}", kOwnPlimp},
	{Pyralis, 3, "enemy CurrentHealth -{ThirdAbilityDamage}, front IsOnFire +1, middle IsOnFire +1, back IsOnFire +1"},
	{Solenne, 2, "ally CurrentShield +{SecondAbilityAmount}", kOwnPlimp},
	{Solenne, 3, "new own undead Puffling 2", {}, Sets("hero", ThirdAbilityAmount, 2)},
	{Fernwald, 2, "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}, ally CurrentDelay +{DelayAmount}", kOwnPlimp},
	{Fernwald, 3, "ally CurrentHealth +20, ally MaxHealth +20", kOwnPlimp, Sets("ally", CurrentHealth, 20)},
	{Lunet, 2, "hero CurrentHandCount +1", {}, HasAPowerInTheDeck},
	{Lunet, 3, "power CardPlayCharges +1", {}, Holds(0)},
	{Kestrel, 1, "new own Breezelet 1"},
	{Kestrel, 2, "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}"},
	{Kestrel, 3, "new own Breezelet {ThirdAbilityAmount}"},
	{LancerVane, 1, "hero CurrentShield +{FirstAbilityAmount}"},
	{LancerVane, 2, "middle CurrentHealth -7", kEnemyPlimp, Sets("hero", CurrentShield, 7)},
	{LancerVane, 3, "hero CurrentShield +{ThirdAbilityAmount}, enemy CurrentHealth -{ThirdAbilityAmount}"},
	{MountainFernwald, 1, "new own WolfPup 1"},
	{MountainFernwald, 2, "mate BasicDamage +{DamageAmount}"},
	{MountainFernwald, 3, "enemy CurrentHealth -2, front CurrentHealth -2, middle CurrentHealth -2, back gone", {},
		[](Board& board) { board.Name("pup", board.PlaceMonkey(0, "WolfPup")); }},
	{Nocturna, 1, "middle CurrentDelay +{DelayAmount}", kEnemyPlimp},
	{Nocturna, 2, "rival IsStunned +1"},
	{Nocturna, 3, "front CurrentDelay +{DelayAmount}, middle CurrentDelay +{DelayAmount}, back CurrentDelay +{DelayAmount}, "
		"ally CurrentDelay -{DelayAmount}"},

	{DreadPlimpArmouredCore, 1, "ally CurrentArmor +{FirstAbilityAmount}", kOwnPlimp},
	{DreadPlimpArmouredCore, 2, "hero CurrentShield +{SecondAbilityAmount}"},
	{DreadPlimpArmouredCore, 3, "new own Hailstone {ThirdAbilityAmount}"},
	{DreadPlimpDeckManipulation, 1, "enemy CurrentDeckCount +1"},
	{DreadPlimpDeckManipulation, 2, "enemyCard CostToPlayCard +{CardCostAmount}"},
	{DreadPlimpDeckManipulation, 3, "hero CurrentHandCount +{ThirdAbilityAmount}, ownCard CostToPlayCard -{CardCostAmount}"},
	{DreadPlimpBoardDestruction, 1, "rival IsStunned +1", kEnemyMonkey},
	{DreadPlimpBoardDestruction, 2, "front CurrentHealth -{SecondAbilityDamage}, middle CurrentHealth -{SecondAbilityDamage}, "
		"back gone"},
	{DreadPlimpBoardDestruction, 3, "dear gone", {}, [](Board& board) { board.Name("dear", board.PlaceMonkey(1, "AnchorHauler")); }},
	{MilitaryPlimp, 1, "new own Puffling 1"},
	{MoustachePlimp, 1, "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}", kOwnPlimp},
	{ShacoPlimp, 1, "ally CurrentDelay -{DelayAmount}", kOwnPlimp},
	{FrenchMorionPlimp, 1, "enemy CurrentHealth -{DamageAmount}"},
	{ModernCamoPlimp, 1, "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}, ally HasCamo +1", kOwnPlimp},
};
// clang-format on

TEST(AbilityEffects, EachDoesWhatItsTextSaysAndTakesItsCost)
{
	for (const auto& [heroId, ability, changes, aim, before] : kAbilityCases) {
		SCOPED_TRACE(fmt::format("{} {}", ToString(heroId), ability));
		// Both have the same hero, so only the use of the ability can set them apart.
		Board twin(heroId), board(heroId);
		if (before) {
			before(board);
			before(twin);
		}
		Hero& hero = board.HeroOf(0);
		// An ability that asks for no target gives an empty text, which must match an aim that was
		// left out.
		EXPECT_EQ(hero.DoesHeroAbilityRequiresTarget(ability) ? board.NamesOf(hero.GetAbilityTargets(ability)) : "", aim.offered);

		// One short of the cost has to be refused. The exact cost is then enough, and a trace of
		// the refused try would show up among the changes.
		board.Side(0).SetPlayerPlimptonium(hero.GetAbilityCost(ability) - 1);
		EXPECT_FALSE(board.UseAbility(hero, ability, board.Find(aim.at)));
		board.Side(0).SetPlayerPlimptonium(hero.GetAbilityCost(ability));
		EXPECT_TRUE(board.UseAbility(hero, ability, board.Find(aim.at)));
		// No case lists CurrentPlimptonium, though such a change is reported, as Lunet's passive
		// shows below. So the cost must be gone in full, leaving what the twin has.
		EXPECT_EQ(board.ChangesFrom(twin), CardTextConverter::ConvertUnLocalizedString(changes, hero.data->AllVariables()));
		EXPECT_GT(board.ShownBeyond(twin), 0);
	}
}

// The twin's hero is Harrow, who has no passive ability.
TEST(AbilityEffects, PassiveOnesWorkByThemselvesAndOnlyForTheirOwnSide)
{
	const Step hasAPlimpNearlyThere = [](Board& board) { board.Name("near", board.PlaceDummy(0, 30, 1)); };
	// The cases give both sides an occasion, but expect only one gain. For Solenne an enemy plimp
	// and an own one pop, yet the heal comes once. For Lunet a penny is played before and after
	// the turn passes.
	const std::tuple<HeroId, Step, std::string_view> cases[] = {
		{Solenne, Both(Pops("back"), Pops("ally")), "hero CurrentHealth +{HealAmount}"},
		{Fernwald, Both(hasAPlimpNearlyThere, Turns(2)),
			"ally CurrentHealth +{FirstAbilityAmount}, ally MaxHealth +{FirstAbilityAmount}"},
		{Lunet, Both(Plays("LuckyPenny"), Both(Turns(1), Plays("LuckyPenny"))), "hero CurrentPlimptonium +{PlimptoniumAmount}"},
	};
	for (const auto& [heroId, step, changes] : cases) {
		SCOPED_TRACE(ToString(heroId));
		Board twin(Harrow), board(heroId);
		// A passive first ability cannot be used by hand.
		EXPECT_FALSE(board.UseAbility(board.HeroOf(0), 1));
		// The same step on both boards cancels out, and what is left is the work of the passive. A
		// twin with the same hero would gain just as much and hide it.
		step(board);
		step(twin);
		EXPECT_EQ(
			board.ChangesFrom(twin), CardTextConverter::ConvertUnLocalizedString(changes, board.HeroOf(0).data->AllVariables()));
	}
}

TEST(AbilityEffects, APowerIsDoubledOnlyOnceAndTheRarestNever)
{
	RealMatch match(RealMatch::Options(HeroId::Lunet));
	Simulation::Card& power = match.GiveCard(0, "BottledLightning");
	const Simulation::Card& superRare = match.GiveCard(0, "Switcheroo");
	// Pays for the ability and compiles the actions anew each time, so a refusal can only come
	// from a lack of cards that may be doubled.
	const auto isDoubled = [&] {
		match.Side(0).SetPlayerPlimptonium(10);
		match.Side(0).CompileAndSendAvailableActions();
		return match.UseAbility(match.HeroOf(0), 3);
	};
	EXPECT_TRUE(isDoubled());
	// The power goes from one charge to two, and playing it leaves one. It stays in the hand but
	// counts as doubled, and Switcheroo is no choice either, so the next try fails.
	EXPECT_TRUE(match.Play(power));
	EXPECT_FALSE(isDoubled());
	EXPECT_EQ(power.GetInt(VariableId::CardPlayCharges), 1);
	EXPECT_EQ(superRare.GetInt(VariableId::CardPlayCharges), 1);
}

TEST(AbilityEffects, TheyFindTheirTargetsWithoutGold)
{
	for (const HeroId hero : {HeroId::Harrow, HeroId::Pyralis, HeroId::LancerVane, HeroId::Nocturna}) {
		RealMatch match(RealMatch::Options(hero));
		match.PlaceDummy(1, 10, 3);
		// LancerVane's second deals as much damage as there is shield, so the hero needs some.
		match.HeroOf(0).SetValue(VariableId::CurrentShield, 3);
		// These abilities are paid for with plimptonium alone, so having no gold must not empty
		// their lists of targets.
		match.Side(0).SetPlayerGold(0);
		match.Side(0).SetPlayerPlimptonium(4);
		match.Side(0).CompileAndSendAvailableActions();
		EXPECT_TRUE(std::ranges::any_of(match.Side(0).availableActions->canUseHeroAbility, [](const UseHeroAbility& ability) {
			// The one dummy is the only target, so exactly one must be listed.
			return ability.valid && ability.requiresATarget && ability.validTargets.size() == 1;
		})) << ToString(hero);
	}
}

TEST(AbilityEffects, HarrowsThirdNeedsAMonkeyOrRoomForItsHailstone)
{
	RealMatch match;
	// Paid for just once: the refused use below must leave it untouched for the second one.
	match.Side(0).SetPlayerPlimptonium(match.HeroOf(0).GetAbilityCost(3));
	while (match.FieldOf(0).HasSpaceForPlimps())
		match.PlaceDummy(0, 5, 3);
	// Without a monkey and with a full track neither half of the ability can happen. A monkey
	// alone is then enough, although there is still no room for the Hailstone.
	EXPECT_FALSE(match.UseAbility(match.HeroOf(0), 3));
	match.PlaceMonkey(0, "Deckhand");
	EXPECT_TRUE(match.UseAbility(match.HeroOf(0), 3));
}

TEST(AbilityEffects, EveryHeroHasARecordAndEachOfItsActiveAbilitiesACase)
{
	for (const HeroId heroId : EnumValues<HeroId>()) {
		if (heroId == None)
			continue;
		const HeroData* hero = GameData::Shipped().All().allHeroesData.GetHero(heroId);
		// Stops the test here, since the record is read right below.
		ASSERT_NE(hero, nullptr) << ToString(heroId);
		// A passive first ability takes one off the count. Solenne, whose first is passive, has
		// two cases. A new hero or ability without a case fails here.
		EXPECT_EQ(std::ranges::count(kAbilityCases, heroId, &AbilityCase::hero),
			hero->StartingValue(AbilityCount) - hero->StartingValue(IsFirstAbilityPassive))
			<< hero->name;
	}
}

} // namespace
