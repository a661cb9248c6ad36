#pragma once

#include "engine/net/sockets.h"
#include "simbridge/protocol/frames.h"
#include "support/support.h"

// The far end of a connection, worked by hand: it sends exactly what a test says, and answers nothing.
class WirePeer {
public:
	explicit WirePeer(std::shared_ptr<TcpConnection> socket) : socket(std::move(socket)) {}
	explicit WirePeer(uint16_t port) : WirePeer(Finish(TcpConnection::Connect("127.0.0.1", port))) {}

	// The frames of these messages, numbered as if they were sent now.
	Bytes Framed(std::initializer_list<IServerMessage> messages)
	{
		BinaryWriter writer;
		for (const IServerMessage& message : messages)
			WriteFrame(writer, counter.Number(message));
		return writer.bytes;
	}

	// In one block.
	void Send(std::initializer_list<IServerMessage> messages) { socket->Send(Framed(messages)); }

	// Takes in what has arrived, and says how many messages that makes in all.
	size_t Read()
	{
		Bytes bytes;
		socket->Receive(bytes);
		reader.Append(bytes);
		while (const auto next = reader.Next()) {
			if (!next->IsEmptyMessage())
				received.push_back(*next);
		}
		return received.size();
	}

	// Reads until the other end closes the connection; gives the kind of its last message.
	ServerMessageType LastWords()
	{
		EXPECT_TRUE(PollUntil([this] { return Read(), !socket->IsConnected(); }));
		return received.empty() ? ServerMessageType::Unknown : TypeOf(received.back().message);
	}

	std::shared_ptr<TcpConnection> socket;
	std::vector<NetworkMessage> received;

private:
	MessageCounter counter;
	FrameReader reader;
};
