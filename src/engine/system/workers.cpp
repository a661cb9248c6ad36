#include "engine/system/workers.h"

#include "engine/core/frame_loop.h"
#include "engine/core/global_state.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

class WorkerPool::Queue {
public:
	explicit Queue(size_t threadLimit) : threadLimit(threadLimit) {}

	void Add(std::function<void()> job, TaskCompletionSource<> completion)
	{
		const std::lock_guard lock(mutex);
		waiting.push_back({std::move(job), std::move(completion)});
		if (++unfinished > threads.size() && threads.size() < threadLimit)
			threads.emplace_back([this](std::stop_token stop) { Work(stop); });
		changed.notify_all();
	}

	void WaitUntilIdle()
	{
		std::unique_lock lock(mutex);
		changed.wait(lock, [this] { return unfinished == 0; });
	}

	bool IsIdle()
	{
		const std::lock_guard lock(mutex);
		return unfinished == 0;
	}

private:
	struct Entry {
		std::function<void()> job;
		TaskCompletionSource<> completion;
	};

	void Work(std::stop_token stop)
	{
		std::unique_lock lock(mutex);
		while (changed.wait(lock, stop, [this] { return !waiting.empty(); })) {
			Entry entry = std::move(waiting.front());
			waiting.pop_front();
			lock.unlock();
			Perform(std::move(entry));
			lock.lock();
			unfinished--;
			changed.notify_all();
		}
	}

	// The entry moves on to the main thread, the only one on which a task may end or be freed.
	static void Perform(Entry entry)
	{
		std::exception_ptr failure;
		try {
			entry.job();
		} catch (...) {
			failure = std::current_exception();
		}
		FrameLoop::PostFromWorker([entry = std::move(entry), failure = std::move(failure)] {
			failure ? entry.completion.SetFailure(failure) : entry.completion.SetResult();
		});
	}

	const size_t threadLimit;
	std::mutex mutex;
	std::condition_variable_any changed;
	std::deque<Entry> waiting;
	size_t unfinished = 0;

	// Last, so that the threads are joined while the rest still exists.
	std::vector<std::jthread> threads;
};

namespace {

void WaitForAllWorkers()
{
	Workers().WaitUntilIdle();
	FileWorker().WaitUntilIdle();
}

// Twice, because objects and services may still give work while they are reset.
const GlobalState resetEarly(WaitForAllWorkers, GlobalState::Stage::Objects);
const GlobalState resetLate(WaitForAllWorkers, GlobalState::Stage::Foundation);

} // namespace

WorkerPool::WorkerPool(int threadCount) : queue(std::make_unique<Queue>(threadCount)) {}

WorkerPool::~WorkerPool() = default;

void WorkerPool::WaitUntilIdle()
{
	queue->WaitUntilIdle();
}

bool WorkerPool::IsIdle() const
{
	return queue->IsIdle();
}

Task<> WorkerPool::Enqueue(std::function<void()> job)
{
	TaskCompletionSource<> completion;
	const Task<> task = completion.GetTask();
	queue->Add(std::move(job), std::move(completion));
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
