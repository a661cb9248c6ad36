/*
 * Checks the binary framing of server messages, first by writing frames and reading them back,
 * then by feeding cut, damaged and reordered bytes to a MessageReceiver. A frame is a one-byte
 * code, a four-byte id, the payload, a four-byte length and a closing FF, which JoinMatch goes
 * without; numbers are little-endian. The Listening fixture notes the type names that the receiver
 * hands on while ServerLog keeps the reports, so a test can compare both. The receiver remembers
 * ids and unread bytes between calls, which is why some tests replace it inside a loop.
 */
#include "simbridge/events/variable_events.h"
#include "simbridge/protocol/message_receiver.h"
#include "support/hex.h"
#include "support/server_log.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// Code 2, the id shared by unsequenced messages, the value 7 and the length 9, which counts code,
// id and payload (1 + 4 + 4) but neither itself nor the FF.
constexpr auto kPing = "02 00000080 07000000 09000000 FF";

Bytes Framed(IServerMessage message, int id = 3)
{
	// Types outside the numbered sequence carry one fixed id, whatever the caller passed.
	if (!UseSequentialMessageId(TypeOf(message)))
		id = NonSequentialMessageId;
	BinaryWriter writer;
	WriteFrame(writer, {std::move(message), id});
	return writer.bytes;
}

struct Listening : testing::Test {
	void Receive(const Bytes& bytes)
	{
		// Notes names in the order of delivery; one call may deliver none or several, depending on
		// how many frames its bytes complete.
		receiver.Receive(bytes, [&](const IServerMessage& message) { handled.push_back(TypeNameOf(message)); });
	}

	ServerLog log;
	MessageReceiver receiver{"Test"};
	std::vector<std::string> handled;
};

} // namespace

TEST(Frames, EveryMessageHasItsCodeAndPayload)
{
	constexpr bool kSequenced = true;
	const ObjectId a(12), b(13);
	// Message, whether it is numbered, its code and its payload in hex. An ObjectId takes two
	// bytes, so a = 12 reads 0C00 and the default one FFFF; a list starts with a two-byte count.
	const std::tuple<IServerMessage, bool, uint8_t, const char*> cases[] = {
		{PingMessage{7}, !kSequenced, 2, "07000000"},
		{PongMessage{7}, !kSequenced, 3, "07000000"},
		{TimeoutMessage{}, !kSequenced, 4, ""},
		{PlayerInfoMessage{{.vessaId = "a", .mapId = -1}}, kSequenced, 5,
			"0161 FFFF 0000 0000 0000 0000 00 0000000000000000 00 00"},
		{ConnectionEstablishedMessage{true, "m", 1, "o", HeroId{2}, {CosmeticId{9}}}, kSequenced, 6,
			"01 016D 01 016F 0200 01000900"},
		{PlayerReadyMessage{}, kSequenced, 7, ""},
		{TurnTimeMessage{1}, kSequenced, 8, "0000803F"},
		{MapTimeMessage{-1}, kSequenced, 9, "000080BF"},
		{MulliganTimeMessage{2}, kSequenced, 10, "00000040"},
		{TotalGameTimeMessage{2}, kSequenced, 11, "00000040"},
		{SimEventMessage{MakeSimEvent(CardDataChangedEvent{1, a, CardId{4}})}, kSequenced, 12, "37 01 0C00 0400 00"},
		{PlayerEndTurnMessage{}, kSequenced, 13, ""},
		{PlayerFakeEndTurnMessage{}, kSequenced, 14, ""},
		{PlayerProgressTurnMessage{}, kSequenced, 15, ""},
		{PlayerTransitionReadyMessage{5, 1}, kSequenced, 16, "0500 0100"},
		{PlayerToggleAutoAttackMessage{true}, kSequenced, 17, "01"},
		{PlayerConcedeMessage{}, kSequenced, 18, ""},
		{PlayerPlayCardMessage{a, 3, ObjectId::Default, 2}, kSequenced, 19, "0C00 03000000 FFFF 02000000"},
		{PlayerPickCardMessage{a}, kSequenced, 20, "0C00"},
		{PlayerPickTargetMessage{}, kSequenced, 21, "0000"},
		{PlayerSendNewTargetMessage{{a, b}}, kSequenced, 22, "0200 0C00 0D00"},
		{PlayerPlayEmoteMessage{1, 2, -1}, !kSequenced, 23, "0100 0200 FFFF"},
		{PlayerAttackWithMonkeyMessage{a, b}, kSequenced, 24, "0C00 0D00"},
		{PlayerUseHeroAbilityMessage{a, 3}, kSequenced, 25, "0C00 0300"},
		{PlayerUseConsumableMessage{a, b}, kSequenced, 26, "0C00 0D00"},
		{PlayerDisconnectedMessage{}, kSequenced, 27, ""},
		{VersionMismatchMessage{1, 2, 3}, !kSequenced, 28, "01000000 02000000 03000000"},
		{ServerFullMessage{}, !kSequenced, 29, ""},
		{HoveredOverCardMessage{a}, !kSequenced, 30, "0C00"},
		{PlayerReloadMonkeyMessage{a}, kSequenced, 31, "0C00"},
		{PlayerConfirmHandMessage{}, kSequenced, 32, ""},
		{PlayerMulliganCardMessage{a}, kSequenced, 33, "0C00"},
		{PlayerConfirmMapMessage{true, 1}, kSequenced, 34, "01 0100"},
		{JoinMatchMessage{1, 2, 3, "n", "v", "m", GameInfo::PrivateMatch}, kSequenced, 35,
			"01000000 02000000 03000000 016E 0176 016D 05 00 0000 00000000 00"},
	};

	// All but the separator, and the one that nobody sends any more.
	EXPECT_EQ(std::size(cases) + 2, std::variant_size_v<IServerMessage>) << "The table lacks a message.";
	for (const auto& [message, sequenced, code, payload] : cases) {
		SCOPED_TRACE(TypeNameOf(message));
		BinaryWriter expected;
		expected.Write<uint8_t>(code);
		// Framed numbers a sequenced message 3 by default; the others get the fixed id.
		expected.WriteBytes(FromHex(sequenced ? "03000000" : "00000080"));
		expected.WriteBytes(FromHex(payload));
		// The size is taken before the length itself is appended, so an empty payload gives 5.
		expected.Write<int32_t>(expected.bytes.size());
		// Code 35, JoinMatch, is the one frame here without a closing FF.
		expected.WriteBytes(FromHex(code == 35 ? "" : "FF"));
		EXPECT_EQ(Framed(message), expected.bytes);

		FrameReader reader;
		reader.Append(expected.bytes);
		const ReceivedNetworkMessage read = reader.Next().value();
		// Messages are compared by framing them again, so whatever reading lost or altered shows
		// up as different bytes.
		EXPECT_EQ(Framed(read.message, read.id), expected.bytes) << read.error;
	}
}

TEST(Frames, AMessageOverTheLimitLeavesNoTrace)
{
	BinaryWriter writer;
	WriteFrame(writer, {PingMessage{7}});
	const auto write = [&](size_t targets) { WriteFrame(writer, {PlayerPickTargetMessage{std::vector<ObjectId>(targets)}, 1}); };
	// 8187 targets make 2 + 16374 bytes of payload; with 5 for code and id and 4 for the length
	// that is 16385. One target fewer passes.
	EXPECT_THAT([&] { write(8187); },
		ThrowsMessage<BinaryError>("Attempted to send a message too large! PlayerPickTarget @ 16385 bytes"));
	// The failed write must take back what it had begun, or the ping in the same buffer would be
	// followed by half a frame.
	EXPECT_EQ(writer.bytes, FromHex(kPing));
	EXPECT_NO_THROW(write(8186));
}

TEST_F(Listening, AFrameCutAtAnyByteArrivesOnce)
{
	// Its value and its change look like the end of a frame: the length 11, then FF.
	const Bytes frame = Framed(SimEventMessage{MakeSimEvent(TargetVariableChangedEvent{.value = 11, .change = -1})}, 1);
	// The first round cuts before the first byte, so that one piece is empty.
	for (auto cut = frame.begin(); cut != frame.end(); ++cut) {
		// A used receiver would drop the frame as a duplicate, because each round sends id 1
		// again.
		receiver = MessageReceiver("Test");
		Receive({frame.begin(), cut});
		Receive({cut, frame.end()});
		EXPECT_THAT(std::exchange(handled, {}), ElementsAre("SimEventMessage"));
	}
	EXPECT_THAT(log.lines, ElementsAre());
}

TEST_F(Listening, DamageCostsOnlyItsOwnFrame)
{
	// Damaged bytes and the report they must cause. The third states length 10 for 9 bytes, the
	// sixth has the right length but 7 for a flag, and the last two announce sizes far beyond what
	// follows.
	const std::pair<const char*, const char*> cases[] = {
		{"00", "Failed validating ServerMessageType.Unknown! Received -1 bytes, expected -1 bytes"},
		{"FE 99 99", "Failed validating ServerMessageType.Unknown!"},
		{"03 00000080 07000000 0A000000 FF", "Failed validating ServerMessageType.Pong! Received 9 bytes, expected 10 bytes"},
		{"01 00000080 01000000 00000000 0D000000 FF", "Failed validating ServerMessageType.LatencyMonitoringSession!"},
		{"0C 01000000 FE 0102 08000000 FF", "SimEventType '254' not recognized!"},
		{"0C 01000000 29 07 0100 09000000 FF", "7 is not between 0 and 1"},
		{"13 01000000 0C00 0300", "Failed validating ServerMessageType.PlayerPlayCard!"},
		{"15 01000000 FF7F", "asks for more bytes"},
		{"06 01000000 01 FFFFFFFF07", "asks for more bytes"},
	};
	for (const auto& [damage, report] : cases) {
		SCOPED_TRACE(damage);
		// The ping follows without a gap, so the receiver has to find its start behind the damage
		// by itself.
		Receive(FromHex(std::string(damage) + kPing));
		EXPECT_THAT(std::exchange(handled, {}), ElementsAre("PingMessage"));
		// Exactly one report per case: skipping the remaining bytes of a damaged frame must not
		// log again.
		EXPECT_THAT(std::exchange(log.lines, {}), ElementsAre(HasSubstr(report)));
	}
}

TEST_F(Listening, AWrongCountHoldsUpWhatFollowsButLosesNothing)
{
	// The count bytes 0010 mean 4096 targets, or 8192 bytes that may still be on their way,
	// although the length 7 belongs to an empty list. The ping therefore has to wait.
	Receive(FromHex(std::string("15 01000000 0010 07000000 FF") + kPing));
	EXPECT_THAT(handled, ElementsAre());
	// With a whole frame's worth of further bytes the wait is over. The filler of FF bytes adds no
	// report of its own.
	Receive(Bytes(kMaxFrameSize, 0xFF));
	EXPECT_THAT(handled, ElementsAre("PingMessage"));
	EXPECT_THAT(log.lines, ElementsAre(HasSubstr("Failed validating ServerMessageType.PlayerPickTarget!")));
}

TEST_F(Listening, ACutFrameThatPassesByChanceKeepsNothingOfTheNext)
{
	// The next frame's code completes the payload, and its id reads as the right length.
	Receive(FromHex("14 01000000 0C   0D 07000000 05000000 FF"));
	Receive(FromHex(kPing));
	Receive(Bytes(kMaxFrameSize, 0xFF));
	EXPECT_THAT(handled, ElementsAre("PlayerPickCardMessage", "PlayerEndTurnMessage", "PingMessage"));
}

TEST_F(Listening, ASoundFrameOnItsWayIsNotGivenUpForALikenessInItsPayload)
{
	// The last is a whole frame that would pass every check.
	for (const char* likeness : {"FF 23 01000000 05000000", "FF 13 01000000 05000000 FF 00", "FF 1B E8030000 05000000 FF"}) {
		const Bytes inner = FromHex(likeness);
		// The likeness travels as the text of vessaId, in the middle of a sound payload.
		const Bytes frame = Framed(PlayerInfoMessage{{.vessaId = std::string(inner.begin(), inner.end())}}, 1);
		receiver = MessageReceiver("Test");
		// The last 8 bytes are the FF, the length and three of the payload, so the receiver sees
		// the likeness before it can confirm the outer frame.
		Receive({frame.begin(), frame.end() - 8});
		Receive({frame.end() - 8, frame.end()});
		EXPECT_THAT(std::exchange(handled, {}), ElementsAre("PlayerInfoMessage")) << likeness;
	}
	EXPECT_THAT(log.lines, ElementsAre());
}

TEST_F(Listening, OnlyARepeatedNumberIsDropped)
{
	// The number expected next is the last accepted one plus one, even after a step back: 4 makes
	// it 5, 6 makes it 7, the late 5 makes it 6. The second 4 and the second 1 are dropped and
	// leave it at 6, so 7 is reported but handled.
	for (const int id : {1, 4, 6, 5, 4, 1, 7})
		Receive(Framed(PlayerEndTurnMessage{}, id));
	// Stray separators add no line to the log.
	Receive(FromHex("FF FF"));

	EXPECT_EQ(handled.size(), 5u);
	EXPECT_THAT(log.lines,
		ElementsAre("[ERROR] Received a message out of sequence! Expected 2 | received 4 (PlayerEndTurn)",
			HasSubstr("Expected 5 | received 6"), HasSubstr("Expected 7 | received 5"),
			"[ERROR] Ignoring duplicate ServerMessageType.PlayerEndTurn", HasSubstr("duplicate"),
			HasSubstr("Expected 6 | received 7")));
}

TEST_F(Listening, GivesUpOnAPeerThatSendsTooMuchDamage)
{
	// One damaged frame is tolerated, the second is not. The ping between them arrives, the one
	// after the second does not.
	receiver.damageTolerated = 1;
	Receive(FromHex(std::string("00") + kPing + "00" + kPing));
	EXPECT_TRUE(receiver.HasGivenUp());
	EXPECT_EQ(handled.size(), 1u);
}
