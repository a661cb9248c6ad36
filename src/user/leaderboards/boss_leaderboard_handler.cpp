/*
 * Reads boss event boards for the current player through LeaderboardDownloader and shapes the
 * answers for display. The loaders catch standard exceptions and return an empty or marked result,
 * so callers need no error handling of their own. Entry metadata passes through ReadMetadata and
 * WriteMetadata, which carry the avatar and the medals.
 */
#include "user/leaderboards/boss_leaderboard_handler.h"

#include "common/basics/debug.h"
#include "common/basics/exceptions.h"
#include "orvel/models/bosses.h"
#include "settings/game_time.h"
#include "user/game.h"
#include "user/leaderboards/leaderboard_downloader.h"
#include "user/zuv_player.h"

namespace BossBattleLeaderboardHandler {
namespace {

// While the game restarts there is nobody to ask for.
Task<LeaderboardDownloader::Scores> TopEntries(std::string leaderboardId)
{
	// This shared pointer keeps the player alive during the request, which only takes a reference.
	const auto player = Game::Player();
	if (!player)
		co_return {};
	co_return co_await LeaderboardDownloader::GetScores(*player, leaderboardId);
}

} // namespace

BossBattleLeaderboardScore BossBattleLeaderboardScore::ParseScore(const Vessa::ScoreModel& score)
{
	// An entry without metadata is read as an empty text, so it still becomes a score.
	const BossBattleLeaderboardMetadata metadata = ReadMetadata(score.metadata.value_or(""));
	return {.userID = score.userID, .score = score.score, .avatarId = metadata.avatarId, .medals = metadata.medals};
}

std::string GetLeaderboardId(const std::string& eventId)
{
	return Orvel::BossEventSettings::GetLeaderboardId(eventId);
}

std::string GetGlobalLeaderboardId(const std::string& eventId)
{
	return Orvel::BossEventSettings::GetGlobalLeaderboardId(eventId);
}

std::string GetDailyLeaderboardId(const std::string& eventId, int32_t dayIndex)
{
	return Orvel::BossEventSettings::GetDailyLeaderboardId(eventId, dayIndex);
}

Task<std::vector<BossBattleLeaderboardScore>> LoadScores(std::string leaderboardId)
{
	std::vector<BossBattleLeaderboardScore> scores;
	try {
		for (const Vessa::ScoreModel& entry : co_await TopEntries(leaderboardId)) {
			// Entries with a score of 0 are left out here, though they are part of the downloaded
			// list.
			if (entry.score > 0)
				scores.push_back(BossBattleLeaderboardScore::ParseScore(entry));
		}
	} catch (const std::exception&) {
		QMDebug::LogError("Failed loading scores! " + GetTypeAndMessage(std::current_exception()));
	}
	co_return scores;
}

Task<BossBattleLeaderboardRank> LoadRank(std::string playerVessaId, std::string leaderboardId)
{
	// The given id only labels a result that could not be read. The rank asked for below is that
	// of the current player's own account, and its id comes from the answer.
	const BossBattleLeaderboardRank unread = {.userID = playerVessaId};
	const auto player = Game::Player();
	if (!player)
		co_return unread;
	try {
		const Vessa::RankModel rank = co_await LeaderboardDownloader::GetRank(*player, leaderboardId);
		co_return {.userID = rank.userID, .score = rank.score, .rank = rank.rank, .total = rank.total};
	} catch (const std::exception&) {
		co_return unread;
	}
}

Task<int64_t> LoadCombinedScore(std::string leaderboardId)
{
	try {
		int64_t sum = 0;
		// No entry is filtered here: scores of 500, 300 and 0 give 800, while LoadScores would
		// show only two of them. Without a player the list is empty and the sum stays 0.
		for (const Vessa::ScoreModel& entry : co_await TopEntries(leaderboardId))
			sum += entry.score;
		co_return sum;
	} catch (const std::exception&) {
		co_return 0;
	}
}

BossBattleLeaderboardMetadata ReadMetadata(std::string_view rawMetadata)
{
	return BossBattleLeaderboardMetadata::Read(rawMetadata);
}

std::string WriteMetadata(CosmeticId avatarId, std::vector<MedalCountData> topMedals)
{
	BossBattleLeaderboardMetadata metadata = {.avatarId = avatarId, .medals = std::move(topMedals)};
	metadata.SetDate(ZuvTimeUtil::OnlineTime());
	return metadata.Write();
}

} // namespace BossBattleLeaderboardHandler
