#include "engine/net/sockets.h"

#include "engine/core/log.h"
#include "engine/system/workers.h"

#include <fmt/core.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

#include <algorithm>

namespace {

constexpr TimeSpan kLingerTime = 5s;
constexpr TimeSpan kPauseBetweenComplaints = 1min;

// While something is sent again. A program that stands still for longer than the second of these meanwhile loses the connection.
constexpr TimeSpan kPauseBetweenLooks = 500ms;
constexpr TimeSpan kLongestPauseOfRepeats = 4s;
constexpr TimeSpan kLongestRepeating = 2min;

constexpr int kOpenFlags = SOCK_NONBLOCK | SOCK_CLOEXEC;

struct Address {
	sockaddr* Raw() { return reinterpret_cast<sockaddr*>(&storage); }

	sockaddr_storage storage = {};
	socklen_t length = sizeof storage;
};

[[noreturn]] void Fail(std::string_view action, std::string_view host, uint16_t port, int code)
{
	throw SocketError(fmt::format("Cannot {} {}:{}: {}", action, host, port, std::strerror(code)));
}

bool WouldBlock()
{
	return errno == EAGAIN || errno == EINTR;
}

void SetOption(const Descriptor& socket, int level, int option, int value)
{
	setsockopt(socket.Number(), level, option, &value, sizeof value);
}

void SwitchOn(const Descriptor& socket, int level, int option)
{
	SetOption(socket, level, option, 1);
}

// Lets the system ask a silent host whether it is still there, and break the connection after 45 seconds without an answer. The
// host's own end does not ask: a player's machine may sleep for longer.
void WatchForSilence(const Descriptor& socket)
{
	SwitchOn(socket, SOL_SOCKET, SO_KEEPALIVE);
	SetOption(socket, IPPROTO_TCP, TCP_KEEPIDLE, 15);
	SetOption(socket, IPPROTO_TCP, TCP_KEEPINTVL, 10);
	SetOption(socket, IPPROTO_TCP, TCP_KEEPCNT, 3);
}

// Whether the system is sending again what the other end has not confirmed.
bool IsRepeating(const Descriptor& socket)
{
	tcp_info state = {};
	socklen_t size = sizeof state;
	return getsockopt(socket.Number(), IPPROTO_TCP, TCP_INFO, &state, &size) == 0 && state.tcpi_retransmits > 0;
}

// Blocks, unless the flags say that the host is numeric. The list is never empty.
std::vector<Address> LookUp(const std::string& host, uint16_t port, int flags)
{
	const addrinfo hints = {.ai_flags = flags, .ai_socktype = SOCK_STREAM};
	addrinfo* found = nullptr;
	if (const int code = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found))
		throw SocketError(fmt::format("Cannot find the host '{}': {}", host, gai_strerror(code)));

	std::vector<Address> addresses;
	for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
		addresses.push_back({.length = entry->ai_addrlen});
		std::memcpy(&addresses.back().storage, entry->ai_addr, entry->ai_addrlen);
	}
	freeaddrinfo(found);
	return addresses;
}

// A numeric address needs no worker, so a local connection does not depend on how threads are scheduled.
Task<std::vector<Address>> Resolve(const std::string& host, uint16_t port)
{
	try {
		return TaskFromResult(LookUp(host, port, AI_NUMERICHOST));
	} catch (const SocketError&) {
		return Workers().Run([host, port] { return LookUp(host, port, 0); });
	}
}

Descriptor Bind(const std::string& host, uint16_t port, int type)
{
	Address address = LookUp(host, port, AI_NUMERICHOST).front();
	Descriptor bound(socket(address.storage.ss_family, type | kOpenFlags, 0));
	if (type == SOCK_STREAM)
		SwitchOn(bound, SOL_SOCKET, SO_REUSEADDR);
	if (bind(bound.Number(), address.Raw(), address.length) != 0)
		Fail("listen on", host, port, errno);
	return bound;
}

uint16_t LocalPort(const Descriptor& socket)
{
	Address address;
	getsockname(socket.Number(), address.Raw(), &address.length);

	// The port lies at the same place in both families of addresses.
	sockaddr_in start;
	std::memcpy(&start, &address.storage, sizeof start);
	return ntohs(start.sin_port);
}

// Zero once connected, EINPROGRESS until then, or the reason why not.
int ConnectOutcome(const Descriptor& socket)
{
	pollfd writable = {socket.Number(), POLLOUT};
	if (poll(&writable, 1, 0) < 1)
		return EINPROGRESS;

	int code = 0;
	socklen_t size = sizeof code;
	getsockopt(socket.Number(), SOL_SOCKET, SO_ERROR, &code, &size);
	return code;
}

// Removes from the bytes what the system takes. False when the connection is broken.
bool SendSome(const Descriptor& socket, Bytes& bytes)
{
	const ssize_t count = send(socket.Number(), bytes.data(), bytes.size(), MSG_NOSIGNAL);
	if (count < 0)
		return WouldBlock();
	bytes.erase(bytes.begin(), bytes.begin() + count);
	return true;
}

// Closing with unread input resets the connection, and the peer may then lose our last words.
void DiscardInput(const Descriptor& socket)
{
	recv(socket.Number(), nullptr, 1 << 24, MSG_TRUNC);
}

Task<> FinishSending(Descriptor socket, Bytes unsent)
{
	const TimeSpan end = Clock::RealTimeSpan() + kLingerTime;
	while (SendSome(socket, unsent) && !unsent.empty() && Clock::RealTimeSpan() < end)
		co_await NextFrame();
	DiscardInput(socket);
}

} // namespace

Task<std::shared_ptr<TcpConnection>> TcpConnection::Connect(std::string host, uint16_t port, CancellationToken token)
{
	const auto lookUp = Resolve(host, port);
	lookUp.IgnoreFailure();
	while (!lookUp.IsDone() && !token.IsCancellationRequested())
		co_await NextFrame();
	token.ThrowIfCancellationRequested();

	int outcome = 0;
	for (Address& address : lookUp.Result()) {
		Descriptor attempt(::socket(address.storage.ss_family, SOCK_STREAM | kOpenFlags, 0));
		outcome = attempt.IsOpen() && connect(attempt.Number(), address.Raw(), address.length) == 0 ? 0 : errno;
		while (outcome == EINPROGRESS) {
			co_await NextFrame();
			token.ThrowIfCancellationRequested();
			outcome = ConnectOutcome(attempt);
		}
		if (outcome == 0) {
			WatchForSilence(attempt);
			co_return std::make_shared<TcpConnection>(std::move(attempt));
		}
	}
	Fail("connect to", host, port, outcome);
}

TcpConnection::TcpConnection(Descriptor connected) : socket(std::move(connected))
{
	SwitchOn(socket, IPPROTO_TCP, TCP_NODELAY);
}

void TcpConnection::Send(std::span<const uint8_t> bytes)
{
	if (IsConnected())
		unsent.insert(unsent.end(), bytes.begin(), bytes.end());
	Flush();
}

void TcpConnection::Flush()
{
	if (unsent.empty() || SendSome(socket, unsent))
		return;

	// The socket stays open, because what the peer sent before it went can still be read.
	error = std::strerror(errno);
	unsent.clear();
}

// The system repeats what was lost later and later, so a line that was gone for nine seconds could stay silent for eighteen. But
// it never waits past the moment at which it would give up. That is kept near, and moved on before it comes.
void TcpConnection::RepeatSoon()
{
	const TimeSpan now = Clock::RealTimeSpan();
	if (!IsConnected() || now < nextLookAtRepeats)
		return;
	nextLookAtRepeats = now + kPauseBetweenLooks;
	if (!IsRepeating(socket)) {
		if (std::exchange(repeatingSince, std::nullopt))
			SetOption(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, 0);
		return;
	}
	repeatingSince = repeatingSince.value_or(now);
	const TimeSpan end = std::min(now - *repeatingSince + kLongestPauseOfRepeats, kLongestRepeating);
	SetOption(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, static_cast<int>(ToSeconds(end) * 1000));
}

size_t TcpConnection::Receive(Bytes& buffer, size_t limit)
{
	RepeatSoon();
	Flush();
	size_t received = 0;
	uint8_t block[1 << 14];
	while (IsConnected() && received < limit) {
		const ssize_t count = recv(socket.Number(), block, std::min(sizeof block, limit - received), 0);
		if (count > 0) {
			buffer.insert(buffer.end(), block, block + count);
			received += count;
		} else if (received > 0 || (count < 0 && WouldBlock())) {
			// The end is told by a call of its own, so that the caller deals with the last bytes first.
			break;
		} else {
			error = count < 0 ? std::strerror(errno) : error;
			Close();
		}
	}
	return received;
}

void TcpConnection::Close()
{
	if (!IsConnected())
		return;
	if (!unsent.empty())
		FinishSending(std::move(socket), std::exchange(unsent, {}));
	else
		DiscardInput(socket);
	socket.Close();
}

TcpListener::TcpListener(uint16_t port, const std::string& address) : socket(Bind(address, port, SOCK_STREAM))
{
	if (listen(socket.Number(), SOMAXCONN) != 0)
		Fail("listen on", address, port, errno);
}

uint16_t TcpListener::Port() const
{
	return LocalPort(socket);
}

std::shared_ptr<TcpConnection> TcpListener::Accept()
{
	Descriptor accepted(accept4(socket.Number(), nullptr, nullptr, kOpenFlags));
	if (accepted.IsOpen())
		return std::make_shared<TcpConnection>(std::move(accepted));

	// The system says so whether somebody is waiting or not.
	if (const int code = errno; (code == EMFILE || code == ENFILE) && Clock::RealTimeSpan() >= nextComplaint) {
		nextComplaint = Clock::RealTimeSpan() + kPauseBetweenComplaints;
		EngineLog::Error(fmt::format("No more connections can be taken: {}", std::strerror(code)));
	}
	return nullptr;
}

Task<std::shared_ptr<UdpSocket>> UdpSocket::Connect(std::string host, uint16_t port)
{
	Address address = (co_await Resolve(host, port)).front();
	Descriptor opened(::socket(address.storage.ss_family, SOCK_DGRAM | kOpenFlags, 0));
	if (!opened.IsOpen() || connect(opened.Number(), address.Raw(), address.length) != 0)
		Fail("reach", host, port, errno);
	co_return std::make_shared<UdpSocket>(std::move(opened));
}

std::shared_ptr<UdpSocket> UdpSocket::Listen(uint16_t port, const std::string& address)
{
	return std::make_shared<UdpSocket>(Bind(address, port, SOCK_DGRAM));
}

uint16_t UdpSocket::Port() const
{
	return LocalPort(socket);
}

size_t UdpSocket::Send(std::span<const uint8_t> datagram)
{
	const ssize_t count = send(socket.Number(), datagram.data(), datagram.size(), 0);
	if (count < 0 && !WouldBlock())
		throw SocketError(fmt::format("Cannot send a datagram: {}", std::strerror(errno)));
	return count < 0 ? 0 : count;
}

std::optional<Bytes> UdpSocket::Receive()
{
	uint8_t block[1 << 16];
	Address sender;
	const ssize_t count = recvfrom(socket.Number(), block, sizeof block, 0, sender.Raw(), &sender.length);
	if (count < 0 && WouldBlock())
		return std::nullopt;
	if (count < 0 || connect(socket.Number(), sender.Raw(), sender.length) != 0)
		throw SocketError(fmt::format("Cannot receive a datagram: {}", std::strerror(errno)));
	return Bytes(block, block + count);
}
