/*
 * Sends a guild member's requests to the territory contest and keeps what the replies teach.
 * Registering or searching yields the player's ids for an event, which go into CtConfig;
 * SendSignedIn later copies them from there into the requests that need them. Status, tickets and
 * relics first look for missing ids by themselves, while the other signed-in requests leave that
 * to the caller. Instance ids, stances and failed searches go through caches, so some calls end
 * without asking the server.
 */
#include "orvel/territory/ct_web_requests.h"

#include "common/basics/strings.h"
#include "orvel/endpoint_paths.h"
#include "orvel/territory/ct_caches.h"
#include "orvel/territory/ct_requests.h"
#include "orvel/territory/ct_web_request.h"
#include "orvel/territory/map/ct_tile.h"
#include "vessa/client/player.h"

// The player may be used after a wait: a coroutine keeps its first argument in memory (see KeptByTasks).
namespace Orvel::CtWebRequests {
namespace {

namespace Ct = EndpointPaths::Guilds::Ct;
namespace Guild = EndpointPaths::Guilds::Guild;
using CtWebRequest::GetFromCtApi;

constexpr char kNoEventId[] = "NOT_REQUIRED";
constexpr char kUnknownItem[] = "n";

// The player's ids stay unset until SendSignedIn adds them; CT_Register sends the request without
// them.
BaseSignedInRequest ForEvent(const std::string& eventId)
{
	return {{eventId}};
}

NodeIdRequest ForNode(const std::string& eventId, int32_t nodeId)
{
	return {ForEvent(eventId), nodeId};
}

// Adds the held ids to the request.
template <class Response, class Request>
Task<Response> SendSignedIn(const char* path, Request request, std::string playerId)
{
	// The ids are copied only after this wait. Copied before it, they could be older than the ones
	// that were checked.
	co_await CtConfig::ValidateBaseIds(request.EventId);
	request.UserServerIds = CtConfig::Current().UserServerIds;
	co_return co_await GetFromCtApi<Response>(path, std::move(request), playerId);
}

void SetEventDataConfig(const UserServerIdsResponse& response, const std::string& guildId, const std::string& eventId)
{
	// A refusal leaves the held ids as they are.
	if (!response.Success())
		return;
	CtConfig::SetEventData(eventId, response.UserServerIds);
	CacheInstanceId(guildId, eventId, response.UserServerIds->CtInstanceId);
}

template <class Request>
Task<UserServerIdsResponse> AskForIds(const char* path, Request request, std::string playerId)
{
	// Read before the wait: the current guild may change while the reply is on its way, and the
	// reply belongs to the guild that asked. AskForStance does the same.
	const std::string guildId = GuildConfig::Current().GuildId;
	const auto response = co_await GetFromCtApi<UserServerIdsResponse>(path, request, playerId);
	SetEventDataConfig(response, guildId, request.EventId);
	CacheOrClearFailedResponse(response, guildId, playerId, request.EventId);
	co_return response;
}

template <class Request>
Task<CompetitiveResponse> AskForStance(const char* path, Request request, std::string playerId)
{
	const std::string guildId = GuildConfig::Current().GuildId;
	const auto response = co_await GetFromCtApi<CompetitiveResponse>(path, request, playerId);
	CacheCompetitiveResponse(response, guildId, request.EventId);
	co_return response;
}

// The tile's game type, kind and relic, then the caller's own items.
std::string MiscText(const CtTile* tile, const Texts& extraItems)
{
	// A null tile with the extra items a and b gives "n,n,n,a,b", so the first three places keep
	// their meaning.
	const auto number = [](auto member) { return std::to_string(static_cast<int32_t>(member)); };
	// A tile may have no base rules, as the map generator makes none for a team's start; then only
	// the first item is unknown.
	Texts items = {tile && tile->BaseRules() ? number(tile->BaseRules()->GameType) : kUnknownItem,
		tile ? number(tile->TileType) : kUnknownItem, tile ? number(tile->RelicType) : kUnknownItem};
	items.insert(items.end(), extraItems.begin(), extraItems.end());
	return Strings::Join(items, ",");
}

} // namespace

// Asks the server even when ids are held or a search has failed before. This is no coroutine, so
// the refresh happens in the call itself.
Task<RegisterResponse> CT_Register(const Player& player, std::string eventId)
{
	CtConfig::RefreshEventData(eventId);
	return AskForIds(Ct::Register, ForEvent(eventId), player.ID());
}

Task<SearchUserIdsResponse> CT_SearchUser(const Player& player, std::string eventId)
{
	CtConfig::RefreshEventData(eventId);
	// A remembered failure is answered before the held ids are looked at, and without a request.
	if (const MaybeText error = TryGetCachedFailedSearchResponse(player.ID(), eventId))
		co_return SearchUserIdsResponse{{.Error = error}};
	if (CtConfig::HasValidIds())
		co_return SearchUserIdsResponse{{}, CtConfig::Current().UserServerIds};
	co_return co_await AskForIds(Ct::Search::UserIds, BaseEventRequest{eventId}, player.ID());
}

Task<StatusResponse> CT_GetStatus(const Player& player, std::string eventId, bool canRegister)
{
	if (!CtConfig::HasValidIds()) {
		// With canRegister, asking for the status also enters the player in the event; without it,
		// the ids are only looked up.
		const auto ids = co_await (canRegister ? CT_Register(player, eventId) : CT_SearchUser(player, eventId));
		// Only an error with a text ends the call here. Any other reply goes on to SendSignedIn,
		// whose check of the ids decides.
		if (ids.Error && !ids.Error->empty())
			co_return StatusResponse{{.Error = ids.Error}};
	}
	co_return co_await SendSignedIn<StatusResponse>(Ct::Status::Instance, ForEvent(eventId), player.ID());
}

Task<TicketResponse> CT_GetTicketStatus(const Player& player, std::string eventId)
{
	if (!CtConfig::HasValidIds()) {
		// While the event is noted here, a player without ids gets NoTickets() at once, with no
		// second search.
		if (CtConfig::Current().CheckedEventIds.contains(eventId))
			co_return TicketResponse::NoTickets();
		const SearchUserIdsResponse ids = co_await CT_SearchUser(player, eventId);
		// Noted only after the search is over, so one that throws is tried again by the next call.
		CtConfig::Current().CheckedEventIds.insert(eventId);
		if (!ids.Success())
			co_return TicketResponse::NoTickets();
	}
	co_return co_await SendSignedIn<TicketResponse>(Ct::Ticket::Status, ForEvent(eventId), player.ID());
}

Task<RelicsResponse> CT_GetRelics(const Player& player, std::string eventId)
{
	// The reply is dropped because a successful search leaves the ids in CtConfig, which is asked
	// next. A failed one ends as a reply with neither relics nor an error.
	if (!CtConfig::HasValidIds())
		co_await CT_SearchUser(player, eventId);
	if (!CtConfig::HasValidIds())
		co_return RelicsResponse{};
	co_return co_await SendSignedIn<RelicsResponse>(Ct::Relics::Get, ForEvent(eventId), player.ID());
}

// Like the other functions here that take eventId by reference, this is no coroutine: the request
// copies the text before the task is returned. As a coroutine it would have to take the id by
// value.
Task<NodeStatusResponse> CT_GetNodeStatus(const Player& player, const std::string& eventId, int32_t nodeId)
{
	return SendSignedIn<NodeStatusResponse>(Ct::Status::Node, ForNode(eventId, nodeId), player.ID());
}

Task<TicketResponse> CT_ClaimGuildTicket(const Player& player, const std::string& eventId)
{
	return SendSignedIn<TicketResponse>(Ct::Ticket::Claim, ForEvent(eventId), player.ID());
}

Task<TicketResponse> CT_PurchaseTicket(const Player& player, const std::string& eventId)
{
	return SendSignedIn<TicketResponse>(Ct::Ticket::Purchase, ForEvent(eventId), player.ID());
}

Task<ActivityResponse> CT_GetActivity(const Player& player, const std::string& eventId)
{
	return SendSignedIn<ActivityResponse>(Ct::Activity::Get, ForEvent(eventId), player.ID());
}

Task<EmptyResponse> CT_SetActivity(
	const Player& player, const std::string& eventId, NodeActivityType nodeActivityType, int32_t nodeId)
{
	const NodeActivityRequest request = {ForNode(eventId, nodeId), nodeActivityType};
	return SendSignedIn<EmptyResponse>(Ct::Activity::Set, request, player.ID());
}

Task<BonusRewardClaimResponse> CT_ClaimBonusRewards(const Player& player, const std::string& eventId)
{
	return SendSignedIn<BonusRewardClaimResponse>(Ct::User::ClaimBonusRewards, ForEvent(eventId), player.ID());
}

Task<EmptyResponse> CT_StartScore(
	const Player& player, const std::string& eventId, int32_t nodeId, const CtTile* ctTile, const Texts& misc)
{
	// The tile is read here, before the task is returned, so it need not outlive the call.
	const StartScoreRequest request = {ForNode(eventId, nodeId), MiscText(ctTile, misc)};
	return SendSignedIn<EmptyResponse>(Ct::Score::Start, request, player.ID());
}

Task<SetScoreResponse> CT_SetScore(const Player& player, const std::string& eventId, int32_t nodeId, int32_t score,
	int32_t gameId, const MaybeText& playerMetadata, const MaybeText& guildMetadata, const CtTile* ctTile, const Texts& misc)
{
	const SetScoreRequest request = {
		ForNode(eventId, nodeId), score, playerMetadata, guildMetadata, MiscText(ctTile, misc), gameId};
	return SendSignedIn<SetScoreResponse>(Ct::Score::Set, request, player.ID());
}

Task<SearchInstanceResponse> CT_GetInstanceId(const Player& player, std::string eventId)
{
	if (GuildConfig::Current().GuildId.empty() || eventId.empty())
		throw Vessa::InvalidOperationException("Can't find instance for empty guildId/eventId");
	if (const auto known = TryGetCachedInstanceId(eventId))
		co_return SearchInstanceResponse{{}, *known};

	const std::string guildId = GuildConfig::Current().GuildId;
	const auto response =
		co_await GetFromCtApi<SearchInstanceResponse>(Ct::Search::Instance, BaseEventRequest{eventId}, player.ID());
	// Only a found instance is kept, so after a failure the next call asks again.
	if (response.Success())
		CacheInstanceId(guildId, eventId, response.InstanceId);
	co_return response;
}

Task<CompetitiveResponse> CT_GetCompetitiveStatus(const Player& player, std::string eventId)
{
	if (const auto known = TryGetCachedCompetitiveResponse(eventId))
		co_return *known;
	co_return co_await AskForStance(Ct::Competitive::Get, BaseEventRequest{eventId}, player.ID());
}

// Asks without a look at the cached stance; the reply then goes to the cache through AskForStance.
Task<CompetitiveResponse> CT_SetCompetitiveStance(const Player& player, std::string eventId, bool isCompetitive)
{
	return AskForStance(Ct::Competitive::SetStance, CompetitiveStanceRequest{{std::move(eventId)}, isCompetitive}, player.ID());
}

// Sent through GetFromCtApi directly, as a KickRequest has no place for the player's ids.
Task<KickResponse> CT_KickPlayer(const Player& player, const std::string& guildMemberId)
{
	return GetFromCtApi<KickResponse>(Guild::Kick, KickRequest{{kNoEventId}, guildMemberId}, player.ID());
}

Task<EmptyResponse> CT_KickPlayerUndo(const Player& player, const std::string& guildMemberId)
{
	return GetFromCtApi<EmptyResponse>(Guild::KickUndo, KickRequest{{kNoEventId}, guildMemberId}, player.ID());
}

} // namespace Orvel::CtWebRequests
