#pragma once

// What was read of leaderboards in this run of the program. It is good for the settings' CacheLife.

#include "vessa/endpoints/scores.h"

// The entries of one board, kept in a temporary file. Trouble with the file costs only the cache.
struct LeaderboardScoreCache {
	static std::optional<LeaderboardScoreCache> Load(const std::string& id);
	static void Delete(const std::string& id);
	void Store() const;

	// It is still good, and was fetched in this way.
	bool IsValid(const std::string& wantedId, bool wantsHighPriority, int32_t wantedScores) const;

	std::string id;
	std::vector<Vessa::ScoreModel> scores;
	DateTime creationTime;
	bool isHighPriority = false;
	int32_t maxScores = 0;

	FIELDS(id, scores, creationTime, isHighPriority, maxScores)
};

// Ranks, under keys that name the board and the player.
class LeaderboardRankCache {
public:
	static LeaderboardRankCache& Instance();

	std::optional<Vessa::RankModel> Get(const std::string& id);
	void Set(const std::string& id, const Vessa::RankModel& rankModel);

	// Drops every rank whose key contains this id.
	void ClearCache(const std::string& leaderboardId);

private:
	struct LeaderboardRankCacheModel {
		std::string id;
		Vessa::RankModel rankModel;
		DateTime creationTime;
	};

	std::vector<LeaderboardRankCacheModel> leaderboardRankCaches;
};
