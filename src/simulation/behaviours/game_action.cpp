/*
 * Runs the actions of rules: a GameAction holds the owner, trigger and children, while its shared
 * GameActionData supplies the behaviour. The calls into that data for adding, performing, removing
 * and loading are wrapped, so a wrong record is logged and only its step is lost.
 */
#include "simulation/behaviours/game_action.h"

#include "simulation/behaviours/evaluation.h"
#include "simulation/behaviours/trigger.h"
#include "simulation/match/match_simulator.h"

GameAction::GameAction(const GameActionData& data, VariableObject& owner, Trigger* trigger)
	: data(data), sim(owner.sim), owner(owner), trigger(trigger), uniqueId(sim.nextGameActionId++)
{}

bool GameAction::PerformAction(const ActionParameterPackage& parameters)
{
	// Data that is not gated by its conditions is performed even when they do not hold.
	if (!data.conditions.empty() && data.IsGatedByConditions() && !ConditionsMet(parameters))
		return false;
	return SkipIfWrong(owner, [&] { return data.Perform(*this, parameters); });
}

void GameAction::OnAddAction()
{
	if (!data.CanBeAdded(*this))
		return;
	SkipIfWrong(owner, [&] { data.OnAddAction(*this); });
	// Also set when OnAddAction failed on a wrong record; it stays unset only if CanBeAdded
	// refused.
	initialized = true;
}

void GameAction::OnRemoveAction()
{
	SkipIfWrong(owner, [&] { data.OnRemoveAction(*this); });
}

void GameAction::OnMatchLoaded(const ActionParameterPackage& parameters)
{
	SkipIfWrong(owner, [&] { data.OnMatchLoaded(*this, parameters); });
}

Targets GameAction::Gather(const TargetGatherer* gatherer, const ActionParameterPackage& parameters) const
{
	if (!gatherer)
		return {&owner};
	// Throws ContentError for an action without a trigger.
	if (gatherer->UsesTriggerTargets())
		return Need(trigger, "a trigger to take targets from").currentTargets;
	return gatherer->GetTargets(owner, parameters);
}

GameAction& GameAction::AddChild(const GameActionData& child)
{
	children.push_back(&sim.Create<GameAction>(child, owner, trigger));
	return *children.back();
}

GameAction& GameAction::AddChild(const GameActionData& child, VariableObject& otherOwner)
{
	// The child gets no trigger, so it cannot gather trigger targets.
	children.push_back(&sim.Create<GameAction>(child, otherOwner, nullptr));
	return *children.back();
}

bool GameAction::PerformChildren(const ActionParameterPackage& parameters)
{
	bool anySucceeded = false;
	// The operator does not short-circuit, so later children still run after one has succeeded.
	for (GameAction* child : Children())
		anySucceeded |= child->PerformAction(parameters);
	return anySucceeded;
}

bool EachTargetActionData::Perform(GameAction& action, const ActionParameterPackage& parameters) const
{
	// Each target is guarded separately, so a failure on one does not spare the rest. The result
	// is true even without targets, but an error while gathering them ends the whole action.
	for (VariableObject* target : action.GetTargets(parameters))
		SkipIfWrong(action.owner, [&] { PerformOn(action, *target, parameters); });
	return true;
}

void CompositeActionData::BuildChildren(GameAction& action) const
{
	for (const auto& child : actions)
		action.AddChild(*child);
}
