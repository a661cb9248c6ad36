/*
 * Runs the networked client bridge over a real local socket against a server end that the test
 * works by hand. A test starts connected, with the join already read, then sends messages from
 * either side and steps frames or polls until they have arrived. It checks the order and numbering
 * of what the bridge sends, what it does with messages it cannot use, and how it reports a lost
 * server.
 */
#include "simbridge/client/remote_client_bridge.h"
#include "simbridge/events/presentation_events.h"
#include "support/match/wire_peer.h"
#include "support/server_log.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using enum ServerMessageType;

namespace {

// A bridge that is connected to a server worked by hand, which has read the join.
struct RemoteClient : testing::Test {
	RemoteClient() { Connect(); }

	// May be called again within a test: bridge and server end are both replaced, and the counts
	// of received messages start anew.
	void Connect()
	{
		bridge = std::make_shared<RemoteClientBridge>();
		bridge->myPlayerInfo.vessaId = "ada";
		// This can finish before Accept is called, as the system completes the connection for a
		// listening socket and queues it.
		Finish(bridge->ConnectToServer("127.0.0.1", "match", listener.Port(), GameInfo::PrivateMatch));
		std::shared_ptr<TcpConnection> socket;
		PollUntil([&] { return socket || (socket = listener.Accept()); });
		server.emplace(socket);
		// The join is thereby message 0 of what the server received, and later counts include it.
		PollUntil([&] { return server->Read() == 1; });
	}

	// Returns once the bridge has handled all that was sent before.
	void PingPong()
	{
		// Any further message ends the wait, not just the pong, so call this when the bridge has
		// nothing else left to send.
		const size_t before = server->Read();
		server->Send({PingMessage{7}});
		ASSERT_TRUE(PollUntil([&] { return server->Read() > before; }));
	}

	std::vector<std::pair<ServerMessageType, int>> Received(size_t count)
	{
		// The count includes the join. If the wait gives up, the shorter list is returned and the
		// caller's comparison shows what is missing.
		PollUntil([&] { return server->Read() >= count; });
		std::vector<std::pair<ServerMessageType, int>> kinds;
		for (const NetworkMessage& received : server->received)
			kinds.emplace_back(TypeOf(received.message), received.id);
		return kinds;
	}

	ServerLog log;
	TcpListener listener;
	std::shared_ptr<RemoteClientBridge> bridge;
	std::optional<WirePeer> server;
};

// Finding this in the queue shows that the bridge read on past whatever was sent before it.
const IServerMessage kRecord = SimEventMessage{MakeSimEvent(DelayEvent{5})};

} // namespace

TEST_F(RemoteClient, SendsOneMessageAFrameWithPongsFirst)
{
	// Four messages need four frames. The pong is asked for last but leaves first, so after three
	// frames the player info is still waiting. Pong and hover carry the non-sequential ID and use
	// up no number, so the join, the end of turn and the player info are 1, 2 and 3.
	bridge->EndTurn();
	bridge->HoveredOverCard(ObjectId(3));
	bridge->SendPlayerInfo({});
	bridge->HandleMessage(PingMessage{7});
	StepFrames(3);
	EXPECT_TRUE(bridge->IsSendingPlayerInfo());
	StepFrames(1);
	EXPECT_FALSE(bridge->IsSendingPlayerInfo());

	using testing::Pair;
	EXPECT_THAT(Received(5),
		ElementsAre(Pair(BuildInfo, 1), Pair(Pong, NonSequentialMessageId), Pair(PlayerEndTurn, 2),
			Pair(HoveredOverCard, NonSequentialMessageId), Pair(SendPlayerInfo, 3)));
	const auto& join = std::get<JoinMatchMessage>(server->received[0].message);
	EXPECT_EQ(std::tie(join.buildNumber, join.playerVessaId, join.matchId), std::tuple(1922, "ada", "match"));
	EXPECT_EQ(std::get<PongMessage>(server->received[1].message).id, 7);
}

TEST_F(RemoteClient, AMessageThatCanNeverBeSentHoldsBackNoOther)
{
	// So many targets make a message that the sender refuses. It must be logged and dropped, or
	// the end of turn behind it would wait forever.
	bridge->PickTarget(std::vector<ObjectId>(9000));
	bridge->EndTurn();
	EXPECT_EQ(Received(2).back().first, PlayerEndTurn);
	EXPECT_THAT(log.lines, ElementsAre(HasSubstr("Exception @ RemoteClientBridge.MessageSenderAsync: Attempted to send")));
}

TEST_F(RemoteClient, AMessageItDoesNotKnowCostsNoOther)
{
	// The unknown message stands between two good ones. The log names TurnTime, the first of those
	// sent together, while its text names the one refused.
	server->Send({TurnTimeMessage{9}, PongMessage{}, kRecord});
	PingPong();
	EXPECT_NE(bridge->TryPopMessage(), nullptr);
	EXPECT_THAT(log.lines,
		ElementsAre(
			"[ERROR] Exception @ RemoteClientBridge.MessageListenerAsync (TurnTime): Don't know how to process PongMessage!"));
}

TEST_F(RemoteClient, TheServersLastWordsRaiseTheirEventAndStopIt)
{
	for (const IServerMessage& words :
		{IServerMessage(TimeoutMessage{}), {VersionMismatchMessage{}}, {ServerFullMessage{}}, {PlayerDisconnectedMessage{}}}) {
		// Such words stop the bridge, so the next ones need a fresh connection.
		Connect();
		std::vector<ServerMessageType> raised;
		bridge->OnTimeout.Add([&](const TimeoutMessage&) { raised.push_back(Timeout); });
		bridge->OnVersionMismatch.Add([&](const VersionMismatchMessage&) { raised.push_back(VersionMismatch); });
		bridge->OnQueueFull.Add([&] { raised.push_back(ServerFull); });
		bridge->OnDisconnect.Add([&] { raised.push_back(PlayerDisconnected); });

		// The record behind the last words must still reach the queue.
		server->Send({words, kRecord});
		server->LastWords();
		EXPECT_THAT(raised, ElementsAre(TypeOf(words)));
		EXPECT_NE(bridge->TryPopMessage(), nullptr);
	}
}

TEST_F(RemoteClient, MayBeLetGoInsideItsOwnEvent)
{
	// The handler drops the fixture's pointer while the bridge is still raising the event. The
	// bridge has to outlive that call, yet be gone soon after, so no task of its own may keep hold
	// of it.
	const std::weak_ptr<RemoteClientBridge> watched = bridge;
	bridge->OnDisconnect.Add([this] { bridge.reset(); });
	server->Send({PlayerDisconnectedMessage{}, kRecord});
	server->LastWords();
	StepFrames(2);
	EXPECT_TRUE(watched.expired());
}

TEST_F(RemoteClient, ACutConnectionShowsAsATimeOutTenSecondsAfterTheLastPing)
{
	// No ping has come yet, so there is nothing to count ten seconds from.
	FrameLoop::Step(1min);
	EXPECT_FALSE(bridge->HasTimedOut());

	// The program, or the whole machine, may have stood still.
	PingPong();
	FrameLoop::Step(1h);
	EXPECT_FALSE(bridge->HasTimedOut());

	PingPong();
	const Bytes frame = server->Framed({kRecord});
	// Seven bytes are just the start of the frame. The cut record must not show up in the queue,
	// which the last line checks.
	server->socket->Send(std::span(frame).first(7));
	server->socket->Close();
	bridge->EndTurn();
	// Ten steps of a second reach the limit exactly, and that is not yet a time-out; one more
	// frame is. The cut itself is known before.
	StepFor(10s, 1s);
	EXPECT_FALSE(bridge->HasTimedOut());
	EXPECT_EQ(bridge->LossOfServer(), ServerLoss::Cut);
	StepFrames(1);
	EXPECT_TRUE(bridge->HasTimedOut());
	EXPECT_EQ(bridge->TryPopMessage(), nullptr);
}

TEST_F(RemoteClient, ASilentServerMayAlwaysBeHeardAgain)
{
	PingPong();
	// The socket stays open here, so the loss is taken back with the next ping.
	StepFor(1min, 1s);
	EXPECT_EQ(bridge->LossOfServer(), ServerLoss::Silence);
	PingPong();
	EXPECT_EQ(bridge->LossOfServer(), ServerLoss::None);

	server->Send({PlayerDisconnectedMessage{}});
	server->LastWords();
	EXPECT_EQ(bridge->LossOfServer(), ServerLoss::BrokenOff);
}

TEST(RemoteConnect, FailsWhenNobodyListens)
{
	// The temporary listener is gone at the end of this statement, which leaves a port where
	// nobody listens.
	const uint16_t freePort = TcpListener().Port();
	const auto bridge = std::make_shared<RemoteClientBridge>();
	bridge->SendPlayerInfo({});
	EXPECT_THROW(Finish(bridge->ConnectToServer("127.0.0.1", "match", freePort, {})), SocketError);
	// A failed connection leaves the player info waiting to be sent.
	EXPECT_TRUE(bridge->IsSendingPlayerInfo());
}
