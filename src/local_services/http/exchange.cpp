#include "local_services/http/exchange.h"

#include <arpa/inet.h>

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
	filled.wait_until(lock, deadline, [this] { return !waiting.empty(); });
	return std::exchange(waiting, {});
}

Inbox::Exchanges Inbox::Close()
{
	const std::lock_guard lock(mutex);
	isClosed = true;
	return std::exchange(waiting, {});
}

std::string OneCallersAddress(const std::string& address)
{
	in6_addr whole;
	if (inet_pton(AF_INET6, address.c_str(), &whole) != 1)
		return address;
	char text[INET6_ADDRSTRLEN];
	if (IN6_IS_ADDR_V4MAPPED(&whole))
		return inet_ntop(AF_INET, whole.s6_addr + 12, text, sizeof text);
	std::fill(whole.s6_addr + 8, std::end(whole.s6_addr), uint8_t(0));
	return inet_ntop(AF_INET6, &whole, text, sizeof text);
}

} // namespace Local
