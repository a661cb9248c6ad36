/*
 * Keeps callbacks in queues by what they wait for and runs them on the thread that drives the
 * frames. Everything passes through the ready queue: Begin and End move the callbacks that are due
 * into it, and RunReady empties it in order. Only the list from workers is shared between threads,
 * so only that one has a lock.
 */
#include "engine/core/frame_loop.h"

#include "engine/core/global_state.h"
#include "engine/core/log.h"
#include "engine/core/task.h"

#include <algorithm>
#include <deque>
#include <map>
#include <mutex>
#include <utility>

namespace {

using Callback = std::function<void()>;

struct Queues {
	std::deque<Callback> ready;
	std::vector<Callback> nextFrame;
	std::vector<Callback> endOfFrame;
	std::multimap<TimeSpan, Callback> timers;
};

struct LoopState {
	Queues queues;
	std::mutex workerMutex;
	std::vector<Callback> fromWorkers;
};

// Never destroyed: a worker may still report while the process ends.
LoopState& State()
{
	static LoopState& state = *new LoopState;
	return state;
}

// Takes the whole list under the lock, so callbacks run and are destroyed outside it and may
// themselves call PostFromWorker.
std::vector<Callback> TakeFromWorkers()
{
	const std::lock_guard lock(State().workerMutex);
	return std::exchange(State().fromWorkers, {});
}

void MakeReady(std::vector<Callback> callbacks)
{
	for (Callback& callback : callbacks)
		FrameLoop::Post(std::move(callback));
}

// The queues are emptied after the tasks are abandoned, so whatever that posts is dropped too.
void DropEverything()
{
	TaskPromiseBase::AbandonAll();
	TakeFromWorkers();
	std::exchange(State().queues, {});
}

const GlobalState resetTasks(DropEverything, GlobalState::Stage::Tasks);

// Services may start or end tasks while they are reset.
const GlobalState resetLeftovers(DropEverything, GlobalState::Stage::Foundation);

} // namespace

void FrameLoop::Begin(TimeSpan frameTime, const Callback& input)
{
	// What ended between two frames still belongs to the old one.
	RunReady();
	Clock::Advance(frameTime);
	if (input)
		Post(input);

	// The input is only posted so far, not run. What it posts for the next frame therefore lands
	// in the fresh list and waits.
	Queues& queues = State().queues;
	MakeReady(std::exchange(queues.nextFrame, {}));
	while (!queues.timers.empty() && queues.timers.begin()->first <= Clock::RealTimeSpan())
		Post(std::move(queues.timers.extract(queues.timers.begin()).mapped()));
	MakeReady(TakeFromWorkers());
	RunReady();
}

void FrameLoop::RunReady()
{
	auto& ready = State().queues.ready;
	while (!ready.empty()) {
		// Moved out and popped before the call, since the callback may post more or empty the
		// queues. Whatever it posts as ready still runs in this loop.
		const Callback callback = std::move(ready.front());
		ready.pop_front();
		Guarded(callback);
	}
}

void FrameLoop::End()
{
	RunReady();
	// A callback that asks for the end of the frame while these run waits for the next End.
	MakeReady(std::exchange(State().queues.endOfFrame, {}));
	RunReady();
}

void FrameLoop::Step(TimeSpan frameTime)
{
	Begin(frameTime);
	End();
}

void FrameLoop::Post(Callback callback)
{
	State().queues.ready.push_back(std::move(callback));
}

void FrameLoop::PostNextFrame(Callback callback)
{
	State().queues.nextFrame.push_back(std::move(callback));
}

void FrameLoop::PostAtEndOfFrame(Callback callback)
{
	State().queues.endOfFrame.push_back(std::move(callback));
}

void FrameLoop::PostAfter(TimeSpan realTime, Callback callback)
{
	const TimeSpan now = Clock::RealTimeSpan();
	// Cut to the time that is left, or a wait of TimeSpan::max() would overflow once now is above
	// zero.
	State().queues.timers.emplace(now + std::min(realTime, TimeSpan::max() - now), std::move(callback));
}

void FrameLoop::PostFromWorker(Callback callback)
{
	const std::lock_guard lock(State().workerMutex);
	State().fromWorkers.push_back(std::move(callback));
}

void FrameLoop::Guarded(const Callback& callback)
{
	try {
		callback();
	} catch (...) {
		EngineLog::Unhandled(std::current_exception());
	}
}
