/*
 * Describes what the boss rush requests send and what their replies carry. Where a reply has a
 * Success of its own, it asks for the payload as well as the lack of an error, so code that has
 * checked it may dereference the payload.
 */
#pragma once

#include "orvel/guilds/event_requests.h"
#include "orvel/models/responses.h"

namespace Orvel {

struct SubmittedScore {
	bool operator==(const SubmittedScore&) const = default;

	uint64_t Damage = 0;
	uint8_t Stage = 0;
	int32_t DaysSinceEventStart = 0;

	FIELDS(Damage, Stage, DaysSinceEventStart)
};

// The player's own share of a boss rush.
struct BossRushPlayerStatus {
	// No list differs from an empty one: only the latter is an answer.
	std::optional<std::vector<SubmittedScore>> SubmittedScores;
	// 0 means that the entry is not known, as it does for GuildEntryId.
	uint64_t UserEntryId = 0;

	FIELDS(SubmittedScores, UserEntryId)
};

// How far the guild has come.
struct BossRushGuildStatus {
	uint64_t CurrentStageScore = 0;
	OrderedMap<std::string, uint64_t> PlayerTotalScores;
	uint64_t GuildEntryId = 0;
	uint8_t CurrentStage = 0;
	std::optional<uint64_t> LatestScoreId;

	FIELDS(CurrentStageScore, PlayerTotalScores, GuildEntryId, CurrentStage, LatestScoreId)
};

// Joins the player's share and the guild's progress in one flat record. It converts to either
// base, which is how the guild's part gets into the cache.
struct BossRushStatus : BossRushPlayerStatus, BossRushGuildStatus {
	FIELDS(SubmittedScores, CurrentStageScore, PlayerTotalScores, GuildEntryId, UserEntryId, CurrentStage, LatestScoreId)
};

// BR_SubmitScore fills this by position, base first, so the order of the members matters.
struct BossRushScoreRequest : BaseSignedInRequest {
	uint32_t Score = 0;
	uint8_t Stage = 0;
	bool IsDebug = false;
	int32_t GameId = 0;
	float Ce = 0;
	float Cs = 0;

	FIELDS_WITH_BASE(BaseSignedInRequest, Score, Stage, IsDebug, GameId, Ce, Cs)
};

// Also filled by position. It names no day, so the caller's day does not reach the server.
struct BossRushGetScoresRequest : BaseSignedInRequest {
	uint8_t Stage = 0;

	FIELDS_WITH_BASE(BaseSignedInRequest, Stage)
};

struct BossRushScoreResponse : EndpointResponseBase {
	bool Success() const { return !Error && BossRushStatus; }

	// The member hides the type of the same name, so the type is written with its namespace.
	std::optional<Orvel::BossRushStatus> BossRushStatus;
	bool IsKillingBlow = false;
	// Decides whether the scores in the status replace the held ones.
	bool IsScoreSubmitted = false;
	uint32_t ScoreIncrement = 0;

	FIELDS_WITH_BASE(EndpointResponseBase, BossRushStatus, IsKillingBlow, IsScoreSubmitted, ScoreIncrement)
};

struct BossRushStatusResponse : EndpointResponseBase {
	bool Success() const { return !Error && BossRushGuildStatus; }

	std::optional<Orvel::BossRushGuildStatus> BossRushGuildStatus;

	FIELDS_WITH_BASE(EndpointResponseBase, BossRushGuildStatus)
};

struct BossRushCompletedTierResponse : EndpointResponseBase {
	int32_t CompletedTier = 0;

	FIELDS_WITH_BASE(EndpointResponseBase, CompletedTier)
};

struct BossRushPlayerScoresResponse : EndpointResponseBase {
	// An empty list of scores passes; a status without a list does not.
	bool Success() const { return !Error && PlayerStatus && PlayerStatus->SubmittedScores; }

	std::optional<BossRushPlayerStatus> PlayerStatus;

	FIELDS_WITH_BASE(EndpointResponseBase, PlayerStatus)
};

struct BossRushTeamTrophyClaimResponse : EndpointResponseBase {
	int32_t TeamTrophies = 0;

	FIELDS_WITH_BASE(EndpointResponseBase, TeamTrophies)
};

struct LeaderboardRewardsClaimResponse : RewardsClaimResponse {
	// These stay at -1 until something fills them, which keeps them apart from a figure of 0.
	int32_t PlayerRank = -1;
	int32_t TotalPlayers = -1;
	int32_t PlayerScore = -1;

	FIELDS_WITH_BASE(RewardsClaimResponse, PlayerRank, TotalPlayers, PlayerScore)
};

} // namespace Orvel
