#pragma once

#include <httplib.h>

#include <chrono>
#include <mutex>
#include <set>

namespace Local {

class Connection;

// The open connections of a server. A thread that waits for one cannot watch its own time, so somebody else has to.
class Connections {
public:
	using WallClock = std::chrono::steady_clock;

	// A connection is cut off when it has brought no request to its end, or taken no reply, for so long.
	static constexpr auto kPatience = std::chrono::seconds(30);

	explicit Connections(size_t most) : most(most) {}

	// No thread can be spared for one that is idle.
	bool AreMany();

	// Now and then.
	void CutOverdue();

	// From now on none has longer than that.
	void EndWithin(std::chrono::seconds time);

private:
	friend class Connection;

	const size_t most;
	std::mutex mutex;
	std::set<Connection*> open;
	WallClock::time_point end = WallClock::time_point::max();
};

// What the HTTP library reads from and writes to. The library bounds neither the headers of a request nor the framing of a
// body, and waits as long as now and then a byte arrives.
class Connection final : public httplib::Stream {
public:
	static constexpr size_t kLargestHeader = 64 * 1024;

	// Closes the socket at its end. Without a context it speaks no TLS.
	Connection(Connections& connections, int socket, SSL_CTX* tls);
	Connection(const Connection&) = delete;
	~Connection() override;

	// False when none has begun in that time.
	bool AwaitRequest(std::chrono::seconds idleTime);

	// The headers have ended, and a body of at most so many bytes may follow.
	void ExpectBody(size_t largest);

	bool is_readable() const override;
	bool is_writable() const override;
	ssize_t read(char* target, size_t size) override;
	ssize_t write(const char* data, size_t size) override;
	void get_remote_ip_and_port(std::string& address, int& port) const override;
	void get_local_ip_and_port(std::string& address, int& port) const override;
	int socket() const override { return number; }

private:
	friend class Connections;

	bool Fill();
	void PassOverTheRest();
	void Renew() { due = Connections::WallClock::now() + Connections::kPatience; }

	Connections& connections;
	const int number;
	SSL* tls = nullptr;
	std::atomic<Connections::WallClock::time_point> due;

	// Arrived and not yet read. The library reads lines byte by byte.
	std::string block;
	size_t blockRead = 0;
	size_t bytesAllowed = kLargestHeader;
};

// One of the library's servers, whose connections are those above.
template <class Base>
class GuardedServer final : public Base {
public:
	template <class... Arguments>
	explicit GuardedServer(size_t largestBody, Connections& connections, Arguments... arguments)
		: Base(arguments...), largestBody(largestBody), connections(connections)
	{
		// The library does not say on which connection a reply leaves, and lets a server use this member of the request.
		this->set_post_routing_handler([](const httplib::Request& request, httplib::Response& reply) {
			if (request.response_handler)
				request.response_handler(reply);
		});
	}

private:
	bool process_and_close_socket(int socket) override
	{
		SSL_CTX* tls = nullptr;
		if constexpr (std::is_same_v<Base, httplib::SSLServer>)
			tls = this->ssl_context();

		Connection connection(connections, socket, tls);
		const auto isStopping = [this] { return this->svr_sock_ == INVALID_SOCKET; };
		const std::chrono::seconds idleTime(this->keep_alive_timeout_sec_);
		bool isClosed = false;
		for (size_t left = this->keep_alive_max_count_; left > 0 && !isClosed && !isStopping(); --left) {
			bool hasHeaders = false;
			const auto begin = [&](httplib::Request& request) {
				hasHeaders = true;
				connection.ExpectBody(largestBody);
				request.response_handler = [&](const httplib::Response& reply) {
					return isClosed = isClosed || reply.get_header_value("Connection") == "close";
				};
			};
			if (!connection.AwaitRequest(idleTime))
				return false;

			// The reply says that it is the last, so no request can be on its way when the connection closes.
			const bool isLast = left == 1 || connections.AreMany();

			// After headers that make no sense, nobody knows where the next request begins.
			if (!Process(connection, isLast, isClosed, begin) || !hasHeaders)
				return false;
		}
		return true;
	}

	// Later versions of the library want to be told the two ends of the connection.
	bool Process(Connection& connection, bool isLast, bool& isClosed, const std::function<void(httplib::Request&)>& onHeaders)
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
};

} // namespace Local
