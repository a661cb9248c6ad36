#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

// Do jobs that block, in the order given, and all of them before they go. One more starts when the others have work. Where the
// system refuses it, the others do that job too.
class Threads {
public:
	explicit Threads(size_t most) : most(most) {}
	~Threads();

	// Throws std::system_error when not even the first can be had.
	void Add(std::function<void()> job);

	// Blocks until every job so far has run.
	void WaitUntilIdle();
	bool IsIdle();

private:
	void Start();
	void Work();

	const size_t most;
	std::mutex mutex;
	std::condition_variable added;
	std::condition_variable idle;
	std::deque<std::function<void()>> waiting;
	size_t unfinished = 0;
	bool isEnding = false;

	// Last, so that they are joined while the rest still exists.
	std::vector<std::jthread> threads;
};
