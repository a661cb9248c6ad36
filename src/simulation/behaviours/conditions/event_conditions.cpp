// Conditions on the details of the event that set the trigger off. For any other event they are false.

#include "simulation/behaviours/evaluation.h"

namespace Conditions {
namespace {

using Package = ActionParameterPackage;

// With entityDamaged, some of the hit got through shield and armour; without, none of it.
struct CheckDamageAbsorbed : Condition {
	bool entityDamaged = false;

	FIELDS(entityDamaged)

	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		const auto* hit = parameters.Meta<DestroyedParameterMetaData>();
		return hit && entityDamaged == (hit->damage > 0);
	}
};

// A hit on what has no health left kills nobody.
struct IsKillingBlow : Condition {
	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		const auto* hit = parameters.Meta<DestroyedParameterMetaData>();
		return hit && hit->destroyed && hit->clampedDamageDealt > 0;
	}
};

struct IsVictoryConditionMet : Condition {
	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		const auto* progress = parameters.Meta<VictoryConditionChangedMetaData>();
		return progress && progress->completed;
	}
};

// Compares the boss's new phase with a variable.
struct CheckPhaseChangeValue : Condition {
	VariableOwner targetVariableOwner = {};
	const VariableNameObject* targetVariableName = nullptr;
	ValueCondition valueCondition = {};

	FIELDS(targetVariableOwner, Required(targetVariableName), valueCondition)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		const auto* boss = parameters.Meta<BossPhaseParameterMetaData>();
		return boss &&
			ValueConditionMet(valueCondition, ValueOf(targetVariableOwner, targetVariableName, owner, parameters), boss->phase);
	}
};

// A question about the change of a variable, and nothing else.
struct ChangeCondition : Condition {
	virtual bool Holds(const VariableTypeParameterMetaData& event) const = 0;

	bool ConditionMet(VariableObject&, const Package& parameters) const override
	{
		const auto* event = parameters.Meta<VariableTypeParameterMetaData>();
		return event && Holds(*event);
	}
};

struct CheckVariableChanged : ChangeCondition {
	bool Holds(const VariableTypeParameterMetaData& event) const override { return event.change != 0; }
};

struct CheckVariableIncreased : ChangeCondition {
	bool Holds(const VariableTypeParameterMetaData& event) const override { return event.change > 0; }
};

struct CheckVariableNewValue : ChangeCondition {
	ValueCondition valueCondition = {};
	int targetValue = 0;

	FIELDS(valueCondition, targetValue)

	bool Holds(const VariableTypeParameterMetaData& event) const override
	{
		return ValueConditionMet(valueCondition, targetValue, event.current);
	}
};

struct CheckVariableType : ChangeCondition {
	const VariableNameObject* variableType = nullptr;

	FIELDS(Required(variableType))

	bool Holds(const VariableTypeParameterMetaData& event) const override { return event.variableId == IdOf(variableType); }
};

// The change reached or passed the break point: from below with checkOnIncrease, else from above.
struct CheckVariableIncreaseBreakPoint : Condition {
	VariableOwner variableBreakPointOwner = {};
	const VariableNameObject* variableBreakPointName = nullptr;
	bool checkOnIncrease = false;

	FIELDS(variableBreakPointOwner, Required(variableBreakPointName), checkOnIncrease)

	bool ConditionMet(VariableObject& owner, const Package& parameters) const override
	{
		const auto* event = parameters.Meta<VariableTypeParameterMetaData>();
		if (!event)
			return false;
		const int breakPoint = ValueOf(variableBreakPointOwner, variableBreakPointName, owner, parameters);
		const int64_t previous = int64_t{event->current} - event->change;
		if (checkOnIncrease)
			return previous < breakPoint && breakPoint <= event->current;
		return event->current <= breakPoint && breakPoint < previous;
	}
};

REGISTER_KINDS(CheckDamageAbsorbed, IsKillingBlow, IsVictoryConditionMet, CheckPhaseChangeValue, CheckVariableChanged,
	CheckVariableIncreased, CheckVariableNewValue, CheckVariableType, CheckVariableIncreaseBreakPoint);

} // namespace
} // namespace Conditions
