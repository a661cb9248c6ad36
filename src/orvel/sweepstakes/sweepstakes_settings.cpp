/*
 * Checks the settings of a sweepstakes event from the top down: first its length against the
 * number of tasks, then each task, then each condition of a task's steps. The first mistake ends
 * the check and is handed up unchanged, and a result without message means that none was found.
 * Conditions have no id of their own, so they are given their task's to name in the message.
 */
#include "orvel/sweepstakes/sweepstakes_settings.h"

#include <algorithm>
#include <fmt/core.h>

namespace Orvel {
namespace {

using ExactHours = std::chrono::duration<double, std::chrono::hours::period>;
using ExactDays = std::chrono::duration<double, std::chrono::days::period>;

SettingsCheck TaskMistake(std::string_view mistake, std::string_view taskId)
{
	return {fmt::format("{} Task Id {}", mistake, taskId)};
}

// Parts of an interval count as such: 7 days at 24 hours are 7 intervals, enough for 7 tasks but
// not for 8, and 6.5 days are too short for 7. An interval of 0 sets no minimum length, and must
// return early since it is the divisor.
SettingsCheck CheckLength(TimeSpan length, TimeSpan interval, size_t taskCount)
{
	if (interval == 0s)
		return {};
	const double intervals = static_cast<double>(length.count()) / static_cast<double>(interval.count());
	if (intervals >= static_cast<double>(taskCount))
		return {};
	return {fmt::format("Event is too short! it should be long enough to unlock all tasks within the defined interval."
						" | TaskUnlockInterval {} hours | Event Length {} days | Event Intervals {} | Tasks {}",
		ExactHours(interval).count(), ExactDays(length).count(), intervals, taskCount)};
}

} // namespace

SettingsCheck SweepstakesTaskStepConditions::Validate(std::string_view parentTaskId) const
{
	// Only a missing list is a mistake here; an empty one passes. Count may be missing too, but if
	// given it must be 1 or more.
	if (!Ids)
		return TaskMistake("StepCondition.Ids can't be null!", parentTaskId);
	if (Count && *Count < 1)
		return TaskMistake(fmt::format("StepCondition Count must be at least 1! Count {} |", *Count), parentTaskId);
	if (std::ranges::any_of(*Ids, [](const Vessa::MaybeText& id) { return !id || id->empty(); }))
		return TaskMistake("StepCondition Id can't be null or empty!", parentTaskId);
	return {};
}

SettingsCheck SweepstakesTaskSettings::Validate() const
{
	if (Id.empty())
		return {"Null or empty task Id!"};
	if (StepRewards.empty())
		return TaskMistake("Null or empty StepRewards!", Id);
	if (StepTargets && StepConditions)
		return TaskMistake("Invalid task settings! Tasks can only have StepTargets or StepConditions but not both.", Id);

	// A missing list covers nothing. By now at most one of the two is there, so once the targets
	// fit, no conditions are left to check. With 3 rewards and 2 targets, both tests fail and the
	// task is refused.
	const auto coversEveryStep = [&](const auto& list) { return list && list->size() == StepRewards.size(); };
	if (coversEveryStep(StepTargets))
		return {};
	if (!coversEveryStep(StepConditions))
		return TaskMistake("Different number of rewards and targets or conditions!", Id);

	for (const auto& condition : *StepConditions) {
		if (!condition)
			return TaskMistake("StepConditions can't be null!", Id);
		if (SettingsCheck check = condition->Validate(Id); !check.Valid())
			return check;
	}
	return {};
}

SettingsCheck SweepstakesEventSettings::Validate(DateTime eventStartTime, DateTime eventEndTime) const
{
	if (!TasksSettings)
		return {"Null TasksSettings!"};
	// Must come before CheckLength, which rules out only 0 before it divides.
	if (TaskUnlockInterval < 0s)
		return {"Negative TaskUnlockInterval!"};
	if (SettingsCheck check = CheckLength(eventEndTime - eventStartTime, TaskUnlockInterval, TasksSettings->size());
		!check.Valid())
		return check;

	for (const auto& task : *TasksSettings) {
		if (!task)
			return {"Null task settings!"};
		if (SettingsCheck check = task->Validate(); !check.Valid())
			return check;
	}
	return {};
}

} // namespace Orvel
