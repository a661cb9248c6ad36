#pragma once

#include "engine/system/descriptor.h"
#include "engine/system/threads.h"
#include "local_services/http/certificate.h"

#include <httplib.h>

#include <chrono>
#include <map>
#include <mutex>
#include <set>
#include <thread>

namespace Local {

class Connection;

// The open connections of a server. A thread that waits for one cannot watch its own time, so somebody else has to; and none is
// spared for those on which nothing is said.
class Connections {
public:
	using WallClock = std::chrono::steady_clock;

	// A connection is cut off when it has brought no request to its end, or taken no reply, for so long.
	static constexpr auto kPatience = std::chrono::seconds(30);

	explicit Connections(size_t most);
	~Connections();

	// Idle ones would use up the process's descriptors.
	bool AreMany();

	// Holds on to a connection until something arrives, or until it has been silent for so long. After EndWaiting it closes them
	// all.
	void AwaitRequest(std::shared_ptr<Connection> connection, std::chrono::seconds patience);
	void EndWaiting();

	// Gets the connection back, in a thread that must not be kept.
	std::function<void(std::shared_ptr<Connection>)> onRequest;

	// Now and then.
	void CutOverdue();

	// From now on none has longer than that.
	void EndWithin(std::chrono::seconds time);

private:
	friend class Connection;

	void Listen();

	const size_t most;
	std::mutex mutex;
	std::set<Connection*> open;
	WallClock::time_point end = WallClock::time_point::max();

	// By the number of the socket.
	std::mutex waitingMutex;
	std::map<int, std::shared_ptr<Connection>> silent;
	bool hasEndedWaiting = false;
	Descriptor events;
	Descriptor wakeUp;
	std::thread listener;
};

// What the HTTP library reads from and writes to. The library bounds neither the headers of a request nor the framing of a
// body, and waits as long as now and then a byte arrives.
class Connection final : public httplib::Stream {
public:
	static constexpr size_t kLargestHeader = 64 * 1024;

	// Closes the socket at its end. Without a context it speaks no TLS.
	Connection(Connections& connections, int socket, std::shared_ptr<SSL_CTX> tls);
	Connection(const Connection&) = delete;
	~Connection() override;

	// To be called when something has arrived. False when that was the end.
	bool BeginRequest();

	// Whether the next request is here, or a part of it.
	bool HasMore() const;

	// The headers have ended, and a body of at most so many bytes may follow.
	void ExpectBody(size_t largest);

	bool is_readable() const override;
	bool is_writable() const;
	ssize_t read(char* target, size_t size) override;
	ssize_t write(const char* data, size_t size) override;
	void get_remote_ip_and_port(std::string& address, int& port) const override;
	void get_local_ip_and_port(std::string& address, int& port) const override;
	int socket() const override { return number; }

	// What later versions of the library call is_writable, and what else they want.
	bool wait_writable() const { return is_writable(); }
	bool wait_readable() const;
	time_t duration() const { return 0; }

private:
	friend class Connections;

	bool HasBuffered() const;
	bool Fill();
	void PassOverTheRest();
	void Renew() { due = Connections::WallClock::now() + Connections::kPatience; }

	Connections& connections;
	const int number;
	const std::shared_ptr<SSL_CTX> context;
	SSL* tls = nullptr;
	std::atomic<Connections::WallClock::time_point> due;

	// Arrived and not yet read. The library reads lines byte by byte.
	std::string block;
	size_t blockRead = 0;
	size_t bytesAllowed = kLargestHeader;
	bool isClosed = false;
	size_t requests = 0;

	friend class GuardedServer;
};

// The library's server, whose connections are those above. It speaks TLS if it has a certificate.
class GuardedServer final : public httplib::Server {
public:
	GuardedServer(size_t largestBody, Connections& connections, size_t threadCount, const Certificate* certificate)
		: largestBody(largestBody), connections(connections), certificate(certificate), threads(threadCount)
	{
		connections.onRequest = [this](std::shared_ptr<Connection> connection) {
			threads.Add([this, connection = std::move(connection)] { Serve(connection); });
		};

		// The library does not say on which connection a reply leaves, and lets a server use this member of the request.
		this->set_post_routing_handler([](const httplib::Request& request, httplib::Response& reply) {
			if (request.response_handler)
				request.response_handler(reply);
		});
	}

	// Takes connections on the bound port until EndAccepting, and returns when all requests have ended. The library's own loop
	// gives up for good when the system has no room for a moment.
	void Accept();
	void EndAccepting();

private:
	// In a thread, so that while none is free a newcomer waits without its time running out.
	void Welcome(int socket)
	{
		AwaitRequest(std::make_shared<Connection>(connections, socket, certificate ? certificate->Context() : nullptr));
	}

	void AwaitRequest(std::shared_ptr<Connection> connection)
	{
		connections.AwaitRequest(std::move(connection), std::chrono::seconds(this->keep_alive_timeout_sec_));
	}

	void Serve(std::shared_ptr<Connection> connection)
	{
		const auto isStopping = [this] { return this->svr_sock_ == INVALID_SOCKET; };
		do {
			if (isStopping() || !connection->BeginRequest() || !ServeRequest(*connection))
				return;
		} while (connection->HasMore());
		AwaitRequest(std::move(connection));
	}

	// False when it was the last.
	bool ServeRequest(Connection& connection)
	{
		bool hasHeaders = false;
		bool& isClosed = connection.isClosed;
		const auto begin = [&](httplib::Request& request) {
			hasHeaders = true;
			connection.ExpectBody(largestBody);
			request.response_handler = [&](const httplib::Response& reply) {
				return isClosed = isClosed || reply.get_header_value("Connection") == "close";
			};
		};

		// The reply says that it is the last, so no request can be on its way when the connection closes.
		const bool isLast = ++connection.requests == this->keep_alive_max_count_ || connections.AreMany();

		// After headers that make no sense, nobody knows where the next request begins.
		return Process(connection, isLast, isClosed, begin) && hasHeaders && !isClosed && !isLast;
	}

	// Later versions of the library want to be told the two ends of the connection. A template, so that only one call need exist.
	bool Process(auto& connection, bool isLast, bool& isClosed, const std::function<void(httplib::Request&)>& onHeaders)
	{
		if constexpr (requires { this->process_request(connection, isLast, isClosed, onHeaders); }) {
			return this->process_request(connection, isLast, isClosed, onHeaders);
		} else {
			std::string remote, local;
			int remotePort = 0, localPort = 0;
			connection.get_remote_ip_and_port(remote, remotePort);
			connection.get_local_ip_and_port(local, localPort);
			return this->process_request(connection, remote, remotePort, local, localPort, isLast, isClosed, onHeaders);
		}
	}

	const size_t largestBody;
	Connections& connections;
	const Certificate* const certificate;
	Threads threads;
};

} // namespace Local
