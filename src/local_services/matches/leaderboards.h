#pragma once

#include "local_services/local_services.h"
#include "vessa/endpoints/scores.h"

namespace Local {

// The boards that matches write and anybody may read. A board holds either one score for each account, or one sum for all.
// Of equal scores the earlier ranks higher. It needs the Accounts.
class Leaderboards final : public Module {
public:
	// The user under which a board lists its sum.
	static constexpr const char* kEveryone = "Everyone";

	// The game drops an entry with any more.
	static constexpr int64_t kHighestScore = INT32_MAX - 1;

	explicit Leaderboards(LocalServices& services);

	// Counted from 0; -1 and the score 0 for an account that is not on the board.
	Vessa::RankModel RankOf(const std::string& board, const std::string& account) const;
	int64_t ScoreOf(const std::string& board, const std::string& account) const;
	int64_t SumOf(const std::string& board) const;

	std::vector<Vessa::ScoreModel> Top(const std::string& board, int64_t limit) const;

	void SetScore(const std::string& board, const Vessa::ScoreModel& entry, DateTime now);
	void AddToSum(const std::string& board, int64_t score);

private:
	Database& database;
};

} // namespace Local
