// Actions that raise, lower and copy variables, and tell the rules that listen for that.

#include "simbridge/events/play_events.h"
#include "simulation/behaviours/expression.h"
#include "simulation/behaviours/game_actions/shared_steps.h"

#include <cmath>

namespace GameActions {
namespace {

// Plimptonium and gold have events of their own.
void AnnounceResource(VariableObject& holder, VariableId variable, int change)
{
	if (variable == VariableId::CurrentPlimptonium)
		holder.sim.onPlimptoniumChangedActions.Fire(holder.As<Hero>(), holder.GetInt(variable), change);
	else if (variable == VariableId::CurrentGold)
		holder.sim.onGoldChangedActions.Fire(holder.As<Hero>(), holder.GetInt(variable));
}

// Nothing moves an immobile Plimp, and a change of delay goes no further than to the first such target.
void ForEachTargetUntilImmobile(GameAction& action, const ActionParameterPackage& parameters, VariableId variable, auto change)
{
	for (VariableObject* target : action.GetTargets(parameters)) {
		if (variable == VariableId::CurrentDelay && target->GetBool(VariableId::Immobile))
			return;
		SkipIfWrong(action.owner, [&] { change(*target); });
	}
}

// Adds one party's variable to another's.
struct IncreaseVariableValueData : GameActionData {
	VariableOwner variableOwner = {};
	const VariableNameObject* variableToIncrease = nullptr;
	VariableOwner variableIncreaseOwner = {};
	const VariableNameObject* variableIncreaseAmount = nullptr;

	// The maximum is a variable of the same party as the one that is raised.
	bool capAtMax = false;
	const VariableNameObject* variableMaxAmount = nullptr;

	FIELDS_WITH_BASE(GameActionData, variableOwner, Required(variableToIncrease), variableIncreaseOwner,
		Required(variableIncreaseAmount), capAtMax, variableMaxAmount)

	const VariableNameObject* OwnAmount() const override { return IfOwn(variableIncreaseOwner, variableIncreaseAmount); }

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		const VariableId variable = IdOf(variableToIncrease);
		ForEachTargetUntilImmobile(action, parameters, variable, [&](VariableObject& target) {
			int amount = ValueOfParty(variableIncreaseOwner, variableIncreaseAmount, action, target, parameters);
			VariableObject& holder = GetVariableObject(variableOwner, action.owner, &target, parameters);
			if (capAtMax)
				amount = CappedGain(amount, holder.GetInt(variable), ValueOf(holder, variableMaxAmount));

			holder.AddValue(variable, amount);
			AnnounceResource(holder, variable, amount);
			if (amount > 0 && !IsBookkeeping(variable))
				action.sim.onVariableInflictedActions.Fire(holder, action.owner, variable, amount, true);
		});
		return true;
	}

private:
	static bool IsBookkeeping(VariableId variable)
	{
		return variable == VariableId::CostToPlayCard || variable == VariableId::CurrentAttackCount ||
			variable == VariableId::CurrentTurnGold || variable == VariableId::StartingHandCount;
	}
};

// Raises a variable of the targets by an amount for each time that a counter of the owner's hero holds a threshold.
struct IncreaseVariableFromHeroVariableData : GameActionData {
	const VariableNameObject* variableToIncrease = nullptr;
	const VariableNameObject* heroCountThreshold = nullptr;
	const VariableNameObject* countThreshold = nullptr;
	const VariableNameObject* variableIncreaseAmount = nullptr;

	// What one target's maximum leaves of the amount is all that the later targets get.
	bool capAtMax = false;
	const VariableNameObject* variableMaxAmount = nullptr;

	FIELDS_WITH_BASE(GameActionData, Required(variableToIncrease), Required(heroCountThreshold), Required(countThreshold),
		Required(variableIncreaseAmount), capAtMax, variableMaxAmount)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		const VariableObject& owner = action.owner;
		const VariableId variable = IdOf(variableToIncrease);
		const int64_t steps = CountSteps(ValueOf(*owner.player.hero, heroCountThreshold), ValueOf(owner, countThreshold));
		int amount = Wrapped(steps * ValueOf(owner, variableIncreaseAmount));
		for (VariableObject* target : action.GetTargets(parameters)) {
			if (capAtMax)
				amount = CappedGain(amount, target->GetInt(variable), ValueOf(*target, variableMaxAmount));
			target->AddValue(variable, amount);
			AnnounceResource(*target, variable, amount);
		}
		return true;
	}
};

// The target, a hero, gains Plimptonium for the cost of the Plimp that the event is about.
struct IncreasePlimptoniumFromPlimpCostData : EachTargetActionData {
	// No further than the third ability needs.
	bool capAtMax = false;

	// A bonus and a penalty, both optional. For these the Plimp is the target.
	VariableOwner increaseVariableOwner = {};
	const VariableNameObject* increaseVariableName = nullptr;
	VariableOwner reduceVariableOwner = {};
	const VariableNameObject* reduceVariableName = nullptr;

	FIELDS_WITH_BASE(
		GameActionData, capAtMax, increaseVariableOwner, increaseVariableName, reduceVariableOwner, reduceVariableName)

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		VariableObject& plimp = Need(parameters.target, "a Plimp that was placed");
		const float worth =
			plimp.GetFloat(VariableId::PlimptoniumModifier) * static_cast<float>(plimp.GetInt(VariableId::CostToPlayCard));
		int64_t earned = SaturateToInt(std::floor(worth * target.GetFloat(VariableId::PlimptoniumModifier)));
		if (increaseVariableName)
			earned += ValueOfParty(increaseVariableOwner, increaseVariableName, action, plimp, parameters);
		if (reduceVariableName)
			earned -= ValueOfParty(reduceVariableOwner, reduceVariableName, action, plimp, parameters);

		int gain = Wrapped(earned);
		if (capAtMax)
			gain = CappedGain(
				gain, target.GetInt(VariableId::CurrentPlimptonium), target.GetInt(VariableId::ThirdAbilityPlimptoniumCap));
		if (gain > 0) {
			action.sim.AddSimEvent(
				HeroGainedPlimptoniumEvent{.playerNumber = action.owner.player.playerIndex, .plimpUniqueId = plimp.id});
			action.sim.onVariableInflictedActions.Fire(target, action.owner, VariableId::CurrentPlimptonium, gain, true);
		}
		target.AddValue(VariableId::CurrentPlimptonium, std::max(gain, 0));
	}
};

// Takes one party's variable off another's.
struct ReductionActionData : GameActionData {
	VariableOwner variableOwner = {};
	const VariableNameObject* variableToReduce = nullptr;
	VariableOwner variableReductionOwner = {};
	const VariableNameObject* variableReduceAmount = nullptr;

	FIELDS_WITH_BASE(
		GameActionData, variableOwner, Required(variableToReduce), variableReductionOwner, Required(variableReduceAmount))

	const VariableNameObject* OwnAmount() const override { return IfOwn(variableReductionOwner, variableReduceAmount); }

protected:
	void Announce(GameAction& action, VariableObject& holder, int amount) const
	{
		const VariableId variable = IdOf(variableToReduce);
		AnnounceResource(holder, variable, Wrapped(-int64_t{amount}));
		if (amount > 0 && variable != VariableId::CostToPlayCard)
			action.sim.onVariableInflictedActions.Fire(holder, action.owner, variable, amount, false);
	}
};

// Lowers the stored value.
struct ReduceVariableValueData : ReductionActionData {
	bool capAtZero = false;

	// It is the value without statuses that stops at zero.
	bool useBaseValue = false;

	FIELDS_WITH_BASE(ReductionActionData, capAtZero, useBaseValue)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		const VariableId variable = IdOf(variableToReduce);
		ForEachTargetUntilImmobile(action, parameters, variable, [&](VariableObject& target) {
			int amount = ValueOfParty(variableReductionOwner, variableReduceAmount, action, target, parameters);
			VariableObject& holder = GetVariableObject(variableOwner, action.owner, &target, parameters);
			if (capAtZero)
				amount = std::min(amount, holder.GetInt(variable, !useBaseValue));

			holder.SubtractValue(variable, amount);
			Announce(action, holder, amount);
		});
		return true;
	}
};

// Lowers the stored and the base value by another base value.
struct ReduceBaseVariableValueData : ReductionActionData {
	// Leaves a base alone that is used up. One that is not takes the whole amount.
	bool capBaseAtZero = false;

	FIELDS_WITH_BASE(ReductionActionData, capBaseAtZero)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		for (VariableObject* target : action.GetTargets(parameters))
			SkipIfWrong(action.owner, [&] { Reduce(action, *target, parameters); });
		return true;
	}

private:
	void Reduce(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const
	{
		const VariableId variable = IdOf(variableToReduce);
		const VariableObject& source = GetVariableObject(variableReductionOwner, action.owner, &target, parameters);
		VariableObject& holder = GetVariableObject(variableOwner, action.owner, &target, parameters);
		const int base = holder.GetBaseValue(variable);
		const int amount = capBaseAtZero && base <= 0 ? 0 : source.GetBaseValue(IdOf(variableReduceAmount));

		holder.SubtractValue(variable, amount);
		holder.SetBaseValue(variable, Wrapped(int64_t{base} - amount));
		Announce(action, holder, amount);
	}
};

// Sets one party's variable to another's.
struct CopyVariableFromAnotherData : EachTargetActionData {
	const VariableNameObject* variableToCopy = nullptr;
	VariableOwner variableToCopyOwner = VariableOwner::Owner;
	const VariableNameObject* variableToCopyInto = nullptr;
	VariableOwner variableTargetOwner = VariableOwner::Owner;

	FIELDS_WITH_BASE(
		GameActionData, Required(variableToCopy), variableToCopyOwner, Required(variableToCopyInto), variableTargetOwner)

	const VariableNameObject* OwnAmount() const override { return IfOwn(variableToCopyOwner, variableToCopy); }

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage& parameters) const override
	{
		const int value = ValueOfParty(variableToCopyOwner, variableToCopy, action, target, parameters);
		GetVariableObject(variableTargetOwner, action.owner, &target, parameters).SetValue(IdOf(variableToCopyInto), value);
	}
};

// Sets a variable to the size of the change that the event reports. Refuses any other event.
struct CopyVariableModifierData : GameActionData {
	const VariableNameObject* variableToCopyInto = nullptr;
	VariableOwner variableTargetOwner = VariableOwner::Owner;

	FIELDS_WITH_BASE(GameActionData, Required(variableToCopyInto), variableTargetOwner)

	bool Perform(GameAction& action, const ActionParameterPackage& parameters) const override
	{
		const auto* report = parameters.Meta<VariableTypeParameterMetaData>();
		for (VariableObject* target : action.GetTargets(parameters)) {
			if (!report)
				return false;
			GetVariableObject(variableTargetOwner, action.owner, target, parameters)
				.SetValue(IdOf(variableToCopyInto), report->change);
		}
		return true;
	}
};

// Ends the stun of a monkey or Plimp whose flag says that it has been served.
struct RemoveStunData : EachTargetActionData {
	// Whatever the flag says.
	bool force = false;

	FIELDS_WITH_BASE(GameActionData, force)

	void PerformOn(GameAction&, VariableObject& target, const ActionParameterPackage&) const override
	{
		if ((target.Is<Monkey>() || target.Is<Plimp>()) && (force || target.GetBool(VariableId::StunFlag))) {
			target.SetValue(VariableId::IsStunned, 0);
			target.SetValue(VariableId::StunFlag, 0);
		}
	}
};

REGISTER_KINDS(IncreaseVariableValueData, IncreaseVariableFromHeroVariableData, IncreasePlimptoniumFromPlimpCostData,
	ReduceVariableValueData, ReduceBaseVariableValueData, CopyVariableFromAnotherData, CopyVariableModifierData, RemoveStunData);

} // namespace
} // namespace GameActions
