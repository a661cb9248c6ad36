#pragma once

#include "local_services/http/exchange.h"

#include <thread>

namespace Local {

class Certificate;
class Connections;
class GuardedServer;

struct ListenOptions {
	std::string address = "127.0.0.1";

	// Zero takes a free one.
	uint16_t port = 0;

	// PEM files. With them it speaks TLS, and nothing else.
	std::string certificate;
	std::string privateKey;
};

// The threads that speak HTTP, one for each connection. They know nothing of the services: each request goes into the inbox.
class HttpFront {
public:
	// More wait their turn. A player who is looking for a match takes one for that time.
	static constexpr size_t kMostConnections = 512;

	// Each path has a lower limit of its own.
	static constexpr size_t kLargestBody = 256 * 1024;

	// Throws std::runtime_error when the port or the certificate cannot be had.
	explicit HttpFront(const ListenOptions& options);
	HttpFront(const HttpFront&) = delete;

	// Waits for the connections to end, so every exchange that was taken must have been answered or dropped.
	~HttpFront();

	// Ends the connections that have stood still for too long. Once in a frame.
	void Step();

	uint16_t Port() const { return port; }

	Inbox inbox;

private:
	const std::unique_ptr<Certificate> certificate;
	const std::unique_ptr<Connections> connections;
	const std::unique_ptr<GuardedServer> server;
	uint16_t port = 0;
	std::future<void> accepting;
};

} // namespace Local
