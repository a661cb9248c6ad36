/*
 * Runs one server connection from a loop that wakes once a frame. ConnectToServer opens the
 * socket, queues the join request and starts the loop, which hands received messages to
 * HandleMessage and then sends from the queue. Commands are never written directly: they wait in
 * pendingMessages, where pongs overtake them. Stop cancels the token shared by the connection
 * attempt and the loop.
 */
#include "simbridge/client/remote_client_bridge.h"

#include "common/basics/task_extensions.h"
#include "engine/core/listening_time.h"
#include "engine/net/sockets.h"

Task<> RemoteClientBridge::ConnectToServer(std::string hostname, std::string matchId, int port, GameInfo gameInfo)
{
	const CancellationToken token = cts.Token();
	auto socket = co_await TcpConnection::Connect(std::move(hostname), static_cast<uint16_t>(port), token);
	// Stop may have come during the connecting, when there was no connection to close; going on
	// would open one after it.
	token.ThrowIfCancellationRequested();
	connection.emplace(std::move(socket), "RemoteClientBridge");

	const auto [major, minor, buildNumber] = services->version;
	Send(JoinMatchMessage{major, minor, buildNumber, services->displayName, myPlayerInfo.vessaId, matchId, gameInfo});
	// Started after the connection is set, because the loop uses it unchecked.
	TaskExtensions::RunAsync(RunWhileInUse(std::static_pointer_cast<RemoteClientBridge>(shared_from_this()), token));
}

// Holds the bridge only within a frame: a listener may let go of it, and a forgotten one must not keep its seat.
Task<> RemoteClientBridge::RunWhileInUse(std::weak_ptr<RemoteClientBridge> weakBridge, CancellationToken token)
{
	for (; !weakBridge.expired() && !token.IsCancellationRequested(); co_await NextFrame()) {
		// This strong reference ends with the loop body, before the wait for the next frame.
		const auto bridge = weakBridge.lock();
		// Reading comes first, so the pong for a ping can leave in the same frame.
		bridge->connection->Receive([&](const IServerMessage& message) { bridge->HandleMessage(message); });
		bridge->SendNextMessage();
	}
}

void RemoteClientBridge::SendPlayerInfo(SimBridge::PlayerInfo playerInfo)
{
	isSendingPlayerInfo = true;
	Send(PlayerInfoMessage{std::move(playerInfo)});
}

void RemoteClientBridge::EnqueueServerMessage(IServerMessage message, bool isHighPriority)
{
	// Numbered on queueing, not on sending, so an urgent message can leave out of numbering order.
	pendingMessages.Enqueue(counter.Number(std::move(message)), isHighPriority);
}

void RemoteClientBridge::SendNextMessage()
{
	// While earlier bytes are unsent, messages stay in the queue, where an urgent one can still
	// overtake them.
	if (!connection->IsConnected() || connection->Backlog() > 0)
		return;
	const std::optional<NetworkMessage> next = pendingMessages.TryDequeue();
	if (!next)
		return;
	connection->Write(*next);
	connection->Flush();
	if (std::holds_alternative<PlayerInfoMessage>(next->message))
		isSendingPlayerInfo = false;
}

void RemoteClientBridge::HandleMessage(const IServerMessage& message)
{
	if (const auto* ping = std::get_if<PingMessage>(&message)) {
		lastUpdatedPing = Clock::ListeningTimeSpan();
		return EnqueueServerMessage(PongMessage{ping->id}, true);
	}
	// Set before the events are raised, so a listener that asks LossOfServer already gets
	// BrokenOff.
	wasBrokenOff |= std::holds_alternative<PlayerDisconnectedMessage>(message);
	// Returns early because the base class throws for these kinds.
	if (RaiseIfLastWords(message))
		return Stop();

	if (const auto* notice = std::get_if<ConnectionEstablishedMessage>(&message); notice && notice->bothPlayersConnected)
		OnBothPlayersJoined();
	ClientBridge::HandleMessage(message);
}

bool RemoteClientBridge::RaiseIfLastWords(const IServerMessage& message)
{
	if (const auto* timeout = std::get_if<TimeoutMessage>(&message))
		OnTimeout(*timeout);
	else if (const auto* mismatch = std::get_if<VersionMismatchMessage>(&message))
		OnVersionMismatch(*mismatch);
	else if (std::holds_alternative<ServerFullMessage>(message))
		OnQueueFull();
	else if (std::holds_alternative<PlayerDisconnectedMessage>(message))
		OnDisconnect();
	else
		return false;
	return true;
}

void RemoteClientBridge::Stop()
{
	cts.Cancel();
	if (connection)
		connection->Close();
}

bool RemoteClientBridge::HasTimedOut() const
{
	return lastUpdatedPing && Clock::ListeningTimeSpan() - *lastUpdatedPing > pingTimeout;
}

ServerLoss RemoteClientBridge::LossOfServer() const
{
	// Asked before IsCut, because Stop closes the connection after a disconnect and would make it
	// look like a mere cut.
	if (wasBrokenOff)
		return ServerLoss::BrokenOff;
	if (IsCut())
		return ServerLoss::Cut;
	return HasTimedOut() ? ServerLoss::Silence : ServerLoss::None;
}
