#pragma once

#include "simbridge/client/message_connection.h"
#include "simbridge/server/server_bridge.h"

// The host's end of a seat whose client is at the other end of a TCP connection. A client that stops answering,
// stops reading or keeps sending what no client sends is let go; it costs the host neither time nor memory.
class RemoteServerBridge final : public ServerBridge {
public:
	static constexpr int kDamageTolerated = 8;

	// Several whole matches' worth.
	static constexpr size_t kMostBacklog = 1 << 20;

	// A client sends at most one command in a frame of its own. Once commands count, about ten are read in one of
	// the host's, so a flood neither takes the time of other matches nor drowns the opponent in records.
	static constexpr size_t kBytesReadPerFrame = 1024;
	static constexpr size_t kBytesReadPerFrameOfPlay = 128;

	explicit RemoteServerBridge(std::shared_ptr<TcpConnection> socket);

	// Waits for the frame's Flush, so that a burst of records leaves as one packet.
	void Send(IServerMessage message) override;
	void Stop(Parting parting) override;
	Task<LatencyPackage> GetLatency(bool canIgnoreTimeout) override;
	bool HasTimedOut() const override { return !connection.IsConnected(); }
	bool CanSendData() const override { return connection.IsConnected(); }

	// Once in a frame. Hands over all but the answers to probes, and says how many bytes it read.
	size_t Receive(const MessageReceiver::Handler& handle);
	void Flush();

	// Tells the client why, and closes the connection.
	void Dismiss(IServerMessage lastWords);

	// Whether the client has sent what cannot be read, or not there.
	bool HasMetDamage() const { return connection.receiver.HasMetDamage(); }
	bool IsAwaitingPong() const { return probe && !probe->received; }

private:
	void TakePong(int id);

	MessageConnection connection;
	MessageCounter counter;
	std::optional<LatencyPackage> probe;
	int lastProbeId = 0;
};
