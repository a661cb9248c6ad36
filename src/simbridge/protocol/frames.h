#pragma once

// A message on a connection:
//
//     code (1 byte) | id (4) | payload | the number of bytes so far (4) | FF
//
// The length comes last, so a reader learns where a frame ends only by reading its payload.

#include "simbridge/protocol/messages.h"

#include <optional>

constexpr int NonSequentialMessageId = std::numeric_limits<int32_t>::min();

// Without the separator.
constexpr size_t kMaxFrameSize = 16'384;

struct NetworkMessage {
	IServerMessage message;
	int id = NonSequentialMessageId;
};

// Gives the messages of one sender their ids, in the order in which they are queued.
class MessageCounter {
public:
	NetworkMessage Number(IServerMessage message);

private:
	int currentMessageId = 0;
};

// Appends the frame and its separator. A message that is too large or cannot be written throws, and leaves
// the writer as it was.
void WriteFrame(BinaryWriter& writer, const NetworkMessage& networkMessage);

// What a reader made of some bytes: a message, or the reason why they were none.
struct ReceivedNetworkMessage : NetworkMessage {
	bool IsValid() const { return error.empty(); }
	bool IsEmptyMessage() const { return IsValid() && std::holds_alternative<EmptyMessage>(message); }

	std::string error;
};

// Cuts a stream of bytes into messages, however the bytes were cut on their way. Nothing that arrives is
// trusted: damage is reported once, and reading goes on with the next sound frame.
class FrameReader {
public:
	void Append(std::span<const uint8_t> bytes);

	// Nothing when more bytes are needed. By then the reader holds no more than one frame's worth unread.
	std::optional<ReceivedNetworkMessage> Next();

	size_t BytesUnread() const { return buffer.size() - start; }

private:
	std::optional<ReceivedNetworkMessage> ReadFrame();
	ReceivedNetworkMessage Reject(std::string error);
	void Consume(size_t count, size_t keepBehind);
	bool FindFooting();
	std::optional<size_t> NextFrameByItsEnd();

	Bytes buffer;

	// Where the unread bytes begin, and how many of them were already searched for the end of a frame.
	size_t start = 0;
	size_t searched = 0;

	// How far before the unread bytes the last frame began.
	size_t behind = 0;

	// Set from damage until a frame is found again: where in the unread bytes the damage was met.
	std::optional<ptrdiff_t> lostAt;
};
