#pragma once

#include "engine/net/web.h"

#include <atomic>
#include <condition_variable>
#include <future>
#include <mutex>

namespace Local {

// One request on its way from a connection's thread to the main thread, and its reply on the way back.
struct Exchange {
	WebRequest request;
	std::string peer;
	std::promise<WebResponse> reply;
	std::atomic<bool> callerGone = false;
};

// Where the connections' threads leave requests for the main thread.
class Inbox {
public:
	using Exchanges = std::vector<std::shared_ptr<Exchange>>;

	// False once it is closed.
	bool Add(std::shared_ptr<Exchange> exchange);

	// Waits until there is one, or until that time.
	Exchanges Take(std::chrono::steady_clock::time_point deadline);

	// Gives what was still waiting.
	Exchanges Close();

private:
	std::mutex mutex;
	std::condition_variable filled;
	Exchanges waiting;
	bool isClosed = false;
};

} // namespace Local
