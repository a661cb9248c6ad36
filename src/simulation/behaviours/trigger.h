#pragma once

#include "simulation/behaviours/game_action.h"
#include "simulation/match/channels.h"

// A record of a trigger at work for one owner. The simulator keeps it until the match ends, so its
// actions may remove it, or its owner, while they run.
class Trigger {
public:
	Trigger(const TriggerData& data, VariableObject& owner);
	Trigger(const Trigger&) = delete;

	// Its life, in this order. RemoveEvent undoes every subscription, and does nothing a second time.
	void AttachEvent();
	void OnCreated();
	void RemoveEvent();
	bool IsAttached() const { return attached; }

	// Lets each action do its work of attaching: once from AttachEvent, and again for picks that had to wait.
	void AddActions();

	// One firing: tests the conditions, gathers the targets and performs every action.
	void TriggerAction(const ActionParameterPackage& parameters);

	// Like a firing, but the actions only restore what a stored board lacks.
	void OnMatchLoaded();

	// Whether the trigger's own conditions hold, whether those of all its actions do, and both.
	bool ConditionsMet(const ActionParameterPackage& parameters) const
	{
		return AllConditionsMet(data.conditions, owner, parameters);
	}
	bool CanTrigger(const ActionParameterPackage& parameters) const
	{
		return AllConditionsMet(std::span(allConditions).subspan(data.conditions.size()), owner, parameters);
	}
	bool Accepts(const ActionParameterPackage& parameters) const { return AllConditionsMet(allConditions, owner, parameters); }

	// Without any, Accepts or CanTrigger is always true, and need not be asked about every target of every hand card.
	bool HasConditions() const { return !allConditions.empty(); }
	bool HasActionConditions() const { return allConditions.size() > data.conditions.size(); }
	bool RequiresTarget() const;

	// For TriggerData::Subscribe. With a subject, only what has it as its first argument gets through.

	template <class List, class Handler>
	void Listen(List& list, const Subject* subject, Handler handler)
	{
		subscriptions.push_back(&list.Add(Priority(), std::move(handler), subject));
	}

	// Fires on every event, with the package that the function makes of the event's arguments.
	template <class List, class ToPackage>
	void FireOn(List& list, const Subject* subject, ToPackage toPackage)
	{
		Listen(list, subject, [this, toPackage](auto&&... arguments) { TriggerAction(toPackage(arguments...)); });
	}

	template <class AnyHook, class Member>
	void Answer(AnyHook& hook, const Subject* subject, Member member)
	{
		subscriptions.push_back(&hook.Add(std::move(member), subject));
	}

	void RestoreOnMatchLoaded();

	const TriggerData& data;
	MatchSimulator& sim;
	VariableObject& owner;
	const int uniqueId;
	SmallList<GameAction*, 4> actions;

	// What the firing in progress gathered, or else the latest one.
	Targets currentTargets;

private:
	EventPriority Priority() const;
	void GatherTargets(const ActionParameterPackage& parameters);
	void PerformActions(const ActionParameterPackage& parameters);

	// Its own and then those of its actions, side by side because the legal actions ask about every target.
	SmallList<const Condition*, 4> allConditions;

	SmallList<Subscription*, 4> subscriptions;
	bool attached = false;
	int nesting = 0;
};
