/*
 * Joins real sockets on this machine, both ends in one process, and polls until bytes, closings or
 * errors arrive. The TCP fixture connects while its members are initialised and accepts the other
 * end in SetUp, so its tests begin with both ends joined.
 */
#include "engine/net/sockets.h"
#include "support/support.h"

namespace {

class Tcp : public testing::Test {
protected:
	// Waits for both conditions, since a connection that has ended may still hand over bytes
	// received earlier.
	static Bytes ReceiveToEnd(TcpConnection& connection)
	{
		Bytes bytes;
		EXPECT_TRUE(PollUntil([&] { return connection.Receive(bytes) == 0 && !connection.IsConnected(); }));
		return bytes;
	}

	void SetUp() override
	{
		ASSERT_TRUE(PollUntil([this] { return (server = listener.Accept()) != nullptr; }));
	}

	// Must stay above the client, whose initialiser asks it for its port.
	TcpListener listener;
	std::shared_ptr<TcpConnection> client = Finish(TcpConnection::Connect("localhost", listener.Port()));
	std::shared_ptr<TcpConnection> server;
};

TEST_F(Tcp, DeliversMoreThanTheSystemTakesAtOnceAlsoAfterTheSenderIsGone)
{
	Bytes sent(8 << 20);
	for (size_t index = 0; index < sent.size(); index += 251)
		sent[index] = static_cast<uint8_t>(index);

	// The client leaves this byte unread. Closing a socket with unread input can reset the
	// connection, which would cost the receiver what is still under way.
	server->Send(Bytes{1});
	client->Send(sent);
	EXPECT_GT(client->UnsentCount(), 0u);
	client = nullptr;

	EXPECT_TRUE(ReceiveToEnd(*server) == sent);
	EXPECT_EQ(server->error, "");
}

TEST_F(Tcp, SendingToAPeerThatLeftRaisesNoSignalAndKeepsItsLastWords)
{
	server->Send(Bytes{7, 8, 9});
	server->Close();
	// The first send after the close may still succeed, so it repeats until an error shows.
	EXPECT_TRUE(PollUntil([this] {
		client->Send(Bytes{1});
		return !client->error.empty();
	}));

	Bytes first;
	EXPECT_EQ(client->Receive(first, 1), 1u);
	EXPECT_EQ(ReceiveToEnd(*client), (Bytes{8, 9}));
}

TEST_F(Tcp, FailuresToConnectOrListenAreTold)
{
	EXPECT_THROW(TcpListener{listener.Port()}, SocketError);

	// The temporary listener ends with this statement, which leaves a port where nobody listens.
	const uint16_t closedPort = TcpListener().Port();
	EXPECT_THROW(Finish(TcpConnection::Connect("127.0.0.1", closedPort)), SocketError);
	EXPECT_THROW(Finish(TcpConnection::Connect("", listener.Port())), SocketError);

	const CancellationSource source;
	const auto cancelled = TcpConnection::Connect("localhost", listener.Port(), source.Token());
	source.Cancel();
	EXPECT_THROW(Finish(cancelled), TaskCancelled);
}

TEST(Udp, AnswersTheOneWhoAsked)
{
	const auto server = UdpSocket::Listen();
	const auto client = Finish(UdpSocket::Connect("127.0.0.1", server->Port()));
	EXPECT_FALSE(server->Receive());

	client->Send(Bytes{1, 2});
	ASSERT_TRUE(PollUntil([&] { return server->Receive() == Bytes{1, 2}; }));
	// Send takes no address: the reply goes to the client whose datagram was just received.
	server->Send(Bytes{3});
	EXPECT_TRUE(PollUntil([&] { return client->Receive() == Bytes{3}; }));
}

} // namespace
