// Each card does what its text says, and nothing else.
// Expectations name the card's variables as its text does, so they outlast balancing.

#include "cards/effect_board.h"
#include "common/records/text_source.h"
#include "data/card_text_converter.h"

namespace {

using namespace EffectBoard;

// One row of the table below. The test prepares two boards alike with `before`, plays the card on
// one of them, runs `then` on both and compares them. What both boards went through cancels out,
// so `changes` lists just what the card added. The same card may have several rows, one for each
// situation worth telling apart.
struct CardCase {
	// The name under which the card store knows the card. It is also what the second test looks
	// for, where one row is enough to cover a card.
	std::string_view card;
	// Names in braces are filled in from the card's data, not from `numbers`. A row that sets a
	// number itself therefore writes the result out, as HarbourFeast does with +2 for a HealAmount
	// of 1. An empty text expects no difference between the boards.
	std::string_view changes;
	// Holds the target the card is played at and the names of the targets it should offer. Left
	// empty, it also checks that the card asks for no target.
	Aim aim = {};
	// What happens after the card was played. It runs on the twin too, where the card was not
	// played, so a step has to cope with `board.it` being null.
	Step then = {};
	// Prepares both boards before the card exists. A step here has no `it` to work on and should
	// use the named pieces.
	Step before = {};
	// What the card's own numbers are here, where the changes are worked out from them.
	VariableMap numbers = {};
};

// Like RivalShootsIt, but with damage high enough to pop a plimp instead of scratching it.
// Slushbucket's rows use it to see what is left of its effect two and three turns after the shot.
void RivalPopsIt(Board& board)
{
	// The damage is raised on both boards, so it does not turn up as a change of the rival.
	board.Find("rival")->SetValue(BasicDamage, 50);
	RivalShootsIt(board);
}

// One point of damage each.
void RivalPokesItTwice(Board& board)
{
	// Dereferenced without a test: the rival has to be standing on both boards when this step
	// runs.
	VariableObject& rival = *board.Find("rival");
	// With 1 damage, `it` can take a second hit. GnatCloud's row needs both, as it expects one
	// shield with ShieldAmount and TriggerAmount set to 1.
	rival.SetValue(BasicDamage, 1);
	// Enough ammo for both attacks of this step.
	rival.SetValue(CurrentAmmo, 2);
	RivalShootsIt(board);
	// The twin has no `it`, and on the other board it may be gone after the first shot, so the
	// second attack is made only while there is something to hit.
	if (board.it)
		EXPECT_TRUE(board.Attack(*rival.As<Monkey>(), *board.it));
	// Evens out the ammo. The rival that shot twice went from 2 to 0, while one with nothing to
	// shoot at could still hold 2, and that would be reported as a change of the rival.
	rival.SetValue(CurrentAmmo, 0);
}

// Meant for `before`, so that both boards have the neighbour. Its name lets a row say what happens
// to it, as in "neighbour IsStunned +1".
void RivalHasANeighbour(Board& board)
{
	// The slot is counted from where the rival stands, so it stays next to the rival if the
	// board's layout moves. That slot has to be free.
	board.Name("neighbour", board.PlaceMonkey(1, "Deckhand", board.Find("rival")->As<Monkey>()->boardIndex + 1));
}

// The guard takes the same slot as the neighbour of RivalHasANeighbour, so a row can use one of
// the two steps but not both.
void HasARivalGuard(Board& board)
{
	board.Name("guard", board.PlaceMonkey(1, "UmbrellaGuard", board.Find("rival")->As<Monkey>()->boardIndex + 1));
	// Without ammo the guard has nothing to shoot with when a row passes turns, which keeps its
	// own attacks out of the comparison.
	board.Find("guard")->SetValue(CurrentAmmo, 0);
}

// Gives the player a second monkey besides the mate, for cards that look at cooks or count the
// fallen. It takes slot 4, as do HasAPup and FillsTheRow, so these do not go together in one row.
void HasACook(Board& board)
{
	board.Name("cook", board.PlaceMonkey(0, "PotScrubber", 4));
}

// Puts the pup into slot 4 on the player's side. CloudWolf's row then takes it away again with
// Leaves("pup") and expects more damage.
void HasAPup(Board& board)
{
	board.Name("pup", board.PlaceMonkey(0, "WolfPup", 4));
}

// Makes a step that takes a monkey off the player's field without killing it; Falls is the
// counterpart for a death. The name is captured by value, because the step is kept in the table
// long after this call has returned.
Step Leaves(std::string name)
{
	return [name](Board& board) {
		// "it" is read from `board.it` when the step runs, as the card is not on the board yet
		// when the table is built. If there is no such monkey, as with "it" on the twin, the step
		// does nothing.
		if (VariableObject* monkey = name == "it" ? board.it : board.Find(name))
			board.FieldOf(0).RemoveMonkey(*monkey->As<Monkey>());
	};
}

// Makes a step that kills a monkey in place. The name is looked up without a test for null, so it
// must be a piece that stands on both boards, which rules out "it".
Step Falls(std::string name)
{
	return [name](Board& board) {
		board.Find(name)->As<Monkey>()->Die();
		// Die is called directly, so the checks are run by hand before the next step.
		// Patchworker's rows depend on when deaths happen: two in a row give one card, while two
		// with a turn between them give two.
		board.sim.RunChecks();
	};
}

// Lets an enemy plimp reach the player's hero. The damage is the same on both boards, so
// SoupCook's row shows just the healing that follows from it.
void HeroIsHit(Board& board)
{
	board.PlaceDummy(1, 9, 0);
	// Two turns take the play through both sides and back to the player.
	board.PassTurns(2);
}

// Makes a step in which the mate attacks the named piece. The shot lands on both boards, so a row
// shows just what the card adds to it. LanternFlare with a DamageAmount of 4 expects -8: 4 from
// the card and 4 more on the shot. Two turns later the shot adds nothing.
Step MateShoots(std::string target)
{
	return [target](Board& board) {
		// One shot is loaded first, so the attack does not depend on whether the mate had ammo
		// left.
		board.Find("mate")->SetValue(CurrentAmmo, 1);
		// A refused attack fails the test here, instead of showing up later as a puzzling
		// difference.
		EXPECT_TRUE(board.Attack(*board.Find("mate")->As<Monkey>(), *board.Find(target)));
	};
}

// A ready-made step for the rows in which the mate's shot sets off the card but is not itself the
// point.
void MateShootsBack(Board& board)
{
	// MateShoots only builds the step; the second pair of parentheses runs it on this board.
	MateShoots("back")(board);
}

// Leaves no room for a monkey made by a card. PaperFolder's row shows the result: no PaperCrane
// arrives and the front plimp takes damage instead.
void FillsTheRow(Board& board)
{
	// Slots 1 and 2 are left to the mate and the card's own monkey. The Deckhands get no names, so
	// they are listed as new although the twin has them too, hence the "new own Deckhand 3" in
	// PaperFolder's row.
	for (const int slot : {0, 3, 4})
		board.PlaceMonkey(0, "Deckhand", slot);
}

// Answers a choice of targets with the card itself. Bookbinder's row uses it to show that the
// monkey may give the ammo to itself; the row above it picks the mate.
void PicksIt(Board& board)
{
	// The twin has no `it` to pick, so it makes no choice.
	if (board.it)
		board.Side(0).PlayerPickTargets(std::vector{board.it->id});
}

// Reloads the card's monkey at once, without waiting for turns. TinkerApprentice's row does so
// four times with a DamageAmount of 1 and a TriggerMax of 3, and expects +3, so the fourth reload
// must add nothing.
void ItReloads(Board& board)
{
	if (board.it)
		board.it->As<Monkey>()->Reload();
	// Outside the test for `it`, so that both simulations go through the same checks.
	board.sim.RunChecks();
}

// Makes the card's plimp ready and ends the turn, so that it hits the enemy hero. The hit uses the
// health it has by then: Zephyrling starts with 1, grows by 4 and deals 1 + 4 = 5.
void ItAttacks(Board& board)
{
	// On the twin there is no plimp to make ready, but the turn below is passed all the same.
	if (board.it)
		SetVariables(*board.it, {{CurrentDelay, 0}});
	// The turn passes on both boards, so the gold and cards that come with it cancel out.
	board.PassTurn();
}

// Uses the hero's ability on the middle plimp, on both boards. What the ability itself does
// cancels out, and what a card adds to it remains.
void UsesTheFirstAbility(Board& board)
{
	// Plenty to pay with, so the ability is not refused for its cost.
	board.HeroOf(0).SetValue(CurrentPlimptonium, 10);
	EXPECT_TRUE(board.UseAbility(board.HeroOf(0), 1, board.Find("middle")));
}

// Whoever is refused tries again.
void EnemyInsistsOnAPower(Board& board)
{
	// Hands the turn to the enemy, who is the one to play cards here.
	board.PassTurn();
	// Fills up the gold, so that a refusal comes from the card under test and not from an empty
	// purse.
	board.Side(1).SetPlayerGold(RealMatch::kGold);
	Simulation::Card& soup = board.GiveCard(1, "WarmSoup");
	// On the twin the first try succeeds and the second is skipped. Where the card under test
	// refuses the first try, the same soup is played again. Either way one soup has been played,
	// so the boards differ just by what the refusal cost.
	EXPECT_TRUE(board.Play(soup) || board.Play(soup));
	// This one gets no second try: it checks that the refusal happens once and does not hold for
	// later powers.
	EXPECT_TRUE(board.PlayNew("WarmSoup"));
}

// The counterpart of EnemyInsistsOnAPower for abilities, used by Stillair. The enemy ends up using
// the ability once on both boards, so the difference is the price of the refusal.
void EnemyInsistsOnAnAbility(Board& board)
{
	board.PassTurn();
	Hero& enemy = board.HeroOf(1);
	// Cost and cap are fixed at 3 against a supply of 10, so there is still enough to pay for a
	// second try after a first one was refused.
	SetVariables(enemy, {{CurrentPlimptonium, 10}, {SecondAbilityPlimptoniumCost, 3}, {SecondAbilityPlimptoniumCap, 3}});
	board.Find("rival")->SetValue(CurrentAmmo, 0);
	// As with the soup above, the second try is made only if the first was refused.
	EXPECT_TRUE(board.UseAbility(enemy, 2) || board.UseAbility(enemy, 2));
}

// Adds a plimp to the player's side after the card was played, for cards that act on later
// arrivals. Used in `then`, it stands on both boards, so its changes are what the card did to it.
void GainsAPlimp(Board& board)
{
	// The name keeps it from being listed as new and lets a row write "newcomer CurrentHealth
	// +{HealthAmount}".
	board.Name("newcomer", board.PlaceDummy(0, 30, 5));
}

// Takes the card's monkey off through ReplaceMonkey, where Leaves uses RemoveMonkey. MapRunner's
// row expects a card for going this way.
void MakesRoom(Board& board)
{
	if (board.it)
		board.FieldOf(0).ReplaceMonkey(*board.it->As<Monkey>());
	// Run on both boards, also where there was no monkey to replace.
	board.sim.RunChecks();
}

// Puts an enemy plimp on the board that is ready to attack. It has no name, so while it stands it
// is listed as "new enemy Drizzlet 1", which is why BeaconKeeper's rows mention one. In rows that
// pass two turns it has come and gone.
void FacesARaider(Board& board)
{
	board.PlaceDummy(1, 10, 0);
}

// Gives the enemy a Stormwhale, which Surveyor's row needs. HasAGiantInTheDeck uses the same name
// for a card, so a row should take one or the other.
void FacesAGiant(Board& board)
{
	board.Name("giant", board.PlacePlimp(1, "Stormwhale"));
}

// Dampsquib draws a card when popped, so it is a plimp with an effect of its own. DumplingChef's
// row names just the ally as strengthened, which shows that this one is passed over.
void HasAPlimpWithARule(Board& board)
{
	board.Name("advanced", board.PlacePlimp(0, "Dampsquib"));
}

// Brings in the storm with one turn to go. WeatherReader's row runs this after the card was
// played, so it tests how a storm that arrives later is treated.
void TheStormBreaks(Board& board)
{
	board.Name("storm", board.PlacePlimp(1, "StormDrizzlet", {{CurrentDelay, 1}}));
}

// And so does the enemy.
void UsesAnAbility(Board& board)
{
	// The player goes first because it is the player's turn when the step starts, and both heroes
	// aim at a plimp of the other side. OrreryKeeper's row expects one card although two abilities
	// are used.
	for (const auto& [side, target] : {std::pair{0, "middle"}, {1, "ally"}}) {
		// Filled up just before each use, so both heroes can pay.
		board.HeroOf(side).SetValue(CurrentPlimptonium, 9);
		EXPECT_TRUE(board.Side(side).PlayerUseHeroAbility(board.Find(target)->id, 1));
		// Inside the loop on purpose: the first pass hands over to the enemy, the second gives the
		// turn back to the player.
		board.PassTurn();
	}
}

// Two different monkeys in hand, so that a row can tell which one a card takes. CraneDriver and
// ShiftChange bring in the Juggler, Understudy the GrandNarrator.
void HoldsTwoMonkeys(Board& board)
{
	board.GiveCard(0, "GrandNarrator");
	board.GiveCard(0, "Juggler");
}

// Puts two different cards into the deck and names just one. SpyglassPeek's row can then check
// that the discount goes to the giant and not to the Puffling.
void HasAGiantInTheDeck(Board& board)
{
	board.Name("giant", board.PutOnDeck(0, "Stormwhale"));
	board.PutOnDeck(0, "Puffling");
}

// Draws until the next toss of a coin shows that side.
Step WillToss(bool heads)
{
	// Used in `before`, on both boards. It holds as long as nothing else draws a number before the
	// card tosses its coin.
	return [heads](Board& board) {
		// The toss is tried on a copy of the generator, so looking ahead uses nothing up. If the
		// next numbers are 70 and 20 and heads is wanted, 70 is drawn and thrown away, then 20 is
		// seen to be below 50 and left for the card.
		while ((Random(board.sim.random).Next(100) < 50) != heads)
			board.sim.random.Next(100);
	};
}

// A soup with known numbers, for rows that count what was healed. Both boards drink it, so its own
// healing cancels out; PancakeFlipper's -4 is the 4 points healed, turned into damage. It has to
// stand above the table, which copies it while being built.
const Step HealsFour = Plays("WarmSoup", {{HealAmount, 4}, {CostToPlayCard, 1}});

// clang-format off
const CardCase kCardCases[] = {
	{"Dewdrop", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}", {}, {}, Sets("ally", CurrentDelay, 0)},
	{"Squallet", "it MaxHealth +{HealthAmount}, it CurrentDelay -1", {}, Turns(1), Sets("ally", CurrentDelay, 0)},
	{"Fluffkin", "hero CurrentHealth +{HealAmount}, it CurrentDelay -1", {}, Both(Sets("it", CurrentHealth, 3), Turns(2))},
	{"Sparklet", "it CurrentDelay -1", {}, {}, WillToss(true), {{CurrentDelay, 1}, {DelayAmount, 1}}},
	{"Sparklet", "it MaxHealth +{HealthAmount}", {}, {}, WillToss(false)},
	{"DrizzletTwins", "new own DrizzletTwins {SpawnAmount}"},
	{"DoubleRedPlimp", "hero CurrentHandCount +1"},
	{"SwarmRedPlimp", "new own RedPlimp {SpawnAmount}"},
	{"HatSnatcher", "hero CurrentHandCount +1, enemy CurrentHealth -{CurrentHealth}", {}, ItAttacks},
	{"Dustdancer", "enemy CurrentHealth -{CurrentHealth}, back in the deck under {CardDrawAmount}", {}, ItAttacks},
	{"Laundrythief", "enemy CurrentHealth -{CurrentHealth}, enemy CurrentHandCount -1, enemyCard gone", {}, ItAttacks},
	{"Zephyrling", "enemy CurrentHealth -5, it MaxHealth +4", {}, ItAttacks, {}, {{MaxHealth, 1}, {CurrentHealth, 1}, {HealthAmount, 1}}},
	{"Skitterwind", "it CurrentDelay -2", {}, Turns(1), Sets("ally", CurrentDelay, 0), {{DelayAmount, 1}}},
	{"Tailwinder", "ally CurrentDelay -{DelayAmount}"},
	{"Icicling", "rival IsStunned +1"},
	{"Sneezle", "front CurrentHealth -{DamageAmount}, middle CurrentHealth -{DamageAmount}, back gone", {}, Pops("it")},
	{"Dampsquib", "hero CurrentHandCount +1", {}, Pops("it")},
	{"Cloudnanny", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}, it CurrentDelay -1", {}, Turns(2)},
	{"Monsoonling", "it MaxHealth +2"},
	{"Staticling", "hero CurrentPlimptonium +{PlimptoniumAmount}"},
	{"Wisplet", "hero CurrentPlimptonium +{PlimptoniumAmount}", {}, Pops("it")},
	{"Cracklepuff", "enemy CurrentHealth -{TriggerAmountOpponent}", {}, Pops("it")},
	{"Emberpuff", "front IsOnFire +1"},
	{"Swelterling", "front CurrentHealth -{DamageAmount}, it CurrentDelay -1", {}, Turns(2), Sets("front", IsOnFire, 1)},
	{"Scorchwind", "it MaxHealth +{MaxHealth}", {}, {}, Sets("ally", IsOnFire, 1)},
	{"GoldenPlimp", "hero CurrentGold +{GoldAmount}, hero CurrentTurnGold +{GoldAmount}, it CurrentDelay -1", {}, Turns(2)},
	{"Wicksnuffer", "enemyCard CostToPlayCard +{CardCostAmount}"},
	{"Broodcloud", "new own RedPlimp 1", {}, Turns(2)},
	{"Anchorfog", "front CurrentDelay +{DelayAmount}", {}, Turns(2), Sets("front", CurrentDelay, 1)},
	{"CumulusRex", "new own Puffling {SpawnAmount}", {}, Pops("it")},
	{"MotherMonsoon", "new own undead Puffling 2", {}, {}, {}, {{SpawnAmount, 2}}},

	{"GatheringClouds", "new own undead GreatOvercast 1"},
	{"Apprenticeship", "mate gone, new own ExtraStrongMonkey 1", kOwnMonkey},

	{"CoinPolisher", "it BasicDamage +2", {}, {}, Sets("hero", CurrentGold, 5), {{DamageAmount, 1}, {GoldThreshold, 2}}},
	{"Dockhand", "hero CurrentHandCount +1", {}, {}, Leaves("mate")},
	{"Sailmaker", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}", {}, Sets("ally", CurrentDelay, 0)},
	{"Peddler", "front CurrentHealth -{DamageAmount}, new own Deckhand 1", {}, Plays("Deckhand")},
	{"Rigger", "front CurrentHealth -{BasicDamage}, middle CurrentHealth -{BasicDamage}, new own Puffling 1", {},
		Both(Both(Shoots("front"), Sets("hero", CurrentPlimptonium, 2)), Both(Plays("Puffling", {{CostToPlayCard, 1}}), Shoots("middle"))), {}, {{TriggerMax, 3}}},
	{"KnotTier", "front CurrentHealth -{DamageAmount}, middle CurrentHealth -{DamageAmount}, back gone", {}, Turns(2)},
	{"Postmaster", "hero CurrentHandCount +1"},
	{"HarbourMaster", "hero CurrentHandCount +1", {}, Both(Turns(2), Both(Sets("hero", CurrentGold, 0), Turns(1)))},
	{"Ferrymonkey", "hero CurrentGold +{GoldAmount}, hero CurrentHandCount +1, mate gone"},
	{"PigeonKeeper", "hero CurrentHandCount +1", {},
		Both(Plays("MarketDay", {{CostToPlayCard, 1}}), Plays("CurfewBell", {{CostToPlayCard, 2}})), {}, {{GoldThreshold, 2}}},
	{"CraneDriver", "hero CurrentHandCount -1, new own Juggler 1", {}, {}, HoldsTwoMonkeys},
	{"NetCaster", "middle CurrentDelay +{DelayAmount}", {}, Picks({"middle"})},
	{"SignalFlagger", "front CurrentHealth -7", {}, {}, Sets("mate", BasicDamage, 7)},
	{"CogTinker", "new own WindUpHelper 1"},
	{"SpringWinder", "mate TempAmmo +{AmmoAmount}"},
	{"LanternBearer", "mate Detect +1"},
	{"Lamplighter", "front CurrentHealth -{BasicDamage}, front IsOnFire +1", {}, Shoots("front")},
	{"ChimneySweep", "power CostToPlayCard -{CardCostAmount}", {}, {}, [](Board& board) { board.Name("power", board.GiveCard(0, "HotKettle")); }},
	{"Candlemaker", "front CurrentHealth -{BasicDamage}, front IsOnFire +1", {}, Shoots("front")},
	{"WickTrimmer", "front CurrentHealth -{BasicDamage}", {},
		Both(Both(Sets("it", CurrentAmmo, 0), Sets("it", CurrentReloadDelay, 9)), Both(Turns(2), Shoots("front"))),
		Sets("middle", IsOnFire, 1)},
	{"BeaconKeeper", "it BasicDamage +{DamageAmount}, new enemy Drizzlet 1", {}, Both(GainsAPlimp, FacesARaider)},
	{"BeaconKeeper", "new enemy Drizzlet 1", {}, Both(Both(FacesARaider, Turns(1)), Sets("hero", CurrentHealth, 20))},
	{"Glassblower", "hero CurrentHealth +4", {}, Both(HealsFour, HealsFour)},
	{"PrismCutter", "front CurrentHealth -{BasicDamage}, back gone", {}, Both(Sets("it", CurrentAmmo, 2), Shoots("back"))},
	{"HeadChef", "cook BasicDamage +{DamageAmount}", {}, {}, HasACook},
	{"DumplingChef", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}", {}, {}, HasAPlimpWithARule},
	{"PancakeFlipper", "front CurrentHealth -4", {}, HealsFour},
	{"TeaBrewer", "hero CurrentHealth +{HealAmount}", {}, MateShootsBack},
	{"NoodlePuller", "it BasicDamage +{BasicDamage}", {}, Leaves("mate"), {}, {{TriggerAmount, 20000}}},
	{"SoupCook", "hero CurrentHealth +{HealAmount}", {}, HeroIsHit},
	{"PepperGrinder", "front CurrentHealth -{DamageAmount}, middle CurrentHealth -{BasicDamage}, back gone", {}, Shoots("middle")},
	{"Herbalist", "hero CurrentHealth +{HealAmount}", {}, Turns(2)},
	{"MossDoctor", "hero CurrentShield +{ShieldAmount}"},
	{"MossDoctor", "hero CurrentHealth +5", {}, Turns(2), Both(FacesARaider, Sets("hero", MaxHealth, 20)),
		{{ShieldAmount, 2}, {HealAmount, 3}}},
	{"NettlePicker", "front CurrentHealth -{DamageAmount}, back gone", {}, Turns(1), Sets("middle", CurrentHealth, 29)},
	{"RoofGardener", "ally CurrentHealth +{HealAmount}", {}, Turns(2), Sets("ally", CurrentHealth, 9)},
	{"Drummer", "mate BasicDamage +{DamageAmount}"},
	{"Balladeer", "back gone, it BasicDamage +{DamageAmount}", {}, Shoots("back")},
	{"ChimeChild", "mate CurrentAmmo +1", {}, Leaves("it")},
	{"BellRinger", "front CurrentHealth -{BasicDamage}, front IsStunned +1", {}, Shoots("front")},
	{"BellFounder", "front CurrentHealth -{BasicDamage}, rival IsStunned +1", {}, Both(Sets("it", TriggerCount, 99), Shoots("front"))},
	{"TownCrier", "hero CurrentHandCount +1, enemy CurrentHandCount +1, enemy CurrentDeckCount -1"},
	{"WeatherReader", "storm CurrentDelay +1", {}, TheStormBreaks, {}, {{DelayAmount, 2}}},
	{"Understudy", "new own GrandNarrator 1", {}, {}, HoldsTwoMonkeys},
	{"Storyteller", "front CurrentHealth -{BasicDamage}", {}, Both(Sets("it", CurrentAmmo, 0), Both(UsesTheFirstAbility, Shoots("front")))},
	{"Prompter", "hero CurrentHandCount +{CardDrawAmount}", {}, Plays("SpringCleaning")},
	{"Scribe", "hero CurrentHandCount +1"},
	{"Cartographer", "hero CurrentHandCount +1"},
	{"MapRunner", "hero CurrentHandCount +1", {}, MakesRoom},
	{"RooftopRunner", "enemy CurrentHealth -{DamageAmount}", {}, Turns(1)},
	{"RooftopRunner", "front CurrentHealth -{BasicDamage}", {}, Both(Shoots("front"), Turns(1))},
	{"Surveyor", "mate CurrentAmmo +1", {}, {}, FacesAGiant},
	{"WizardMonkey", "it TempAmmo +{AmmoAmount}", {}, Plays("WarmSoup")},
	{"GrandNarrator", "hero CurrentHandCount +1, back gone", {}, Shoots("back")},
	{"GrandNarrator", "front CurrentHealth -{BasicDamage}", {}, Shoots("front")},

	{"PinPrick", "middle CurrentHealth -{DamageAmount}", kEnemyPlimp},
	{"FallingFlowerpot", "middle CurrentHealth -{DamageAmount}", kEnemyPlimp},
	{"HatpinVolley", "front CurrentHealth -{DamageAmount}, back gone", {}, Picks({"front", "back"})},
	{"PepperCloud", "front CurrentHealth -{DamageAmount}, middle CurrentHealth -{DamageAmount}, back gone"},
	{"ChimneySparks", "front IsOnFire +1, middle IsOnFire +1, back IsOnFire +1"},
	{"LanternFlare", "middle CurrentHealth -{DamageAmount}, middle HasCamo -1", kEnemyPlimp, {}, Sets("middle", HasCamo, 1)},
	{"LanternFlare", "middle CurrentHealth -8", kEnemyPlimp, MateShoots("middle"), {}, {{DamageAmount, 4}}},
	{"LanternFlare", "middle CurrentHealth -{DamageAmount}", kEnemyPlimp, Both(Turns(2), MateShoots("middle"))},
	{"SunThroughGlass", "enemy CurrentHealth -{DamageAmount}"},
	{"DroppedAnchor", "middle gone", kEnemyPlimp},
	{"WarmSoup", "hero CurrentHealth +{HealAmount}"},
	{"HerbalTea", "hero CurrentHealth +6", {}, Both(Both(Pops("front"), Pops("middle")), Both(Pops("back"), Turns(8))), {}, {{HealAmount, 2}}},
	{"HarbourFeast", "hero CurrentHealth +2", {}, {}, HasACook, {{HealAmount, 1}}},
	{"StoutUmbrella", "hero CurrentShield +{ShieldAmount}"},
	{"FreshInk", "hero CurrentHandCount +{CardDrawAmount}"},
	{"PigeonPost", "hero CurrentHandCount +{CardDrawAmount}, enemy CurrentHandCount +1"},
	{"SecondEdition", "hero CurrentHandCount +1", {"mate", "ally mate"}},
	{"SpringCleaning", "hero CurrentHandCount +{CardDrawAmount}"},
	{"SilverLining", "newcomer CurrentHealth +{HealthAmount}, newcomer MaxHealth +{HealthAmount}", {}, Both(GainsAPlimp, Pops("ally"))},
	{"SilverLining", "", {}, Both(GainsAPlimp, Both(Turns(2), Pops("ally")))},
	{"ChartTheSkies", "hero CurrentHandCount +1", {}, PicksACard},
	{"LuckyPenny", "hero CurrentGold +{GoldAmount}"},
	{"MarketDay", "ownCard CostToPlayCard -{CardCostAmount}"},
	{"RummageSale", "hero CurrentGold +{GoldAmount}, hero CurrentHandCount +1, ownCard gone", {}, {}, {}, {{CardDrawAmount, 2}}},
	{"SpyglassPeek", "hero CurrentHandCount +1, giant CostToPlayCard -{CardCostAmount}", {}, {}, HasAGiantInTheDeck},
	{"RainBarrel", "hero CurrentGold +{GoldAmount}", {}, Turns(2)},
	{"BottledLightning", "hero CurrentPlimptonium +{PlimptoniumAmount}"},
	{"OilCan", "mate CurrentAmmo +1, mate TempAmmo +{AmmoAmount}", kOwnMonkey},
	{"TipJar", "hero CurrentGold +{GoldAmount}", kOwnMonkey, MateShootsBack},
	{"ShiftChange", "mate gone, new own Juggler 1", kOwnMonkey,
		[](Board& board) { EXPECT_TRUE(board.FieldOf(0).FindAliveMonkeyAt(1)); }, HoldsTwoMonkeys},
	{"ExtraPockets", "mate MaxAmmo +{AmmoAmount}, mate MaxReloadDelay +{ReloadAmount}"},
	{"ElbowGrease", "mate BasicDamage +{DamageAmount}, mate CurrentAmmo +1", kOwnMonkey},
	{"Updraught", "hero CurrentHandCount +1, ally CardPlayCharges -1", kOwnPlimp, Pops("ally")},
	{"FairWind", "ally CurrentDelay -{DelayAmount}", kOwnPlimp},
	{"RisingDamp", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}", kOwnPlimp},
	{"Cloudburst", "ally gone", kOwnPlimp, Turns(1)},
	{"Cloudburst", "enemy CurrentHealth -5, ally CurrentHealth +5, ally MaxHealth +5", kOwnPlimp, Turns(1),
		Both(Sets("ally", CurrentHealth, 5), Sets("ally", CurrentDelay, 0))},
	{"ColdSnap", "ally CurrentArmor +{ArmorAmount}, ally CurrentShield +{ShieldAmount}", kOwnPlimp},
	{"SecondShower", "new own undead Puffling 2", {}, {}, {}, {{SpawnAmount, 2}}},
	{"Headwind", "enemyDeckCard CostToPlayCard +{CardCostAmount}"},
	{"SafeMooring", "hero CurrentHandCount +1, middle CurrentHealth +5", {"middle", "middle back"}, MateShoots("middle"),
		Sets("middle", CurrentHealth, 25), {{HealthAmount, 25}}},
	{"SafeMooring", "hero CurrentHandCount +1, middle CurrentDelay +1", {"middle", "middle back"}, Turns(2),
		Sets("middle", CurrentHealth, 25), {{HealthAmount, 25}}},
	{"Lullaby", "hero CurrentHandCount +1, rival IsStunned +1", kEnemyMonkey},
	{"CurfewBell", "rival IsStunned +1"},
	{"StageTrapdoor", "rival gone", kEnemyMonkey},
	{"ReturnToSender", "enemy CurrentHandCount +1, middle gone", kEnemyPlimp},
	{"Switcheroo", "back gone, new own Drizzlet 1", {"back", "back"}},
	{"TangledLines", "rival CurrentAmmo -1, rival CurrentReloadDelay +{ReloadAmount}, neighbour CurrentAmmo -1, "
		"neighbour CurrentReloadDelay +{ReloadAmount}", {"rival", "rival neighbour"}, {}, RivalHasANeighbour, {{AmmoAmount, 1}}},
	{"WashingLine", "middle CurrentHealth -{DamageAmount}", kEnemyPlimp, Turns(3)},
	{"KiteStrings", "ally CurrentArmor +{ArmorAmount}, ally HasCamo +1", kOwnPlimp},
	{"FlypaperBunting", "middle CurrentHealth -{DamageAmount}, middle CurrentArmor -9, middle HasCamo -1", kEnemyPlimp, {},
		Both(Sets("middle", CurrentArmor, 9), Sets("middle", HasCamo, 1))},
	{"MessageInABottle", "hero CurrentHandCount +2", {}, PicksACard},
	{"RainyDayFund", "hero CurrentHandCount +1"},

	// Ironveil.
	{"Pursepuff", "hero CurrentHandCount +1", {}, Pops("it")},
	{"Snowdumpling", "new own Rimecoat 1", {}, Pops("it")},
	{"Pebblehail", "front CurrentHealth -{DamageAmount}", {}, {}, Both(Pops("middle"), Pops("back"))},
	{"Pebblehail", "front gone, middle gone, back gone", {}, {}, Both(Sets("front", CurrentHealth, 1), Sets("middle", CurrentHealth, 2)),
		{{DamageAmount, 2}}},
	{"Boltbiter", "front CurrentHealth -{DamageAmount}"},
	{"Cloudbank", "hero CurrentGold +{GoldAmount}", {}, Turns(2)},
	{"GnatCloud", "it CurrentShield +1, it CurrentDelay -1", {}, RivalPokesItTwice, {}, {{ShieldAmount, 1}, {TriggerAmount, 1}}},
	{"Sleetkin", "neighbour IsStunned +1, it CurrentShield -{CurrentShield}, it CurrentDelay -1", {}, RivalShootsIt, RivalHasANeighbour},
	{"Glazeback", "rival CurrentReloadDelay +{ReloadAmount}, it CurrentDelay -1", {}, RivalShootsIt},
	{"Slushbucket", "rival IsStunned +1, it CurrentDelay -1", {}, Both(RivalPopsIt, Turns(2))},
	{"Slushbucket", "it CurrentDelay -1", {}, Both(RivalPopsIt, Turns(3))},
	{"Downdraught", "newcomer CurrentHealth -{HealthAmount}, newcomer MaxHealth -{HealthAmount}, newcomer CurrentDelay -{DelayAmount}", {},
		GainsAPlimp},
	{"Shutterbanger", "guard IsStunned +1, it CurrentDelay -1", {}, Turns(1), Both(HasARivalGuard, Sets("ally", CurrentDelay, 0))},
	{"Rumbletum", "it MaxHealth +{HealthAmount}", {}, Both(Pops("back"), Pops("ally"))},
	{"Blizzardame", "ally CurrentArmor +{ArmorAmount}, newcomer CurrentArmor +{ArmorAmount}", {}, GainsAPlimp},
	{"Blizzardame", "", {}, Pops("it")},
	{"Thunderbanquet", "hero CurrentHealth +{HealAmount}, front CurrentHealth -{DamageAmount}, middle CurrentHealth -{DamageAmount}, "
		"back gone"},
	{"TinkerApprentice", "it BasicDamage +3", {}, Both(Both(ItReloads, ItReloads), Both(ItReloads, ItReloads)), {},
		{{DamageAmount, 1}, {TriggerMax, 3}}},
	{"ScrapCollector", "hero CurrentPlimptonium +{PlimptoniumAmount}, back gone", {}, Shoots("back")},
	{"Kettlesmith", "front CurrentArmor -{ArmorAmount}", {}, Shoots("front"), Sets("front", CurrentArmor, 20)},
	{"CompassMaker", "ownCard CostToPlayCard -{CardCostAmount}"},
	{"OrreryKeeper", "hero CurrentHandCount +1", {}, UsesAnAbility},
	{"BellowsWright", "ally CurrentDelay -{DelayAmount}", {}, Turns(1)},
	{"EvenMoreSpikes", "hero CurrentHealth +{BasicDamage}, front CurrentHealth -{BasicDamage}", {},
		Both(Shoots("front"), Both(FacesARaider, Turns(2)))},
	{"BroomSergeant", "mate BasicDamage +{DamageAmount}, it BasicDamage +{DamageAmount}"},
	{"BroomSergeant", "", {}, Turns(1)},
	{"Clockmaker", "mate CurrentReloadDelay -1", {}, Turns(2)},
	{"Patchworker", "hero CurrentHandCount +1", {}, Both(Falls("mate"), Falls("cook")), HasACook},
	{"Patchworker", "hero CurrentHandCount +2", {}, Both(Both(Falls("cook"), Turns(1)), Falls("mate")), HasACook},
	{"CarillonMaster", "front CurrentHealth -{DamageAmount}, middle CurrentHealth -{DamageAmount}", {},
		Both(Sets("it", TriggerCount, 99), MateShootsBack)},
	{"GongBearer", "front CurrentHealth -{DamageAmount}, middle CurrentHealth -{DamageAmount}, back gone", {}, ItReloads},
	{"FoghornPlayer", "front CurrentDelay +{DelayAmount}", {}, Turns(1), Sets("hero", CurrentGold, 5)},
	{"MasterTinker", "mate MaxAmmo +{AmmoAmount}"},
	{"StrongCoffee", "mate BasicDamage +{DamageAmount}, mate CurrentAmmo +1", kOwnMonkey},
	{"StrongCoffee", "mate CurrentAmmo +1", kOwnMonkey, Turns(1)},
	{"HotKettle", "middle CurrentHealth -{DamageAmount}, middle IsOnFire +1", kEnemyPlimp},
	{"PatchKit", "ally CurrentHealth +9, ally MaxHealth +{HealthAmount}", kOwnPlimp, {}, Sets("ally", CurrentHealth, 20), {{HealAmount, 7}}},
	{"RousingChorus", "hero CurrentHandCount +1, mate BasicDamage +{DamageAmount}"},
	{"HarbourDues", "hero CurrentPlimptonium +3, enemy CurrentPlimptonium -3", {}, {}, Sets("enemy", CurrentPlimptonium, 9),
		{{PlimptoniumAmount, 1}}},
	{"SpareParts", "mate BasicDamage +3", kOwnMonkey, {}, Sets("hero", CurrentPlimptonium, 7), {{DamageAmount, 1}, {PlimptoniumAmount, 2}}},
	{"MovingDay", "enemy CurrentHandCount +2, rival gone, neighbour gone", {"rival", "rival neighbour"}, {}, RivalHasANeighbour},
	{"ClearSkies", "back gone"},
	{"QuiltedCoat", "ally CurrentShield +{ShieldAmount}"},
	{"TheGreatOrrery", "hero CurrentPlimptonium +{PlimptoniumAmount}", {}, Turns(2)},
	{"LightningRod", "hero CurrentPlimptonium +5", kEnemyPlimp, Turns(2)},
	{"NoonBell", "front gone, middle gone, back gone, ally gone"},

	// Shadeveil.
	{"Mistmite", "enemy CurrentHealth -6, it MaxHealth +4", {}, ItAttacks, {}, {{MaxHealth, 2}, {CurrentHealth, 2}, {HealthAmount, 4}}},
	{"Hiccup", "hero CurrentHandCount +1, enemy CurrentHealth -{CurrentHealth}", {}, ItAttacks},
	{"Sundog", "hero CurrentHealth +{HealAmount}"},
	{"Mirageling", "it becomes Puffling", {}, RivalShootsIt},
	{"OrganGrinder", "mate CurrentAmmo +1"},
	{"OrganGrinder", "hero CurrentHealth +{HealAmount}", {}, {}, Sets("mate", CurrentAmmo, 1)},
	{"OrganGrinder", "hero CurrentHandCount +1", {}, {}, Both(Sets("mate", CurrentAmmo, 1), Sets("hero", MaxHealth, 20))},
	{"PaperFolder", "new own PaperCrane 1", {}, Turns(1)},
	{"PaperFolder", "front CurrentHealth -{DamageAmount}, new own Deckhand 3", {}, Both(FillsTheRow, Turns(1)),
		Both(Pops("middle"), Pops("back"))},
	{"InkMixer", "front CurrentHealth -{DamageAmount}, it BasicDamage -{BasicDamage}", {},
		Both(Sets("it", BasicDamage, 0), Both(Shoots("front"), MateShoots("front")))},
	{"Bookbinder", "back gone, mate TempAmmo +{AmmoAmount}", {}, Both(Picks({"mate"}), Shoots("back"))},
	{"Bookbinder", "it TempAmmo +{AmmoAmount}", {}, Both(PicksIt, MateShootsBack)},
	{"Archivist", "hero CurrentHandCount +2", {}, {}, Falls("mate")},
	{"SkyFisher", "enemy CurrentHandCount -1, enemyCard CardPlayCharges -1, new own Thunderloaf 1", {}, {}, Sets("enemyCard", CostToPlayCard, 3)},
	{"Auctioneer", "hero CurrentPlimptonium +{PlimptoniumAmount}, new own Puffling 1, new own Thunderloaf 1", {},
		Both(Plays("Thunderloaf", {{CostToPlayCard, 5}}), Plays("Puffling", {{CostToPlayCard, 0}})), {}, {{GoldThreshold, 5}}},
	{"Gloamer", "enemy CurrentHealth -{CurrentHealth}, enemy CurrentPlimptonium -{PlimptoniumAmount}",
		{}, ItAttacks, Sets("enemy", CurrentPlimptonium, 9)},
	{"Seafret", "enemy CurrentHealth -{CurrentHealth}, new own Pufflet {SpawnAmount}", {}, ItAttacks},
	{"Smudge", "rival BasicDamage -{DamageAmount}, it CurrentDelay -1", {}, RivalShootsIt},
	{"Tattlewind", "it MaxHealth +{HealthAmount}, it CurrentDelay -1", {}, Turns(1), Sets("enemy", TurnDrawCount, 1)},
	{"Smogwort", "rival BasicDamage -{DamageAmount}"},
	{"Smogwort", "", {}, Pops("it")},
	{"Hushmist", "ally HasCamo +1"},
	{"Knotfumbler", "enemy CurrentGold -{GoldAmount}, it CurrentDelay -1", {}, EnemyInsistsOnAPower},
	{"Stillair", "enemy CurrentPlimptonium -{PlimptoniumAmount}", {}, EnemyInsistsOnAnAbility},
	{"Grumblecloud", "enemy CurrentHealth -{TriggerAmountOpponent}, it CurrentDelay -1", {}, RivalShootsIt},
	{"Mimicloud", "it MaxHealth +31", {}, {}, Sets("middle", CurrentHealth, 31)},
	{"ShadowPlayer", "it BasicDamage +{DamageAmount}", {}, Both(Pops("back"), Pops("middle"))},
	{"Stargazer", "hero CurrentHandCount +1", {}, PicksACard},
	{"TollKeeper", "power CostToPlayCard +{CardCostAmount}", {}, Holds(1)},
	{"Librarian", "power CostToPlayCard -{CardCostAmount}", {}, {}, Holds(0, {{CostToPlayCard, 3}})},
	{"Librarian", "", {}, {}, Holds(0, {{CostToPlayCard, 2}})},
	{"Beekeeper", "front CurrentHealth -{BasicDamage}", {}, Shoots("front"), Sets("front", CurrentArmor, 9)},
	{"CometChaser", "front CurrentHealth -{DamageAmount}, middle CurrentHealth -{DamageAmount}, back gone", {}, Turns(4), {},
		{{TriggerCount, 2}}},
	{"JamMaker", "front CurrentHealth -{BasicDamage}, middle CurrentDelay +{DelayAmount}", {}, Shoots("front")},
	{"FireflyHerder", "front CurrentHealth -{BasicDamage}", {},
		Both(Both(Pops("middle"), Pops("back")), Both(Sets("it", CurrentAmmo, 1), Turns(1)))},
	{"RiddleKeeper", "mate BasicDamage +1, it BasicDamage +1", {}, {}, {}, {{BasicDamage, 5}, {DamageAmount, 3}}},
	{"NightBaker", "hero CurrentHealth +2", {}, Turns(1), Sets("hero", CurrentGold, 5), {{HealAmount, 1}, {GoldThreshold, 2}}},
	{"Puppeteer", "rival gone, new own Deckhand 1"},
	{"RollingFog", "hero CurrentHandCount +1, ally HasCamo +1", kOwnPlimp},
	{"TallTale", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}", kOwnPlimp},
	{"TallTale", "", kOwnPlimp, Turns(1)},
	{"TurnBackTheClock", "hero CurrentHandCount +2, enemy CurrentHandCount +4, front gone, middle gone, back gone, ally gone, mate gone, "
		"rival gone"},
	{"StickyJam", "front CurrentDelay +{DelayAmount}, middle CurrentDelay +{DelayAmount}, back CurrentDelay +{DelayAmount}"},
	{"PerfectCalm", "front IsStunned +1, middle IsStunned +1, back IsStunned +1, ally CurrentHealth +{HealthAmount}, "
		"ally MaxHealth +{HealthAmount}, ally IsStunned +1, mate IsStunned +1, rival IsStunned +1"},
	{"ButterflyNet", "hero CurrentHandCount +1, back gone", {"back", "front middle back"}, Turns(5)},
	{"LostAndFound", "hero CurrentHandCount +3"},
	{"FairTrade", "hero CurrentHandCount +1, ownCard CostToPlayCard -{CardCostAmount}, enemyCard CostToPlayCard -{CardCostAmount}"},
	{"PaperMoon", "middle gone, new enemy RedPlimp 1", kEnemyPlimp, {}, Sets("enemy", PlimptoniumModifier, 0)},
	{"EchoingThunder", "new own Drizzlet 1", kOwnPlimp, {}, Sets("ally", CurrentHealth, 5)},
	{"OldAlmanac", ""},
	{"PlotTwist", "front CurrentDelay +2, ally CurrentDelay -2", {"ally", "front middle ally"}},
	{"PlotTwist", "middle CurrentDelay +1, ally CurrentDelay -1", {"middle", "front middle ally"}},
	{"StandingOvation", "mate TempAmmo +{AmmoAmount}"},
	{"FestivalOfLanterns", "hero CurrentHealth +{HealAmount}, hero CurrentHandCount +{CardDrawAmount}, mate CurrentAmmo +1"},

	// The cards of single heroes.
	{"WatchCaptain", "mate BasicDamage +{DamageAmount}"},
	{"AllHands", "front CurrentHealth -7", {}, {}, Sets("mate", BasicDamage, 7)},
	{"GrandFinale", "enemy CurrentHealth -{DamageAmount}, middle CurrentHealth -{DamageAmount}", {}, {}, Sets("middle", IsOnFire, 1)},
	{"Puddlejack", "it MaxHealth +{HealthAmount}", {}, Both(Pops("back"), Pops("ally"))},
	{"Encorain", "new own undead Puffling 1", {}, Both(Sets("it", IsUndead, 1), Pops("it"))},
	{"Soakling", "it MaxHealth +{HealthAmount}, it CurrentDelay -1", {}, Turns(2)},
	{"Springshower", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}"},
	{"Rainbowbelly", "hero CurrentHealth +{CurrentHealth}, enemy CurrentHealth -{CurrentHealth}",
		{}, ItAttacks},
	{"SeedSower", "seed CurrentHealth +{HealthAmount}, seed MaxHealth +{HealthAmount}", {}, {},
		[](Board& board) { board.Name("seed", board.PutOnDeck(0, "Puffling")); }},
	{"OnceUponATime", "hero CurrentHandCount +1", {}, {}, HasAPowerInTheDeck},
	{"Fabulist", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}, new own Gustling 1", {},
		Both(Plays("WarmSoup"), Plays("Gustling"))},
	{"Pageflipper", "it MaxHealth +1", {}, {}, Plays("WarmSoup")},
	{"Pageflipper", "it MaxHealth +1", {}, {}, Both(Plays("WarmSoup"), Plays("WarmSoup")), {{HealthAmount, 1}}},
	{"Whirligig", "it MaxHealth +{HealthAmount}"},
	{"KiteFlyer", "newcomer CurrentHealth +{HealthAmount}, newcomer MaxHealth +{HealthAmount}", {}, GainsAPlimp},
	{"PufflingFlock", "new own Puffling {SpawnAmount}"},
	{"VaneWatcher", "hero CurrentShield +{ShieldAmount}", {}, Turns(2)},
	{"StormShutters", "hero CurrentShield +{ShieldAmount}, hero CurrentHandCount +1"},
	{"Hoarhelm", "it CurrentShield +7", {}, {}, Sets("hero", CurrentShield, 7)},
	{"CloudWolf", "it BasicDamage +{DamageAmount}", {}, Leaves("pup"), HasAPup},
	{"Snowdrift", "new own WolfPup 1", {}, Pops("it")},
	{"OldRootwife", "enemy CurrentHealth -{DamageAmount}, middle gone", {}, Both(MateShootsBack, Shoots("middle")), Sets("middle", CurrentHealth, 1)},
	{"HedgeDruid", "ally CurrentHealth +{HealthAmount}, ally MaxHealth +{HealthAmount}", {}, Turns(1), HasAPup},
	{"Duskveil", "front CurrentDelay +{DelayAmount}"},
	{"CrackOfDawn", "front CurrentHealth -12, middle CurrentHealth -15, back gone", {}, {}, {}, {{DamageAmount, 3}}},
	{"MothWhisperer", "front CurrentHealth -{PlimpDelayAmount}, it BasicDamage -{BasicDamage}", {},
		Both(Sets("it", BasicDamage, 0), Shoots("front"))},
	{"MothWhisperer", "front CurrentHealth -{BasicDamage}", {}, Shoots("front"), Sets("front", CurrentDelay, 0)},
	{"TheLongNight", "rival IsStunned +1"},
};
// clang-format on

// Their effects do not show on this board, and have tests of their own.
constexpr std::string_view kTestedElsewhere[] = {"RoadWorks", "Hastygust", "Whistler", "AlmanacWriter", "LooseCog", "LensGrinder",
	"LighthouseWarden", "WindChimeSnare", "HappilyEverAfter", "GoodNightsSleep", "HoneyPoultice"};

// Runs each row on a fresh pair of boards. Three things are checked: the targets the card offers,
// the difference it makes to the state of the game, and that the player gets to see something of
// it.
TEST(CardEffects, EachCardDoesWhatItsTextSays)
{
	for (const CardCase& test : kCardCases) {
		// The expectations below are shared by the whole table, so a failure has to say which card
		// it belongs to. Rows of the same card share this label; the expected changes in the
		// message tell them apart.
		SCOPED_TRACE(test.card);
		// Built anew for each row, so nothing carries over from the row before, and with the same
		// hero, so they start out alike.
		Board twin(HeroId::Harrow), board(HeroId::Harrow);
		// Most rows leave the step empty, and an empty one must not be called.
		if (test.before) {
			// Comes before the sample is made and its targets are read, because these depend on
			// what stands on the board. SafeMooring, for example, offers the middle plimp once its
			// health is down to 25.
			test.before(board);
			test.before(twin);
		}
		// A second copy of the card that is not played. It answers questions about the card whose
		// answers could change once the card is used.
		auto& sample = board.Side(0).CreateCard(board.data.store.Get<CardData>(test.card));
		// The sample gets the same numbers as the card that is played, as they may decide which
		// targets it offers: SafeMooring's HealthAmount of 25 leaves out the front plimp.
		SetVariables(sample, test.numbers);
		// Asked before the card is played, since playing it can remove targets. A card that needs
		// none counts as offering "", so a target asked for unexpectedly fails here as well.
		EXPECT_EQ(sample.DoesPlayCardRequiresTarget() ? board.NamesOf(sample.GetPlayTargets()) : "", test.aim.offered);

		// The one step the twin does not get. Everything that differs afterwards comes from this
		// card.
		board.PlayCard(test.card, test.aim.at, test.numbers);
		if (test.then) {
			// The same step on both boards: a shot or a passed turn leaves equal traces, and what
			// remains is how the card changed its outcome.
			test.then(board);
			test.then(twin);
		}
		// Both sides are plain text, so a failure shows the two lists of changes next to each
		// other. A change the row does not mention fails just as a missing one does, which is how
		// a card is kept from doing more than its text says.
		EXPECT_EQ(
			board.ChangesFrom(twin), CardTextConverter::ConvertUnLocalizedString(test.changes, sample.data->AllVariables()));
		// A card that can be played twice only returns to the hand, and one that counts something shows it in its own badge.
		const bool counts = test.card == "ShadowPlayer" || test.card == "CloudWolf" || test.card == "CoinPolisher";
		// The charges are read from the sample, which still has them in full because it was not
		// played. This check is made even for rows that expect no changes.
		EXPECT_TRUE(board.ShownBeyond(twin) > 0 || sample.GetInt(CardPlayCharges) > 1 || counts);
	}
}

// Keeps the table complete as cards are added. A card with an English text needs a row or a place
// in kTestedElsewhere, and a card without one must have neither.
TEST(CardEffects, EveryCardWithATextHasACase)
{
	// Goes through the shipped cards themselves, so a new card is noticed without being entered
	// here first.
	for (const CardData* card : GameData::Shipped().All().allCardsData.allCards) {
		// Counts by the card's name alone; several rows for one card are fine.
		const bool hasCase = std::ranges::count(kCardCases, card->name, &CardCase::card) > 0;
		const std::string key = card->cardArtData->DescriptionKey();
		const bool hasText = TableTextSource::English().ContainsKey(key);
		// A power has no body to leave behind, so it counts as having an effect even without
		// triggers. Other cards count only if they have triggers of their own.
		const bool hasEffect = card->Type() == CardType::Power || !card->customTriggers.empty();
		// Works in one direction: an effect needs a text, but a text without triggers is accepted.
		// The message names the key to add, so the failure can be mended without reading this
		// test.
		EXPECT_TRUE(hasText || !hasEffect) << "Say what " << card->name << " does: add the text \"" << key
										   << "\" to content/texts/en/cards.csv";
		// Compares two yes-or-no answers, so it fails both ways. A new power without a text passes
		// here and fails above; once its text is added, it fails here until it gets a row.
		EXPECT_EQ(hasCase || std::ranges::count(kTestedElsewhere, card->name) > 0, hasText)
			<< card->name << (hasText ? " has no row in kCardCases" : " has a row in kCardCases, but no text");
	}
}

} // namespace
