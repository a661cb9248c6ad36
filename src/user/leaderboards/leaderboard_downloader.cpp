/*
 * Fetches the entries and ranks of leaderboards and puts the caches in front of the requests.
 * GetScores tries the file cache, then the scores service or the static document, and stores the
 * list after filtering and sorting it. GetRank asks the service for one rank and, near the top,
 * corrects it with the list from GetScores, so that a player's rank agrees with the place shown on
 * screen. ClearCache has to drop both caches, since the ranks are partly derived from the entries.
 */
#include "user/leaderboards/leaderboard_downloader.h"

#include "engine/net/web.h"
#include "settings/game_time.h"
#include "settings/leaderboard_metadata.h"
#include "user/leaderboards/leaderboard_caches.h"
#include "user/request_handler.h"
#include "user/zuv_player.h"
#include "vessa/client/caching/data_loaders.h"

#include <fmt/core.h>

namespace LeaderboardDownloader {
namespace {

using Vessa::RankModel;
using Vessa::ScoreModel;

// This is compared with the whole baseMessage, so it must match exactly for a forbidden document
// to count as a missing one.
constexpr const char* kForbidden = "status 403";

// The document's "data" is a text that is JSON again.
Scores ParseDocument(const std::string& document)
{
	const std::string data = Vessa::JsonValue::Parse(document).Require("data").As<std::string>();
	return Vessa::JsonValue::Parse(data).Require("scores")["equal"].As<Scores>();
}

Task<std::optional<Scores>> Fetch(Vessa::Api& api, std::string leaderboardId, ScoresQuery query)
{
	if (query.isHighPriority)
		co_return co_await api.scores_GetTopX.Call(leaderboardId, query.maxScores);
	co_return co_await DownloadAndParse(api.Environment(), api.apiParameters.appID, leaderboardId, query.maxScores);
}

// The service does not order equal scores by their time, as the lists do.
Task<RankModel> PlaceAmongTheTop(ZuvPlayer& player, std::string leaderboardId, std::string userId, RankModel rank)
{
	// The default query gives the list as the screens sort it, often straight from the cache.
	const Scores top = co_await GetScores(player, leaderboardId);
	const auto own = std::ranges::find(top, userId, &ScoreModel::userID);
	if (own == top.end())
		co_return rank;
	// If the service says 5 but the player's entry is the earliest of a tie that begins at index
	// 3, the rank becomes 3. The score comes from the same list, and only the total is kept from
	// the service.
	const auto place = static_cast<int32_t>(own - top.begin());
	co_return {.leaderboardID = leaderboardId, .userID = userId, .rank = place, .total = rank.total, .score = own->score};
}

} // namespace

Task<Scores> GetScores(ZuvPlayer& player, std::string leaderboardId, ScoresQuery query)
{
	// Held until the coroutine ends, because the player comes as a reference and is used across
	// waits.
	const auto owner = player.Shared();
	if (query.useCache) {
		const auto cached = LeaderboardScoreCache::Load(leaderboardId);
		if (cached && cached->IsValid(leaderboardId, query.isHighPriority, query.maxScores))
			co_return cached->scores;
	}

	const std::optional<Scores> fetched = co_await Fetch(player.GetVessa(), leaderboardId, query);
	// A missing document is not cached, so the next call asks again. A list that was fetched but
	// is empty does get stored.
	if (!fetched)
		co_return {};

	// The list is stored after sorting, so a cached answer has the same order as a fresh one.
	const LeaderboardScoreCache cache = {
		.id = leaderboardId,
		.scores = (query.ScoreSorting ? query.ScoreSorting : GetSortedScores)(*fetched, query.maxValidScore),
		.creationTime = ZuvTimeUtil::OnlineTime(),
		.isHighPriority = query.isHighPriority,
		.maxScores = query.maxScores,
	};
	cache.Store();
	co_return cache.scores;
}

Task<RankModel> GetRank(ZuvPlayer& player, std::string leaderboardId, RankQuery query)
{
	const auto owner = player.Shared();
	const std::string userId = player.HasVessaAccount() ? player.GetVessaAccount()->id : "";
	const RankModel noRank = {.leaderboardID = leaderboardId, .userID = userId, .rank = -1};
	if (userId.empty())
		co_return noRank;

	const std::string key = leaderboardId + "_spr_" + userId;
	// Turning useCache off only skips the stored rank; the fresh one still replaces it below.
	if (const auto cached = LeaderboardRankCache::Instance().Get(key); cached && query.useCache)
		co_return *cached;

	const auto response = co_await VessaRequestHandler::Request(player.GetVessa().scores_GetRank.Call(leaderboardId, userId));
	// A failed request is not cached, so the next call can try again. A successful answer without
	// a rank becomes -1 and is cached.
	if (!response.success)
		co_return noRank;

	RankModel rank = response.result.value_or(noRank);
	// With the default of 100 entries, ranks 0 to 99 are checked against the list; a rank of 100
	// or more lies beyond it.
	if (query.checkTimeStamps && rank.rank >= 0 && rank.rank < ScoresQuery().maxScores)
		rank = co_await PlaceAmongTheTop(player, leaderboardId, userId, rank);
	LeaderboardRankCache::Instance().Set(key, rank);
	co_return rank;
}

void ClearCache(const std::string& leaderboardId)
{
	LeaderboardScoreCache::Delete(leaderboardId);
	LeaderboardRankCache::Instance().ClearCache(leaderboardId);
}

Scores GetUnsortedScores(Scores serverScores, int32_t maxValidScore)
{
	// The bound itself is out: with 1000, a score of 999 stays and 1000 goes.
	std::erase_if(serverScores, [&](const ScoreModel& entry) { return entry.score < 0 || entry.score >= maxValidScore; });
	return serverScores;
}

Scores GetSortedScores(Scores serverScores, int32_t maxValidScore)
{
	Scores scores = GetUnsortedScores(std::move(serverScores), maxValidScore);
	// Entries with equal score and equal time keep the order in which the server sent them.
	std::ranges::stable_sort(scores, [](const ScoreModel& a, const ScoreModel& b) {
		if (a.score != b.score)
			return a.score > b.score;
		return GetTimeStamp(a.metadata.value_or("")) < GetTimeStamp(b.metadata.value_or(""));
	});
	return scores;
}

Task<std::optional<Scores>> DownloadAndParse(
	Vessa::Environments environment, int32_t appId, std::string leaderboardId, int32_t maxScores)
{
	// The id is one step of the path, whatever it holds.
	const std::string folder =
		Vessa::GetUriForPriorityCdn(environment, fmt::format("/storage/static/appdocs/{}/leaderboards", appId));
	const auto loader = std::make_shared<Vessa::Client::HttpDataLoader>(folder + '/' + Web::EscapeUrl(leaderboardId) + ".json");
	try {
		Scores scores = ParseDocument((co_await loader->Get(leaderboardId)).data);
		// The clamp lets resize only shorten the list: 40 entries stay 40 when 100 are wanted, and
		// a negative count gives none.
		scores.resize(std::clamp<int32_t>(maxScores, 0, scores.size()));
		co_return scores;
	} catch (const Vessa::NotFoundException&) {
		co_return std::nullopt;
	} catch (const Vessa::NetworkException& failure) {
		// Other network failures go on to the caller, so that a lost connection is not taken for a
		// missing board.
		if (failure.baseMessage != kForbidden)
			throw;
		co_return std::nullopt;
	}
}

int64_t GetTimeStamp(std::string_view metadataString)
{
	return BaseLeaderboardMetadata::GetTimeStamp(metadataString);
}

std::string GetTimeStampMetadata()
{
	BaseLeaderboardMetadata metadata;
	metadata.SetDate(ZuvTimeUtil::OnlineTime());
	return metadata.Write();
}

} // namespace LeaderboardDownloader
