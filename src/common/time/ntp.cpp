/*
 * Asks a time server for the current time over UDP. RefreshNetworkTimeAsync connects, sends one
 * request, polls for the reply and converts its transmit time. Failures found along the way, a
 * connection timeout included, are thrown as SocketError.
 */
#include "common/time/ntp.h"

#include "common/basics/task_extensions.h"
#include "engine/core/global_state.h"
#include "engine/net/sockets.h"

#include <arpa/inet.h>

namespace NTP {
namespace {

constexpr DateTime NTPEpoch = DateTime::FromDate(std::chrono::year(1900) / 1 / 1);
constexpr size_t kPacketSize = 48;
constexpr size_t kTransmitTimeOffset = 40;

// No leap warning, version 3, from a client.
constexpr uint8_t kRequestHeader = 0x1B;

const GlobalState reset([] { DefaultServer() = {}; });

// The server is taken by value, as a reference could dangle while the coroutine is suspended.
Task<std::shared_ptr<UdpSocket>> ConnectWithTimeoutAsync(Server server, std::optional<TimeSpan> timeout)
{
	try {
		co_return co_await TaskExtensions::WithTimeout(UdpSocket::Connect(server.host, server.port), timeout);
	} catch (const TimeoutException&) {
		throw SocketError("Socket connect operation timed out");
	}
}

Task<Bytes> ReceiveAsync(std::shared_ptr<UdpSocket> client, std::chrono::seconds waitForFirstDelaySeconds = 3s)
{
	// UDP may lose the reply, so the wait has an end. The socket is looked at once a frame, and
	// empty packets are passed over.
	for (const TimeSpan end = Clock::RealTimeSpan() + waitForFirstDelaySeconds; Clock::RealTimeSpan() < end;) {
		co_await NextFrame();
		if (auto reply = client->Receive(); reply && !reply->empty())
			co_return *reply;
	}
	throw SocketError("No received bytes?");
}

DateTime TransmitTimeOf(const Bytes& reply)
{
	// The time fills bytes 40 to 47, so a shorter reply cannot be read.
	if (reply.size() < kPacketSize)
		throw SocketError("The time server's reply is too short");

	BinaryReader reader(reply);
	reader.ReadBytes(kTransmitTimeOffset);
	const int64_t seconds = ntohl(reader.Read<uint32_t>());
	const int64_t fraction = ntohl(reader.Read<uint32_t>());
	if (seconds == 0)
		throw SocketError("The time server's reply holds no time");
	// The fraction counts 2^-32 seconds: 0x80000000 * 1000 >> 32 is 500 ms. 64 bits hold the
	// product.
	return NTPEpoch + std::chrono::milliseconds(seconds * 1000 + (fraction * 1000 >> 32));
}

} // namespace

Server& DefaultServer()
{
	// Created on first use, so it is ready for other static initialisers.
	static Server server;
	return server;
}

Task<DateTime> RefreshNetworkTimeAsync(Server ntpServer, std::optional<TimeSpan> timeout)
{
	const auto socket = co_await ConnectWithTimeoutAsync(ntpServer, timeout);
	Bytes request(kPacketSize);
	request[0] = kRequestHeader;
	if (socket->Send(request) < 1)
		throw SocketError("No sent bytes?");
	co_return TransmitTimeOf(co_await ReceiveAsync(socket));
}

} // namespace NTP
