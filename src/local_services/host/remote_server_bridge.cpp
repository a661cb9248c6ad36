/*
 * Carries a session's messages to one remote client and the client's back, and measures its delay.
 * Outgoing messages are numbered and wait for Flush; incoming ones are sorted in Receive, which
 * keeps pongs for the probe and passes on the rest. GetLatency and Receive work together across
 * frames through the one probe, so Receive has to go on being called while a measurement waits.
 */
#include "local_services/host/remote_server_bridge.h"

#include "simbridge/protocol/server_logging.h"

#include <utility>

RemoteServerBridge::RemoteServerBridge(std::shared_ptr<TcpConnection> socket)
	: connection(std::move(socket), "RemoteServerBridge")
{
	connection.receiver.damageTolerated = kDamageTolerated;
}

void RemoteServerBridge::Send(IServerMessage message)
{
	connection.Write(counter.Number(std::move(message)));
}

void RemoteServerBridge::Flush()
{
	connection.Flush();
	if (connection.Backlog() <= kMostBacklog)
		return;
	ServerLogging::LogError("Dropping a client that does not read what it is sent");
	Dismiss(TimeoutMessage{});
}

size_t RemoteServerBridge::Receive(const MessageReceiver::Handler& handle)
{
	// The handler may dismiss the client in the middle of a read; what follows is then dropped,
	// pongs apart.
	const auto sort = [&](const IServerMessage& message) {
		if (const auto* pong = std::get_if<PongMessage>(&message))
			TakePong(pong->id);
		else if (connection.IsConnected())
			handle(message);
	};
	const size_t received = connection.Receive(sort, player ? kBytesReadPerFrameOfPlay : kBytesReadPerFrame);

	// Also a command or a late answer comes from somebody who is there.
	if (received > 0)
		silentProbes = 0;
	if (connection.receiver.HasGivenUp())
		Dismiss(PlayerDisconnectedMessage{});
	return received;
}

Task<LatencyPackage> RemoteServerBridge::GetLatency(bool canIgnoreTimeout)
{
	probe = LatencyPackage{.id = ++lastProbeId, .sentAtSeconds = Clock::RealTime()};
	if (!canIgnoreTimeout)
		++silentProbes;
	Send(PingMessage{probe->id});
	// Ends on the pong, on the time-out or when the connection closes; in the last two cases the
	// package goes back without being marked as received.
	while (!probe->received && !probe->HasTimedOut() && connection.IsConnected())
		co_await NextFrame();
	co_return *std::exchange(probe, std::nullopt);
}

void RemoteServerBridge::TakePong(int id)
{
	// A late pong carries an older id, as the ids count up, and must not end the present probe.
	if (!IsAwaitingPong() || probe->id != id)
		return;
	probe->received = true;
	probe->latencySeconds = static_cast<float>(Clock::RealTime() - probe->sentAtSeconds);
}

void RemoteServerBridge::Stop(Parting parting)
{
	if (parting == Parting::TimedOut)
		Send(TimeoutMessage{});
	else if (parting == Parting::MatchLost)
		Send(PlayerDisconnectedMessage{});
	connection.Close();
}

void RemoteServerBridge::Dismiss(IServerMessage lastWords)
{
	Send(std::move(lastWords));
	connection.Close();
}
