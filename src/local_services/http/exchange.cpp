/*
 * Passes requests between threads in batches: one mutex guards both the queue and the closed flag,
 * so nothing can slip in after Close has emptied it.
 */
#include "local_services/http/exchange.h"

namespace Local {

bool Inbox::Add(std::shared_ptr<Exchange> exchange)
{
	const std::lock_guard lock(mutex);
	if (isClosed)
		return false;
	waiting.push_back(std::move(exchange));
	filled.notify_one();
	return true;
}

Inbox::Exchanges Inbox::Take(std::chrono::steady_clock::time_point deadline)
{
	std::unique_lock lock(mutex);
	// Past the deadline the batch is empty.
	filled.wait_until(lock, deadline, [this] { return !waiting.empty(); });
	return std::exchange(waiting, {});
}

Inbox::Exchanges Inbox::Close()
{
	const std::lock_guard lock(mutex);
	isClosed = true;
	return std::exchange(waiting, {});
}

} // namespace Local
