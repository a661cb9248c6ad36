/*
 * Reads and sets leaderboard scores and handles the social accounts linked to them. The Scores
 * calls let PathForCaller choose the path, and those that concern one user send NoVessaID() when
 * no user is given. Score lists arrive inside a ScoreListModel, of which ReadEqualScores passes on
 * one part.
 */
#include "vessa/endpoints/scores.h"

#include <algorithm>

namespace Vessa {
namespace {

constexpr std::string_view kFamily = "leaderboard";

// The service holds scores as doubles.
constexpr int64_t kExactLimit = int64_t(1) << 53;

std::vector<ScoreModel> ReadEqualScores(const JsonValue& reply)
{
	// Only the equal list is passed on; whatever else the model holds is dropped.
	return reply.Require("scores").As<ScoreListModel>().equal;
}

} // namespace

Task<LeaderboardModel> Scores_GetNeighbours::Call(const std::string& leaderboardID, int32_t limit, const MaybeText& userID) const
{
	return Send<LeaderboardModel>(PathForCaller(kFamily, "neighbours"),
		{{"leaderboardID", leaderboardID}, {"limit", limit}, {"userID", userID.value_or(NoVessaID())}});
}

Task<std::optional<RankModel>> Scores_GetRank::Call(const std::string& leaderboardID, const MaybeText& userID) const
{
	// The optional lets a user without a rank be told from one with a rank.
	return Send<std::optional<RankModel>>(
		PathForCaller(kFamily, "rank"), {{"leaderboardID", leaderboardID}, {"userID", userID.value_or(NoVessaID())}}, "rank");
}

Task<std::vector<RankModel>> Scores_GetRanks::Call(const std::string& leaderboardID, const Texts& userIDs) const
{
	return Send<std::vector<RankModel>>(
		PathForCaller(kFamily, "ranks"), {{"leaderboardID", leaderboardID}, {"userIDs", userIDs}}, "ranks");
}

Task<std::vector<ScoreModel>> Scores_GetScores::Call(
	const std::string& leaderboardID, const Texts& userIDs, const MaybeText& ownUserID) const
{
	return Send<std::vector<ScoreModel>>(PathForCaller(kFamily, "scores"),
		{{"leaderboardID", leaderboardID}, {"userIDs", userIDs}, {"userID", ownUserID.value_or(NoVessaID())}}, ReadEqualScores);
}

Task<std::vector<ScoreModel>> Scores_GetTopX::Call(const std::string& leaderboardID, int32_t limit) const
{
	return Send<std::vector<ScoreModel>>(
		PathForCaller(kFamily, "top"), {{"leaderboardID", leaderboardID}, {"limit", limit}}, ReadEqualScores);
}

Task<ScoreModel> Scores_Set::Call(const std::string& leaderboardID, int64_t score, const MaybeText& metadata,
	const MaybeText& setModifier, TimeSpan expiresIn, const MaybeText& userID, const MaybeText& eventID) const
{
	// Doubles hold each whole number exactly only up to 2^53, so the score is clamped to
	// -9007199254740992 through 9007199254740991. A score of 10000000000000000 is thus sent as
	// 9007199254740991, without an error. The event is left out if unset, while metadata and
	// setModifier are listed regardless.
	return Send<ScoreModel>(PathForCaller(kFamily, "set"),
		{{"leaderboardID", leaderboardID}, {"score", std::clamp(score, -kExactLimit, kExactLimit - 1)}, {"metadata", metadata},
			{"setModifier", setModifier}, {"expiresIn", expiresIn}, {"userID", userID.value_or(NoVessaID())},
			IfNotNull("event", eventID)},
		"score");
}

Task<OauthTokensModel> Social_Status::Call() const
{
	return Send<OauthTokensModel>("/social/status");
}

Task<> Social_Reconnect::Call(SocialLeaderboardProvider provider, const std::string& token) const
{
	// The choice below knows just two cases, so an undefined provider would go out as "tw" without
	// this check. Call is no coroutine, so the exception leaves it at once and not when the task
	// is awaited.
	if (!IsDefined(provider))
		throw std::invalid_argument("Social_Reconnect:: undefined provider: " + ToString(provider));
	return Post("/social/reconnect",
		{{"provider", provider == SocialLeaderboardProvider::FACEBOOK ? "fb" : "tw"}, {"accessToken", token}});
}

Task<std::vector<ScoreModel>> Social_GetLeaderboard::Call(const std::string& type, const std::string& name) const
{
	return Send<std::vector<ScoreModel>>(
		"/social/leaderboard/get", {{"type", type}, {"leaderboard", name}}, [](const JsonValue& reply) {
			// While the board is not loaded, a null value is converted in place of "scores", so
			// whatever the reply holds there is not used.
			return (reply["loaded"].As<bool>() ? reply["scores"] : JsonValue()).As<std::vector<ScoreModel>>();
		});
}

} // namespace Vessa
