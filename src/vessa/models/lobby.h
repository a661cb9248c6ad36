#pragma once

#include "common/basics/version.h"
#include "vessa/utils/values.h"

namespace Vessa {

// A relay server, as the service keeps track of it.
struct RelayModel {
	// Takes the last four members out of the metadata, which comes as JSON in a text.
	void AfterRead(JsonReader& reader);

	std::string ip;
	int32_t port = 0;
	std::string uuid;
	std::string region;
	int64_t expiresAt = 0;
	int32_t load = 0;
	bool draining = false;
	bool dnsResolved = false;
	bool isBackup = false;
	std::string redisSetKey;
	std::string redisRelayKey;
	bool loaded = false;
	JsonValue Metadata;
	std::optional<DottedVersion> BinaryVersion;
	std::optional<int32_t> PlayerCount;
	MaybeText HostName;

	FIELDS(ip, port, uuid, region, expiresAt, load, draining, dnsResolved, isBackup, redisSetKey, redisRelayKey, loaded,
		Named("metadata", Metadata))
};

// Where the players of a lobby connect to.
struct RelayInfo {
	std::string ip;
	int32_t port = 0;
	std::string protocol;
	std::optional<RelayModel> Details;
};

struct LobbyModel {
	static JsonValue WithoutRelayKeys(const JsonValue& metadata);

	// Takes the relay out of the metadata. One that cannot be read is left unset, and never fails the lobby.
	void AfterRead(JsonReader& reader);

	std::string id;
	std::string name;
	int32_t playerCount = 0;
	int32_t maxPlayers = 0;
	std::string playerGlobalID;
	int32_t playerLocalID = 0;
	JsonValue Metadata;
	std::optional<Vessa::RelayInfo> RelayInfo;

	FIELDS(Named("matchID", id), Named("matchName", name), playerCount, maxPlayers, playerGlobalID, playerLocalID,
		Named("metadata", Metadata))
};

struct LobbyInviteModel {
	NESTED_ENUM(InviteType, int32_t, PRIVATE, PUBLIC);

	static std::vector<LobbyInviteModel> DeserialiseVessaResponse(const JsonValue& reply);

	std::string lobbyID;
	std::string metadata;
	DateTime createdAt;
	std::string recipientProviderID;
	InviteType type = InviteType::PRIVATE;
};

// "private" and "public"; anything else is a std::invalid_argument.
std::string ToStringOverride(LobbyInviteModel::InviteType type);
LobbyInviteModel::InviteType ToLobbyInviteType(std::string_view text);

struct LocalNetworkLobby {
	std::string playerGlobalID;
	std::string id;
	std::string creatorName;
	UnixMillisecondsDate createdAt;
	MillisecondsSpan ageWhenFound;
	JsonValue metadata;

	FIELDS(playerGlobalID, id, Named("displayName", creatorName), createdAt, Named("fromNow", ageWhenFound), metadata)
};

// A dedicated game server. One that cannot be read is marked invalid, and does not fail the reply.
struct SwarmModel {
	void ReadJson(const Json& json, JsonReader& reader);

	std::string ip;
	int32_t port = 0;
	std::string hostname;
	std::string matchUUID;
	int32_t maxPlayers = 0;
	int32_t currentPlayers = 0;
	bool acceptingPlayers = false;
	std::string gameMode;
	bool isValid = true;

	FIELDS(ip, port, hostname, matchUUID, maxPlayers, currentPlayers, acceptingPlayers, gameMode)
};

} // namespace Vessa
