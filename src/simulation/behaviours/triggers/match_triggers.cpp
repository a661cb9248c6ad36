// Triggers on the course of the match and its turns, and on values that change.

#include "simulation/behaviours/triggers/trigger_kinds.h"

namespace {

using namespace Packages;
using Simulation::Card;
using Simulation::Player;

ActionParameterPackage HeroAsSource(Player& player)
{
	return {.from = player.hero};
}

ActionParameterPackage VictoryProgress(Player& player, int current, int max, bool completed)
{
	return {.target = player.hero, .metaData = VictoryConditionChangedMetaData{current, max, completed}};
}

ActionParameterPackage VariableChange(VariableObject& target, VariableId variable, int value, int /*baseValue*/, int change)
{
	return {.target = &target, .metaData = VariableTypeParameterMetaData{variable, value, change}};
}

// Fires on a list without arguments.
template <auto list>
struct MatchEventTrigger : TriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		trigger.Listen(trigger.sim.*list, nullptr, [&] { trigger.TriggerAction({}); });
	}
};

// When it can cancel, its conditions must hold for either player to end a turn that has not timed out.
template <auto list, auto toPackage>
struct EndOfTurnTrigger : FilteredTriggerData {
	bool canCancelEndTurn = false;

	FIELDS_WITH_BASE(FilteredTriggerData, canCancelEndTurn)

	void Subscribe(Trigger& trigger) const override
	{
		trigger.FireOn(trigger.sim.*list, SideFilter(trigger), toPackage);
		if (canCancelEndTurn)
			trigger.Answer(trigger.sim.canEndTurn, nullptr, [&](Hero& hero) { return trigger.ConditionsMet({.from = &hero}); });
	}
};

using MatchStartTriggerData = MatchEventTrigger<&TriggerHandler::onMatchStartActions>;
using MatchLoadedTriggerData = MatchEventTrigger<&TriggerHandler::onMatchLoadedActions>;
using SendStartGameMessagesData = MatchEventTrigger<&TriggerHandler::onSendStartGameMessagesAction>;

using TurnStartTriggerData = SideEventTrigger<&TriggerHandler::onTurnStartActions, HeroAsSource>;
using TurnProgressTriggerData = SideEventTrigger<&TriggerHandler::onProgressTurnActions, HeroAsSource>;
using TurnEndTriggerData = EndOfTurnTrigger<&TriggerHandler::onTurnEndActions, HeroAsSource>;
using TurnEndCancelledTriggerData = EndOfTurnTrigger<&TriggerHandler::onCancelledEndTurnActions, Nothing>;
using StormIncreasesTriggerData = SideEventTrigger<&TriggerHandler::onStormIncreasesActions, Nothing>;
using VictoryConditionChangedTriggerData = SideEventTrigger<&TriggerHandler::onVictoryConditionChangedActions, VictoryProgress>;

// The source is the winner's hero; a draw has none.
struct MatchEndTriggerData : TriggerData {
	bool winnerOnly = false;

	FIELDS_WITH_BASE(TriggerData, winnerOnly)

	void Subscribe(Trigger& trigger) const override
	{
		trigger.FireOn(trigger.sim.onMatchEndActions, winnerOnly ? &trigger.owner.player : nullptr,
			[](Player* winner, const GameInfo&) { return winner ? HeroAsSource(*winner) : ActionParameterPackage{}; });
	}
};

// Also fires, with UNDEFINED and zeros, when a unit is placed.
struct VariableChangedTriggerData : FilteredTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		trigger.FireOn(trigger.sim.onVariableChangedActions, OwnerFilter(trigger), VariableChange);
		trigger.RestoreOnMatchLoaded();
	}
};

// Whenever a side's state of play changes: its turn, its board, its resources or its cards.
struct PlaystateChangedTriggerData : TriggerData {
	bool ownerPlayerOnly = false;

	FIELDS_WITH_BASE(TriggerData, ownerPlayerOnly)

	void Subscribe(Trigger& trigger) const override
	{
		MatchSimulator& sim = trigger.sim;
		const Subject* side = ownerPlayerOnly ? &trigger.owner.player : nullptr;
		trigger.FireOn(sim.onTurnStartActions, side, Nothing);
		trigger.FireOn(sim.onTurnEndActions, side, Nothing);

		const auto changed = [this, &trigger](Party subject, auto...) {
			if (Concerns(trigger, subject.object))
				trigger.TriggerAction({subject.object});
		};
		trigger.Listen(sim.onPlimpPlacedActions, nullptr, changed);
		trigger.Listen(sim.onPlimpRemovedActions, nullptr, changed);
		trigger.Listen(sim.onPlimpTransformedActions, nullptr, changed);
		trigger.Listen(sim.onTrapOccupantsChangedActions, nullptr, changed);
		trigger.Listen(sim.onMonkeyPlacedActions, nullptr, changed);
		trigger.Listen(sim.onMonkeyRemovedActions, nullptr, changed);
		trigger.Listen(sim.onPlimptoniumChangedActions, nullptr, changed);
		trigger.Listen(sim.onGoldChangedActions, nullptr, changed);
		trigger.Listen(sim.onDrawCardActions, nullptr, changed);
		trigger.Listen(sim.onCardPlayedActions, nullptr, [this, &trigger](Card& card, auto... play) {
			if (Concerns(trigger, &card))
				trigger.TriggerAction(CardPlay(card, play...));
		});
		trigger.RestoreOnMatchLoaded();
	}

	// Gold or Plimptonium of something that is no hero comes without an object, and so belongs to neither side.
	bool Concerns(const Trigger& trigger, const VariableObject* object) const
	{
		return !ownerPlayerOnly || (object && &object->player == &trigger.owner.player);
	}
};

REGISTER_KINDS(MatchStartTriggerData, MatchLoadedTriggerData, SendStartGameMessagesData, TurnStartTriggerData,
	TurnProgressTriggerData, TurnEndTriggerData, TurnEndCancelledTriggerData, StormIncreasesTriggerData,
	VictoryConditionChangedTriggerData, MatchEndTriggerData, VariableChangedTriggerData, PlaystateChangedTriggerData);

} // namespace
