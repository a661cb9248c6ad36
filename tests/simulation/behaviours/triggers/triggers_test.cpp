// Every kind of trigger against every event and every question of the bus, so that a kind on the wrong list shows too.

#include "simulation/behaviours/named_board.h"

#include <fmt/core.h>

namespace {

using namespace Simulation;

// One side's objects. The other side's have the same names after "foe.".
struct Cast {
	// Places one object of each kind on the given side and names it. The initialisers run in the
	// order of the member declarations, not of this list, so child and trap can use hero and
	// player only because those two are declared first.
	Cast(NamedBoard& board, int side, const std::string& prefix)
		: player(board.Side(side)), hero(board.HeroOf(side)),
		  monkey(board.Name(prefix + "monkey", board.PlaceMonkey(side, "Lookout"))),
		  plimp(board.Name(prefix + "plimp", board.PlacePlimp(side, "Puffling"))),
		  card(board.Name(prefix + "card", board.GiveCard(side, "PinPrick"))),
		  tonic(board.Name(prefix + "tonic", board.GiveConsumable(side, "Tonic"))),
		  child(board.Name(prefix + "child", board.GiveChild(hero, "Charm"))),
		  trap(board.Name(prefix + "trap", board.sim.Create<Trap>(player)))
	{
		board.Name(prefix + "hero", hero);
		// No reference to the bystander is kept, because no event or question is ever raised about
		// it. Tests reach it by name, as the owner of a trigger.
		board.Name(prefix + "bystander", board.GiveChild(hero, "Charm"));
	}

	// The methods of Stage unpack a Cast by position with structured bindings. Adding a member
	// breaks those lines at compile time, but swapping two members without changing them would
	// silently give the names to the wrong objects.
	Player& player;
	Hero& hero;
	Monkey& monkey;
	Plimp& plimp;
	Card& card;
	Consumable& tonic;
	ChildObject& child;
	Trap& trap;
};

// A board with one trigger, made of the given fields.
struct Stage : NamedBoard {
	// Both casts are default member initialisers, so they are built before this body runs and the
	// owner's name can already be looked up. The fields may not be empty, since a comma is always
	// written in front of them.
	Stage(std::string_view owner, std::string_view kind, std::string_view fields)
	{
		// The step is read when the trigger fires, not when the reaction is stored, so each note
		// begins with the event being raised at that moment, as in "draw(card, -)". The lambda
		// holds this, so a Stage must stay where it was built.
		reactions[""] = [this](GameAction&, const ActionParameterPackage& parameters) { Note(step + Describe(parameters)); };
		// The doubled braces come out as single ones: TurnEndTrigger with kProbe becomes {"kind":
		// "TurnEndTrigger", "actions": "Probe"}.
		AddTriggers((*this)[owner], fmt::format(R"({{"kind": "{}", {}}})", kind, fields));
	}

	// What the trigger heard of all that can happen to that side, without the side's prefix.
	std::string RaiseEverything(const Cast& cast)
	{
		// The order of these four groups, and of the lines within them, is the order of the notes
		// in the expected texts. Moving a line can break cases that hear several events, such as
		// "toHand(card, hero) play(plimp, card, slot 3 as 77)".
		RaiseTurns(cast);
		RaiseCards(cast);
		RaiseUnits(cast);
		RaiseHeroes(cast);
		return NotesWithoutSide();
	}

	// The questions whose answer the trigger changed, each with what the failing condition was shown.
	std::string AskEverything(const Cast& cast)
	{
		const auto& [player, hero, monkey, plimp, card, tonic, child, trap] = cast;
		// A refused question leaves its name in the notes, followed by the parameters that the
		// failing condition saw. The order of the questions is that of the expected texts, as with
		// the events.
		Ask("play", sim.canPlayCard, card);
		Ask("playOn", sim.isPlayCardTargetValid, card, plimp);
		Ask("playAims", sim.playCardRequiresTarget, card);
		Ask("playCancel", sim.checkCardPlayedCancel, card, &plimp);
		Ask("use", sim.canUseConsumable, tonic);
		Ask("useOn", sim.isConsumableTargetValid, tonic, plimp);
		Ask("useAims", sim.useConsumableRequiresTarget, tonic);
		Ask("leak", sim.canAttackWithPlimp, plimp, hero);
		Ask("attack", sim.canAttackWithMonkey, monkey, plimp);
		Ask("attackCancel", sim.checkMonkeyAttackCancel, monkey, plimp);
		Ask("defend", sim.canDefendWithMonkey, monkey, plimp);
		Ask("trickOn", sim.canUseMonkeyAbility, monkey, plimp);
		Ask("trickAims", sim.monkeyAbilityRequiresTarget, monkey);
		// These hooks exist once per ability index and only those of index 2 are asked, so a
		// trigger for ability 1 leaves no note here. The cancel hook below is shared by the
		// indexes and gets the 2 as an argument instead.
		Ask("ability", sim.canUseHeroAbility[2], hero);
		Ask("abilityOn", sim.isHeroAbilityTargetValid[2], hero, plimp);
		Ask("abilityAims", sim.heroAbilityRequiresTarget[2], hero);
		Ask("abilityCancel", sim.cancelHeroAbility, hero, &plimp, 2);
		Ask("endTurn", sim.canEndTurn, hero);
		return NotesWithoutSide();
	}

	// The board itself is complete by now because it is the base class. The foe's names carry the
	// prefix, so the two casts never compete for one name.
	Cast own{*this, 0, ""};
	Cast foe{*this, 1, "foe."};

private:
	void RaiseTurns(const Cast& cast)
	{
		Player& player = cast.player;
		Raise("loaded", sim.onMatchLoadedActions);
		Raise("started", sim.onMatchStartActions);
		Raise("greeted", sim.onSendStartGameMessagesAction);
		Raise("turnStart", sim.onTurnStartActions, player);
		Raise("progress", sim.onProgressTurnActions, player);
		Raise("endRefused", sim.onCancelledEndTurnActions, player);
		Raise("preTurnEnd", sim.onPreTurnEndActions, player);
		Raise("turnEnd", sim.onTurnEndActions, player);
		Raise("sequence", sim.onStartPlimpAttackSequenceActions, player);
		Raise("firstAttack", sim.onPrePlimpAttackActions, player);
		// The flag tells whether a plimp attacked. Both values are raised so that
		// "onlyAfterAttack" can be seen to keep "attacked" and drop "idled".
		Raise("attacked", sim.onPostPlimpAttackActions, player, true);
		Raise("idled", sim.onPostPlimpAttackActions, player, false);
		Raise("storm", sim.onStormIncreasesActions, player);
		Raise("goal", sim.onVictoryConditionChangedActions, player, 2, 3, false);
		// The winner is passed as a pointer, and a draw has none. That lets "winnerOnly" be told
		// from a plain trigger, which hears both.
		Raise("won", sim.onMatchEndActions, &player, sim.gameInfo);
		Raise("drawn", sim.onMatchEndActions, nullptr, sim.gameInfo);
	}

	void RaiseCards(const Cast& cast)
	{
		const auto& [player, hero, monkey, plimp, card, tonic, child, trap] = cast;
		Raise("created", sim.onCardCreatedActions, card);
		Raise("preDraw", sim.onPreDrawCardActions, hero);
		Raise("toHand", sim.onCardAddedToHandActions, hero, card);
		Raise("draw", sim.onDrawCardActions, card);
		Raise("playRefused", sim.onCancelledCardPlayedActions, card, &plimp);
		Raise("prePlay", sim.onPreCardPlayedActions, card, &plimp);
		// The last two arguments turn up in the note as "slot 3 as 77". They differ from each
		// other and from the other numbers so that a mix-up would show.
		Raise("play", sim.onCardPlayedActions, card, &plimp, 3, 77);
		// The false is written as "turn goes on". The pick triggers also hear preTurnEnd, where
		// the note says "turn over".
		Raise("cardPick", sim.onCardPickedActions, card, false);
		Raise("targetPick", sim.onTargetPickedActions, Targets{&monkey, &plimp}, false);
		Raise("use", sim.onConsumableUsedAction, tonic, &plimp);
		Raise("child", sim.onChildCreatedActions, child);
	}

	void RaiseUnits(const Cast& cast)
	{
		const auto& [player, hero, monkey, plimp, card, tonic, child, trap] = cast;
		Raise("plimpComing", sim.onPlimpPrePlacedActions, plimp);
		Raise("plimpPlaced", sim.onPlimpPlacedActions, plimp);
		Raise("setOut", sim.onPlimpAttackActions, plimp, hero);
		Raise("defend", sim.onMonkeyDefendActions, monkey, plimp);
		Raise("defended", sim.onPlimpPostDefendActions, plimp, hero);
		Raise("preLeak", sim.onPlimpPreLeakActions, plimp, hero);
		Raise("leak", sim.onPlimpLeakedActions, plimp, hero);
		Raise("shotAt", sim.onPlimpAttackedActions, plimp, monkey);
		Raise("preDamage", sim.onPreDamageAction, plimp, &monkey);
		Raise("plimpShield", sim.onPlimpShieldDestroyedActions, plimp, monkey);
		// Here 10 is the full damage, true means that the plimp died of it and 3 is what it really
		// took, hence "killed for 3 of 10".
		Raise("plimpHit", sim.onPlimpDamagedActions, plimp, monkey, 10, true, DamageSource::Monkey, 3);
		Raise("postDamage", sim.onPostDamageAction, plimp, &monkey);
		// The new value is 4 and the change is -1, which the note gives as "CurrentHealth -1 to
		// 4". The 9 does not appear in it.
		Raise("change", sim.onVariableChangedActions, plimp, VariableId::CurrentHealth, 4, 9, -1);
		Raise("health", sim.onPlimpVariableChangedActions, plimp, VariableId::CurrentHealth, 4, 9, -1);
		// A second variable on the same list shows that "variableToCheck" picks one: with
		// CurrentDelay only "delay" is heard and "health" is not.
		Raise("delay", sim.onPlimpVariableChangedActions, plimp, VariableId::CurrentDelay, 1, 2, -1);
		// Only the lists are fired, the plimp is not really killed or removed. The monkey's events
		// below can therefore still name it, and one cast can be used for several rounds.
		Raise("plimpDied", sim.onPlimpDestroyedActions, plimp);
		Raise("expired", sim.onPlimpExpiredActions, plimp);
		Raise("plimpRemoved", sim.onPlimpRemovedActions, plimp);

		Raise("monkeyPlaced", sim.onMonkeyPlacedActions, monkey);
		Raise("attackRefused", sim.onCancelledMonkeyAttackActions, monkey, plimp);
		Raise("preAttack", sim.onPreMonkeyAttackActions, monkey, plimp);
		Raise("attack", sim.onMonkeyAttackActions, monkey, plimp);
		Raise("trick", sim.onMonkeyAbilityUsedActions, monkey, &plimp);
		Raise("reload", sim.onMonkeyReloadedActions, monkey);
		Raise("monkeyDied", sim.onMonkeyDestroyedActions, monkey);
		Raise("replaced", sim.onMonkeyReplacedActions, monkey);
		Raise("monkeyRemoved", sim.onMonkeyRemovedActions, monkey);

		// None of the expected texts contains this event, so it would expose a trigger that
		// listens where it should not.
		Raise("trapPlaced", sim.onTrapPlacedActions, trap);
	}

	void RaiseHeroes(const Cast& cast)
	{
		const auto& [player, hero, monkey, plimp, card, tonic, child, trap] = cast;
		// Two indexes are needed to see the "abilityIndex" filter: a trigger for ability 2 must
		// hear "ability2" and stay silent on "ability1".
		for (const int index : {1, 2}) {
			Raise(fmt::format("ability{}", index), sim.onHeroAbilityUsedActions, hero, &plimp, index, 5);
			Raise(fmt::format("setOff{}", index), sim.onHeroAbilityTriggeredActions, hero, index, 5);
			Raise(fmt::format("refused{}", index), sim.onCancelledHeroAbilityActions, hero, &plimp, index);
		}
		Raise("plimptonium", sim.onPlimptoniumChangedActions, &hero, 4, 1);
		Raise("gold", sim.onGoldChangedActions, &hero, 4);
		// Gold that belongs to no hero reaches a trigger without a filter, but must be dropped,
		// not dereferenced, by one that compares the owner's player. The boss phase without a hero
		// below serves the same purpose.
		Raise("strayGold", sim.onGoldChangedActions, nullptr, 4);
		Raise("heroShield", sim.onHeroShieldDestroyedActions, hero, plimp);
		Raise("heroHit", sim.onHeroDamagedActions, hero, plimp, 2, false, DamageSource::Plimp, 2);
		Raise("dying", sim.onHeroAboutToDieAction, hero);
		Raise("phase", sim.onBossPhaseChangeActions, &hero, 2);
		Raise("strayPhase", sim.onBossPhaseChangeActions, nullptr, 3);
	}

	// The step has to be set before firing, because the reaction runs inside Fire and reads it
	// there. The arguments are handed on as lvalues, so nothing is moved out of them.
	void Raise(std::string name, auto& list, auto&&... arguments)
	{
		step = std::move(name);
		list.Fire(arguments...);
	}

	// Comparing with kUnconcerned, the hook's answer when nobody interferes, lets one method serve
	// hooks that permit and hooks that require. The last refusal is cleared first, so a hook
	// changed without a failing condition is noted by its bare name, such as "playAims".
	void Ask(const std::string& name, auto& hook, auto&&... arguments)
	{
		lastRefused.clear();
		if (hook.Ask(arguments...) != hook.kUnconcerned)
			Note(name + lastRefused);
	}

	// Cuts the foe's prefix out of the notes, so that one expected text serves both sides:
	// "draw(foe.card, -)" becomes "draw(card, -)". Afterwards the text no longer tells whose
	// object it was, only the cast passed in does.
	std::string NotesWithoutSide()
	{
		std::string text = TakeNotes();
		// The search starts anew after each cut and ends because every cut shortens the text. The
		// 4 is the length of "foe." and must change with it.
		for (size_t at; (at = text.find("foe.")) != text.npos;)
			text.erase(at, 4);
		return text;
	}

	// The name of the event being raised, written by Raise and read by the reaction set up in the
	// constructor.
	std::string step;
};

// A bare field without the outer braces, so that further fields can be appended after a comma.
constexpr const char* kProbe = R"("actions": "Probe")";

// Each kind goes through the same checks: with "ownerOnly" it hears its owner's events, none of
// the other side's and none once the owner is destroyed. On another object of the same side it
// stays silent, and without the filter it hears the other side as well.
TEST(TriggerKinds, FireOnTheirEventsAndNarrowToTheirOwner)
{
	// The bystander takes part in no event, so it stands for a filter on the side.
	const struct {
		const char* kind;
		std::string_view owner;
		// The whole of what RaiseEverything returns, not just a part of it, so an extra event
		// fails the case as surely as a missing one.
		const char* heard;
	} cases[] = {
		{"CardCreatedTrigger", "card", "created(card, -)"},
		{"PreDrawCardTrigger", "hero", "preDraw(hero, -)"},
		{"DrawCardTrigger", "card", "draw(card, -)"},
		{"CardAddedToHand", "card", "toHand(card, hero)"},
		{"CardAddedOrRemovedFromHand", "card", "toHand(card, hero) play(plimp, card, slot 3 as 77)"},
		{"CardPlayedCancelledTrigger", "card", "playRefused(plimp, card)"},
		{"PreCardPlayedTrigger", "card", "prePlay(plimp, card)"},
		{"CardPlayedTrigger", "card", "play(plimp, card, slot 3 as 77)"},
		{"ConsumabledUsedTrigger", "tonic", "use(plimp, tonic)"},
		{"ChildCreatedTrigger", "child", "child(child, -)"},

		{"PlimpPrePlacedTrigger", "plimp", "plimpComing(plimp, -)"},
		{"PlimpPlacedTrigger", "plimp", "plimpPlaced(plimp, -)"},
		{"PlimpPlacedOrUpdatedTrigger", "plimp", "plimpPlaced(plimp, -)"},
		{"PlimpPlacedOrRemovedTrigger", "plimp", "plimpPlaced(plimp, -) plimpRemoved(plimp, -)"},
		{"PlimpPostDefendTrigger", "plimp", "defended(hero, plimp)"},
		{"PlimpPreLeakTrigger", "plimp", "preLeak(hero, plimp)"},
		{"PlimpLeakedTrigger", "plimp", "leak(hero, plimp)"},
		{"PreDamageTrigger", "plimp", "preDamage(plimp, monkey)"},
		{"PlimpShieldDestroyedTrigger", "plimp", "plimpShield(plimp, monkey)"},
		{"PlimpDamagedTrigger", "plimp", "plimpHit(plimp, monkey, killed for 3 of 10)"},
		{"PostDamageTrigger", "plimp", "postDamage(plimp, monkey)"},
		{"VariableChangedTrigger", "plimp", "change(plimp, -, CurrentHealth -1 to 4)"},
		{"PlimpDestroyedTrigger", "plimp", "plimpDied(plimp, -)"},
		{"PlimpExpiredTrigger", "plimp", "expired(plimp, -)"},
		{"PlimpRemovedTrigger", "plimp", "plimpRemoved(plimp, -)"},

		{"MonkeyPlacedTrigger", "monkey", "monkeyPlaced(monkey, -)"},
		{"MonkeyPlacedOrRemovedTrigger", "monkey", "monkeyPlaced(monkey, -) monkeyRemoved(monkey, -)"},
		{"MonkeyAttackCancelledTrigger", "monkey", "attackRefused(plimp, monkey)"},
		{"MonkeyPreAttackTrigger", "monkey", "preAttack(plimp, monkey)"},
		{"MonkeyAttackTrigger", "monkey", "attack(plimp, monkey)"},
		{"MonkeyAbilityUsedTrigger", "monkey", "trick(plimp, monkey)"},
		{"MonkeyReloadedTrigger", "monkey", "reload(monkey, -)"},
		{"MonkeyDestroyedTrigger", "monkey", "monkeyDied(monkey, -)"},
		{"MonkeyReplacedTrigger", "monkey", "replaced(monkey, -)"},
		{"MonkeyRemovedTrigger", "monkey", "monkeyRemoved(monkey, -)"},

		{"HeroAbilityTriggeredTrigger", "hero", "setOff1(-, hero) setOff2(-, hero)"},
		{"HeroShieldDestroyedTrigger", "hero", "heroShield(hero, plimp)"},
		{"HeroDamagedTrigger", "hero", "heroHit(hero, plimp, hurt for 2 of 2)"},
		{"HeroAboutToDieTrigger", "hero", "dying(hero, -)"},

		{"TurnStartTrigger", "bystander", "turnStart(-, hero)"},
		{"TurnProgressTrigger", "bystander", "progress(-, hero)"},
		{"TurnEndCancelledTrigger", "bystander", "endRefused(-, -)"},
		{"TurnEndTrigger", "bystander", "turnEnd(-, hero)"},
		{"StartPlimpAttackSequenceTrigger", "bystander", "sequence(-, -)"},
		{"PrePlimpAttackTrigger", "bystander", "firstAttack(-, -)"},
		{"PostPlimpAttackTrigger", "bystander", "attacked(-, -) idled(-, -)"},
		{"StormIncreasesTrigger", "bystander", "storm(-, -)"},
		{"VictoryConditionChangedTrigger", "bystander", "goal(hero, -, 2 of 3)"},
	};
	const std::string filtered = kProbe + std::string(R"(, "ownerOnly": true)");
	for (const auto& [kind, owner, heard] : cases) {
		SCOPED_TRACE(kind);
		{
			Stage stage(owner, kind, filtered);
			EXPECT_EQ(stage.RaiseEverything(stage.own), heard);
			EXPECT_EQ(stage.RaiseEverything(stage.foe), "");
			// The events raised next still name the destroyed object, so silence proves that the
			// trigger went away with its owner and not that its event was left out.
			stage[owner].Destroy();
			EXPECT_EQ(stage.RaiseEverything(stage.own), "");
		}
		// For the turn kinds the filter asks for the side and not for the object. The bystander
		// rightly hears its own side there, so silence can only be demanded of the other kinds.
		if (owner != "bystander") {
			Stage stage("bystander", kind, filtered);
			EXPECT_EQ(stage.RaiseEverything(stage.own), "");
		}
		// Without the filter, the owner and its side must not matter: an uninvolved object hears
		// everything that happens to the foe.
		Stage stage("bystander", kind, kProbe);
		EXPECT_EQ(stage.RaiseEverything(stage.foe), heard);
	}
}

TEST(TriggerKinds, FiltersOfTheirOwn)
{
	// Every event that this one kind gathers from its many lists, in the order in which
	// RaiseEverything raises them. The gold without a hero is left out, because only the
	// unfiltered case hears it.
	const std::string playstate =
		"turnStart(-, -) turnEnd(-, -) draw(card, -) play(plimp, card, slot 3 as 77) plimpPlaced(plimp, -) "
		"plimpRemoved(plimp, -) monkeyPlaced(monkey, -) monkeyRemoved(monkey, -) plimptonium(hero, -) "
		"gold(hero, -)";
	// Stands for the text of the own side in the last column. It is compared by content, so it
	// must never equal a real expected text, and an empty last column means silence, not sameness.
	const char* same = "the same";
	// Some defaults are strict: the defend trigger without "ownerOnly" and the ability trigger
	// without "abilityIndex" hear nothing. For HeroAbilityUsedTrigger an index of -1 means any
	// ability, so both "ability1" and "ability2" are heard, while for HeroAbilityCancelledTrigger
	// it matches neither index.
	const struct {
		const char* kind;
		// Starts with a comma unless it is empty, because it is appended straight after kProbe.
		const char* fields;
		const char* owner;
		std::string ofOwnSide;
		std::string ofOtherSide;
	} cases[] = {
		{"MatchLoadedTrigger", "", "hero", "loaded(-, -)", same},
		{"MatchStartTrigger", "", "hero", "started(-, -)", same},
		{"SendStartGameMessages", "", "hero", "greeted(-, -)", same},
		{"MatchEndTrigger", "", "card", "won(-, hero) drawn(-, -)", same},
		{"MatchEndTrigger", R"(, "winnerOnly": true)", "card", "won(-, hero)", ""},
		{"PlaystateChangedTrigger", "", "bystander", playstate + " strayGold(-, -)", same},
		{"PlaystateChangedTrigger", R"(, "ownerPlayerOnly": true)", "bystander", playstate, ""},
		{"CardPickedTrigger", "", "hero", "preTurnEnd(-, -, turn over) cardPick(-, card, turn goes on)", same},
		{"CardPickedTrigger", R"(, "ownerOnly": true)", "hero", "preTurnEnd(-, -, turn over)", ""},
		{"TargetPickedTrigger", R"(, "ownerOnly": true)", "hero",
			"preTurnEnd(-, -, turn over) targetPick(-, -, picked monkey plimp)", "targetPick(-, -, picked monkey plimp)"},
		{"PlimpPlacedOrUpdatedTrigger", R"(, "ownerOnly": true, "variableToCheck": "CurrentDelay")", "plimp",
			"plimpPlaced(plimp, -) delay(plimp, -)", ""},
		{"PlimpAttackTrigger", "", "card", "setOut(hero, plimp)", same},
		{"PlimpAttackTrigger", R"(, "ownerPlimpOnly": true)", "plimp", "setOut(hero, plimp)", ""},
		{"PlimpAttackTrigger", R"(, "ownerHeroOnly": true)", "hero", "setOut(hero, plimp)", ""},
		{"PlimpAttackedTrigger", R"(, "ownerPlimpOnly": true)", "plimp", "shotAt(plimp, monkey)", ""},
		{"PlimpAttackedTrigger", R"(, "ownerMonkeyOnly": true)", "monkey", "shotAt(plimp, monkey)", ""},
		{"PostPlimpAttackTrigger", R"(, "onlyAfterAttack": true)", "hero", "attacked(-, -)", same},
		{"MonkeyDefendTrigger", "", "monkey", "", ""},
		{"MonkeyDefendTrigger", R"(, "ownerOnly": true)", "monkey", "defend(plimp, monkey)", ""},
		{"MonkeyDefendTrigger", R"(, "ownerOnly": true, "plimpOwnerOnly": true)", "plimp", "defend(plimp, monkey)", ""},
		{"HeroAbilityUsedTrigger", "", "hero", "", ""},
		{"HeroAbilityUsedTrigger", R"(, "abilityIndex": -1)", "hero", "ability1(plimp, hero) ability2(plimp, hero)", same},
		{"HeroAbilityUsedTrigger", R"(, "abilityIndex": 2, "ownerOnly": true)", "hero", "ability2(plimp, hero)", ""},
		{"HeroAbilityTriggeredTrigger", R"(, "abilityIndex": 1)", "hero", "setOff1(-, hero)", same},
		{"HeroAbilityCancelledTrigger", R"(, "abilityIndex": -1)", "hero", "", ""},
		{"HeroAbilityCancelledTrigger", R"(, "abilityIndex": 2, "ownerOnly": true)", "bystander", "refused2(-, -)", ""},
		{"BossPhaseChangeTrigger", "", "card", "phase(hero, -, phase 2) strayPhase(-, -, phase 3)", same},
		{"BossPhaseChangeTrigger", R"(, "ownerOnly": true)", "hero", "phase(hero, -, phase 2)", ""},
	};
	for (const auto& [kind, fields, owner, ofOwnSide, ofOtherSide] : cases) {
		SCOPED_TRACE(std::string(kind) + fields);
		Stage stage(owner, kind, std::string(kProbe) + fields);
		EXPECT_EQ(stage.RaiseEverything(stage.own), ofOwnSide);
		EXPECT_EQ(stage.RaiseEverything(stage.foe), ofOtherSide == same ? ofOwnSide : ofOtherSide);
	}
}

// The targets offered must pass the conditions of the trigger and those of its action. The action
// accepts plimps of both sides, so a trigger that allows the own plimp and the own monkey leaves
// just "plimp". A condition on the board lets through both or none: each cast places one plimp, so
// a count of 1 holds and a count of 2 does not.
TEST(TriggerKinds, AnAbilityIsOfferedWhatAllItsConditionsAccept)
{
	const std::pair<const char*, const char*> cases[] = {
		{R"({"kind": "PlaySpaceCount", "checkType": "PlayerPlimps", "condition": "EqualTo", "compareValue": 1})",
			"plimp foe.plimp"},
		{R"({"kind": "PlaySpaceCount", "checkType": "PlayerPlimps", "condition": "EqualTo", "compareValue": 2})", ""},
		{R"({"kind": "TargetIsOfType", "types": ["PlayerPlimp", "PlayerMonkey"]})", "plimp"},
	};
	for (const auto& [condition, offered] : cases) {
		// The braces are doubled for this call of format only. Stage then inserts the result as an
		// argument, which is not scanned for braces again.
		Stage stage("hero", "HeroAbilityUsedTrigger",
			fmt::format(R"("ownerOnly": true, "abilityIndex": 2, "conditions": {}, "actions": {{
				"kind": "Probe", "conditions": {{"kind": "TargetIsOfType", "types": ["PlayerPlimp", "OpponentPlimp"]}}}})",
				condition));
		for (const ObjectId target : stage.HeroOf(0).GetAbilityTargets(2))
			stage.Note(stage.NameOf(stage.sim.FindObject(target)));
		// The notes are taken with their prefixes here, since the side of the plimp is the very
		// thing in question.
		EXPECT_EQ(stage.TakeNotes(), offered) << condition;
	}
}

TEST(TriggerKinds, AnswerWhatIsLegal)
{
	// Each trigger is tried with a condition that fails, also about the other side, and with an action that
	// wants a chosen target but accepts none.
	const struct {
		const char* kind;
		const char* fields;
		const char* owner;
		// What changes for the own side when the trigger's condition fails. For instance
		// "canCancelCardPlayed" moves the refusal from "play", before the card is played, to
		// "playCancel".
		const char* byCondition;
		const char* byConditionForFoe;
		// What changes when only the action is at fault. It wants a target, so "playAims" turns,
		// and it accepts none, so "playOn" is refused; "checkTargetting": false silences the
		// latter but not the former.
		const char* byAction;
	} cases[] = {
		{"CardPlayedTrigger", R"("ownerOnly": true)", "card", "play(-, -)", "", "playOn(plimp, card) playAims"},
		{"CardPlayedTrigger", R"("checkTargetting": false)", "card", "play(-, -)", "play(-, -)", "playAims"},
		{"CardPlayedTrigger", R"("ownerOnly": true, "canCancelCardPlayed": true)", "card", "playCancel(plimp, card)",
			"playCancel(plimp, card)", "playAims"},
		{"PreCardPlayedTrigger", R"("ownerOnly": true)", "card", "play(-, -)", "", ""},
		{"ConsumabledUsedTrigger", R"("ownerOnly": true)", "tonic", "use(-, -)", "", "useOn(plimp, tonic) useAims"},
		{"ConsumabledUsedTrigger", R"("checkTargetting": false)", "tonic", "use(-, -)", "use(-, -)", "useAims"},
		{"PlimpAttackTrigger", R"("ownerPlimpOnly": true)", "plimp", "leak(hero, plimp)", "", "leak(hero, plimp)"},
		{"PlimpAttackTrigger", R"("ownerHeroOnly": true)", "hero", "leak(hero, plimp)", "", "leak(hero, plimp)"},
		{"MonkeyAttackTrigger", R"("ownerOnly": true)", "monkey", "attack(plimp, monkey)", "", "attack(plimp, monkey)"},
		{"MonkeyAttackTrigger", R"("ownerOnly": true, "checkTargetting": false, "canCancelMonkeyAttack": true)", "monkey",
			"attackCancel(plimp, monkey)", "attackCancel(plimp, monkey)", ""},
		{"MonkeyDefendTrigger", R"("ownerOnly": true)", "monkey", "defend(plimp, monkey)", "", "defend(plimp, monkey)"},
		{"MonkeyAbilityUsedTrigger", R"("ownerOnly": true)", "monkey", "trickOn(plimp, monkey)", "",
			"trickOn(plimp, monkey) trickAims"},
		{"HeroAbilityUsedTrigger", R"("ownerOnly": true, "abilityIndex": 2)", "hero", "ability(-, -) abilityOn(plimp, hero)", "",
			"abilityOn(plimp, hero) abilityAims"},
		{"HeroAbilityUsedTrigger", R"("abilityIndex": 1)", "hero", "", "", ""},
		{"HeroAbilityUsedTrigger", R"("ownerOnly": true, "abilityIndex": -1, "canCancelHeroPower": true)", "hero",
			"abilityCancel(plimp, hero)", "", "abilityCancel(plimp, hero)"},
		{"TurnEndTrigger", R"("ownerOnly": true)", "hero", "", "", ""},
		{"TurnEndTrigger", R"("ownerOnly": true, "canCancelEndTurn": true)", "card", "endTurn(-, hero)", "endTurn(-, hero)", ""},
		{"TurnEndCancelledTrigger", R"("canCancelEndTurn": true)", "card", "endTurn(-, hero)", "endTurn(-, hero)", ""},
	};
	for (const auto& [kind, fields, owner, byCondition, byConditionForFoe, byAction] : cases) {
		SCOPED_TRACE(std::string(kind) + " " + fields);
		{
			Stage stage(owner, kind, std::string(fields) + R"(, "conditions": "Never")");
			EXPECT_EQ(stage.AskEverything(stage.own), byCondition);
			EXPECT_EQ(stage.AskEverything(stage.foe), byConditionForFoe);
			// The answers must return to normal with the owner's end, otherwise a destroyed object
			// would go on forbidding moves.
			stage[owner].Destroy();
			EXPECT_EQ(stage.AskEverything(stage.own), "");
		}
		// This trigger has no condition of its own, so whatever changes now comes from the
		// action's targeting.
		Stage stage(owner, kind,
			std::string(fields) + R"(, "actions": {"kind": "Probe", "targetGatherer": "TargetSelected", "conditions": "Never"})");
		EXPECT_EQ(stage.AskEverything(stage.own), byAction);
	}
}

} // namespace
