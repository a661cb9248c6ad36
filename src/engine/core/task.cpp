/*
 * Carries waiting coroutines through the frame loop. An awaiting coroutine leaves its Resumer in
 * the awaited TaskState; Finish posts these functions, and the loop runs them later. Live promises
 * are also linked into one list that starts at newestPromise, through which AbandonAll reaches
 * them. Neither the list nor the states have a lock, so all of this belongs on one thread.
 */
#include "engine/core/task.h"

#include "engine/core/frame_loop.h"
#include "engine/core/log.h"

#include <utility>

namespace {

constinit TaskPromiseBase* newestPromise = nullptr;

bool IsCancellation(std::exception_ptr failure)
{
	try {
		std::rethrow_exception(failure);
	} catch (const TaskCancelled&) {
		return true;
	} catch (...) {
		return false;
	}
}

Task<> Timer(TimeSpan time)
{
	const TaskCompletionSource<> elapsed;
	FrameLoop::PostAfter(time, [elapsed] { elapsed.SetResult(); });
	return elapsed.GetTask();
}

Task<> CancellableTimer(TimeSpan time, CancellationToken token)
{
	const TimeSpan start = Clock::RealTimeSpan();
	token.ThrowIfCancellationRequested();
	while (Clock::RealTimeSpan() - start < time) {
		co_await NextFrame();
		// Checked before the time, so a cancellation wins when both fall in the same frame.
		token.ThrowIfCancellationRequested();
	}
}

} // namespace

TaskState::~TaskState()
{
	if (failure && !observed && !IsCancellation(failure))
		EngineLog::Error("A task that nobody awaited failed: " + MessageOf(failure));
}

void TaskState::Finish(std::exception_ptr withFailure)
{
	done = true;
	failure = std::move(withFailure);
	// Posted, not called, so that no waiter runs inside the coroutine that is just finishing.
	for (auto& continuation : std::exchange(continuations, {}))
		FrameLoop::Post(std::move(continuation));
}

void TaskState::WhenDone(std::function<void()> continuation)
{
	continuations.push_back(std::move(continuation));
}

void TaskState::RethrowFailure()
{
	observed = true;
	if (failure)
		std::rethrow_exception(failure);
}

void TaskState::Resume() const
{
	if (coroutine)
		coroutine.resume();
}

void TaskState::Abandon()
{
	coroutine = nullptr;

	// A continuation may hold this very task.
	continuations.clear();
}

TaskPromiseBase::TaskPromiseBase(std::shared_ptr<TaskState> state, const KeptByTasks* owner)
	: state(std::move(state)), owner(owner ? owner->weak_from_this().lock() : nullptr), next(newestPromise)
{
	if (next)
		next->previous = this;
	newestPromise = this;
}

TaskPromiseBase::~TaskPromiseBase()
{
	(previous ? previous->next : newestPromise) = next;
	if (next)
		next->previous = previous;
	state->Abandon();
}

std::function<void()> TaskPromiseBase::Resumer() const
{
	// Holds the state and not the coroutine's handle, which may be destroyed by the time this
	// runs; Resume then finds null and does nothing.
	return [waiter = state] { waiter->Resume(); };
}

void TaskPromiseBase::AbandonAll()
{
	// Each destroy runs the promise's destructor, which moves newestPromise on. Do not call this
	// from inside a coroutine: only a suspended one may be destroyed.
	while (newestPromise)
		std::coroutine_handle(newestPromise->state->coroutine).destroy();
}

void CancellationToken::ThrowIfCancellationRequested() const
{
	if (IsCancellationRequested())
		throw TaskCancelled();
}

FrameWait NextFrame()
{
	return {FrameLoop::PostNextFrame};
}

FrameWait EndOfFrame()
{
	return {FrameLoop::PostAtEndOfFrame};
}

Task<> Delay(TimeSpan time, CancellationToken token)
{
	if (token.CanBeCancelled())
		return CancellableTimer(time, token);
	return time > 0s ? Timer(time) : Task<>();
}

Task<> WhenAll(std::vector<Task<>> tasks)
{
	std::exception_ptr firstFailure;
	// Goes on after a failure, so that each task is awaited and its failure counts as observed. If
	// the second and third fail, the second's failure is thrown, whichever came first.
	for (const Task<>& task : tasks) {
		try {
			co_await task;
		} catch (...) {
			firstFailure = firstFailure ? firstFailure : std::current_exception();
		}
	}
	if (firstFailure)
		std::rethrow_exception(firstFailure);
}

Task<> WhenAny(std::vector<Task<>> tasks)
{
	const TaskCompletionSource<> first;
	// A task already done calls back at once. Failures are not marked as observed here, and an
	// empty list gives a task that never ends.
	for (const Task<>& task : tasks)
		task.WhenDone([first] { first.SetResult(); });
	return first.GetTask();
}
