#pragma once

#include "engine/core/enum.h"
#include "engine/core/task.h"

// What becomes of the failure of a task that nobody awaits. Throw starts a crash report.
NAMED_ENUM(TaskExceptionHandling, uint8_t, Ignore, Log, LogWarning, LogError, Throw);

struct TimeoutException : std::runtime_error {
	TimeoutException() : std::runtime_error("The operation has timed out.") {}
};

namespace TaskExtensions {

// Lets a task run on by itself.
void RunAsync(Task<> task, TaskExceptionHandling taskExceptionHandling = TaskExceptionHandling::LogError);

// The same under Throw, for a task whose cancellation is no fault.
void RunUnlessCancelled(Task<> task);

// Waits for a task and applies the policy to its failure. Cancellation passes quietly.
Task<> Await(Task<> task, TaskExceptionHandling taskExceptionHandling);

void HandleTaskException(std::exception_ptr exception, TaskExceptionHandling taskExceptionHandling);

// Asks at once and then every frame. Cancellation ends the wait as a success.
Task<> WaitUntil(std::function<bool()> condition, CancellationToken cancellationToken = {});

// Fails with TimeoutException when the task takes longer; the task itself runs on, unheard.
// No timeout, or a negative one, waits as long as it takes.
Task<> WithTimeout(Task<> task, std::optional<TimeSpan> timeout, CancellationToken canceller = {});

template <class T>
	requires(!std::is_void_v<T>)
Task<T> WithTimeout(Task<T> task, std::optional<TimeSpan> timeout, CancellationToken canceller = {})
{
	co_await WithTimeout(Task<>(task), timeout, canceller);
	co_return task.Result();
}

} // namespace TaskExtensions
