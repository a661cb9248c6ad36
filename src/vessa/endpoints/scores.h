/*
 * Declares the requests that read and set leaderboard scores, and the models their replies are
 * read into. Each request struct adds one const Call to EndpointBase and returns a Task, so a
 * caller gets the result by awaiting it. The models hold plain values with defaults, and FIELDS
 * lists the members that take part in the JSON exchange, so a new member has to be added there
 * too. ScoreModel is the common entry for neighbours, top lists, chosen users and social
 * leaderboards.
 */
#pragma once

#include "vessa/endpoints/endpoint.h"
#include "vessa/models/user.h"

namespace Vessa {

struct ScoreModel {
	std::string userID;
	// Stays 64 bits wide to match the score that Scores_Set takes; a 32-bit copy could not hold
	// values above 2147483647.
	int64_t score = 0;
	bool isNew = false;
	MaybeText metadata;

	FIELDS(userID, score, isNew, metadata)
};

struct ScoreListModel {
	std::vector<ScoreModel> above;
	std::vector<ScoreModel> equal;
	std::vector<ScoreModel> below;

	FIELDS(above, equal, below)
};

struct LeaderboardModel {
	std::string leaderboardID;
	ScoreListModel scores;

	FIELDS(leaderboardID, scores)
};

struct RankModel {
	std::string leaderboardID;
	std::string userID;
	int32_t rank = 0;
	int32_t total = 0;
	int64_t score = 0;

	FIELDS(leaderboardID, userID, rank, total, score)
};

// Leaderboards work with and without an account. A user that is left out is this device.
struct Scores_GetNeighbours : EndpointBase {
	Task<LeaderboardModel> Call(const std::string& leaderboardID, int32_t limit, const MaybeText& userID = {}) const;
};

// The result is optional, so check it before reading the rank. A RankModel with its defaults would
// show rank 0 of 0, which could pass for an answer.
struct Scores_GetRank : EndpointBase {
	Task<std::optional<RankModel>> Call(const std::string& leaderboardID, const MaybeText& userID = {}) const;
};

struct Scores_GetRanks : EndpointBase {
	Task<std::vector<RankModel>> Call(const std::string& leaderboardID, const Texts& userIDs) const;
};

struct Scores_GetScores : EndpointBase {
	Task<std::vector<ScoreModel>> Call(
		const std::string& leaderboardID, const Texts& userIDs, const MaybeText& ownUserID = {}) const;
};

struct Scores_GetTopX : EndpointBase {
	Task<std::vector<ScoreModel>> Call(const std::string& leaderboardID, int32_t limit) const;
};

struct Scores_Set : EndpointBase {
	Task<ScoreModel> Call(const std::string& leaderboardID, int64_t score, const MaybeText& metadata,
		const MaybeText& setModifier, TimeSpan expiresIn, const MaybeText& userID = {}, const MaybeText& eventID = {}) const;
};

NAMED_ENUM(SocialLeaderboardProvider, int32_t, FACEBOOK, TWITCH);

struct Social_Status : EndpointBase {
	Task<OauthTokensModel> Call() const;
};

struct Social_Reconnect : EndpointBase {
	Task<> Call(SocialLeaderboardProvider provider, const std::string& token) const;
};

struct Social_GetLeaderboard : EndpointBase {
	Task<std::vector<ScoreModel>> Call(const std::string& type, const std::string& name) const;
};

} // namespace Vessa
