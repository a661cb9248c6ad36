// Each card and ability does what its text says, and nothing else: it is used on a prepared board, which is then
// compared with a twin where it was not. Expectations name the card's variables as its text does, so they outlast balancing.

#include "cards/real_match.h"
#include "common/records/text_source.h"
#include "data/card_text_converter.h"

#include <fmt/core.h>
#include <map>

namespace {

using enum VariableId;
using Simulation::Monkey;

// The row of the enemy holds "front", "middle" and the small "back". Our side has the Plimp "ally", the unloaded monkey
// "mate" in the slot beside the one that cards are played to, and two Pufflings in the graveyard. The enemy's monkey is
// "rival". Each hand holds one card.
class Board : public RealMatch {
public:
	explicit Board(HeroId hero) : RealMatch(Options(hero))
	{
		for (int buried = 0; buried < 2; ++buried) {
			PlacePlimp(0, "Puffling", {{CurrentHealth, 0}, {PlimptoniumModifier, 0}});
			sim.RunChecks();
		}
		Side(0).SetPlayerHealth(20);
		named = {{"hero", &HeroOf(0)}, {"enemy", &HeroOf(1)}, {"front", &PlaceDummy(1, 30, 3)}, {"middle", &PlaceDummy(1, 30, 4)},
			{"back", &PlaceDummy(1, 1, 5)}, {"ally", &PlaceDummy(0, 30, 5)},
			{"mate",
				&PlaceMonkey(0, "Deckhand", 1, {{CurrentAmmo, 0}, {MaxAmmo, 1}, {CurrentReloadDelay, 9}, {MaxReloadDelay, 9}})},
			{"rival", &PlaceMonkey(1, "Deckhand")}, {"ownCard", &GiveCard(0, "Thunderloaf")},
			{"enemyCard", &GiveCard(1, "Thunderloaf")}, {"enemyDeckCard", Side(1).deck->cards.back()}};
	}

	VariableObject* Find(std::string_view name) const { return named.contains(name) ? *named.Find(name) : nullptr; }

	std::string NamesOf(const TargetIds& ids) const
	{
		std::string names;
		for (const auto& [name, object] : named) {
			if (std::ranges::count(ids, object->id) > 0)
				names += (names.empty() ? "" : " ") + name;
		}
		return names;
	}

	// For free, so that neither gold nor Plimptonium shows among the changes.
	void PlayCard(std::string_view name, std::string_view target)
	{
		EXPECT_TRUE(Play(GiveCard(0, name, {{CostToPlayCard, 0}}), Find(target), 2));
		for (VariableObject* unit : Units()) {
			if (unit->dataName == name && !IsNamed(unit))
				it = unit;
		}
	}

	// As in "front CurrentHealth -3, back gone, new own Puffling 2".
	std::string ChangesFrom(const Board& twin) const
	{
		std::string changes;
		const auto note = [&](const std::string& change) { changes += (changes.empty() ? "" : ", ") + change; };
		for (const auto& [name, object] : named) {
			if (object->IsDestroyed() != twin.Find(name)->IsDestroyed()) {
				note(name + " gone");
				continue;
			}
			for (const VariableId variable : kWatched) {
				if (const int change = object->GetInt(variable) - twin.Find(name)->GetInt(variable))
					note(fmt::format("{} {} {:+}", name, ToString(variable), change));
			}
		}
		for (const VariableId variable : {MaxHealth, CurrentDelay, BasicDamage, TempAmmo}) {
			if (const int change = it ? it->GetInt(variable) - it->GetBaseValue(variable) : 0)
				note(fmt::format("it {} {:+}", ToString(variable), change));
		}
		for (const auto& [kind, count] : Newcomers())
			note(fmt::format("new {} {}", kind, count));
		return changes;
	}

	// How many things flew or lit up, for both players, beyond those of the twin.
	int ShownBeyond(const Board& twin) const
	{
		const auto shown = [](const Board& board) {
			return board.Count<CreateProjectileEvent>() + board.Count<TargetPlayEffectEvent>();
		};
		return shown(*this) - shown(twin);
	}

	// The unit that the card placed. The twin has none.
	VariableObject* it = nullptr;

private:
	static constexpr VariableId kWatched[] = {CurrentHealth, MaxHealth, CurrentArmor, CurrentShield, CurrentDelay, IsOnFire,
		IsStunned, BasicDamage, CurrentAmmo, TempAmmo, Detect, CostToPlayCard, CurrentGold, CurrentTurnGold, CurrentPlimptonium,
		CurrentHandCount};

	bool IsNamed(const VariableObject* unit) const { return !NamesOf({unit->id}).empty(); }

	Targets Units() const
	{
		Targets units;
		for (const int side : {0, 1}) {
			units.Append(FieldOf(side).plimps);
			units.Append(FieldOf(side).monkeys);
		}
		return units;
	}

	std::map<std::string, int> Newcomers() const
	{
		std::map<std::string, int> counts;
		for (const VariableObject* unit : Units()) {
			const char* side = unit->player.playerIndex == 0 ? "own" : "enemy";
			if (unit != it && !IsNamed(unit))
				++counts[fmt::format("{} {}{}", side, unit->GetBool(IsUndead) ? "undead " : "", unit->dataName)];
		}
		return counts;
	}

	OrderedMap<std::string, VariableObject*> named;
};

// What happens next, on both boards.
using Step = std::function<void(Board&)>;

Step Turns(int count)
{
	return [count](Board& board) { board.PassTurns(count); };
}

Step Pops(std::string name)
{
	return [name](Board& board) {
		if (VariableObject* plimp = name == "it" ? board.it : board.Find(name))
			plimp->SetValue(CurrentHealth, 0);
		board.sim.RunChecks();
	};
}

Step Shoots(std::string target)
{
	return [target](Board& board) { EXPECT_TRUE(!board.it || board.Attack(*board.it->As<Monkey>(), *board.Find(target))); };
}

Step Picks(std::vector<std::string> names)
{
	return [names](Board& board) {
		std::vector<ObjectId> ids;
		for (const std::string& name : names)
			ids.push_back(board.Find(name)->id);
		board.Side(0).PlayerPickTargets(ids);
	};
}

Step Plays(std::string card)
{
	return [card](Board& board) { EXPECT_TRUE(board.PlayNew(card)); };
}

void PicksACard(Board& board)
{
	if (!board.Side(0).offeredCards.empty())
		board.Side(0).PlayerPickPreviewCard(board.Side(0).offeredCards.back());
}

// Which object is chosen, and which could have been.
struct Aim {
	std::string_view at;
	std::string_view offered;
};
constexpr Aim kEnemyPlimp = {"middle", "front middle back"};
constexpr Aim kOwnPlimp = {"ally", "ally"};
constexpr Aim kOwnMonkey = {"mate", "mate"};
constexpr Aim kEnemyMonkey = {"rival", "rival"};

struct CardCase {
	std::string_view card;
	std::string_view changes;
	Aim aim = {};
	Step then = {};
};

// clang-format off
const CardCase kCardCases[] = {
	{"DoubleRedPlimp", "hero CurrentHandCount +1"},
	{"SwarmRedPlimp", "new own RedPlimp {SpawnAmount}"},
	{"HatSnatcher", "hero CurrentHandCount +1, enemy CurrentHealth -{CurrentHealth}", {}, Turns(1)},
	{"Tailwinder", "ally CurrentDelay -{DelayAmount}"},
	{"Icicling", "rival IsStunned +1"},
	{"Dampsquib", "hero CurrentHandCount +1", {}, Pops("it")},
	{"Cloudnanny", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}, it CurrentDelay -1", {}, Turns(2)},
	{"Monsoonling", "it MaxHealth +2"},
	{"Staticling", "hero CurrentPlimptonium +{PlimptoniumAmount}"},
	{"Cracklepuff", "enemy CurrentHealth -{DamageAmount}", {}, Pops("it")},
	{"Emberpuff", "front IsOnFire +1"},
	{"GoldenPlimp", "hero CurrentGold +{GoldAmount}, hero CurrentTurnGold +{GoldAmount}, it CurrentDelay -1", {}, Turns(2)},
	{"Wicksnuffer", "enemyCard CostToPlayCard +{CardCostAmount}"},
	{"Broodcloud", "new own RedPlimp 1", {}, Turns(2)},
	{"CumulusRex", "new own Puffling {SpawnAmount}", {}, Pops("it")},
	{"MotherMonsoon", "new own undead Puffling {SpawnAmount}"},

	{"NetCaster", "middle CurrentDelay +{DelayAmount}", {}, Picks({"middle"})},
	{"CogTinker", "new own WindUpHelper 1"},
	{"SpringWinder", "mate TempAmmo +{AmmoAmount}"},
	{"LanternBearer", "mate Detect +1"},
	{"Lamplighter", "front CurrentHealth -{BasicDamage}, front IsOnFire +1", {}, Shoots("front")},
	{"PepperGrinder", "front CurrentHealth -{DamageAmount}, middle CurrentHealth -{BasicDamage}, back gone", {}, Shoots("middle")},
	{"Herbalist", "hero CurrentHealth +{HealAmount}", {}, Turns(2)},
	{"Drummer", "mate BasicDamage +{DamageAmount}"},
	{"BellRinger", "front CurrentHealth -{BasicDamage}, front IsStunned +1", {}, Shoots("front")},
	{"Scribe", "hero CurrentHandCount +1"},
	{"Cartographer", "hero CurrentHandCount +1"},
	{"WizardMonkey", "it TempAmmo +{AmmoAmount}", {}, Plays("WarmSoup")},
	{"GrandNarrator", "hero CurrentHandCount +1, back gone", {}, Shoots("back")},
	{"GrandNarrator", "front CurrentHealth -{BasicDamage}", {}, Shoots("front")},

	{"PinPrick", "middle CurrentHealth -{DamageAmount}", kEnemyPlimp},
	{"FallingFlowerpot", "middle CurrentHealth -{DamageAmount}", kEnemyPlimp},
	{"HatpinVolley", "front CurrentHealth -{DamageAmount}, back gone", {}, Picks({"front", "back"})},
	{"PepperCloud", "front CurrentHealth -{DamageAmount}, middle CurrentHealth -{DamageAmount}, back gone"},
	{"ChimneySparks", "front IsOnFire +1, middle IsOnFire +1, back IsOnFire +1"},
	{"SunThroughGlass", "enemy CurrentHealth -{DamageAmount}"},
	{"DroppedAnchor", "middle gone", kEnemyPlimp},
	{"WarmSoup", "hero CurrentHealth +{HealAmount}"},
	{"StoutUmbrella", "hero CurrentShield +{ShieldAmount}"},
	{"FreshInk", "hero CurrentHandCount +{CardDrawAmount}"},
	{"ChartTheSkies", "hero CurrentHandCount +1", {}, PicksACard},
	{"LuckyPenny", "hero CurrentGold +{GoldAmount}"},
	{"MarketDay", "ownCard CostToPlayCard -{CardCostAmount}"},
	{"BottledLightning", "hero CurrentPlimptonium +{PlimptoniumAmount}"},
	{"OilCan", "mate CurrentAmmo +1, mate TempAmmo +{AmmoAmount}", kOwnMonkey},
	{"ElbowGrease", "mate BasicDamage +{DamageAmount}, mate CurrentAmmo +1", kOwnMonkey},
	{"FairWind", "ally CurrentDelay -{DelayAmount}", kOwnPlimp},
	{"RisingDamp", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}", kOwnPlimp},
	{"ColdSnap", "ally CurrentArmor +{ArmorAmount}, ally CurrentShield +{ShieldAmount}", kOwnPlimp},
	{"SecondShower", "new own undead Puffling {SpawnAmount}"},
	{"Headwind", "enemyDeckCard CostToPlayCard +{CardCostAmount}"},
	{"Lullaby", "hero CurrentHandCount +1, rival IsStunned +1", kEnemyMonkey},
	{"CurfewBell", "rival IsStunned +1"},
	{"StageTrapdoor", "rival gone", kEnemyMonkey},
	{"ReturnToSender", "enemy CurrentHandCount +1, middle gone", kEnemyPlimp},
	{"Switcheroo", "back gone, new own Drizzlet 1", {"back", "back"}},
	{"WashingLine", "middle CurrentHealth -{DamageAmount}", kEnemyPlimp, Turns(3)},
};
// clang-format on

// Their effects do not show on this board, and have tests of their own.
constexpr std::string_view kTestedElsewhere[] = {"RoadWorks", "LensGrinder", "LighthouseWarden"};

TEST(CardEffects, EachCardDoesWhatItsTextSays)
{
	for (const CardCase& test : kCardCases) {
		SCOPED_TRACE(test.card);
		Board twin(HeroId::Harrow), board(HeroId::Harrow);
		auto& sample = board.Side(0).CreateCard(board.data.store.Get<CardData>(test.card));
		EXPECT_EQ(sample.DoesPlayCardRequiresTarget() ? board.NamesOf(sample.GetPlayTargets()) : "", test.aim.offered);

		board.PlayCard(test.card, test.aim.at);
		if (test.then) {
			test.then(board);
			test.then(twin);
		}
		EXPECT_EQ(
			board.ChangesFrom(twin), CardTextConverter::ConvertUnLocalizedString(test.changes, sample.data->AllVariables()));
		// A card that can be played twice only returns to the hand.
		EXPECT_TRUE(board.ShownBeyond(twin) > 0 || sample.GetInt(CardPlayCharges) > 1);
	}
}

TEST(CardEffects, EveryCardWithATextHasACase)
{
	for (const CardData* card : GameData::Shipped().All().allCardsData.allCards) {
		const bool hasCase = std::ranges::count(kCardCases, card->name, &CardCase::card) > 0;
		const bool hasText = TableTextSource::English().ContainsKey(card->cardArtData->DescriptionKey());
		const bool hasEffect = card->Type() == CardType::Power || !card->customTriggers.empty();
		EXPECT_EQ(hasCase || std::ranges::count(kTestedElsewhere, card->name) > 0, hasText) << card->name;
		EXPECT_TRUE(hasText || !hasEffect) << card->name;
	}
}

TEST(CardEffects, EachAbilityDoesWhatItsTextSaysAndTakesItsCost)
{
	struct AbilityCase {
		HeroId hero;
		int ability;
		std::string_view changes;
		Aim aim = {};
	};
	using enum HeroId;
	// clang-format off
	const AbilityCase cases[] = {
		{Harrow, 1, "middle CurrentHealth -{FirstAbilityDamage}", kEnemyPlimp},
		{Harrow, 2, "mate CurrentAmmo +1"},
		{Harrow, 3, "mate BasicDamage +{ThirdAbilityAmount}, new own Hailstone 1"},
		{Pyralis, 1, "middle IsOnFire +1", kEnemyPlimp},
		{Pyralis, 2, "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}, "
			"ally CurrentDelay -{SecondAbilityAmount}", kOwnPlimp},
		{Pyralis, 3, "enemy CurrentHealth -{ThirdAbilityDamage}, front IsOnFire +1, middle IsOnFire +1, back IsOnFire +1"},
		{Solenne, 2, "ally CurrentShield +{SecondAbilityAmount}", kOwnPlimp},
		{Solenne, 3, "new own undead Puffling {ThirdAbilityAmount}"},
		{DreadPlimpArmouredCore, 1, "ally CurrentArmor +{FirstAbilityAmount}", kOwnPlimp},
		{DreadPlimpArmouredCore, 2, "hero CurrentShield +{SecondAbilityAmount}"},
		{DreadPlimpArmouredCore, 3, "new own Hailstone {ThirdAbilityAmount}"},
	};
	// clang-format on
	for (const auto& [heroId, ability, changes, aim] : cases) {
		SCOPED_TRACE(fmt::format("{} {}", ToString(heroId), ability));
		Board twin(heroId), board(heroId);
		Hero& hero = board.HeroOf(0);
		EXPECT_EQ(hero.DoesHeroAbilityRequiresTarget(ability) ? board.NamesOf(hero.GetAbilityTargets(ability)) : "", aim.offered);

		board.Side(0).SetPlayerPlimptonium(hero.GetAbilityCost(ability) - 1);
		EXPECT_FALSE(board.UseAbility(0, ability, board.Find(aim.at)));
		board.Side(0).SetPlayerPlimptonium(hero.GetAbilityCost(ability));
		EXPECT_TRUE(board.UseAbility(0, ability, board.Find(aim.at)));
		EXPECT_EQ(board.ChangesFrom(twin), CardTextConverter::ConvertUnLocalizedString(changes, hero.data->AllVariables()));
		EXPECT_GT(board.ShownBeyond(twin), 0);
	}
}

TEST(CardEffects, SolenneHealsOnlyWhenHerOwnPlimpIsPopped)
{
	Board board(HeroId::Solenne);
	const Hero& solenne = board.HeroOf(0);
	const int health = HealthOf(solenne);
	Pops("back")(board);
	EXPECT_EQ(HealthOf(solenne), health);
	Pops("ally")(board);
	EXPECT_EQ(HealthOf(solenne), health + solenne.GetInt(FirstAbilityAmount));
	EXPECT_FALSE(board.UseAbility(0, 1));
}

TEST(CardEffects, RoadWorksBlocksAPlaceAndDraws)
{
	RealMatch match;
	EXPECT_TRUE(match.PlayNew("RoadWorks"));
	EXPECT_EQ(match.FieldOf(1).plimpBlockers.size(), 1u);
	EXPECT_EQ(match.Side(0).hand->cards.size(), 1u);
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
