/*
 * Finds by a message's code how its payload is read and whether it is numbered. The table behind
 * this is built at compile time from the types in the IServerMessage variant, using each struct's
 * kType and kUnsequenced. Reading goes from the code through the table to the struct's fields,
 * while writing visits the struct that the variant holds.
 */
#include "simbridge/protocol/messages.h"

#include <algorithm>
#include <fmt/core.h>

namespace {

// What must be known of a kind of message where only its code is at hand.
struct Kind {
	IServerMessage (*read)(BinaryReader&) = nullptr;
	bool sequenced = false;
};

template <class T>
IServerMessage Read(BinaryReader& reader)
{
	T message;
	ReadFields(reader, FieldsOf(message));
	return message;
}

template <class T>
concept Unsequenced = T::kUnsequenced;

template <class... T>
constexpr auto KindsByCode(const std::variant<T...>*)
{
	// Codes that no type claims keep a null reader, which ReadPayload turns into an error.
	std::array<Kind, 256> kinds = {};
	((kinds[static_cast<size_t>(T::kType)] = {&Read<T>, !Unsequenced<T>}), ...);
	return kinds;
}

constexpr auto kKinds = KindsByCode(static_cast<IServerMessage*>(nullptr));
// The upper limit comes from the number of types, so two that share a code leave some other slot
// in the range null.
static_assert(std::ranges::all_of(std::span(kKinds).subspan(1, kServerMessageTypeMaxValue), &Kind::read),
	"Two messages have the same code, or a code is left out.");

} // namespace

ServerMessageType TypeOf(const IServerMessage& message)
{
	return std::visit([](const auto& kind) { return kind.kType; }, message);
}

std::string TypeNameOf(const IServerMessage& message)
{
	switch (const ServerMessageType type = TypeOf(message)) {
	case ServerMessageType::SendPlayerInfo:
		return "PlayerInfoMessage";
	case ServerMessageType::TotalTime:
		return "TotalGameTimeMessage";
	case ServerMessageType::BuildInfo:
		return "JoinMatchMessage";
	case ServerMessageType::EmptyMessage:
		return "EmptyMessage";
	default:
		return ToString(type) + "Message";
	}
}

bool UseSequentialMessageId(ServerMessageType type)
{
	return kKinds[static_cast<size_t>(type)].sequenced;
}

void WritePayload(BinaryWriter& writer, const IServerMessage& message)
{
	WriteFields(writer, std::visit([](const auto& kind) { return FieldsOf(kind); }, message));
}

IServerMessage ReadPayload(ServerMessageType type, BinaryReader& reader)
{
	const int code = static_cast<int>(type);
	if (!kKinds[code].read)
		throw BinaryError(fmt::format("Don't know how to process ServerMessageType.{}! Value {}", ToString(type), code));
	return kKinds[code].read(reader);
}
