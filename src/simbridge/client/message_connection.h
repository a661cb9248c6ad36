#pragma once

#include "simbridge/protocol/message_receiver.h"
#include "simbridge/protocol/pooled_buffers.h"

class TcpConnection;

// Messages over one TCP connection, at either end. Its buffers are pooled, so a message allocates none.
class MessageConnection {
public:
	static constexpr size_t kDefaultBufferSize = kMaxFrameSize;

	// The name stands in the log beside its errors.
	MessageConnection(std::shared_ptr<TcpConnection> tcpClient, const std::string& name);

	// Frames the message for the next Flush. One that can never be sent is reported and dropped.
	void Write(const NetworkMessage& message);
	void Flush();

	// Reads once, at most so many bytes, and hands over every message that they complete. Says how much it read.
	size_t Receive(const MessageReceiver::Handler& handle, size_t limit = kDefaultBufferSize);

	// What was written still leaves.
	void Close();
	bool IsConnected() const;

	// The bytes that the system has not taken yet.
	size_t Backlog() const;

	MessageReceiver receiver;

private:
	std::shared_ptr<TcpConnection> tcpClient;
	std::string name;

	// Held from the first Write to the Flush.
	std::optional<PooledBinaryWriter> outgoing;
};
