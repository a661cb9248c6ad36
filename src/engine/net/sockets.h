#pragma once

// Sockets that never block; their owners poll them once a frame. Names are looked up on a worker.

#include "engine/core/binary.h"
#include "engine/core/task.h"
#include "engine/system/descriptor.h"

struct SocketError : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// One end of a TCP stream. What is sent leaves at once, without waiting to fill a packet. A connection that breaks
// throws nothing: it stops being connected.
class TcpConnection {
public:
	// Tries every address of the host in turn. Fails with SocketError, or with TaskCancelled. A host that is lost without a word
	// breaks the connection within a minute.
	static Task<std::shared_ptr<TcpConnection>> Connect(std::string host, uint16_t port, CancellationToken token = {});

	explicit TcpConnection(Descriptor connected);
	~TcpConnection() { Close(); }

	// False after Close, and once Receive has come to the end of what the peer sent.
	bool IsConnected() const { return socket.IsOpen(); }

	// What the system cannot take now is kept, and goes out with later calls of Send, Flush or Receive.
	void Send(std::span<const uint8_t> bytes);
	void Flush();
	size_t UnsentCount() const { return unsent.size(); }

	// Appends what has arrived, up to the limit, and says how much that was.
	size_t Receive(Bytes& buffer, size_t limit = 1 << 16);

	// What is still unsent is given a few more seconds of frames to leave.
	void Close();

	// Why the connection broke; empty when it did not, or was closed in order.
	std::string error;

private:
	void RepeatSoon();

	Descriptor socket;
	Bytes unsent;
	TimeSpan nextLookAtRepeats = {};
	std::optional<TimeSpan> repeatingSince;
};

// Takes TCP connections on one local address.
class TcpListener {
public:
	// The address is numeric; port 0 takes any free one. Throws SocketError.
	explicit TcpListener(uint16_t port = 0, const std::string& address = "127.0.0.1");

	uint16_t Port() const;

	// Null when nobody is waiting, and while the process has as many files open as it may, which is logged now and then.
	std::shared_ptr<TcpConnection> Accept();

private:
	Descriptor socket;
	TimeSpan nextComplaint = {};
};

// Exchanges datagrams with one peer. Every failure throws SocketError.
class UdpSocket {
public:
	// The peer is the host's first address.
	static Task<std::shared_ptr<UdpSocket>> Connect(std::string host, uint16_t port);

	// Waits on a local address, as a TcpListener does. The first to send becomes the peer.
	static std::shared_ptr<UdpSocket> Listen(uint16_t port = 0, const std::string& address = "127.0.0.1");

	explicit UdpSocket(Descriptor socket) : socket(std::move(socket)) {}

	uint16_t Port() const;

	// How many bytes left: all, or none when the system has no room just now.
	size_t Send(std::span<const uint8_t> datagram);

	// Nothing when no datagram has arrived.
	std::optional<Bytes> Receive();

private:
	Descriptor socket;
};
