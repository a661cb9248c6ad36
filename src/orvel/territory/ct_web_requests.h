#pragma once

#include "orvel/territory/ct_responses.h"
#include "orvel/web_requests.h"

namespace Orvel {
struct CtTile;
}

// What a guild's member asks of the territory contest. Every request needs a guild in GuildConfig.
namespace Orvel::CtWebRequests {

using WebRequests::Player;

// These two learn the player's ids in an event, which CtConfig then holds.
Task<RegisterResponse> CT_Register(const Player& player, std::string eventId);
Task<SearchUserIdsResponse> CT_SearchUser(const Player& player, std::string eventId);

// These three look for the ids when none are held. A player who has none has no tickets and no relics, which is no error.
Task<StatusResponse> CT_GetStatus(const Player& player, std::string eventId, bool canRegister);
Task<TicketResponse> CT_GetTicketStatus(const Player& player, std::string eventId);
Task<RelicsResponse> CT_GetRelics(const Player& player, std::string eventId);

// These fail unless the ids of this event are held.
Task<NodeStatusResponse> CT_GetNodeStatus(const Player& player, const std::string& eventId, int32_t nodeId);
Task<TicketResponse> CT_ClaimGuildTicket(const Player& player, const std::string& eventId);
Task<TicketResponse> CT_PurchaseTicket(const Player& player, const std::string& eventId);
Task<ActivityResponse> CT_GetActivity(const Player& player, const std::string& eventId);
Task<EmptyResponse> CT_SetActivity(
	const Player& player, const std::string& eventId, NodeActivityType nodeActivityType, int32_t nodeId);
Task<BonusRewardClaimResponse> CT_ClaimBonusRewards(const Player& player, const std::string& eventId);

// So do these. The tile may be null.
Task<EmptyResponse> CT_StartScore(
	const Player& player, const std::string& eventId, int32_t nodeId, const CtTile* ctTile, const Texts& misc = {});
Task<SetScoreResponse> CT_SetScore(const Player& player, const std::string& eventId, int32_t nodeId, int32_t score,
	int32_t gameId, const MaybeText& playerMetadata, const MaybeText& guildMetadata, const CtTile* ctTile,
	const Texts& misc = {});

// These concern the whole guild, and need no ids.
Task<SearchInstanceResponse> CT_GetInstanceId(const Player& player, std::string eventId);
Task<CompetitiveResponse> CT_GetCompetitiveStatus(const Player& player, std::string eventId);
Task<CompetitiveResponse> CT_SetCompetitiveStance(const Player& player, std::string eventId, bool isCompetitive);
Task<KickResponse> CT_KickPlayer(const Player& player, const std::string& guildMemberId);
Task<EmptyResponse> CT_KickPlayerUndo(const Player& player, const std::string& guildMemberId);

} // namespace Orvel::CtWebRequests
