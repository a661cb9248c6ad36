#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

// Do jobs that block, in the order given, and all of them before they go. The first starts at once, while there is one to be had,
// and one more when the others have work. Where the system refuses that, the others do its job too.
class Threads {
public:
	// Throws std::system_error when not even one can be had.
	explicit Threads(size_t most);
	~Threads();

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
