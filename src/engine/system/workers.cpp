#include "engine/system/workers.h"

#include "engine/core/frame_loop.h"
#include "engine/core/global_state.h"
#include "engine/system/threads.h"

namespace {

// The job moves on to the main thread, the only one on which a task may end or be freed.
void Perform(std::function<void()> job, TaskCompletionSource<> completion)
{
	std::exception_ptr failure;
	try {
		job();
	} catch (...) {
		failure = std::current_exception();
	}
	FrameLoop::PostFromWorker([job = std::move(job), completion = std::move(completion), failure = std::move(failure)] {
		failure ? completion.SetFailure(failure) : completion.SetResult();
	});
}

void WaitForAllWorkers()
{
	Workers().WaitUntilIdle();
	FileWorker().WaitUntilIdle();
}

// Twice, because objects and services may still give work while they are reset.
const GlobalState resetEarly(WaitForAllWorkers, GlobalState::Stage::Objects);
const GlobalState resetLate(WaitForAllWorkers, GlobalState::Stage::Foundation);

} // namespace

WorkerPool::WorkerPool(int threadCount) : threads(std::make_unique<Threads>(threadCount)) {}

WorkerPool::~WorkerPool() = default;

void WorkerPool::WaitUntilIdle()
{
	threads->WaitUntilIdle();
}

bool WorkerPool::IsIdle() const
{
	return threads->IsIdle();
}

Task<> WorkerPool::Enqueue(std::function<void()> job)
{
	TaskCompletionSource<> completion;
	const Task<> task = completion.GetTask();
	threads->Add(
		[job = std::move(job), completion = std::move(completion)]() mutable { Perform(std::move(job), std::move(completion)); });
	return task;
}

WorkerPool& Workers()
{
	static WorkerPool pool(4);
	return pool;
}

WorkerPool& FileWorker()
{
	static WorkerPool pool(1);
	return pool;
}
