/*
 * Carries the territory contest's replies, each of which adds its own payload to
 * EndpointResponseBase and its Error. A reply with a Success() asks for a usable payload as well
 * as for no error, and the request functions rely on that before they store ids. The others leave
 * it to the caller to look at Error and at the payload. A reply can also be made on the client,
 * for a player who has no part in the event.
 */
#pragma once

// A refusal is a reply like any other: ask Success().

#include "orvel/guilds/event_requests.h"
#include "orvel/models/responses.h"
#include "orvel/territory/instance_activity.h"
#include "orvel/territory/map/node_status.h"
#include "orvel/territory/settings/relics.h"

namespace Orvel {

NAMED_ENUM(EventStatus, int32_t, Pending, Running, Completed);
NAMED_ENUM(CompetitiveStatus, int32_t, None, Stanced, Registered);
NAMED_ENUM(KickResult, int32_t, Failed, Kicked, Queued);

// A game on a node costs a ticket: one of the player's allowance, one from the guild's pool or a bought one.
struct TicketStatus {
	// The three kinds added up, but never more than GuildTicketAllowance: 2 + 3 + 1 under an
	// allowance of 4 gives 4. While the allowance is 0, counts of 0 or more also give 0.
	int32_t TotalAvailable() const;

	int32_t AvailableFromPersonal = 0;
	int32_t AvailableFromGuild = 0;
	int32_t AvailableFromPurchase = 0;

	// The most that the player may hold in all.
	int32_t GuildTicketAllowance = 0;
	int32_t RefilCount = 0;
	// NoTickets() sets this, NextPersonalRefillAt and PurchaseAvailableAt to the end of time
	// instead of leaving them empty.
	std::optional<DateTime> NextRefillAt;
	std::optional<DateTime> NextPersonalRefillAt;
	int32_t AvailableForPurchase = 0;
	std::optional<DateTime> PurchaseAvailableAt;
	int32_t GuildTickets = 0;

	FIELDS(AvailableFromPersonal, AvailableFromGuild, AvailableFromPurchase, GuildTicketAllowance, RefilCount, NextRefillAt,
		NextPersonalRefillAt, AvailableForPurchase, PurchaseAvailableAt, GuildTickets)
};

// One of the guilds that share a map.
struct GuildInfo {
	std::string GuildId;
	int32_t Index = 0;
	int32_t HomeNode = 0;

	FIELDS(GuildId, Index, HomeNode)
};

struct GuildCompetitiveStatus {
	Texts PlayerIds;
	// Written with its namespace because the member has the name of its type and hides it in the
	// struct.
	Orvel::CompetitiveStatus CompetitiveStatus = {};
	std::string EventId;

	FIELDS(PlayerIds, CompetitiveStatus, EventId)
};

struct UserServerIdsResponse : EndpointResponseBase {
	// The order matters: the ids are looked into only once they are known to be there.
	// SetEventDataConfig dereferences them after this, with no check of its own.
	bool Success() const { return !Error && UserServerIds && UserServerIds->IsValidForCt(); }

	std::optional<Orvel::UserServerIds> UserServerIds;

	FIELDS_WITH_BASE(EndpointResponseBase, UserServerIds)
};

using RegisterResponse = UserServerIdsResponse;
using SearchUserIdsResponse = UserServerIdsResponse;

struct SearchInstanceResponse : EndpointResponseBase {
	// Here 0 counts as an instance, so the field starts at -1 to make an unfilled reply fail.
	bool Success() const { return !Error && InstanceId >= 0; }

	int32_t InstanceId = -1;

	FIELDS_WITH_BASE(EndpointResponseBase, InstanceId)
};

struct StatusResponse : EndpointResponseBase {
	// Stricter than SearchInstanceResponse: 0, the value in an unfilled reply, is no instance
	// here.
	bool Success() const { return !Error && InstanceId > 0; }
	// One listed id is enough.
	bool IsCompetitive() const { return !CompetitivePlayerIds.empty(); }

	bool IsRegistered = false;
	int32_t InstanceId = 0;
	Orvel::EventStatus EventStatus = {};
	Orvel::TicketStatus TicketStatus;
	std::vector<GuildInfo> GuildInfos;
	std::map<int32_t, NodeStatus> CapturedNodes;
	std::optional<Orvel::InstanceActivity> InstanceActivity;
	std::vector<TerritoryContestRelicType> Relics;
	bool CanClaimBonusRewards = false;
	std::optional<DateTime> NextBonusRewardsAt;
	uint8_t ClaimedBonusRewardCount = 0;
	Texts CompetitivePlayerIds;
	std::optional<int64_t> Ts;

	FIELDS_WITH_BASE(EndpointResponseBase, IsRegistered, InstanceId, EventStatus, TicketStatus, GuildInfos, CapturedNodes,
		InstanceActivity, Relics, CanClaimBonusRewards, NextBonusRewardsAt, ClaimedBonusRewardCount, CompetitivePlayerIds, Ts)
};

struct NodeStatusResponse : EndpointResponseBase {
	std::optional<Orvel::NodeStatus> NodeStatus;

	FIELDS_WITH_BASE(EndpointResponseBase, NodeStatus)
};

struct TicketResponse : EndpointResponseBase {
	// For a player outside the event: no tickets, and none to come.
	static TicketResponse NoTickets();

	TicketStatus Tickets;

	FIELDS_WITH_BASE(EndpointResponseBase, Tickets)
};

struct SetScoreResponse : EndpointResponseBase {
	// A submitted score costs the ticket whether or not the node was captured.
	bool IsTicketConsumed() const { return IsScoreSubmitted; }

	bool IsNodeCaptured = false;
	std::optional<Orvel::NodeStatus> NodeStatus;
	std::optional<Orvel::NodeStatus> PreviousNodeStatus;
	bool IsScoreSubmitted = false;
	int32_t ScoreToBeat = 0;
	bool WasGuildTicket = false;
	bool IsCompetitive = false;
	std::optional<int64_t> Ts;

	FIELDS_WITH_BASE(EndpointResponseBase, IsNodeCaptured, NodeStatus, PreviousNodeStatus, IsScoreSubmitted, ScoreToBeat,
		WasGuildTicket, IsCompetitive, Ts)
};

struct ActivityResponse : EndpointResponseBase {
	std::optional<Orvel::InstanceActivity> InstanceActivity;

	FIELDS_WITH_BASE(EndpointResponseBase, InstanceActivity)
};

struct RelicsResponse : EndpointResponseBase {
	// Absent differs from empty: CT_GetRelics leaves it absent for a player without ids.
	std::optional<std::vector<TerritoryContestRelicType>> GuildRelics;

	FIELDS_WITH_BASE(EndpointResponseBase, GuildRelics)
};

struct BonusRewardClaimResponse : EndpointResponseBase {
	int32_t TeamTrophies = 0;

	FIELDS_WITH_BASE(EndpointResponseBase, TeamTrophies)
};

struct CompetitiveResponse : EndpointResponseBase {
	std::optional<Orvel::GuildCompetitiveStatus> GuildCompetitiveStatus;

	FIELDS_WITH_BASE(EndpointResponseBase, GuildCompetitiveStatus)
};

struct KickResponse : EndpointResponseBase {
	Orvel::KickResult KickResult = {};

	FIELDS_WITH_BASE(EndpointResponseBase, KickResult)
};

} // namespace Orvel
