// What all triggers share: the order of a firing, its targets, and staying safe whatever the actions do.

#include "simulation/behaviours/firing_chain.h"
#include "simulation/behaviours/named_board.h"

#include <fmt/core.h>

namespace {

using enum VariableId;

// Observes firings through probes, actions that run the reaction of their label or else just note
// the label. The expected texts are therefore the order in which the actions ran.
class TriggerFrame : public testing::Test, public NamedBoard {
protected:
	TriggerFrame()
	{
		// Shows what the gatherer of the probe finds, in brackets so that an empty result can be
		// seen too.
		reactions["targets"] = [this](GameAction& action, const ActionParameterPackage& parameters) {
			Note("[" + NamesOf(action.GetTargets(parameters)) + "]");
		};
	}

	// The label also picks the reaction, so a test must register one before the first storm that
	// is to use it.
	void AddStormProbe(TriggeredObject& owner, std::string_view label, int priority = 0)
	{
		AddTriggers(owner,
			fmt::format(R"({{"kind": "StormIncreasesTrigger", "priority": {}, "actions": {{"kind": "Probe", "label": "{}"}}}})",
				priority, label));
	}

	// Empties the notes as it returns them, so a storm set off from within a reaction also
	// swallows what was noted before it.
	std::string Storm()
	{
		sim.onStormIncreasesActions.Fire(Side(0));
		return TakeNotes();
	}
};

TEST_F(TriggerFrame, APlimpReactsLaterTheFurtherBackItIsAtThatMoment)
{
	auto& plimp = PlacePlimp(0, "Puffling", {{Immobile, 0}});
	// Higher priorities go first, and a Plimp loses some of its own by its delay. At a delay of 5
	// its 500 falls behind 495 but stays ahead of 491. Equal priorities go by the order of adding,
	// across both sides.
	AddStormProbe(plimp, "plimp", 500);
	AddStormProbe(HeroOf(0), "495", 495);
	AddStormProbe(HeroOf(1), "491", 491);
	AddStormProbe(HeroOf(0), "491again", 491);
	EXPECT_EQ(Storm(), "plimp 495 491 491again");

	plimp.SetValue(CurrentDelay, 5);
	EXPECT_EQ(Storm(), "495 plimp 491 491again");

	// Variables wrap and saturate, so rules can reach both ends.
	plimp.SetValue(CurrentDelay, INT32_MIN);
	EXPECT_EQ(Storm(), "plimp 495 491 491again");
	plimp.SetValue(CurrentDelay, INT32_MAX);
	EXPECT_EQ(Storm(), "495 491 491again plimp");

	// Being immobile does not give the Plimp its full 500 back; the delay still counts.
	plimp.SetValue(Immobile, 1);
	EXPECT_EQ(Storm(), "495 491 491again plimp");
}

TEST_F(TriggerFrame, CreationIgnoresTheTriggersConditionsButNotThoseOfItsActions)
{
	AddTriggers(HeroOf(0), R"({"kind": "StormIncreasesTrigger", "triggerOnCreate": true, "conditions": "Never",
		"targetGatherer": "TargetOpponentHero", "actions": [
			{"kind": "Probe", "label": "skipped", "conditions": "Never"},
			{"kind": "Probe", "label": "targets"},
			{"kind": "Probe", "label": "targets", "targetGatherer": "TargetTriggerTargets"}]})");
	// Without a gatherer an action gets the owner of the trigger, while TargetTriggerTargets gets
	// what the trigger itself gathered.
	EXPECT_EQ(TakeNotes(), "[hero] [foeHero]");
	EXPECT_EQ(Storm(), "");
}

TEST_F(TriggerFrame, AFiringRunsToItsEndWhateverItRemovesOrAdds)
{
	auto& monkey = PlaceMonkey(0, "Lookout");
	// Takes away the trigger that is running and the monkey that owns it, then adds one that would
	// go first by its priority.
	reactions["havoc"] = [&](GameAction& action, const ActionParameterPackage&) {
		monkey.RemoveCustomTrigger(*action.trigger);
		FieldOf(0).RemoveMonkey(monkey);
		AddStormProbe(HeroOf(0), "added", 1000);
	};
	AddTriggers(monkey, R"({"kind": "StormIncreasesTrigger",
		"actions": [{"kind": "Probe", "label": "havoc"}, {"kind": "Probe", "label": "nextAction"}]})");
	AddStormProbe(monkey, "nextTrigger");

	// The firing keeps to the triggers it started with: the removed ones still finish, and the
	// added one waits for the next storm despite its 1000.
	EXPECT_EQ(Storm(), "nextAction nextTrigger");
	EXPECT_EQ(Storm(), "added");
}

TEST_F(TriggerFrame, ANestedFiringLeavesTheOuterOneItsTargets)
{
	reactions["passOn"] = [this](GameAction&, const ActionParameterPackage& parameters) {
		// Only the outer firing passes on, or the inner one would set off another without end.
		if (parameters.target == &HeroOf(0))
			sim.onPostDamageAction.Fire(HeroOf(1), nullptr);
	};
	AddTriggers(HeroOf(0), R"({"kind": "PostDamageTrigger", "targetGatherer": "TargetSelected", "actions": [
		{"kind": "Probe", "label": "passOn"},
		{"kind": "Probe", "label": "targets", "targetGatherer": "TargetTriggerTargets"}]})");

	sim.onPostDamageAction.Fire(HeroOf(0), nullptr);
	// The inner firing notes first. If it had overwritten the targets of the outer one, the second
	// entry would be foeHero again.
	EXPECT_EQ(TakeNotes(), "[foeHero] [hero]");
}

TEST_F(TriggerFrame, ATriggerThatSetsItselfOffForEverIsCutShort)
{
	int firings = 0;
	reactions["echo"] = [&](GameAction&, const ActionParameterPackage&) {
		++firings;
		// Two storms in each firing tell a broken chain from a mere stop at the deepest level. If
		// only the deepest firing were refused, the second storms would go on and the count would
		// double with each level.
		Storm();
		Storm();
	};
	AddStormProbe(HeroOf(0), "echo");

	const LogCapture log;
	Storm();
	Storm();
	// Each of the two outer storms starts a chain of its own and gets the full depth, but the
	// error is logged only once.
	EXPECT_EQ(firings, 2 * FiringChain::kMaxDepth);
	EXPECT_EQ(log.Messages(LogSeverity::Error), std::vector<std::string>{"Harrow: triggers keep setting each other off"});
}

TEST_F(TriggerFrame, ALoopThroughEverNewTriggersIsCutShort)
{
	int firings = 0;
	reactions["breed"] = [&](GameAction& action, const ActionParameterPackage&) {
		++firings;
		// Each new trigger fires on creation, inside the firing of the one before. No trigger
		// fires twice, so a limit for each trigger would not help; the depth of the chain has to
		// count.
		HeroOf(0).AddCustomTrigger(action.trigger->data);
	};

	// The loop already runs while the trigger is being added, so the log must be captured before
	// that.
	const LogCapture log;
	AddTriggers(
		HeroOf(0), R"({"kind": "MatchStartTrigger", "triggerOnCreate": true, "actions": {"kind": "Probe", "label": "breed"}})");
	EXPECT_EQ(firings, FiringChain::kMaxDepth);
	EXPECT_EQ(log.entries.size(), 1u);
}

TEST_F(TriggerFrame, AChainThatDoublesAtEveryStepIsCutShort)
{
	int firings = 0;
	int depth = 0;
	reactions["fork"] = [&](GameAction&, const ActionParameterPackage&) {
		++firings;
		// Left alone, 40 levels that double each time would make 2^40 - 1 firings. The depth stays
		// bounded, so it is the total number of firings that has to end this.
		if (++depth < 40) {
			Storm();
			Storm();
		}
		--depth;
	};
	AddStormProbe(HeroOf(0), "fork");

	const LogCapture log;
	Storm();
	EXPECT_EQ(firings, FiringChain::kMaxFirings);
}

TEST_F(TriggerFrame, LoopsWithinLoopsShareOneLimit)
{
	int passes = 0;
	reactions["count"] = [&](GameAction&, const ActionParameterPackage&) { ++passes; };
	// Neither loop has a condition that would end it. With a limit for each loop the passes would
	// multiply, so both have to draw on the same one.
	AddTriggers(HeroOf(0), R"({"kind": "StormIncreasesTrigger", "actions": {"kind": "RepeatActionFromCondition",
		"actions": {"kind": "RepeatActionFromCondition", "actions": {"kind": "Probe", "label": "count"}}}})");

	const LogCapture log;
	Storm();
	EXPECT_LT(passes, FiringChain::kMaxFirings);
}

TEST_F(TriggerFrame, AllAttacksOfATurnShareOneLimit)
{
	int firings = 0;
	reactions["flood"] = [&](GameAction&, const ActionParameterPackage&) {
		// Each leak uses up half of the limit by itself. Five leaks with a limit of their own
		// would reach two and a half times the limit, while a shared one stops during the second
		// or third.
		for (int count = 0; count < FiringChain::kMaxFirings / 2; ++count)
			Storm();
	};
	reactions["count"] = [&](GameAction&, const ActionParameterPackage&) { ++firings; };
	AddTriggers(HeroOf(0), R"({"kind": "PlimpLeakedTrigger", "actions": {"kind": "Probe", "label": "flood"}})");
	AddStormProbe(HeroOf(0), "count");
	for (int count = 0; count < 5; ++count)
		PlacePlimp(0, "Puffling", {{CurrentDelay, 0}});

	const LogCapture log;
	PassTurn();
	// More than half shows that the first attack did not use up the turn alone.
	EXPECT_GT(firings, FiringChain::kMaxFirings / 2);
	EXPECT_LT(firings, FiringChain::kMaxFirings);
}

TEST_F(TriggerFrame, ADeathThatAlwaysLeadsToAnotherDoesNotHoldTheDeathCheck)
{
	// Each death takes ten firings, so the chain breaks long before the match runs out of ids.
	reactions["again"] = [this](GameAction&, const ActionParameterPackage&) { PlacePlimp(0, "Puffling", {{CurrentHealth, 0}}); };
	AddTriggers(HeroOf(0), R"({"kind": "PlimpDestroyedTrigger", "actions": {"kind": "Probe", "label": "again"}})");
	// These have no actions but still count as firings, which makes ten for each death together
	// with the one above.
	for (int count = 0; count < 9; ++count)
		AddTriggers(HeroOf(0), R"("PlimpDestroyedTrigger")");
	PlacePlimp(0, "Puffling", {{CurrentHealth, 0}});

	const LogCapture log;
	sim.CheckForPlimpDeath();
	// Even the Plimps that died after the chain broke must leave the row.
	EXPECT_TRUE(FieldOf(0).plimps.empty());
	EXPECT_EQ(log.Count("triggers keep setting each other off"), 1);
}

TEST_F(TriggerFrame, ARowDoesNotGrowWithoutBound)
{
	const LogCapture log;
	for (int count = 0; count < 100; ++count)
		PlacePlimp(0, "Puffling");
	// The other 36 are refused, with one message for all of them.
	EXPECT_EQ(FieldOf(0).plimps.size(), 64u);
	EXPECT_EQ(log.entries.size(), 1u);
}

TEST_F(TriggerFrame, WhatARuleRemovesOnArrivalLeavesNoTrace)
{
	AddTriggers(HeroOf(0), R"([
		{"kind": "PlimpPrePlacedTrigger", "actions": {"kind": "DestroyPlimp", "targetGatherer": "TargetSelected"}},
		{"kind": "CardAddedToHand", "actions": "ClearHand"}])");
	PlacePlimp(0, "Puffling");
	GiveCard(0, "PinPrick");
	// The rule acts before the Plimp is announced, so the screens must never hear of it. Likewise
	// the hand must not count a card that was cleared while it was being added.
	EXPECT_EQ(Count<AddPlimpToPlayFieldEvent>(), 0);
	EXPECT_EQ(HeroOf(0).GetInt(CurrentHandCount), 0);
}

TEST_F(TriggerFrame, NoPlimpSetsOutOnceARuleHasEndedTheMatch)
{
	// Ends the match between the preparation of the attack and its start, so the attack has to
	// look again before it sets out.
	reactions["concede"] = [this](GameAction&, const ActionParameterPackage&) { Side(1).PlayerConcede(); };
	AddTriggers(HeroOf(0), R"({"kind": "PrePlimpAttackTrigger", "actions": {"kind": "Probe", "label": "concede"}})");
	PlacePlimp(0, "Puffling");
	PassTurn();
	EXPECT_TRUE(sim.matchEnded);
	EXPECT_EQ(Count<PlimpStartAttackEvent>(), 0);
}

TEST_F(TriggerFrame, AConditionThatDependsOnItsOwnAnswerFails)
{
	auto& card = GiveCard(0, "PinPrick");
	// The condition looks for playable cards in the hand that holds this very card, so asking
	// whether it can be played asks the same question again.
	AddTriggers(card, R"({"kind": "CardPlayedTrigger", "ownerOnly": true,
		"conditions": {"kind": "HasTargetsOfType", "checkTypes": "PlayerCard", "conditionals": "TargetCanBePlayed", "count": 1}})");
	GiveVictoryCondition(1, "Riddle");

	const LogCapture log;
	// The inner question counts as failed, which ends the recursion and makes the outer answer
	// false too.
	EXPECT_FALSE(card.CanPlay());
	EXPECT_FALSE(sim.canProgress.Ask());
	EXPECT_EQ(log.Count("PinPrick: a rule depends on its own answer"), 1);
	EXPECT_EQ(log.Count("Riddle: a rule depends on its own answer"), 1);
}

TEST_F(TriggerFrame, ARemovedTriggerLeavesNoStatusBehind)
{
	// By the answer to a pick, which also lets every action attach again.
	AddTriggers(HeroOf(0), R"({"kind": "TargetPickedTrigger", "actions": [
		{"kind": "ApplyStatusAndUpdate", "status": "FrozenStatus"}, "RemoveTriggerAfterCount"]})");
	// The status goes on when the trigger is added, and this empty answer then runs both actions.
	// The second removes the trigger, and the status must go with it.
	sim.OnTargetsPicked({}, false);
	EXPECT_TRUE(HeroOf(0).activeStatuses.empty());

	// By the report of that very status.
	auto& monkey = PlaceMonkey(0, "Lookout");
	// Freezing changes a variable, so the trigger fires and removes itself while its first action
	// is still putting the status on. Whatever that action does afterwards must not leave the
	// status behind.
	AddTriggers(monkey, R"({"kind": "VariableChangedTrigger", "actions": [
		{"kind": "ApplyStatusAndUpdate", "status": "FrozenStatus"}, "RemoveTriggerAfterCount"]})");
	EXPECT_TRUE(monkey.activeStatuses.empty());
}

TEST_F(TriggerFrame, AWrongRecordIsLoggedOnceAndOnlyItsStepIsSkipped)
{
	// A storm brings neither source nor target, and a Lookout placed on the board has no parent,
	// so the first three actions fail one by one and the fourth must still run.
	AddTriggers(PlaceMonkey(0, "Lookout"), R"([
		{"kind": "StormIncreasesTrigger", "actions": [
			{"kind": "Probe", "label": "targets", "targetGatherer": {"kind": "TargetOpponentHero", "useFrom": true}},
			{"kind": "Probe", "label": "skipped", "conditions": "TargetHealthValue"},
			{"kind": "Probe", "label": "skipped", "conditions": {"kind": "CompareVariables", "actualVariableOwner": "OwnerParent",
				"actualVariableName": "CurrentGold", "targetVariableName": "CurrentGold"}},
			{"kind": "Probe", "label": "survivor"}]}])");

	const LogCapture log;
	EXPECT_EQ(Storm(), "survivor");
	EXPECT_EQ(Storm(), "survivor");
	// Two storms with three wrong steps each make three entries, not six.
	EXPECT_EQ(log.entries.size(), 3u);
	EXPECT_EQ(log.Count("Lookout: a rule needs a source"), 1);
	EXPECT_EQ(log.Count("Lookout: a rule needs a target"), 1);
	EXPECT_EQ(log.Count("actualVariableOwner OwnerParent | targetVariableOwner OwnerHero | owner?.DataName Lookout"), 1);

	// A condition that lacks its required fields is refused on parsing and never gets as far as a
	// firing.
	EXPECT_THROW(Parse<ConditionList>(R"("CompareVariableToValue")"), JsonError);
}

TEST_F(TriggerFrame, APickThatHadToWaitOpensWhenTheOneBeforeIsAnswered)
{
	auto& plimp = Name("plimp", PlacePlimp(1, "Puffling"));
	// Both picks are asked for as the triggers are added. Only the first can open, and the second
	// has to wait. Each trigger goes after one answer, so that it does not ask again.
	for (const char* type : {"OpponentPlimp", "OpponentHero"}) {
		AddTriggers(HeroOf(0),
			fmt::format(R"({{"kind": "TargetPickedTrigger", "actions": [
			{{"kind": "PickTarget", "targetType": "{}", "maxTargetCount": "ConstantValueOne",
				"actions": {{"kind": "Probe", "label": "targets", "targetGatherer": "TargetSelected"}}}},
			{{"kind": "RemoveTriggerAfterCount", "triggerCount": 1}}]}})",
				type));
	}

	ASSERT_TRUE(Pick(0, {&plimp}));
	EXPECT_EQ(TakeNotes(), "[plimp]");
	// Accepting the hero shows that the second pick is open now, since the first allowed only
	// Plimps.
	ASSERT_TRUE(Pick(0, {&HeroOf(1)}));
	EXPECT_EQ(TakeNotes(), "[foeHero]");
	EXPECT_FALSE(Side(0).pickEvent.IsOpen());
}

} // namespace
