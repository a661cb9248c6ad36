/*
 * Sends a player's commands to a match and checks their answers, log lines, events and effects,
 * along with the list of legal actions. Commands with a chain of checks go through ExpectRefusals:
 * all obstacles are in place from the start, each refusal must name the first one still standing,
 * and lifting it uncovers the next. The command is a lambda that reads local variables by
 * reference, so lifting an obstacle can be as little as giving a variable a new value. After the
 * final success the caller checks the events that it left.
 */
#include "support/match/test_match.h"
#include "support/support.h"

namespace {

using enum VariableId;
using Simulation::Card;

// The limiter of Errand is met when GenericAmount is above 0, so an Errand is unmet unless a test
// gives it a higher value than the 0 here.
constexpr auto kRecords = R"({
	"Tonic": {"kind": "Consumable"},
	"Errand": {
		"kind": "VictoryCondition",
		"variables": {"GenericAmount": 0},
		"progressLimiters": {
			"kind": "CompareVariableToValue", "actualVariableOwner": "Owner", "actualVariableName": "GenericAmount",
			"valueCondition": "GreaterThan", "targetValue": 0
		}
	}
})";

// Generic over their arguments, so that one lambda fits hooks with different signatures.
const auto kNo = [](auto&&...) { return false; };
const auto kYes = [](auto&&...) { return true; };

// Each test puts every obstacle in a command's way at once, and then lifts them in the order of the checks.
struct Commands : testing::Test {
	// The refusal expected while the obstacle stands, and the step that takes it away.
	struct Obstacle {
		std::string message;
		std::function<void()> lift;
	};

	// Called as Removes(hook.Add(kNo)), so the veto is in force as soon as the list of obstacles
	// is built and not only when its turn comes. The subscription is held by reference and must
	// live until the lift.
	static std::function<void()> Removes(Subscription& subscription)
	{
		return [&subscription] { subscription.Remove(); };
	}

	void ExpectRefusals(
		std::string_view tag, std::string_view record, const std::function<bool()>& command, const std::vector<Obstacle>& own)
	{
		// These three steps set up the obstacles that the commands share: an open card offer, an
		// open target pick and the other player's turn.
		const ObjectId offer = player.DrawPreviewCardFromDeck(0);
		player.StartTargetPicking({.uniqueId = 0}, {{enemy.id, 1}}, enemy.id);
		match.PassTurn();
		std::vector<Obstacle> obstacles = {
			{"It's not your turn!", [&] { match.PassTurn(); }},
			{"Pick cards first!", [&] { player.PlayerPickPreviewCard(offer); }},
			{"Pick targets first!", [&] { player.PlayerPickTargets({}); }},
		};
		// The shared obstacles come first because the commands check them before anything of their
		// own.
		obstacles.insert(obstacles.end(), own.begin(), own.end());

		for (const auto& [message, lift] : obstacles) {
			match.Clear();
			EXPECT_FALSE(command()) << message;
			// The log must hold exactly one line, although the later obstacles are still in place:
			// a command stops at its first failed check.
			EXPECT_EQ(match.log, std::vector{"[" + std::string(tag) + "] " + message});
			EXPECT_EQ(match.Trace(), record) << message;
			// Trace leaves out the records of legal actions, so the total is checked as well: the
			// one record of the refusal, plus any fresh actions.
			EXPECT_EQ(std::ssize(match.events), 1 + match.Count<UpdateActionsEvent>()) << message;
			freshActions += std::to_string(match.Count<UpdateActionsEvent>());
			lift();
		}
		// Leaves only the events of the successful command for the caller to check.
		match.Clear();
		EXPECT_TRUE(command());
	}

	const AvailableActions& Actions()
	{
		// Tests change the match behind the player's back, so the stored actions have to be
		// compiled anew before they are read.
		player.CompileAndSendAvailableActions();
		return *player.availableActions;
	}

	TestMatch match{kRecords};
	MatchSimulator& sim = match.sim;
	Simulation::Player& player = match.Side(0);
	Hero& enemy = match.HeroOf(1);

	// For each refusal, how many records of legal actions followed it.
	std::string freshActions;
	int cancellations = 0;
};

TEST_F(Commands, PlayingACard)
{
	const ObjectId own = match.GiveCard(0, "Lookout").id;
	const ObjectId others = match.GiveCard(1, "Lookout").id;
	// The id starts as a hero, which is no card, then becomes a card in the opponent's hand and at
	// last the player's own. The veto of canPlayCard is met before the hand is checked, so it is
	// lifted while the card is still the opponent's.
	ObjectId card = enemy.id;
	ObjectId target;
	// The slots run from 0 to 4, so this is the first invalid one.
	int slot = 5;
	sim.playCardRequiresTarget.Add(kYes);
	sim.onCancelledCardPlayedActions.Add({}, [&](auto&&...) { ++cancellations; });

	const std::string badTarget = "Card requires a target and target was null or not a valid target";
	ExpectRefusals("PlayerPlayCard", "PlayerPlayCard", [&] { return player.PlayerPlayCard(card, 7, target, slot); },
		{
			{"Card doesn't exist!", [&] { card = others; }},
			{"Card can't be played, no space, no gold or AP", Removes(sim.canPlayCard.Add(kNo))},
			{"Card was not in hand!", [&] { card = own; }},
			{badTarget, [&] { target = enemy.id; }},
			{badTarget, Removes(sim.isPlayCardTargetValid.Add(kNo))},
			{"Card goes on playfield and the playfield index is outside the valid range", [&] { slot = 4; }},
			{"Something cancelled the card being played", Removes(sim.checkCardPlayedCancel.Add(kNo))},
		});
	// A rule may have answered the last refusal, so that other moves are legal now.
	EXPECT_EQ(freshActions, "0000000001");
	// Ten refusals but one cancellation: the hook runs when a rule vetoes a play that has passed
	// the checks, not when a check fails.
	EXPECT_EQ(cancellations, 1);
	EXPECT_EQ(match.Trace(), "StartPlayCard PlayerPlayCard OpponentPlayCard RemoveCardFromHand EndPlayCard");
	EXPECT_EQ(match.Count<UpdateActionsEvent>(), 2);
}

TEST_F(Commands, APlayBeginsWithTheLastActionsUnlessTheyMayHaveChanged)
{
	int asked = 0;
	bool rolls = false;
	// Counts how often legal actions are compiled. While rolls is set, each compilation also draws
	// a number from the match's generator.
	sim.canProgress.Add([&] {
		++asked;
		return !rolls || sim.random.Next() >= 0;
	});
	const auto playCard = [&] {
		const ObjectId card = match.GiveCard(0, "Lookout").id;
		Actions();
		match.Clear();
		// Set back after Actions, so that only the compilations made by the play itself count.
		asked = 0;
		EXPECT_TRUE(player.PlayerPlayCard(card, 0, {}, 0));
		return match.Events<UpdateActionsEvent>().at(0).availableActions;
	};

	EXPECT_TRUE(playCard().canEndTurn);
	// The play opens with the actions stored by Actions and compiles once, for its second record.
	EXPECT_EQ(asked, 1);

	// The number of draws is part of the rules.
	rolls = true;
	playCard();
	// With a draw involved the stored actions are not reused. Skipping that compilation would
	// shift each later random number of the match.
	EXPECT_EQ(asked, 2);

	rolls = false;
	// This changes the hero before the first record goes out, so the stored actions are stale and
	// the record must show the new state.
	sim.onPreCardPlayedActions.Add({}, [&](auto&&...) { player.hero->AddVariable(AllowEndTurn, 0); });
	EXPECT_FALSE(playCard().canEndTurn);
}

TEST_F(Commands, Attacking)
{
	Simulation::Monkey& own = match.PlaceMonkey(0, "Lookout", 0, {{IsAttacker, 1}, {IsFrozen, 1}});
	// The attacker starts as the opponent's monkey, then becomes the player's own, which is frozen
	// until the next lift. The target stays the opponent's monkey until the hero replaces it.
	ObjectId monkey = match.PlaceMonkey(1, "Lookout", 0, {{IsAttacker, 1}}).id;
	ObjectId target = monkey;
	sim.onCancelledMonkeyAttackActions.Add({}, [&](auto&&...) { ++cancellations; });

	const std::string badMonkey = "Could not find monkey or monkey was not allowed to attack";
	const std::string badTarget = "Could not find target or target was not a valid target";
	ExpectRefusals("PlayerAttackWithMonkey", "CancelAttack", [&] { return player.PlayerAttackWithMonkey(monkey, target); },
		{
			{badMonkey, [&] { monkey = own.id; }},
			{badMonkey, [&] { own.SetValue(IsFrozen, 0); }},
			{badTarget, [&] { target = enemy.id; }},
			{"Something cancelled the monkey attack", Removes(sim.checkMonkeyAttackCancel.Add(kNo))},
		});
	// One digit for each refusal: fresh actions follow the one out of turn and the command's own
	// four, but not the two given while a pick is open. A refused card play sends them only after
	// the final veto.
	EXPECT_EQ(freshActions, "1001111");
	EXPECT_EQ(cancellations, 1);
	EXPECT_EQ(match.Trace(), "StartMonkeyAttack EndMonkeyAttack");
}

TEST_F(Commands, UsingAnAbility)
{
	Hero& hero = *player.hero;
	// The cap of 3 decides whether the second ability can be used, and the cost of 2 is what is
	// reported.
	SetVariables(hero, {{SecondAbilityPlimptoniumCap, 3}, {SecondAbilityPlimptoniumCost, 2}, {IsThirdAbilityPassive, 1}});
	// A hero has three abilities, so 4 names none. The lifts then move to 3, which is passive
	// here, and to 2, which lacks plimptonium: 2 would pay the cost but is below the cap, and 3 is
	// enough.
	int ability = 4;
	int reportedCost = 0;
	sim.heroAbilityRequiresTarget[2].Add(kYes);
	sim.onCancelledHeroAbilityActions.Add({}, [&](auto&&...) { ++cancellations; });
	sim.onHeroAbilityUsedActions.Add({}, [&](Hero&, VariableObject*, int, int cost) { reportedCost = cost; });

	const std::string unusable = "Hero already used ability this turn or ran out of AP or ability conditions not met";
	ExpectRefusals("PlayerUseHeroAbility", "HeroStartUseAbility", [&] { return match.UseAbility(hero, ability, &enemy); },
		{
			{unusable, [&] { ability = 3; }},
			{unusable, [&] { ability = 2; }},
			{unusable, [&] { hero.SetValue(CurrentPlimptonium, 2); }},
			{unusable, [&] { hero.SetValue(CurrentPlimptonium, 3); }},
			{"Hero requires a target and could not find target or there were no valid targets",
				Removes(sim.isHeroAbilityTargetValid[2].Add(kNo))},
			{"Hero ability cancelled", Removes(sim.cancelHeroAbility.Add(kNo))},
		});
	EXPECT_EQ(cancellations, 1);
	EXPECT_EQ(reportedCost, 2);
	EXPECT_EQ(match.Trace(), "HeroStartUseAbility EndHeroAbility");
}

TEST_F(Commands, TheRecordsOfAnAbilityRepeatATargetIdThatNamesNothing)
{
	// The first ability works without a target, so the command succeeds. Both records must still
	// carry the id as sent, not an empty one.
	const ObjectId nothing(999);
	ASSERT_TRUE(player.PlayerUseHeroAbility(nothing, 1));
	EXPECT_EQ(match.Events<HeroStartUseAbilityEvent>().at(0).targetId, nothing);
	EXPECT_EQ(match.Events<EndHeroAbilityEvent>().at(0).targetId, nothing);
}

TEST_F(Commands, UsingAConsumable)
{
	const ObjectId own = match.GiveConsumable(0, "Tonic").id;
	ObjectId consumable = match.GiveConsumable(1, "Tonic").id;
	sim.useConsumableRequiresTarget.Add(kYes);

	ExpectRefusals("PlayerUseConsumable", "StartUseConsumable", [&] { return player.PlayerUseConsumable(consumable, enemy.id); },
		{
			{"No such consumable!", [&] { consumable = own; }},
			{"consumable cannot be used at this time", Removes(sim.canUseConsumable.Add(kNo))},
			{"consumable requires a target and could not find target or there were no valid targets",
				Removes(sim.isConsumableTargetValid.Add(kNo))},
		});
	EXPECT_EQ(match.Trace(), "StartUseConsumable RemoveConsumableFromPlayerBelt EndUseConsumable");
	// The consumable left the belt when it was used, so the same id is refused now.
	EXPECT_FALSE(player.PlayerUseConsumable(own, enemy.id));
}

TEST_F(Commands, OnlyATimeOutOverridesAVetoOfTheEndOfTheTurn)
{
	sim.canEndTurn.Add(kNo);
	sim.onCancelledEndTurnActions.Add({}, [&](auto&) { ++cancellations; });
	// Four calls: the opponent is out of turn, the player is vetoed, the time-out gets past the
	// veto, and the second time-out comes when the turn is already over. A time-out does not
	// override the check of whose turn it is.
	EXPECT_FALSE(match.Side(1).PlayerEndTurn());
	EXPECT_FALSE(player.PlayerEndTurn());
	EXPECT_TRUE(player.PlayerEndTurn(true));
	EXPECT_FALSE(player.PlayerEndTurn(true));

	const std::string notYours = "[PlayerEndTurn] It wasn't your turn so it couldn't be ended";
	EXPECT_EQ(match.log, (std::vector<std::string>{notYours, "[PlayerEndTurn] Action Denied", notYours}));
	// Only the veto counts as a cancellation. The two calls out of turn do not reach the hook.
	EXPECT_EQ(cancellations, 1);
}

TEST_F(Commands, AFakeEndOfTurnIsOnlyForAHeroThatHasItAndOnlyInItsTurn)
{
	SetVariables(enemy, {{FakeEndTurn, 1}});
	match.Clear();
	// The player has the turn but not the variable, and the opponent has the variable but not the
	// turn. Either lack makes the call do nothing.
	player.PlayerFakeEndTurn();
	match.Side(1).PlayerFakeEndTurn();
	EXPECT_TRUE(match.events.empty());

	SetVariables(*player.hero, {{FakeEndTurn, 1}, {AllowEndTurn, 1}});
	match.PlacePlimp(0, "Puffling");
	match.Clear();
	player.PlayerEndTurn();
	player.PlayerFakeEndTurn();
	EXPECT_EQ(match.Count<PlimpStartAttackEvent>(), 1);
	EXPECT_EQ(match.Count<StartTurnEvent>(), 2);
	// Over both calls the plimp attacks once and two turns start, but none ends, so the turn stays
	// with side 0. Ending it is barred in the first record of actions and allowed again in the
	// last.
	EXPECT_EQ(match.Count<EndTurnEvent>(), 0);
	EXPECT_FALSE(match.Events<UpdateActionsEvent>().front().availableActions.canEndTurn);
	EXPECT_TRUE(player.IsPlayerTurn() && player.availableActions->canEndTurn);
}

TEST_F(Commands, ACardStaysInTheHandUntilItsLastChargeAndADoubledPowerIsBuriedOnce)
{
	// Two charges and a doubled power make four runs of the effect over two plays.
	Card& card = match.GiveCard(0, "PinPrick", {{CardPlayCharges, 2}, {DoublePowers, 1}});
	std::vector<bool> inHandWhilePlayed;
	sim.onCardPlayedActions.Add({}, [&](auto&&...) { inHandWhilePlayed.push_back(player.hand->HasCard(card.id)); });

	match.Play(card);
	EXPECT_FALSE(card.IsDestroyed());
	match.Play(card);
	EXPECT_TRUE(card.IsDestroyed());

	// The first play leaves a charge, so the card is in the hand for both of its runs. The last
	// charge takes it out before the effect runs, so both later runs find it gone.
	EXPECT_EQ(inHandWhilePlayed, (std::vector{true, true, false, false}));
	// One burial for each play, not for each run of the effect.
	EXPECT_EQ(player.graveyard->powers.size(), 2);
	// The charge is already deducted in the records: 2 becomes 1 in the first play and 0 in the
	// second.
	EXPECT_EQ(match.Events<OpponentPlayCardEvent>().at(0).chargesRemaining, 1);
	EXPECT_EQ(match.Events<PlayerPlayCardEvent>().at(1).chargesRemaining, 0);
}

TEST_F(Commands, ATurnProgressesOnlyWhileThereAreLimitersAndAllAreMet)
{
	int progressed = 0;
	sim.onProgressTurnActions.Add({}, [&](auto&) { ++progressed; });
	// True if the hook ran exactly once. The exchange also sets the counter back to 0 for the next
	// call.
	const auto progresses = [&] { return player.PlayerProgressTurn(), std::exchange(progressed, 0) == 1; };
	EXPECT_FALSE(progresses());

	// One Errand with 1 is met and one with the default 0 is not, and a single unmet limiter holds
	// the turn back.
	match.GiveVictoryCondition(0, "Errand", {{GenericAmount, 1}});
	const ObjectId unmet = match.GiveVictoryCondition(0, "Errand").id;
	EXPECT_FALSE(progresses());
	EXPECT_TRUE(player.availableActions->hasProgressLimiter && !player.availableActions->canProgress);

	player.hero->RemoveVictoryCondition(unmet);
	EXPECT_TRUE(progresses());
	player.hero->ClearVictoryConditions();
	// With no limiter left there is nothing to meet, and that counts as no progress rather than as
	// all met.
	EXPECT_FALSE(progresses());
}

TEST_F(Commands, LegalActionsListEveryCardButOnlyMonkeysWithATarget)
{
	Card& aimless = match.GiveCard(0, "PinPrick");
	match.GiveCard(0, "Puffling");
	// This card needs a target and has each one vetoed. It is still listed, as affordable but not
	// valid.
	sim.playCardRequiresTarget.Add(kYes, &aimless);
	sim.isPlayCardTargetValid.Add(kNo, &aimless);

	const ObjectId slow = match.PlacePlimp(1, "Puffling", {{CurrentDelay, 3}}).id;
	const ObjectId fast = match.PlacePlimp(1, "Puffling").id;
	const ObjectId attacker = match.PlaceMonkey(0, "Lookout", 0, {{IsAttacker, 1}}).id;
	// Has no ammo, and the next monkey is vetoed by a rule, so of three attackers only the first
	// is listed.
	match.PlaceMonkey(0, "Lookout", 1, {{IsAttacker, 1}, {CurrentAmmo, 0}});
	sim.canAttackWithMonkey.Add(kNo, &match.PlaceMonkey(0, "Lookout", 2, {{IsAttacker, 1}}));

	const AvailableActions& actions = Actions();
	ASSERT_EQ(actions.playCards.size(), 2);
	EXPECT_TRUE(actions.playCards[0].enoughGold && !actions.playCards[0].valid);
	EXPECT_TRUE(actions.playCards[1].valid && actions.playCards[1].needsPlayfieldPosition);
	ASSERT_EQ(actions.canAttackWithMonkeys.size(), 1);
	EXPECT_EQ(actions.canAttackWithMonkeys[0].id, attacker);
	// Both heroes come first, then the plimps by their place in the row: fast stands ahead of
	// slow, although slow was placed earlier.
	EXPECT_EQ(actions.canAttackWithMonkeys[0].validTargets, (std::vector{player.hero->id, enemy.id, fast, slow}));
	EXPECT_EQ(actions.canUseHeroAbility.size(), 3);

	match.PassTurn();
	// Compared as text to cover each field that is written out: outside its turn a player may only
	// concede.
	EXPECT_EQ(ToJsonText(*player.availableActions), ToJsonText(AvailableActions{.canConcede = true}));
}

} // namespace
