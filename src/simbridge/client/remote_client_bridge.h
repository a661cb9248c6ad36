#pragma once

#include "simbridge/client/client_bridge.h"
#include "simbridge/client/message_connection.h"
#include "simbridge/client/priority_queue.h"

// The client's end of a match on a server. In every frame it reads once and sends at most one message. It
// serves one connection and never reconnects; that closes when the bridge is stopped or destroyed.
class RemoteClientBridge final : public ClientBridge {
public:
	using ClientBridge::ClientBridge;

	// Connects, and asks for the seat of myPlayerInfo's account. Fails with SocketError, or after Stop with TaskCancelled.
	Task<> ConnectToServer(std::string hostname, std::string matchId, int port, GameInfo gameInfo);

	void SendPlayerInfo(SimBridge::PlayerInfo playerInfo);
	void EnqueueServerMessage(IServerMessage message, bool isHighPriority);

	// True until the set-up has left, or was dropped because it can never be sent.
	bool IsSendingPlayerInfo() const { return isSendingPlayerInfo; }

	void Stop() override;

	// Only once the server has given a sign of life, which it does not while a seat is still empty.
	bool HasTimedOut() const override;
	ServerLoss LossOfServer() const override;

	// Whether a connection that was made has ended, from either side. A server that only falls silent does not show here.
	bool IsCut() const { return connection && !connection->IsConnected(); }

	void HandleMessage(const IServerMessage& message) override;

	// The bridge stops itself after each of these four.
	Event<const VersionMismatchMessage&> OnVersionMismatch;
	Event<const TimeoutMessage&> OnTimeout;
	Event<> OnQueueFull;
	Event<> OnDisconnect;

	Event<> OnBothPlayersJoined;

private:
	static Task<> RunWhileInUse(std::weak_ptr<RemoteClientBridge> weakBridge, CancellationToken token);

	void Send(IServerMessage command) override { EnqueueServerMessage(std::move(command), false); }
	void SendNextMessage();
	bool RaiseIfLastWords(const IServerMessage& message);

	std::optional<MessageConnection> connection;
	CancellationSource cts;
	MessageCounter counter;
	PriorityQueue<NetworkMessage> pendingMessages;
	bool isSendingPlayerInfo = false;
	bool wasBrokenOff = false;
};
