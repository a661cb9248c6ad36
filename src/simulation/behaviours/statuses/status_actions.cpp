// The two actions that put a status on something outside an aura.

#include "simulation/behaviours/content_error.h"
#include "simulation/behaviours/trigger.h"
#include "simulation/objects/variable_object.h"

namespace {

// Adds one more status to each target every time, and never takes one back.
struct ApplyStatusToTargetData : EachTargetActionData {
	std::shared_ptr<const StatusData> status;

	FIELDS_WITH_BASE(GameActionData, Required(status))

	void PerformOn(GameAction& action, VariableObject& target, const ActionParameterPackage&) const override
	{
		target.AddStatus(Need(status.get(), "a status"), action.owner);
	}
};

// Keeps one status on its owner while its trigger is attached, and lets it count again at each firing.
struct ApplyStatusAndUpdateData : GameActionData {
	// Empty inside a composite, whose children are never told to attach.
	using StatusId = std::optional<int>;

	std::shared_ptr<const StatusData> status;

	FIELDS_WITH_BASE(GameActionData, Required(status))

	void OnAddAction(GameAction& action) const override
	{
		const int statusId = action.owner.AddStatus(Need(status.get(), "a status"), action.owner);
		action.State<StatusId>() = statusId;
		action.owner.UpdateStatus(statusId);

		// A rule that heard of the new status may have removed the trigger before the id was known.
		if (action.trigger && !action.trigger->IsAttached())
			OnRemoveAction(action);
	}

	bool Perform(GameAction& action, const ActionParameterPackage&) const override
	{
		if (const auto statusId = action.State<StatusId>())
			action.owner.UpdateStatus(*statusId);
		return true;
	}

	void OnRemoveAction(GameAction& action) const override
	{
		if (const auto statusId = std::exchange(action.State<StatusId>(), std::nullopt))
			action.owner.RemoveStatus(*statusId);
	}
};

REGISTER_KINDS(ApplyStatusToTargetData, ApplyStatusAndUpdateData);

} // namespace
