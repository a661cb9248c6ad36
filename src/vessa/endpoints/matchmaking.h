/*
 * Declares the matchmaking endpoints and the values they exchange. A player queues with a
 * QuickMatch through the play endpoints and withdraws with the same QuickMatch through the cancel
 * endpoints; variants named LoggedIn take no player id. Lobbies can instead be created, found and
 * joined directly, with MatchMakingParameters or with a few plain values. Invites, groups and
 * swarms have requests of their own.
 */
#pragma once

#include "vessa/endpoints/endpoint.h"
#include "vessa/models/matchmaking_parameters.h"

namespace Vessa {

// What a player waits for in a queue. What is empty or zero is not sent.
struct QuickMatch {
	std::string bucket;
	// Both play endpoints send the score even if it is 0; the cancel endpoints never send it.
	int32_t score = 0;
	Texts matchRestrictions;
	std::optional<OrderedMap<std::string, Texts>> filter;
	// Left out of the request unless it is above 0.
	int32_t maxPlayers = 0;
	MaybeText faction;

	// Only Matchmaking_Play sends these.
	MaybeText matchmakingVersion;
	// Goes out under a key of its own, so it can be sent along with the single version above.
	Texts matchmakingVersions;
	// Unset and negative both mean that no time is sent, while 0 is sent as 0. Very long waits are
	// capped to fit 32 unsigned bits of milliseconds.
	std::optional<TimeSpan> timeWaited;
};

struct Matchmaking_Play : EndpointBase {
	Task<LobbyModel> Call(const QuickMatch& match, const std::string& playerID) const;
};

struct Matchmaking_Play_LoggedIn : EndpointBase {
	Task<LobbyModel> Call(const QuickMatch& match) const;
};

// Pass the match as it was queued, since its bucket, restrictions, faction and player limit are
// sent again.
struct Matchmaking_Cancel : EndpointBase {
	Task<> Call(const QuickMatch& match, const std::string& playerID) const;
};

struct Matchmaking_Cancel_LoggedIn : EndpointBase {
	Task<> Call(const QuickMatch& match) const;
};

struct Matchmaking_Create : EndpointBase {
	Task<LobbyModel> Call(const MatchMakingParameters& parameters) const;
	// Sets just these three values and leaves the others at their defaults.
	Task<LobbyModel> Call(const std::string& bucket, int32_t maxPlayers, TimeSpan expiresIn) const;
};

struct Matchmaking_Find : EndpointBase {
	// Finding no lobby is an ordinary result and not an error, so test success before using
	// lobbyID.
	struct Response {
		bool success = false;
		std::string lobbyID;

		// Named ties a member to a reply key that is spelled differently: success is read from
		// "foundMatch" and lobbyID from "matchID".
		FIELDS(Named("foundMatch", success), Named("matchID", lobbyID))
	};

	// userID has an effect only for a caller without a Vessa account; otherwise it is dropped.
	Task<Response> Call(const MatchMakingParameters& parameters, const MaybeText& userID = {}) const;
	Task<Response> Call(const Texts& buckets, int32_t maxPlayers) const;
};

struct Matchmaking_FindLocal : EndpointBase {
	Task<std::vector<LocalNetworkLobby>> Call() const;
};

struct Matchmaking_Join : EndpointBase {
	Task<LobbyModel> Call(const std::string& lobbyID, const MatchMakingParameters& parameters) const;
	Task<LobbyModel> Call(const std::string& lobbyID, int32_t maxPlayers) const;
};

// Without a player, the device's id is sent, also for an account.
struct Matchmaking_Leave : EndpointBase {
	// Gives what the service reports as "leftMatch", so a finished task alone does not tell that
	// the player left.
	Task<bool> Call(const std::string& lobbyID, const MaybeText& playerGlobalID = {}) const;
};

// Gives the players that were removed.
struct Matchmaking_Purge : EndpointBase {
	Task<Texts> Call(const std::string& lobbyID) const;
};

struct Matchmaking_Migrate : EndpointBase {
	Task<> Call(const std::string& lobbyID, const std::string& currentBucket, const std::string& newBucket) const;
};

struct Matchmaking_Region : EndpointBase {
	Task<std::string> Call() const;
};

struct Matchmaking_Delete : EndpointBase {
	Task<> Call(const std::string& lobbyID) const;
};

struct Matchmaking_GetInfo : EndpointBase {
	Task<std::optional<LobbyModel>> Call(const std::string& lobbyID) const;
};

struct Matchmaking_GetGroups : EndpointBase {
	using PlayersByGroup = OrderedMap<std::string, Texts>;

	// Keyed by group id. A reply that names a group twice fails with JsonError instead of merging
	// or replacing players.
	Task<PlayersByGroup> Call(const Texts& groupIDs, const Texts& eventIDs) const;
};

// Gives the group that had room, or fails with MatchmakingGroupFullException.
struct Matchmaking_JoinGroup : EndpointBase {
	Task<std::string> Call(const Texts& groupIDs, int32_t maxPlayers, const MaybeText& eventID) const;
};

using LobbyInvites = std::vector<LobbyInviteModel>;

struct Matchmaking_SendInvites : EndpointBase {
	// An invite lasts five minutes unless the caller gives another expiry.
	Task<LobbyInvites> Call(const std::string& lobbyID, const std::string& inviteMetadata, const Texts& recipientIDs,
		LobbyInviteModel::InviteType lobbyType, TimeSpan expiry = 5min) const;
};

struct Matchmaking_GetInvites : EndpointBase {
	Task<LobbyInvites> Call(const Texts& recipientIDs, LobbyInviteModel::InviteType lobbyType) const;
};

struct Matchmaking_RemoveInvites : EndpointBase {
	Task<LobbyInvites> Call(
		const std::string& lobbyID, const std::string& recipientID, LobbyInviteModel::InviteType lobbyType) const;
};

struct SwarmScaleRule {
	std::string annotationName;
	std::string annotationValue;

	FIELDS(annotationName, annotationValue)
};

// Has no FIELDS because Matchmaking_Swarm_Find lists the values one by one; a new member needs an
// entry there to be sent.
struct MatchmakingSwarmFindParameters {
	Texts matchmakingVersions;
	std::string gameMode;
	std::optional<SwarmScaleRule> scaleRule;
	std::optional<Texts> preferredSwarm;
};

struct MatchmakingSwarmFindResponse {
	bool success = false;
	// May be empty, so check it before use; playerLocalID is 0 when nothing was read.
	std::optional<SwarmModel> swarm;
	int32_t playerLocalID = 0;

	FIELDS(success, swarm, playerLocalID)
};

struct Matchmaking_Swarm_Find : EndpointBase {
	Task<MatchmakingSwarmFindResponse> Call(const MatchmakingSwarmFindParameters& parameters) const;
};

// Gives the lobby's metadata, less the service's own entries.
struct Matchmaking_UpdateMetadata : EndpointBase {
	Task<JsonValue> Call(
		const std::string& lobbyID, const std::string& ownerID, const OrderedMap<std::string, JsonValue>& metadata) const;
};

} // namespace Vessa
