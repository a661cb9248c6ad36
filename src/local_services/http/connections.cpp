/*
 * Keeps HTTP connections, with or without TLS, from holding a thread while they are silent and
 * from lasting beyond their time. GuardedServer accepts sockets and hands each to its threads;
 * AwaitRequest parks a quiet connection with epoll, and the listener thread passes it to onRequest
 * once something arrives. CutOverdue ends late ones by shutting the socket down, which wakes a
 * thread that is blocked on it. One mutex guards the parked connections, another the set of open
 * ones.
 */
#include "local_services/http/connections.h"

#include <netdb.h>
#include <openssl/ssl.h>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>

namespace Local {
namespace {

constexpr size_t kBlockSize = 4096;

// For one read or write.
constexpr timeval kLongestCall = {.tv_sec = 5};
constexpr int kWriteMilliseconds = 5000;

// Whoever asks one thing after another is served faster by the same thread.
constexpr int kGraceMilliseconds = 10;

constexpr std::chrono::seconds kFarewell(2);
constexpr std::chrono::milliseconds kBeforeAcceptingAgain(10);

bool IsReady(int socket, short events, int milliseconds)
{
	pollfd wanted = {socket, events, 0};
	return poll(&wanted, 1, milliseconds) > 0;
}

void Describe(int (*nameOf)(int, sockaddr*, socklen_t*), int socket, std::string& address, int& port)
{
	sockaddr_storage storage = {};
	socklen_t length = sizeof storage;
	char host[NI_MAXHOST] = {}, service[NI_MAXSERV] = {};
	auto* name = reinterpret_cast<sockaddr*>(&storage);
	if (nameOf(socket, name, &length) != 0 ||
		getnameinfo(name, length, host, sizeof host, service, sizeof service, NI_NUMERICHOST | NI_NUMERICSERV) != 0)
		return;
	address = host;
	port = std::atoi(service);
}

} // namespace

Connections::Connections(size_t most) : most(most), events(epoll_create1(EPOLL_CLOEXEC)), wakeUp(eventfd(0, EFD_CLOEXEC))
{
	epoll_event wanted = {.events = EPOLLIN, .data = {.fd = wakeUp.Number()}};
	if (!events.IsOpen() || !wakeUp.IsOpen() || epoll_ctl(events.Number(), EPOLL_CTL_ADD, wakeUp.Number(), &wanted) != 0)
		ThrowSystemError("epoll");
	// Started last, so that a failure above throws before there is a thread that would need
	// joining.
	listener = std::thread([this] { Listen(); });
}

Connections::~Connections()
{
	EndWaiting();
	listener.join();
}

void Connections::AwaitRequest(std::shared_ptr<Connection> connection, std::chrono::seconds patience)
{
	const int number = connection->number;
	connection->due = WallClock::now() + patience;
	// Held over both steps: the socket may become ready at once, and Listen must then find it in
	// silent. If waiting has ended or epoll refuses, this hold on the connection ends on return.
	const std::lock_guard lock(waitingMutex);
	epoll_event wanted = {.events = EPOLLIN | EPOLLRDHUP, .data = {.fd = number}};
	if (!hasEndedWaiting && epoll_ctl(events.Number(), EPOLL_CTL_ADD, number, &wanted) == 0)
		silent[number] = std::move(connection);
}

void Connections::EndWaiting()
{
	// Outlives the lock, because closing a connection can take seconds.
	std::map<int, std::shared_ptr<Connection>> dropped;
	{
		const std::lock_guard lock(waitingMutex);
		hasEndedWaiting = true;
		dropped.swap(silent);
	}
	eventfd_write(wakeUp.Number(), 1);
}

void Connections::Listen()
{
	for (;;) {
		epoll_event ready[64];
		const int count = epoll_wait(events.Number(), ready, std::size(ready), -1);
		const std::lock_guard lock(waitingMutex);
		if (hasEndedWaiting)
			return;
		// A failed wait gives a count of -1, and the loop does not run.
		for (int index = 0; index < count; ++index) {
			const auto found = silent.find(ready[index].data.fd);
			if (found == silent.end())
				continue;
			// Otherwise epoll would go on reporting the unread bytes, and adding the socket again
			// for its next wait would fail.
			epoll_ctl(events.Number(), EPOLL_CTL_DEL, found->first, nullptr);
			std::shared_ptr<Connection> connection = std::move(found->second);
			silent.erase(found);
			// Runs with waitingMutex held, so it should only hand the connection on; AwaitRequest
			// and EndWaiting wait meanwhile.
			onRequest(std::move(connection));
		}
	}
}

bool Connections::AreMany()
{
	const std::lock_guard lock(mutex);
	// With most at 100, 51 are many and 50 are not.
	return open.size() > most / 2;
}

void Connections::CutOverdue()
{
	const std::lock_guard lock(mutex);
	const auto now = WallClock::now();
	for (const Connection* connection : open) {
		// The number is still this connection's, as the destructor takes it out of open under the
		// same mutex before closing it.
		if (now > std::min(end, connection->due.load()))
			shutdown(connection->number, SHUT_RDWR);
	}
}

void Connections::EndWithin(std::chrono::seconds time)
{
	const std::lock_guard lock(mutex);
	end = WallClock::now() + time;
}

Connection::Connection(Connections& connections, int socket, std::shared_ptr<SSL_CTX> context)
	: connections(connections), number(socket), context(std::move(context))
{
	for (const int direction : {SO_RCVTIMEO, SO_SNDTIMEO})
		setsockopt(number, SOL_SOCKET, direction, &kLongestCall, sizeof kLongestCall);
	Renew();
	const std::lock_guard lock(connections.mutex);
	connections.open.insert(this);
}

Connection::~Connection()
{
	// A TLS goodbye is only possible after a finished handshake. SSL_free leaves the socket open,
	// which the steps below rely on.
	if (tls && SSL_is_init_finished(tls))
		SSL_shutdown(tls);
	SSL_free(tls);
	if (bytesAllowed == 0 || IsReady(number, POLLIN, 0))
		PassOverTheRest();

	// Before the number can be another's.
	{
		const std::lock_guard lock(connections.mutex);
		connections.open.erase(this);
	}
	shutdown(number, SHUT_RDWR);
	close(number);
}

// A socket closed with bytes unread takes back the reply that is still on its way.
void Connection::PassOverTheRest()
{
	shutdown(number, SHUT_WR);
	const auto end = Connections::WallClock::now() + kFarewell;
	char passedOver[64 * 1024];
	// Ends after about two seconds in all, after half a second of silence, or when the peer
	// closes.
	while (Connections::WallClock::now() < end && IsReady(number, POLLIN, 500) &&
		recv(number, passedOver, sizeof passedOver, MSG_DONTWAIT) > 0) {
	}
}

bool Connection::BeginRequest()
{
	bytesAllowed = kLargestHeader;
	Renew();
	if (context && !tls) {
		tls = SSL_new(context.get());
		if (!tls || SSL_set_fd(tls, number) != 1 || SSL_accept(tls) != 1)
			return false;
	}
	char next;
	// Waits for the first byte without taking it; a close or five seconds without one gives false.
	return HasBuffered() || recv(number, &next, 1, MSG_PEEK) > 0;
}

bool Connection::HasMore() const
{
	return HasBuffered() || IsReady(number, POLLIN, kGraceMilliseconds);
}

bool Connection::HasBuffered() const
{
	// Bytes that OpenSSL has already decrypted no longer show in poll.
	return blockRead < block.size() || (tls && SSL_pending(tls) > 0);
}

void Connection::ExpectBody(size_t largest)
{
	bytesAllowed = largest + kLargestHeader;
}

bool Connection::is_readable() const
{
	return blockRead < block.size() || IsReady(number, POLLIN, 0);
}

bool Connection::wait_readable() const
{
	return HasBuffered() || IsReady(number, POLLIN, kWriteMilliseconds);
}

// A peer that has gone would not be noticed before the second write.
bool Connection::is_writable() const
{
	char next;
	// Zero from a peek means that the peer has closed its side; having nothing to read gives -1
	// and counts as writable.
	return IsReady(number, POLLOUT, kWriteMilliseconds) && recv(number, &next, 1, MSG_PEEK | MSG_DONTWAIT) != 0;
}

ssize_t Connection::read(char* target, size_t size)
{
	if (blockRead == block.size() && !Fill())
		return -1;
	const size_t count = block.copy(target, size, blockRead);
	blockRead += count;
	return static_cast<ssize_t>(count);
}

bool Connection::Fill()
{
	// Never asks for more than the request may still send: with 1000 bytes left, for 1000 and not
	// 4096. With none left the socket is not touched and the read fails.
	block.resize(std::min(kBlockSize, bytesAllowed));
	blockRead = 0;
	const int wanted = static_cast<int>(block.size());
	const ssize_t count = wanted == 0 ? 0 : tls ? SSL_read(tls, block.data(), wanted) : recv(number, block.data(), wanted, 0);
	block.resize(std::max<ssize_t>(count, 0));
	bytesAllowed -= block.size();
	return count > 0;
}

ssize_t Connection::write(const char* data, size_t size)
{
	if (!is_writable())
		return -1;
	const int wanted = static_cast<int>(std::min<size_t>(size, INT_MAX));
	const ssize_t count = tls ? SSL_write(tls, data, wanted) : send(number, data, wanted, MSG_NOSIGNAL);

	// Not for a part, or whoever takes a reply byte by byte would have for ever.
	if (count == static_cast<ssize_t>(size))
		Renew();
	return count;
}

void Connection::get_remote_ip_and_port(std::string& address, int& port) const
{
	Describe(getpeername, number, address, port);
}

void Connection::get_local_ip_and_port(std::string& address, int& port) const
{
	Describe(getsockname, number, address, port);
}

void GuardedServer::Accept()
{
	// A failed accept, such as for lack of descriptors, is tried again after a short pause, as
	// long as the socket is still valid.
	while (this->svr_sock_ != INVALID_SOCKET) {
		const int socket = accept4(this->svr_sock_, nullptr, nullptr, SOCK_CLOEXEC);
		if (socket >= 0)
			threads.Add([this, socket] { Welcome(socket); });
		else
			std::this_thread::sleep_for(kBeforeAcceptingAgain);
	}
	// First, so that no parked connection can bring new work while the threads finish.
	connections.EndWaiting();
	threads.WaitUntilIdle();
}

void GuardedServer::EndAccepting()
{
	// Marked invalid before the shutdown, so that Accept leaves its loop when the failing accept4
	// wakes it.
	const int listening = this->svr_sock_.exchange(INVALID_SOCKET);
	shutdown(listening, SHUT_RDWR);
	close(listening);
}

} // namespace Local
