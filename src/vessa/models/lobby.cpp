/*
 * Unpacks lobbies, relays, invites and game servers from replies that hide much of their content
 * in metadata. The AfterRead hooks work on fields already read: they lift known keys into typed
 * members and leave the rest as metadata. Invites come grouped by provider and are flattened into
 * one list. A game server collects its own read errors and turns them into isValid.
 */
#include "vessa/models/lobby.h"

#include "common/basics/strings.h"

#include <fmt/core.h>

namespace Vessa {
namespace {

constexpr std::string_view kRelay = "relay";
constexpr std::string_view kRelayIp = "relay_server_ip";
constexpr std::string_view kRelayPort = "relay_server_port";
constexpr std::string_view kRelayProtocol = "relay_server_protocol";

// The values of metadata are often texts, also where they are numbers.
std::optional<int32_t> NumberOf(const JsonValue& value)
{
	// Null is allowed and gives nothing, but a value that is there has to parse: "12" gives 12,
	// while "abc" throws.
	if (value.IsNull())
		return std::nullopt;
	if (const auto number = Strings::Parse<int32_t>(*value.AsText()))
		return number;
	throw JsonError("Expected a whole number in the metadata");
}

[[noreturn]] void ThrowInvalidInviteType(std::string_view type)
{
	throw std::invalid_argument(fmt::format("invalid invite type: \"{}\"", type));
}

} // namespace

void RelayModel::AfterRead(JsonReader&)
{
	if (Metadata.IsNull())
		return;
	const JsonValue all = JsonValue::Parse(*Metadata.AsText());
	BinaryVersion = all["binaryVersion"].As<std::optional<DottedVersion>>();
	PlayerCount = NumberOf(all["playerCount"]);
	HostName = all["hostname"].AsText();
	// The text gives way to the parsed object, less the keys that now have members of their own.
	Metadata = all.Without({"binaryVersion", "playerCount", "hostname"});
}

JsonValue LobbyModel::WithoutRelayKeys(const JsonValue& metadata)
{
	return metadata.Without({kRelay, kRelayIp, kRelayPort, kRelayProtocol});
}

void LobbyModel::AfterRead(JsonReader&)
{
	if (Metadata.IsNull())
		return;
	try {
		// Set before Details is read, so an unreadable relay entry costs only the details. If the
		// ip, port or protocol fails, nothing is assigned at all. A null port becomes 0.
		RelayInfo = Vessa::RelayInfo{.ip = Metadata[kRelayIp].As<std::string>(),
			.port = NumberOf(Metadata[kRelayPort]).value_or(0),
			.protocol = Metadata[kRelayProtocol].As<std::string>()};
		RelayInfo->Details = Metadata[kRelay].As<std::optional<RelayModel>>();
	} catch (const JsonError&) {
		// What was read so far stays.
	}
	// Also reached after a failed read, so the relay keys leave the metadata either way.
	Metadata = WithoutRelayKeys(Metadata);
}

std::vector<LobbyInviteModel> LobbyInviteModel::DeserialiseVessaResponse(const JsonValue& reply)
{
	std::vector<LobbyInviteModel> invites;
	for (const JsonValue& provider : reply["invites"].As<std::vector<JsonValue>>()) {
		for (const JsonValue& invite : provider["invites"].As<std::vector<JsonValue>>()) {
			const JsonValue memberData = invite.Require("memberData");
			invites.push_back({.lobbyID = memberData["matchID"].As<std::string>(),
				.metadata = memberData["metadata"].As<std::string>(),
				.createdAt = invite["createdAt"].As<UnixMillisecondsDate>(),
				.recipientProviderID = provider["providerId"].As<std::string>(),
				.type = ToLobbyInviteType(provider["type"].As<std::string>())});
		}
	}
	return invites;
}

std::string ToStringOverride(LobbyInviteModel::InviteType type)
{
	// Without this check, an undefined value would pass for "public" below.
	if (!IsDefined(type))
		ThrowInvalidInviteType(ToString(type));
	return type == LobbyInviteModel::InviteType::PRIVATE ? "private" : "public";
}

LobbyInviteModel::InviteType ToLobbyInviteType(std::string_view text)
{
	// Searches through ToStringOverride, so both directions share one spelling, and "PRIVATE" in
	// capitals is refused. A new enum value needs its own text there, or "public" will still find
	// PUBLIC first.
	for (const auto type : EnumValues<LobbyInviteModel::InviteType>()) {
		if (ToStringOverride(type) == text)
			return type;
	}
	ThrowInvalidInviteType(text);
}

void SwarmModel::ReadJson(const Json& json, JsonReader&)
{
	// A separate reader keeps these errors out of the caller's list. Fields() leaves out isValid,
	// so only the last line sets it.
	JsonReader forgiving({}, JsonReader::Mode::Lenient);
	forgiving.ReadFields(json, Fields());
	isValid = forgiving.errors.empty() && ip != "ERROR";
}

} // namespace Vessa
