// Triggers on the life of a monkey, and on its attacks, its defence and its ability.

#include "simulation/behaviours/triggers/trigger_kinds.h"

namespace {

using namespace Packages;
using Simulation::Monkey;
using Simulation::Plimp;

using MonkeyPlacedTriggerData = ObjectEventTrigger<&TriggerHandler::onMonkeyPlacedActions, Target>;
using MonkeyPreAttackTriggerData = ObjectEventTrigger<&TriggerHandler::onPreMonkeyAttackActions, SourceAndTarget>;
using MonkeyAttackCancelledTriggerData = ObjectEventTrigger<&TriggerHandler::onCancelledMonkeyAttackActions, SourceAndTarget>;
using MonkeyReloadedTriggerData = ObjectEventTrigger<&TriggerHandler::onMonkeyReloadedActions, Target>;
using MonkeyDestroyedTriggerData = ObjectEventTrigger<&TriggerHandler::onMonkeyDestroyedActions, Target>;
using MonkeyReplacedTriggerData = ObjectEventTrigger<&TriggerHandler::onMonkeyReplacedActions, Target>;
using MonkeyRemovedTriggerData = ObjectEventTrigger<&TriggerHandler::onMonkeyRemovedActions, Target>;

// The usual carrier of an aura over monkeys.
struct MonkeyPlacedOrRemovedTriggerData : MonkeyPlacedTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		MonkeyPlacedTriggerData::Subscribe(trigger);
		trigger.FireOn(trigger.sim.onMonkeyRemovedActions, OwnerFilter(trigger), Target);
		trigger.RestoreOnMatchLoaded();
	}
};

// Also says which targets the ability may take, and whether it needs one.
struct MonkeyAbilityUsedTriggerData : FilteredTriggerData {
	void Subscribe(Trigger& trigger) const override
	{
		const Subject* filter = OwnerFilter(trigger);
		trigger.FireOn(trigger.sim.onMonkeyAbilityUsedActions, filter, SourceAndTarget);
		AnswerAboutTargets(trigger, trigger.sim.canUseMonkeyAbility, filter);
		AnswerRequiresTarget(trigger, trigger.sim.monkeyAbilityRequiresTarget, filter);
	}
};

// Also says what may be attacked. When it can cancel, its conditions have the last word on every attack that
// either player orders.
struct MonkeyAttackTriggerData : FilteredTriggerData {
	bool checkTargetting = true;
	bool canCancelMonkeyAttack = false;

	FIELDS_WITH_BASE(FilteredTriggerData, checkTargetting, canCancelMonkeyAttack)

	void Subscribe(Trigger& trigger) const override
	{
		trigger.FireOn(trigger.sim.onMonkeyAttackActions, OwnerFilter(trigger), SourceAndTarget);
		if (checkTargetting)
			AnswerAboutTargets(trigger, trigger.sim.canAttackWithMonkey, OwnerFilter(trigger));
		if (canCancelMonkeyAttack) {
			trigger.Answer(trigger.sim.checkMonkeyAttackCancel, nullptr,
				[&](Monkey& monkey, VariableObject& target) { return trigger.ConditionsMet({&target, &monkey}); });
		}
	}
};

// Fires only for a defence in which its owner is the monkey or the Plimp, as the flags say; with neither, never.
// Which monkeys may defend against what is narrowed by ownerOnly alone.
struct MonkeyDefendTriggerData : FilteredTriggerData {
	bool plimpOwnerOnly = false;

	FIELDS_WITH_BASE(FilteredTriggerData, plimpOwnerOnly)

	void Subscribe(Trigger& trigger) const override
	{
		const Subject* filter = plimpOwnerOnly ? nullptr : &trigger.owner;
		trigger.Listen(trigger.sim.onMonkeyDefendActions, filter, [this, &trigger](Monkey& monkey, Plimp& plimp) {
			if ((ownerOnly && &monkey == &trigger.owner) || (plimpOwnerOnly && &plimp == &trigger.owner))
				trigger.TriggerAction({&plimp, &monkey});
		});
		AnswerAboutTargets(trigger, trigger.sim.canDefendWithMonkey, OwnerFilter(trigger));
	}
};

REGISTER_KINDS(MonkeyPlacedTriggerData, MonkeyPreAttackTriggerData, MonkeyAttackCancelledTriggerData, MonkeyReloadedTriggerData,
	MonkeyDestroyedTriggerData, MonkeyReplacedTriggerData, MonkeyRemovedTriggerData, MonkeyPlacedOrRemovedTriggerData,
	MonkeyAbilityUsedTriggerData, MonkeyAttackTriggerData, MonkeyDefendTriggerData);

} // namespace
