/*
 * Runs queued jobs on a growing set of threads, with one mutex over the queue, the count and the
 * ending flag. Add queues a job and wakes a thread; Work runs it outside the lock, then counts it
 * as finished.
 */
#include "engine/system/threads.h"

#include <system_error>

Threads::Threads(size_t most) : most(most)
{
	Start();
}

Threads::~Threads()
{
	const std::lock_guard lock(mutex);
	isEnding = true;
	added.notify_all();
}

void Threads::Add(std::function<void()> job)
{
	const std::lock_guard lock(mutex);
	// The count covers waiting and running jobs: with two threads and two unfinished jobs, the
	// next one starts a third thread.
	if (unfinished >= threads.size() && threads.size() < most)
		Start();
	waiting.push_back(std::move(job));
	++unfinished;
	added.notify_one();
}

void Threads::WaitUntilIdle()
{
	std::unique_lock lock(mutex);
	idle.wait(lock, [this] { return unfinished == 0; });
}

bool Threads::IsIdle()
{
	const std::lock_guard lock(mutex);
	return unfinished == 0;
}

void Threads::Start()
try {
	threads.emplace_back([this] { Work(); });
} catch (const std::system_error&) {
	if (threads.empty())
		throw;
}

void Threads::Work()
{
	std::unique_lock lock(mutex);
	for (;;) {
		added.wait(lock, [this] { return !waiting.empty() || isEnding; });
		// Testing the queue, not the flag, lets the remaining jobs run before the thread ends.
		if (waiting.empty())
			return;
		std::function<void()> job = std::move(waiting.front());
		waiting.pop_front();
		lock.unlock();
		job();

		// What it held may take its time to end.
		job = nullptr;
		lock.lock();
		if (--unfinished == 0)
			idle.notify_all();
	}
}
