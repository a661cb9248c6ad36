#pragma once

#include "engine/core/task.h"

class Threads;

// Threads for calls that block. Jobs start in the order given, and their tasks end on the main thread when a frame begins.
// A job must touch nothing but what it was given by value. A pool finishes its jobs before it goes.
class WorkerPool {
public:
	explicit WorkerPool(int threadCount);
	WorkerPool(const WorkerPool&) = delete;
	~WorkerPool();

	// The task has what the job returned or threw.
	template <class Job>
	Task<std::invoke_result_t<Job>> Run(Job job)
	{
		if constexpr (std::is_void_v<std::invoke_result_t<Job>>)
			return Enqueue(std::move(job));
		else
			return RunForResult<std::invoke_result_t<Job>>(std::move(job));
	}

	// Blocks until every job so far has run.
	void WaitUntilIdle();
	bool IsIdle() const;

private:
	template <class T>
	Task<T> RunForResult(std::function<T()> job)
	{
		const auto result = std::make_shared<std::optional<T>>();
		const Task<> finished = Enqueue([result, job = std::move(job)] { *result = job(); });
		co_await finished;
		co_return std::move(**result);
	}

	Task<> Enqueue(std::function<void()> job);

	std::unique_ptr<Threads> threads;
};

// The pool for name look-ups, decoding and the like.
WorkerPool& Workers();

// One thread, so that transfers of files keep their order.
WorkerPool& FileWorker();
