#pragma once

#include "engine/core/task.h"
#include "settings/leaderboard_metadata.h"

namespace Vessa {
struct ScoreModel;
}

// The leaderboards of boss events, for the signed-in player. Nothing here fails.
namespace BossBattleLeaderboardHandler {

// The user id that stands for all players.
constexpr const char* kServerEveryoneId = "Everyone";

// One entry as it is shown.
struct BossBattleLeaderboardScore {
	static BossBattleLeaderboardScore ParseScore(const Vessa::ScoreModel& score);

	std::string userID;
	int64_t score = 0;
	CosmeticId avatarId = CosmeticId::AvatarBaseScout;
	std::vector<MedalCountData> medals;
};

// The rank counts from 0. All numbers are -1 when none was read.
struct BossBattleLeaderboardRank {
	std::string userID;
	int64_t score = -1;
	int64_t rank = -1;
	int64_t total = -1;
};

std::string GetLeaderboardId(const std::string& eventId);
std::string GetGlobalLeaderboardId(const std::string& eventId);
std::string GetDailyLeaderboardId(const std::string& eventId, int32_t dayIndex);

// The top entries that have scored, best first. A failure is logged and gives none.
Task<std::vector<BossBattleLeaderboardScore>> LoadScores(std::string leaderboardId);

Task<BossBattleLeaderboardRank> LoadRank(std::string playerVessaId, std::string leaderboardId);

// The sum of the top entries; 0 after a failure.
Task<int64_t> LoadCombinedScore(std::string leaderboardId);

BossBattleLeaderboardMetadata ReadMetadata(std::string_view rawMetadata);
std::string WriteMetadata(CosmeticId avatarId, std::vector<MedalCountData> topMedals);

} // namespace BossBattleLeaderboardHandler
