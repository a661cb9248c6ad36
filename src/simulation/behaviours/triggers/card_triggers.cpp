// Triggers on cards, on picks and on consumables.

#include "simulation/behaviours/triggers/trigger_kinds.h"

namespace {

using namespace Packages;
using Simulation::Card;
using Simulation::Player;

using CardCreatedTriggerData = ObjectEventTrigger<&TriggerHandler::onCardCreatedActions, Target>;
using PreDrawCardTriggerData = ObjectEventTrigger<&TriggerHandler::onPreDrawCardActions, Target>;
using DrawCardTriggerData = ObjectEventTrigger<&TriggerHandler::onDrawCardActions, Target>;
using CardPlayedCancelledTriggerData = ObjectEventTrigger<&TriggerHandler::onCancelledCardPlayedActions, SourceAndTarget>;

// For the kinds whose actions' conditions may narrow the targets that a player is offered.
struct TargetingTriggerData : FilteredTriggerData {
	bool checkTargetting = true;

	FIELDS_WITH_BASE(FilteredTriggerData, checkTargetting)
};

// Its conditions say whether the card can be played, its actions' conditions on what, and its gatherers whether
// a target is needed. When it can cancel, its conditions instead have the last word on every play of either side.
struct CardPlayedTriggerData : TargetingTriggerData {
	bool canCancelCardPlayed = false;

	FIELDS_WITH_BASE(TargetingTriggerData, canCancelCardPlayed)

	void Subscribe(Trigger& trigger) const override
	{
		MatchSimulator& sim = trigger.sim;
		const Subject* filter = OwnerFilter(trigger);
		trigger.FireOn(sim.onCardPlayedActions, filter, CardPlay);
		AnswerRequiresTarget(trigger, sim.playCardRequiresTarget, filter);
		if (canCancelCardPlayed) {
			trigger.Answer(sim.checkCardPlayedCancel, nullptr,
				[&](Card& card, VariableObject* target) { return trigger.ConditionsMet({target, &card}); });
			return;
		}
		AnswerWithConditions(trigger, sim.canPlayCard, filter);
		if (checkTargetting)
			AnswerAboutTargetsOfActions(trigger, sim.isPlayCardTargetValid, filter);
	}
};

// Its conditions too must hold for the card to be playable.
struct PreCardPlayedTriggerData : FilteredTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		trigger.FireOn(trigger.sim.onPreCardPlayedActions, OwnerFilter(trigger), SourceAndTarget);
		AnswerWithConditions(trigger, trigger.sim.canPlayCard, OwnerFilter(trigger));
	}
};

// The card is the target, and the hero whose hand it entered the source.
struct CardAddedToHandData : FilteredTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		trigger.Listen(trigger.sim.onCardAddedToHandActions, nullptr, [this, &trigger](Hero& hero, Card& card) {
			if (Concerns(trigger, card))
				trigger.TriggerAction({&card, &hero});
		});
	}
};

// A card leaves the hand by being played.
struct CardAddedOrRemovedFromHandData : CardAddedToHandData {
	void Subscribe(Trigger& trigger) const override
	{
		CardAddedToHandData::Subscribe(trigger);
		trigger.FireOn(trigger.sim.onCardPlayedActions, OwnerFilter(trigger), CardPlay);
	}
};

// Lets the actions finish a pick that the player left open.
ActionParameterPackage TurnOver(Player&)
{
	return {.metaData = TurnOverParameterMetaData{.turnEnded = true}};
}

// An action that is not initialised waits for its turn to ask, so no answer is meant for its trigger yet.
bool HasAsked(const Trigger& trigger)
{
	return std::ranges::all_of(trigger.actions, &GameAction::initialized);
}

// Whoever fell to the answer cannot be picked again.
void AskNext(Trigger& trigger)
{
	trigger.sim.RunChecks();
	if (!trigger.sim.matchEnded)
		trigger.AddActions();
}

// A player chose one of the cards on offer, or the turn ends.
struct CardPickedTriggerData : TargetingTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		trigger.Listen(trigger.sim.onCardPickedActions, OwnerFilter(trigger), [&trigger](Card& card, bool turnEnded) {
			if (HasAsked(trigger))
				trigger.TriggerAction({.from = &card, .metaData = TurnOverParameterMetaData{turnEnded}});
			else
				AskNext(trigger);
		});
		trigger.Listen(trigger.sim.onPreTurnEndActions, SideFilter(trigger), [&trigger](Player& player) {
			if (!HasAsked(trigger))
				AskNext(trigger);
			trigger.TriggerAction(TurnOver(player));
		});
	}
};

// A player confirmed targets, or the turn ends. It hears every pick, whoever asked for it, until it is removed.
struct TargetPickedTriggerData : TargetingTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		trigger.Listen(trigger.sim.onTargetPickedActions, nullptr, [&](TriggerHandler::PickedTargets targets, bool) {
			if (HasAsked(trigger))
				trigger.TriggerAction({.metaData = TargetPickingMetaData{targets}});
		});

		// The pick that was in its way is over now.
		trigger.Listen(trigger.sim.onTargetPickedActions, nullptr, [&](auto...) {
			if (!HasAsked(trigger))
				AskNext(trigger);
		});
		trigger.FireOn(trigger.sim.onPreTurnEndActions, SideFilter(trigger), TurnOver);
	}
};

// Says whether and on what a consumable can be used, as CardPlayedTrigger does for a card.
struct ConsumabledUsedTriggerData : TargetingTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		MatchSimulator& sim = trigger.sim;
		const Subject* filter = OwnerFilter(trigger);
		trigger.FireOn(sim.onConsumableUsedAction, filter, SourceAndTarget);
		AnswerWithConditions(trigger, sim.canUseConsumable, filter);
		AnswerRequiresTarget(trigger, sim.useConsumableRequiresTarget, filter);
		if (checkTargetting)
			AnswerAboutTargetsOfActions(trigger, sim.isConsumableTargetValid, filter);
	}
};

REGISTER_KINDS(CardCreatedTriggerData, PreDrawCardTriggerData, DrawCardTriggerData, CardPlayedCancelledTriggerData,
	CardPlayedTriggerData, PreCardPlayedTriggerData, CardAddedToHandData, CardAddedOrRemovedFromHandData, CardPickedTriggerData,
	TargetPickedTriggerData, ConsumabledUsedTriggerData);

} // namespace
