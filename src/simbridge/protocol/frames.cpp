#include "simbridge/protocol/frames.h"

#include <fmt/core.h>
#include <utility>

namespace {

// The separator.
constexpr uint8_t kEmptyMessage = static_cast<uint8_t>(ServerMessageType::EmptyMessage);
constexpr size_t kHeaderSize = 5;
constexpr size_t kChecksumByteSize = 4;

// No match comes near it; it only keeps the search for frames from trusting arbitrary bytes.
constexpr int kHighestLikelyId = 1 << 20;

bool IsFrameCode(uint8_t code)
{
	return code >= 1 && code <= kServerMessageTypeMaxValue;
}

bool HasSeparator(ServerMessageType type)
{
	return type != ServerMessageType::BuildInfo;
}

int32_t Int32At(std::span<const uint8_t> bytes, size_t offset)
{
	return BinaryReader(bytes.subspan(offset)).Read<int32_t>();
}

bool LooksLikeHeader(std::span<const uint8_t> bytes)
{
	if (!IsFrameCode(bytes[0]))
		return false;
	const int id = Int32At(bytes, 1);
	return UseSequentialMessageId(ServerMessageType{bytes[0]}) ? id > 0 && id <= kHighestLikelyId : id == NonSequentialMessageId;
}

std::string FailedValidating(ServerMessageType type, int64_t size, int64_t expected)
{
	return fmt::format(
		"Failed validating ServerMessageType.{}! Received {} bytes, expected {} bytes", ToString(type), size, expected);
}

void WriteUnguarded(BinaryWriter& writer, const NetworkMessage& networkMessage)
{
	const ServerMessageType type = TypeOf(networkMessage.message);
	const size_t start = writer.bytes.size();
	if (type != ServerMessageType::EmptyMessage) {
		WriteValue(writer, type);
		writer.Write<int32_t>(networkMessage.id);
		WritePayload(writer, networkMessage.message);
		writer.Write<int32_t>(static_cast<int32_t>(writer.bytes.size() - start));
	}
	if (const size_t size = writer.bytes.size() - start; size > kMaxFrameSize)
		throw BinaryError(fmt::format("Attempted to send a message too large! {} @ {} bytes", ToString(type), size));
	if (HasSeparator(type))
		writer.Write<uint8_t>(kEmptyMessage);
}

} // namespace

NetworkMessage MessageCounter::Number(IServerMessage message)
{
	const int id = UseSequentialMessageId(TypeOf(message)) ? ++currentMessageId : NonSequentialMessageId;
	return {std::move(message), id};
}

void WriteFrame(BinaryWriter& writer, const NetworkMessage& networkMessage)
{
	const size_t sizeBefore = writer.bytes.size();
	try {
		WriteUnguarded(writer, networkMessage);
	} catch (...) {
		writer.bytes.resize(sizeBefore);
		throw;
	}
}

void FrameReader::Append(std::span<const uint8_t> bytes)
{
	buffer.erase(buffer.begin(), buffer.begin() + static_cast<ptrdiff_t>(start - behind));
	start = behind;
	buffer.insert(buffer.end(), bytes.begin(), bytes.end());
}

std::optional<ReceivedNetworkMessage> FrameReader::Next()
{
	if (BytesUnread() == 0 || (lostAt && !FindFooting()))
		return std::nullopt;
	if (buffer[start] == kEmptyMessage) {
		Consume(1, behind > 0 && behind < kMaxFrameSize ? behind + 1 : 0);
		return ReceivedNetworkMessage();
	}
	if (!IsFrameCode(buffer[start]))
		return Reject(FailedValidating(ServerMessageType::Unknown, -1, -1));
	return ReadFrame();
}

std::optional<ReceivedNetworkMessage> FrameReader::ReadFrame()
{
	BinaryReader reader({buffer.data() + start, std::min(BytesUnread(), kMaxFrameSize)});
	const auto type = ServerMessageType{reader.Read<uint8_t>()};
	try {
		ReceivedNetworkMessage received;
		received.id = reader.Read<int32_t>();
		received.message = ReadPayload(type, reader);
		const auto messageSize = static_cast<int32_t>(reader.Position());
		const auto expectedSize = reader.Read<int32_t>();
		if (messageSize != expectedSize)
			return Reject(FailedValidating(type, messageSize, expectedSize));
		if (type == ServerMessageType::LatencyMonitoringSession)
			received.error = FailedValidating(type, messageSize, expectedSize);
		Consume(reader.Position(), reader.Position());
		return received;
	} catch (const EndOfData& end) {
		// A frame that is still on its way looks just like one with a wrong count. What seems to be the next frame
		// proves nothing, for a peer can spell one in a payload; so what follows waits until this one can be judged.
		if (end.sizeNeeded <= kMaxFrameSize)
			return std::nullopt;
		return Reject(fmt::format("ServerMessageType.{} asks for more bytes than its frame has", ToString(type)));
	} catch (const BinaryError& error) {
		return Reject(fmt::format("Failed reading ServerMessageType.{}! {}", ToString(type), error.what()));
	}
}

void FrameReader::Consume(size_t count, size_t keepBehind)
{
	start += count;
	behind = keepBehind;
	searched = 0;
}

// What was read as payload may hold the next frame. That goes for the frame before as well: one that was cut
// short can pass its check by chance, on the bytes of its successor.
ReceivedNetworkMessage FrameReader::Reject(std::string error)
{
	lostAt = static_cast<ptrdiff_t>(behind) - 1;
	start -= behind;
	Consume(1, 0);
	return {.error = std::move(error)};
}

bool FrameReader::FindFooting()
{
	std::optional<size_t> frame = NextFrameByItsEnd();
	if (frame && std::cmp_equal(*frame, *lostAt))
		frame = NextFrameByItsEnd();

	const size_t skipped = frame.value_or(BytesUnread() - std::min(BytesUnread(), kMaxFrameSize));
	start += skipped;
	searched = frame ? 0 : searched - skipped;
	*lostAt -= static_cast<ptrdiff_t>(skipped);
	if (frame)
		lostAt.reset();
	return frame.has_value();
}

// Searches on for a length that points back at a header, and gives the header's offset in the unread bytes.
// Unlike trying to read a frame at every byte, this takes linear time whatever the peer sends.
std::optional<size_t> FrameReader::NextFrameByItsEnd()
{
	const auto unread = std::span(buffer).subspan(start);
	for (; searched + kChecksumByteSize <= unread.size(); ++searched) {
		const size_t size = static_cast<uint32_t>(Int32At(unread, searched));
		if (size < kHeaderSize || size > searched || size + kChecksumByteSize > kMaxFrameSize)
			continue;
		const size_t header = searched - size;
		if (!LooksLikeHeader(unread.subspan(header)))
			continue;
		if (HasSeparator(ServerMessageType{unread[header]})) {
			const size_t end = searched + kChecksumByteSize;
			if (end == unread.size())
				break;
			if (unread[end] != kEmptyMessage)
				continue;
		}
		++searched;
		return header;
	}
	return std::nullopt;
}
