/*
 * Waits for tasks on the frame loop and decides what becomes of their failures. RunAsync hands a
 * failure to HandleTaskException once the task is done, while Await does so inside a coroutine and
 * swallows TaskCancelled first. RunUnlessCancelled chains the two.
 */
#include "common/basics/task_extensions.h"

#include "common/basics/debug.h"
#include "engine/core/frame_loop.h"

void TaskExtensions::RunAsync(Task<> task, TaskExceptionHandling taskExceptionHandling)
{
	task.WhenDone([task, taskExceptionHandling] {
		if (const auto failure = task.Failure())
			FrameLoop::Guarded([&] { HandleTaskException(failure, taskExceptionHandling); });
	});
}

void TaskExtensions::RunUnlessCancelled(Task<> task)
{
	// Await drops a cancellation and rethrows other failures, which fail the wrapping task;
	// RunAsync then rethrows them inside Guarded.
	RunAsync(Await(std::move(task), TaskExceptionHandling::Throw), TaskExceptionHandling::Throw);
}

Task<> TaskExtensions::Await(Task<> task, TaskExceptionHandling taskExceptionHandling)
{
	try {
		co_await task;
	} catch (const TaskCancelled&) {
	} catch (...) {
		HandleTaskException(std::current_exception(), taskExceptionHandling);
	}
}

void TaskExtensions::HandleTaskException(std::exception_ptr exception, TaskExceptionHandling taskExceptionHandling)
{
	switch (taskExceptionHandling) {
	case TaskExceptionHandling::Ignore:
		return;
	case TaskExceptionHandling::Log:
		return QMDebug::Log(MessageOf(exception));
	case TaskExceptionHandling::LogWarning:
		return QMDebug::LogWarning(MessageOf(exception));
	case TaskExceptionHandling::LogError:
		return QMDebug::LogError(MessageOf(exception));
	case TaskExceptionHandling::Throw:
		std::rethrow_exception(exception);
	}
	// Only a value outside the enum gets here.
	throw std::logic_error(fmt::format("TaskExceptionHandling {} not defined!", ToString(taskExceptionHandling)));
}

Task<> TaskExtensions::WaitUntil(std::function<bool()> condition, CancellationToken cancellationToken)
{
	while (!condition() && !cancellationToken.IsCancellationRequested())
		co_await NextFrame();
}

Task<> TaskExtensions::WithTimeout(Task<> task, std::optional<TimeSpan> timeout, CancellationToken canceller)
{
	task.IgnoreFailure();
	if (!timeout || *timeout < 0s) {
		while (!task.IsDone()) {
			co_await NextFrame();
			canceller.ThrowIfCancellationRequested();
		}
	} else {
		if (!task.IsDone()) {
			const std::vector<Task<>> race = {task, Delay(*timeout, canceller)};
			co_await WhenAny(race);
		}
		// Asked before the timeout, since a cancelled wait with the task unfinished would
		// otherwise count as one.
		canceller.ThrowIfCancellationRequested();
		if (!task.IsDone())
			throw TimeoutException();
	}
	// The task is done by now, so this only passes on its failure, if there is one.
	co_await task;
}
