// Actions that decide whether, how often and on whose behalf other actions run.

#include "simulation/behaviours/firing_chain.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

namespace GameActions {
namespace {

// Succeeds when its conditions hold, and does nothing else.
struct EmptyActionData : GameActionData {
	bool Perform(GameAction&, const ActionParameterPackage&) const override { return true; }
};

// Runs its children under one set of conditions, and succeeds when any of them does.
struct ActionGroupData : CompositeActionData {
	// The children see the group's first target, or each of its targets in turn, as the target of the event.
	bool useGroupTarget = false;
	bool performActionForEachTarget = false;

	FIELDS_WITH_BASE(CompositeActionData, useGroupTarget, performActionForEachTarget)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		if (!useGroupTarget)
			return action.PerformChildren(parameters);

		bool succeeded = false;
		for (VariableObject* target : action.GetTargets(parameters)) {
			succeeded |= action.PerformChildren(parameters.WithTarget(target));
			if (!performActionForEachTarget)
				break;
		}
		return succeeded;
	}
};

// Runs its children until one succeeds.
struct RunFirstValidActionData : CompositeActionData {
	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		for (GameAction* child : action.Children()) {
			if (child->PerformAction(parameters))
				break;
		}
		return true;
	}
};

// Runs its children as many times as a variable of the owner says at the start.
struct RepeatActionData : CompositeActionData {
	const VariableNameObject* repeatVariable = nullptr;

	// Each pass gathers anew, and shows the children the first target as that of the event.
	bool newTargetForEach = false;

	FIELDS_WITH_BASE(CompositeActionData, Required(repeatVariable), newTargetForEach)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		for (int passes = ValueOf(action.owner, repeatVariable); passes > 0; --passes) {
			if (!newTargetForEach)
				action.PerformChildren(parameters);
			else if (const Targets targets = action.GetTargets(parameters); !targets.empty())
				action.PerformChildren(parameters.WithTarget(targets.front()));
		}
		return true;
	}
};

bool HasFallen(const VariableObject& owner)
{
	if (const auto* monkey = owner.As<Monkey>())
		return !monkey->IsAlive();
	return (owner.Is<Plimp>() || owner.Is<Hero>()) && owner.As<PlayFieldObject>()->IsDead();
}

// Runs its children for as long as the repeat conditions hold and the owner lives.
struct RepeatActionFromConditionData : CompositeActionData {
	static constexpr int kMaxPasses = 200;

	ConditionList repeatConditions;

	FIELDS_WITH_BASE(CompositeActionData, repeatConditions)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		// The passes count as firings, or loops within loops would multiply their limits.
		FiringChain chain;
		for (int pass = 1; !HasFallen(action.owner) && AllConditionsMet(repeatConditions, action.owner, parameters); ++pass) {
			if (pass > kMaxPasses) {
				action.sim.services.EscapedInfiniteLoop(action.owner, pass);
				break;
			}
			if (!chain.Admits(action.owner))
				break;
			action.PerformChildren(parameters);
		}
		return true;
	}
};

// Removes its own trigger from the hero or unit that carries it, once it has performed so many times.
struct RemoveTriggerAfterCountData : GameActionData {
	int triggerCount = 0;

	FIELDS_WITH_BASE(GameActionData, triggerCount)

	void OnAddAction(GameAction& action) const override { action.State<int>() = 0; }

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		auto* unit = action.owner.As<PlayFieldObject>();
		if (unit && ++action.State<int>() >= triggerCount)
			unit->RemoveCustomTrigger(Need(action.trigger, "a trigger"));
		return true;
	}
};

// Holds one action back until a count is reached. That action is built when the trigger attaches, so inside a
// composite there is none, and these kinds refuse.
struct CountingActionData : GameActionData {
	struct Progress {
		GameAction* child = nullptr;
		int count = 0;
		bool spent = false;
	};

	std::shared_ptr<const GameActionData> actionToTrigger;

	FIELDS_WITH_BASE(GameActionData, Required(actionToTrigger))

	void OnAddAction(GameAction& action) const override
	{
		action.State<Progress>().child = &action.AddChild(Need(actionToTrigger.get(), "an action to trigger"));
	}
};

// Lets its action run on the n-th perform, or on every n-th.
struct TriggerActionAfterCountData : CountingActionData {
	const VariableNameObject* triggerCount = nullptr;
	bool repeat = false;

	FIELDS_WITH_BASE(CountingActionData, Required(triggerCount), repeat)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		Progress& progress = action.State<Progress>();
		if (!progress.child)
			return false;

		if (++progress.count == ValueOf(action.owner, triggerCount)) {
			progress.child->PerformAction(parameters);
			if (repeat)
				progress.count = 0;
		}
		return true;
	}
};

// Adds up the damage of its events in a variable of the owner, and lets its action run at a threshold.
struct TriggerActionAfterDamageCountData : CountingActionData {
	const VariableNameObject* damageCount = nullptr;
	const VariableNameObject* damageCountThreshold = nullptr;
	bool triggerOnce = false;

	FIELDS_WITH_BASE(CountingActionData, Required(damageCount), Required(damageCountThreshold), triggerOnce)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		Progress& progress = action.State<Progress>();
		if (!progress.child || progress.spent)
			return false;

		const auto* hit = parameters.Meta<DestroyedParameterMetaData>();
		int total = Wrapped(int64_t{ValueOf(action.owner, damageCount)} + (hit ? hit->damage : 0));
		if (total >= ValueOf(action.owner, damageCountThreshold)) {
			progress.child->PerformAction(parameters);
			progress.spent = triggerOnce;
			total = 0;
		}
		action.owner.SetValue(IdOf(damageCount), total);
		return true;
	}
};

// Runs its actions once for each side, with that side's hero as their owner. It has no conditions of its own.
struct TriggerOwnedActionAsCurrentHeroData : GameActionData {
	using ActionsOfSides = ZuvCollection<SmallList<GameAction*>>;

	GameActionList actions;
	bool triggerOnlyForCurrentPlayer = false;

	FIELDS_WITH_BASE(GameActionData, actions, triggerOnlyForCurrentPlayer)

	bool IsGatedByConditions() const override { return false; }

	void OnAddAction(GameAction& action) const override
	{
		ActionsOfSides built;
		for (Player* player : action.sim.players) {
			for (const auto& record : actions) {
				GameAction& child = action.AddChild(*record, Need(player->hero, "both heroes"));
				child.OnAddAction();
				built[player->playerIndex].push_back(&child);
			}
		}
		action.State<ActionsOfSides>() = built;
	}

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		// A copy, because one of the actions may cause the lists to be built again.
		const ActionsOfSides lists = action.State<ActionsOfSides>();
		for (int side = 0; side < kSides; ++side) {
			if (triggerOnlyForCurrentPlayer && side != action.sim.playerTurn)
				continue;
			for (GameAction* child : lists[side])
				child->PerformAction(parameters);
		}
		return action.initialized;
	}
};

REGISTER_KINDS(EmptyActionData, ActionGroupData, RunFirstValidActionData, RepeatActionData, RepeatActionFromConditionData,
	RemoveTriggerAfterCountData, TriggerActionAfterCountData, TriggerActionAfterDamageCountData,
	TriggerOwnedActionAsCurrentHeroData);

} // namespace
} // namespace GameActions
