/*
 * Carries what the territory contest's calls send, with the event and the player's ids in the
 * bases. The callers fill these structs by position, so the order of the members matters as much
 * as their types.
 */
#pragma once

#include "orvel/guilds/event_requests.h"
#include "orvel/territory/instance_activity.h"

// The server checks the ranges of node ids and scores.
namespace Orvel {

struct NodeIdRequest : BaseSignedInRequest {
	int32_t NodeId = 0;

	FIELDS_WITH_BASE(BaseSignedInRequest, NodeId)
};

struct NodeActivityRequest : NodeIdRequest {
	Orvel::NodeActivityType NodeActivityType = {};

	FIELDS_WITH_BASE(NodeIdRequest, NodeActivityType)
};

struct StartScoreRequest : NodeIdRequest {
	std::string Misc;

	FIELDS_WITH_BASE(NodeIdRequest, Misc)
};

struct SetScoreRequest : NodeIdRequest {
	int32_t Score = 0;
	Vessa::MaybeText PlayerMetadata;
	Vessa::MaybeText GuildMetadata;
	std::string Misc;
	// Comes last, after Misc, though CT_SetScore takes it before the metadata.
	int32_t GameId = 0;

	FIELDS_WITH_BASE(NodeIdRequest, Score, PlayerMetadata, GuildMetadata, Misc, GameId)
};

struct CompetitiveStanceRequest : BaseEventRequest {
	bool IsCompetitive = false;

	FIELDS_WITH_BASE(BaseEventRequest, IsCompetitive)
};

struct KickRequest : BaseEventRequest {
	std::string GuildMemberId;

	FIELDS_WITH_BASE(BaseEventRequest, GuildMemberId)
};

} // namespace Orvel
