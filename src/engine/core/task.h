#pragma once

// Coroutines on the main thread.
//
// A Task starts at once and runs to its first real wait inside the call. Any number of callers may
// await it, also after it ended. They continue from the frame loop, in the order in which they began
// to wait and in the frame in which the task ended.
//
// A coroutine outlives its caller: take parameters by value, and never capture in a coroutine lambda
// that is a temporary.

#include "engine/core/clock.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <variant>
#include <vector>

struct TaskCancelled : std::runtime_error {
	TaskCancelled() : std::runtime_error("A task was canceled.") {}
};

// An object of a derived class that a shared_ptr owns stays in memory until every coroutine that is
// one of its members has ended.
class KeptByTasks : public std::enable_shared_from_this<KeptByTasks> {
protected:
	~KeptByTasks() = default;
};

// What a task is, apart from its result.
class TaskState {
public:
	TaskState() = default;
	TaskState(const TaskState&) = delete;

	// A failure that nobody looked at is logged here.
	~TaskState();

	void Finish(std::exception_ptr withFailure = nullptr);
	void WhenDone(std::function<void()> continuation);
	void RethrowFailure();

	// Goes on with the coroutine, unless it was abandoned meanwhile.
	void Resume() const;
	void Abandon();

	bool done = false;
	bool observed = false;
	std::exception_ptr failure;
	std::coroutine_handle<> coroutine;

private:
	std::vector<std::function<void()>> continuations;
};

template <class T>
struct TaskStateOf : TaskState {
	std::optional<std::conditional_t<std::is_void_v<T>, std::monostate, T>> result;
};

// What every coroutine of a Task has in common.
class TaskPromiseBase {
public:
	TaskPromiseBase(std::shared_ptr<TaskState> state, const KeptByTasks* owner);
	TaskPromiseBase(const TaskPromiseBase&) = delete;
	~TaskPromiseBase();

	std::suspend_never initial_suspend() noexcept { return {}; }
	std::suspend_never final_suspend() noexcept { return {}; }
	void unhandled_exception() { state->Finish(std::current_exception()); }

	// A function that continues this coroutine.
	std::function<void()> Resumer() const;

	// Destroys every waiting coroutine without running it further.
	static void AbandonAll();

	const std::shared_ptr<TaskState> state;

private:
	std::shared_ptr<const KeptByTasks> owner;
	TaskPromiseBase* previous = nullptr;
	TaskPromiseBase* next = nullptr;
};

template <class T>
struct TaskReturn : TaskPromiseBase {
	using TaskPromiseBase::TaskPromiseBase;
	void return_value(T value)
	{
		static_cast<TaskStateOf<T>&>(*state).result.emplace(std::move(value));
		state->Finish();
	}
};

template <>
struct TaskReturn<void> : TaskPromiseBase {
	using TaskPromiseBase::TaskPromiseBase;
	void return_void() { state->Finish(); }
};

// A Task<> made without a coroutine counts as finished, so "return {};" is a task that is done.
template <class T = void>
class Task {
public:
	struct promise_type : TaskReturn<T> {
		promise_type() : TaskReturn<T>(std::make_shared<TaskStateOf<T>>(), nullptr) {}

		// The first argument of a member coroutine is its object.
		template <class First, class... Rest>
			requires std::is_convertible_v<std::remove_reference_t<First>*, const KeptByTasks*>
		explicit promise_type(First& object, Rest&...) : TaskReturn<T>(std::make_shared<TaskStateOf<T>>(), &object)
		{}

		Task get_return_object()
		{
			this->state->coroutine = std::coroutine_handle<promise_type>::from_promise(*this);
			return Task(this->state);
		}
	};

	Task() = default;
	explicit Task(std::shared_ptr<TaskState> state) : state(std::move(state)) {}

	// Forgets the result.
	template <class Other>
		requires std::is_void_v<T>
	Task(const Task<Other>& other) : state(other.state)
	{}

	bool IsDone() const { return !state || state->done; }
	bool Succeeded() const { return IsDone() && !(state && state->failure); }

	// Null unless the task failed. Asking makes the failure the caller's business.
	std::exception_ptr Failure() const
	{
		if (!state || !state->done)
			return nullptr;
		state->observed = true;
		return state->failure;
	}

	// The result of a task that is done; throws its failure.
	T Result() const
	{
		if (!IsDone() || (!state && !std::is_void_v<T>))
			throw std::logic_error("The task has no result yet");
		if (state)
			state->RethrowFailure();
		if constexpr (!std::is_void_v<T>)
			return *static_cast<TaskStateOf<T>&>(*state).result;
	}

	// Calls back from the frame loop when the task has ended, or at once when it already has.
	void WhenDone(std::function<void()> continuation) const
	{
		if (IsDone())
			continuation();
		else
			state->WhenDone(std::move(continuation));
	}

	// Keeps a failure, also a later one, out of the log.
	void IgnoreFailure() const
	{
		if (state)
			state->observed = true;
	}

	bool await_ready() const { return IsDone(); }
	T await_resume() const { return Result(); }
	template <class Promise>
	void await_suspend(std::coroutine_handle<Promise> waiter) const
	{
		state->WhenDone(waiter.promise().Resumer());
	}

	bool operator==(const Task&) const = default;

private:
	template <class>
	friend class Task;

	std::shared_ptr<TaskState> state;
};

// A task that is ended by hand. The first answer counts; later ones return false.
template <class T = void>
class TaskCompletionSource {
public:
	Task<T> GetTask() const { return Task<T>(state); }

	template <class... Value>
	bool SetResult(Value&&... value) const
	{
		if (state->done)
			return false;
		state->result.emplace(std::forward<Value>(value)...);
		state->Finish();
		return true;
	}

	bool SetFailure(std::exception_ptr failure) const
	{
		if (state->done)
			return false;
		state->Finish(std::move(failure));
		return true;
	}

	bool SetCancelled() const { return SetFailure(std::make_exception_ptr(TaskCancelled())); }

private:
	std::shared_ptr<TaskStateOf<T>> state = std::make_shared<TaskStateOf<T>>();
};

template <class T>
Task<T> TaskFromResult(T value)
{
	co_return value;
}

// Tells a waiting operation that its caller lost interest. The default token is never cancelled.
class CancellationToken {
public:
	bool CanBeCancelled() const { return cancelled != nullptr; }
	bool IsCancellationRequested() const { return cancelled && *cancelled; }
	void ThrowIfCancellationRequested() const;

private:
	friend class CancellationSource;
	std::shared_ptr<bool> cancelled;
};

class CancellationSource {
public:
	CancellationSource() { token.cancelled = std::make_shared<bool>(false); }
	void Cancel() const { *token.cancelled = true; }
	CancellationToken Token() const { return token; }

private:
	CancellationToken token;
};

// A wait for some point of the frame loop.
struct FrameWait {
	bool await_ready() const { return false; }
	void await_resume() const {}
	template <class Promise>
	void await_suspend(std::coroutine_handle<Promise> waiter) const
	{
		schedule(waiter.promise().Resumer());
	}

	void (*schedule)(std::function<void()>);
};

// co_await NextFrame() never continues in the same frame.
FrameWait NextFrame();
FrameWait EndOfFrame();

// Waits in real time, whatever the time scale. No time at all costs no frame. Fails with TaskCancelled
// in the frame after the token was cancelled.
Task<> Delay(TimeSpan time, CancellationToken token = {});

// Ends when all have ended, with the failure of the first in the list that failed.
Task<> WhenAll(std::vector<Task<>> tasks);

// Ends when one has ended, in whatever way.
Task<> WhenAny(std::vector<Task<>> tasks);
