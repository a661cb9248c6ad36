#pragma once

#include "vessa/deployment.h"
#include "vessa/endpoints/scores.h"

class ZuvPlayer;

// The one place where leaderboards are read. Entries and ranks are kept for as long as the settings say.
namespace LeaderboardDownloader {

using Scores = std::vector<Vessa::ScoreModel>;

// As it stands, it asks for the list that the screens show.
struct ScoresQuery {
	// From the scores service, and not from the static document.
	bool isHighPriority = true;
	int32_t maxValidScore = INT32_MAX;

	// In place of GetSortedScores.
	std::function<Scores(Scores, int32_t maxValidScore)> ScoreSorting;
	int32_t maxScores = 100;
	bool useCache = true;
};

struct RankQuery {
	bool useCache = true;

	// Among the top entries, the rank is the place in the sorted list.
	bool checkTimeStamps = true;
};

Task<Scores> GetScores(ZuvPlayer& player, std::string leaderboardId, ScoresQuery query = {});

// Counted from 0. It is -1 without an account, and when the service cannot be asked.
Task<Vessa::RankModel> GetRank(ZuvPlayer& player, std::string leaderboardId, RankQuery query = {});

// Forgets that board's entries, and the ranks on every board whose id contains this one.
void ClearCache(const std::string& leaderboardId);

// The entries from 0 to below the bound.
Scores GetUnsortedScores(Scores serverScores, int32_t maxValidScore);

// The same, best first, and of equal scores the earliest.
Scores GetSortedScores(Scores serverScores, int32_t maxValidScore);

// Reads the static document. Nothing when it is missing or forbidden.
Task<std::optional<Scores>> DownloadAndParse(
	Vessa::Environments environment, int32_t appId, std::string leaderboardId, int32_t maxScores);

int64_t GetTimeStamp(std::string_view metadataString);

// The metadata of an entry that is made now.
std::string GetTimeStampMetadata();

} // namespace LeaderboardDownloader
