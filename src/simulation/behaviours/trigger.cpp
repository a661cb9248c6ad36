/*
 * Puts a trigger record to work for one owner: the constructor makes its actions, AttachEvent
 * subscribes it, and events then arrive through TriggerAction. A firing has to pass the conditions
 * and then the firing chain before it fills currentTargets and runs the actions in order.
 * OnCreated skips the conditions, while OnMatchLoaded tests them but skips the firing chain.
 */
#include "simulation/behaviours/trigger.h"

#include "simulation/behaviours/evaluation.h"
#include "simulation/behaviours/firing_chain.h"
#include "simulation/match/match_simulator.h"

#include <utility>

Trigger::Trigger(const TriggerData& data, VariableObject& owner)
	: data(data), sim(owner.sim), owner(owner), uniqueId(sim.nextTriggerId++)
{
	const auto addConditions = [this](const ConditionList& conditions) {
		for (const auto& condition : conditions)
			allConditions.push_back(condition.get());
	};
	// The trigger's own conditions must go in first: with two of them, CanTrigger skips the first
	// two entries to reach those of the actions.
	addConditions(data.conditions);
	for (const auto& action : data.actions) {
		actions.push_back(&sim.Create<GameAction>(*action, owner, this));
		addConditions(action->conditions);
	}
}

void Trigger::AttachEvent()
{
	// Set before anything else, since AddActions passes over every action while it is false.
	attached = true;
	data.Subscribe(*this);
	AddActions();
}

void Trigger::AddActions()
{
	for (GameAction* action : actions) {
		// An earlier action may have removed the trigger, and nothing would undo the work of this one.
		if (attached)
			action->OnAddAction();
	}
}

void Trigger::OnCreated()
{
	if (data.triggerOnCreate)
		PerformActions({});
}

void Trigger::RemoveEvent()
{
	// Cleared before the actions are told, so a removal that they cause in turn ends here.
	if (!std::exchange(attached, false))
		return;
	for (Subscription* subscription : subscriptions)
		subscription->Remove();
	for (GameAction* action : actions)
		action->OnRemoveAction();
}

void Trigger::TriggerAction(const ActionParameterPackage& parameters)
{
	// Tests only the trigger's own conditions, not those of its actions.
	if (ConditionsMet(parameters))
		PerformActions(parameters);
}

void Trigger::OnMatchLoaded()
{
	if (!ConditionsMet({}))
		return;
	GatherTargets({});
	for (GameAction* action : actions)
		action->OnMatchLoaded({});
}

bool Trigger::RequiresTarget() const
{
	if (data.targetGatherer && data.targetGatherer->RequiresTarget())
		return true;
	return std::ranges::any_of(actions, &GameAction::RequiresTarget);
}

void Trigger::RestoreOnMatchLoaded()
{
	Listen(sim.onMatchLoadedActions, nullptr, [this] { OnMatchLoaded(); });
}

EventPriority Trigger::Priority() const
{
	return {static_cast<int>(data.priority), &owner};
}

void Trigger::GatherTargets(const ActionParameterPackage& parameters)
{
	if (data.targetGatherer)
		currentTargets = SkipIfWrong(owner, [&] { return data.targetGatherer->GetTargets(owner, parameters); });
	else
		currentTargets = {&owner};
}

void Trigger::PerformActions(const ActionParameterPackage& parameters)
{
	FiringChain chain;
	if (!chain.Admits(owner))
		return;
	++sim.happenings;

	// An action may set off its own trigger; those after it still work on the targets of their firing.
	Targets outerTargets;
	if (nesting++ > 0)
		outerTargets = std::move(currentTargets);

	GatherTargets(parameters);
	for (GameAction* action : actions)
		action->PerformAction(parameters);

	// The outermost firing restores nothing, so its targets stay readable afterwards.
	if (--nesting > 0)
		currentTargets = std::move(outerTargets);
}
