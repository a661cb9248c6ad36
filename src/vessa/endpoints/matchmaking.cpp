/*
 * Sends the requests for queues, lobbies, groups, invites and swarms, and reads the replies. Queue
 * calls draw their values from a QuickMatch and lobby calls from MatchMakingParameters, and each
 * picks just the values that its path takes. Shorter overloads fill in such parameters and hand
 * over to the full one. Entries wrapped in OnlyIf, IfNotNull or IfNotEmpty depend on their value,
 * while plain entries are listed whatever they hold.
 */
#include "vessa/endpoints/matchmaking.h"

#include <algorithm>

namespace Vessa {
namespace {

constexpr std::string_view kFamily = "matchmaking";

// A limit of 0 or less counts as no limit given and leaves the entry out.
Member PlayerLimitOf(const QuickMatch& match)
{
	return OnlyIf(match.maxPlayers > 0, {"maxPlayers", match.maxPlayers});
}

// Serves both cancel endpoints: the one for an account passes no playerID, which drops
// "identifier". The score, filter, versions and waiting time of the match play no part in a
// cancel, but the bucket, restrictions, faction and player limit should be those that were used to
// queue.
Request CancelRequest(const QuickMatch& match, const MaybeText& playerID)
{
	return {{"bucket", match.bucket}, IfNotNull("identifier", playerID), IfNotEmpty("restrictions", match.matchRestrictions),
		IfNotNull("faction", match.faction), PlayerLimitOf(match)};
}

// Values other than the player limit keep the defaults of MatchMakingParameters.
MatchMakingParameters ForPlayers(int32_t maxPlayers)
{
	MatchMakingParameters parameters;
	parameters.maxPlayers = maxPlayers;
	return parameters;
}

} // namespace

Task<LobbyModel> Matchmaking_Play::Call(const QuickMatch& match, const std::string& playerID) const
{
	// -1s marks a missing waiting time, so a negative one from the caller is treated alike.
	const TimeSpan waited = match.timeWaited.value_or(-1s);
	// A wait of 0 is still sent, and 90 s goes out as 90000. The value is capped at 4294967295 ms,
	// about 49.7 days, so 50 days (4320000000 ms) is sent as that cap. The comparison is made in
	// int64_t because the two operands have different types.
	return Send<LobbyModel>("/matchmaking/play",
		{{"bucket", match.bucket}, {"score", match.score}, {"identifier", playerID}, IfNotNull("faction", match.faction),
			IfNotNull("matchmakingVersion", match.matchmakingVersion), IfNotEmpty("restrictions", match.matchRestrictions),
			IfNotEmpty("matchmakingVersionArray", match.matchmakingVersions), IfNotNull("filter", match.filter),
			PlayerLimitOf(match), OnlyIf(waited >= 0s, {"timeWaited", std::min<int64_t>(ToMilliseconds(waited), UINT32_MAX)})});
}

Task<LobbyModel> Matchmaking_Play_LoggedIn::Call(const QuickMatch& match) const
{
	// Same path as Matchmaking_Play but with no "identifier". The versions and the waiting time of
	// the match are ignored here, so setting them has no effect.
	return Send<LobbyModel>("/matchmaking/play",
		{{"bucket", match.bucket}, {"score", match.score}, IfNotEmpty("restrictions", match.matchRestrictions),
			IfNotNull("faction", match.faction), IfNotNull("filter", match.filter), PlayerLimitOf(match)});
}

Task<> Matchmaking_Cancel::Call(const QuickMatch& match, const std::string& playerID) const
{
	return Send<bool>("/matchmaking/play/cancel", CancelRequest(match, playerID), "canceled");
}

Task<> Matchmaking_Cancel_LoggedIn::Call(const QuickMatch& match) const
{
	// Passing nullopt is what leaves the player out of the request.
	return Send<bool>("/matchmaking/play/cancel", CancelRequest(match, std::nullopt), "canceled");
}

Task<LobbyModel> Matchmaking_Create::Call(const MatchMakingParameters& parameters) const
{
	// The path is chosen for the caller instead of being fixed. Some keys differ from the fields
	// they carry: "onCellConnection" takes onMobileData and "joinGroup" takes
	// alsoJoinMatchmakingGroup.
	return Send<LobbyModel>(PathForCaller(kFamily, "create"),
		{{"maxPlayers", parameters.maxPlayers}, {"bucket", parameters.Bucket}, {"metadata", parameters.lobbyParameters},
			{"expiresIn", parameters.expiresIn}, {"unique", parameters.unique}, {"prettyName", parameters.prettyName},
			{"enforcePlayerCount", parameters.enforceCreatedMaxPlayers}, {"onCellConnection", parameters.onMobileData},
			{"joinGroup", parameters.alsoJoinMatchmakingGroup}});
}

Task<LobbyModel> Matchmaking_Create::Call(const std::string& bucket, int32_t maxPlayers, TimeSpan expiresIn) const
{
	MatchMakingParameters parameters = ForPlayers(maxPlayers);
	parameters.expiresIn = expiresIn;
	// The parameters are a local, which works because the other overload reads them before it
	// returns. As a coroutine, that overload could be left with a reference to an object that is
	// gone.
	return Call(parameters.SetBucket(bucket));
}

Task<Matchmaking_Find::Response> Matchmaking_Find::Call(const MatchMakingParameters& parameters, const MaybeText& userID) const
{
	// The service counts retries and the caller counts attempts, the first try included: 3
	// attempts give 2 retries, and 1, 0 or -5 give none. Raising the count to 1 before subtracting
	// keeps the result from going negative. A userID is sent only if one is given and the caller
	// has no Vessa account.
	return Send<Response>("/matchmaking/find",
		{{"buckets", parameters.searchBuckets}, {"maxPlayers", parameters.maxPlayers},
			{"maxRetries", std::max(parameters.maxAttempts, 1) - 1}, {"retryDelay", parameters.retryDelay},
			{"excludeMatches", parameters.excludeLobbyIDs}, {"metadataFilter", parameters.searchRules},
			OnlyIf(userID && !HasVessaAccount(), {"userID", userID})});
}

Task<Matchmaking_Find::Response> Matchmaking_Find::Call(const Texts& buckets, int32_t maxPlayers) const
{
	return Call(ForPlayers(maxPlayers).AddSearchBuckets(buckets));
}

Task<std::vector<LocalNetworkLobby>> Matchmaking_FindLocal::Call() const
{
	return Send<std::vector<LocalNetworkLobby>>("/matchmaking/find/local", {}, "matches");
}

Task<LobbyModel> Matchmaking_Join::Call(const std::string& lobbyID, const MatchMakingParameters& parameters) const
{
	// Only these four parameters matter for joining; "leaveMatchIn" carries canBePurgedAfter.
	// Others, such as the bucket, are ignored.
	return Send<LobbyModel>(PathForCaller(kFamily, "join"),
		{{"matchID", lobbyID}, {"maxPlayers", parameters.maxPlayers}, {"expiresIn", parameters.expiresIn},
			{"leaveMatchIn", parameters.canBePurgedAfter}, {"joinGroup", parameters.alsoJoinMatchmakingGroup}});
}

Task<LobbyModel> Matchmaking_Join::Call(const std::string& lobbyID, int32_t maxPlayers) const
{
	return Call(lobbyID, ForPlayers(maxPlayers));
}

Task<bool> Matchmaking_Leave::Call(const std::string& lobbyID, const MaybeText& playerGlobalID) const
{
	// Naming a player forces the anonymous path, even for a caller with an account. NoVessaID() is
	// evaluated in either case, since it is an argument of value_or. The bool reaches the caller
	// here, unlike in the cancel calls.
	return Send<bool>(playerGlobalID ? "/matchmaking/anon/leave" : PathForCaller(kFamily, "leave"),
		{{"matchID", lobbyID}, {"playerGlobalID", playerGlobalID.value_or(NoVessaID())}}, "leftMatch");
}

Task<Texts> Matchmaking_Purge::Call(const std::string& lobbyID) const
{
	return Send<Texts>("/matchmaking/purge", {{"matchID", lobbyID}}, "removed");
}

Task<> Matchmaking_Migrate::Call(const std::string& lobbyID, const std::string& currentBucket, const std::string& newBucket) const
{
	return Send<bool>(
		"/matchmaking/migrate", {{"matchID", lobbyID}, {"previousBucket", currentBucket}, {"newBucket", newBucket}}, "success");
}

Task<std::string> Matchmaking_Region::Call() const
{
	return Send<std::string>("/matchmaking/region", {}, "region");
}

Task<> Matchmaking_Delete::Call(const std::string& lobbyID) const
{
	return Send<bool>("/matchmaking/remove", {{"matchID", lobbyID}}, "removed_match");
}

Task<std::optional<LobbyModel>> Matchmaking_GetInfo::Call(const std::string& lobbyID) const
{
	// A lobby that the service does not find is an expected answer, hence the optional.
	return Send<std::optional<LobbyModel>>("/matchmaking/get", {{"matchID", lobbyID}}, "match");
}

Task<Matchmaking_GetGroups::PlayersByGroup> Matchmaking_GetGroups::Call(const Texts& groupIDs, const Texts& eventIDs) const
{
	return Send<PlayersByGroup>(
		"/matchmaking/group/get", {{"groups", groupIDs}, {"events", eventIDs}}, [](const JsonValue& reply) {
			PlayersByGroup groups;
			for (const JsonValue& group : reply["groups"].As<std::vector<JsonValue>>()) {
				const auto id = group.Require("id").As<std::string>();
				// Assigning through groups[id] would silently replace the players read earlier, so
				// ids a, b, a end in an exception at the third entry.
				if (groups.contains(id))
					throw JsonError("The group " + id + " occurs twice");
				// Only groups in the reply get an entry, so a requested id may be absent from the
				// result.
				groups[id] = group["players"].As<Texts>();
			}
			return groups;
		});
}

Task<std::string> Matchmaking_JoinGroup::Call(const Texts& groupIDs, int32_t maxPlayers, const MaybeText& eventID) const
{
	return Send<std::string>("/matchmaking/group/join", {{"groups", groupIDs}, {"maxPlayers", maxPlayers}, {"eventID", eventID}},
		[](const JsonValue& reply) {
			// "joined" decides before the id is read, so a full group is told by the exception and
			// not by an empty id.
			if (!reply["joined"].As<bool>())
				throw MatchmakingGroupFullException();
			return reply["id"].As<std::string>();
		});
}

Task<LobbyInvites> Matchmaking_SendInvites::Call(const std::string& lobbyID, const std::string& inviteMetadata,
	const Texts& recipientIDs, LobbyInviteModel::InviteType lobbyType, TimeSpan expiry) const
{
	// The three invite calls share one reader, so a change to it affects all of them. The type
	// goes out as text through ToStringOverride, and recipients are listed under "providerIds".
	return Send<LobbyInvites>("/matchmaking/invite/set",
		{{"matchID", lobbyID}, {"providerIds", recipientIDs}, {"type", ToStringOverride(lobbyType)}, {"metadata", inviteMetadata},
			{"expiresIn", expiry}},
		LobbyInviteModel::DeserialiseVessaResponse);
}

Task<LobbyInvites> Matchmaking_GetInvites::Call(const Texts& recipientIDs, LobbyInviteModel::InviteType lobbyType) const
{
	return Send<LobbyInvites>("/matchmaking/invite/get", {{"providerIds", recipientIDs}, {"type", ToStringOverride(lobbyType)}},
		LobbyInviteModel::DeserialiseVessaResponse);
}

Task<LobbyInvites> Matchmaking_RemoveInvites::Call(
	const std::string& lobbyID, const std::string& recipientID, LobbyInviteModel::InviteType lobbyType) const
{
	// Takes a single recipient, so the key is "providerId" here.
	return Send<LobbyInvites>("/matchmaking/invite/remove",
		{{"matchID", lobbyID}, {"providerId", recipientID}, {"type", ToStringOverride(lobbyType)}},
		LobbyInviteModel::DeserialiseVessaResponse);
}

Task<MatchmakingSwarmFindResponse> Matchmaking_Swarm_Find::Call(const MatchmakingSwarmFindParameters& parameters) const
{
	// The optional values are listed even when they are not set, unlike those of a QuickMatch.
	return Send<MatchmakingSwarmFindResponse>("/matchmaking/swarm/find",
		{{"mmv", parameters.matchmakingVersions}, {"gameMode", parameters.gameMode}, {"scaleRule", parameters.scaleRule},
			{"preferredSwarm", parameters.preferredSwarm}});
}

Task<JsonValue> Matchmaking_UpdateMetadata::Call(
	const std::string& lobbyID, const std::string& ownerID, const OrderedMap<std::string, JsonValue>& metadata) const
{
	return Send<JsonValue>("/matchmaking/metadata/update", {{"matchID", lobbyID}, {"owner", ownerID}, {"metadata", metadata}},
		[](const JsonValue& reply) {
			// The result is read from the lobby in the reply, not from the metadata passed in, so
			// it can hold entries that the caller did not send. Relay keys are taken out first,
			// then "_model".
			return LobbyModel::WithoutRelayKeys(reply.Require("match")["metadata"]).Without({"_model"});
		});
}

} // namespace Vessa
