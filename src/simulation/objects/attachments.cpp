/*
 * Ties child objects, consumables and victory conditions to their records and to the simulator's
 * hooks. A SetData call stores the record, calls Reset with it and then adds its triggers. A
 * consumable decides nothing itself: it asks the hooks whether and on what it can be used, and
 * fires another when it is. A victory condition also subscribes to two progress hooks and keeps
 * the memberships, so that it can leave them again.
 */
#include "simulation/objects/attachments.h"

#include "data/match_records.h"
#include "simulation/behaviours/evaluation.h"
#include "simulation/match/match_simulator.h"
#include "simulation/match/target_queries.h"

void ChildObject::SetData(const ChildObjectData& childData, const VariableMap& overrideVariables)
{
	data = &childData;
	Reset(childData, overrideVariables);
	AddRecordTriggers(childData.coreTriggers, childData.customTriggers);
}

void ChildObject::Destroy()
{
	TriggeredObject::Destroy();
	if (parent)
		parent->RemoveChild(*this);
}

void Consumable::SetData(const ConsumableData& consumableData, const VariableMap& overrideVariables)
{
	data = &consumableData;
	Reset(consumableData, overrideVariables);
	AddRecordTriggers(consumableData.coreTriggers, consumableData.customTriggers);
}

bool Consumable::CanUse()
{
	return sim.canUseConsumable.Ask(*this);
}

bool Consumable::DoesConsumableRequiresTarget()
{
	return sim.useConsumableRequiresTarget.Ask(*this);
}

TargetIds Consumable::GetUseTargets()
{
	return IdsOfValid(AllUnits(sim), sim.isConsumableTargetValid, *this);
}

void Consumable::Use(VariableObject* target)
{
	sim.onConsumableUsedAction.Fire(*this, target);
}

namespace Simulation {

void VictoryCondition::SetData(const VictoryConditionData& conditionData, const VariableMap& overrideVariables)
{
	data = &conditionData;
	// Without this, a second call would leave the old callbacks subscribed, as the list that names
	// them is overwritten below.
	LeaveHooks();
	Reset(conditionData, overrideVariables);
	AddRecordTriggers(conditionData.coreTriggers, conditionData.customTriggers);
	hookMemberships = {
		&sim.hasProgressionLimiter.Add([this] { return CheckProgressionLimiter(); }),
		&sim.canProgress.Add([this] { return CheckCanProgress(); }),
	};
}

void VictoryCondition::Destroy()
{
	// The callbacks capture this object, so they leave the hooks before it is torn down.
	LeaveHooks();
	TriggeredObject::Destroy();
}

bool VictoryCondition::CheckProgressionLimiter() const
{
	// A condition with an empty list of limiters doesn't count as one that limits progress.
	return !data->progressLimiters.empty();
}

bool VictoryCondition::CheckCanProgress()
{
	return AllConditionsMet(data->progressLimiters, *this, {});
}

void VictoryCondition::LeaveHooks()
{
	for (Subscription* membership : hookMemberships)
		membership->Remove();
}

} // namespace Simulation
