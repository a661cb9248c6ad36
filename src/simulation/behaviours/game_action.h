#pragma once

#include "simulation/behaviours/evaluation.h"

#include <any>
#include <utility>

class MatchSimulator;

// A record of an action at work for one owner. There is one class for all kinds: the record says what
// happens, and this holds what the match needs for it.
class GameAction {
public:
	GameAction(const GameActionData& data, VariableObject& owner, Trigger* trigger);
	GameAction(const GameAction&) = delete;

	// False when the conditions fail, the kind refuses or the record is wrong.
	bool PerformAction(const ActionParameterPackage& parameters);

	void OnAddAction();
	void OnRemoveAction();
	void OnMatchLoaded(const ActionParameterPackage& parameters);

	bool ConditionsMet(const ActionParameterPackage& parameters) const
	{
		return AllConditionsMet(data.conditions, owner, parameters);
	}
	bool RequiresTarget() const { return data.targetGatherer && data.targetGatherer->RequiresTarget(); }

	// A list of the caller's own, without null entries.
	Targets GetTargets(const ActionParameterPackage& parameters) const { return Gather(data.targetGatherer.get(), parameters); }

	// The same for any other gatherer of the record. None means the owner alone.
	Targets Gather(const TargetGatherer* gatherer, const ActionParameterPackage& parameters) const;

	// The live actions of a composite. They are built when they are first asked for, since most cards are never played.
	const SmallList<GameAction*, 2>& Children()
	{
		if (!std::exchange(hasChildren, true))
			data.BuildChildren(*this);
		return children;
	}

	// Builds one of them: for the same owner and trigger, or for another owner and no trigger.
	GameAction& AddChild(const GameActionData& child);
	GameAction& AddChild(const GameActionData& child, VariableObject& otherOwner);

	// Performs every child in order, and says whether any of them succeeded.
	bool PerformChildren(const ActionParameterPackage& parameters);

	// What the kind remembers between firings. It starts as T{}; a kind uses one type only.
	template <class T>
	T& State()
	{
		return state.has_value() ? std::any_cast<T&>(state) : state.emplace<T>();
	}

	const GameActionData& data;
	MatchSimulator& sim;
	VariableObject& owner;
	Trigger* const trigger;
	const int uniqueId;

	// Set once the first OnAddAction has gone through.
	bool initialized = false;

private:
	bool hasChildren = false;
	SmallList<GameAction*, 2> children;
	std::any state;
};

// The usual kind of action: one effect on each of its targets. A target that the effect is wrong for is skipped.
struct EachTargetActionData : GameActionData {
	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override;
	virtual void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const = 0;
};

// An action made of other actions, which become the children of its live action.
struct CompositeActionData : GameActionData {
	GameActionList actions;

	FIELDS_WITH_BASE(GameActionData, actions)

	void BuildChildren(GameAction& action) const override;
	std::span<const std::shared_ptr<const GameActionData>> Parts() const override { return actions; }
};
