/*
 * Keeps the scores of boards in the database and answers the two routes that read them. The
 * constructor declares the tables and adds the routes, whose handlers call Top and RankOf.
 * SetScore writes the scores table and AddToSum the score_sums table, both capped at
 * kHighestScore. A board with a sum is listed by Top from score_sums alone, while RankOf and
 * ScoreOf look only at scores.
 */
#include "local_services/matches/leaderboards.h"

#include "local_services/routes.h"

#include <algorithm>

namespace Local {
namespace {

constexpr int64_t kMostEntriesAsked = 100;

} // namespace

Leaderboards::Leaderboards(LocalServices& services) : database(services.database)
{
	database.Declare(R"(
		CREATE TABLE IF NOT EXISTS scores (
			board TEXT NOT NULL,
			account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
			score INTEGER NOT NULL,
			reached INTEGER NOT NULL,
			metadata TEXT,
			PRIMARY KEY (board, account));
		CREATE INDEX IF NOT EXISTS scores_by_rank ON scores (board, score DESC, reached, account);
		CREATE INDEX IF NOT EXISTS scores_by_account ON scores (account);
		CREATE TABLE IF NOT EXISTS score_sums (board TEXT PRIMARY KEY, score INTEGER NOT NULL))");

	services.routes->Add(Service::Account, "leaderboard/top", [this](const Call& call) {
		const std::string board = call.Text("leaderboardID");
		return JsonOf(Vessa::LeaderboardModel{board, {.equal = Top(board, call.Integer("limit", 1, kMostEntriesAsked))}});
	});
	services.routes->Add(Service::Account, "leaderboard/rank",
		[this](const Call& call) { return Json{{"rank", JsonOf(RankOf(call.Text("leaderboardID"), call.Text("userID")))}}; });
}

Vessa::RankModel Leaderboards::RankOf(const std::string& board, const std::string& account) const
{
	Vessa::RankModel rank{.leaderboardID = board, .userID = account, .rank = -1};
	// A count gives a row even for an unknown board, so the result is read without a test. The
	// total is set before the early return below, so an account without a score still learns it.
	rank.total = *database.One<int32_t>("SELECT count(*) FROM scores WHERE board = ?", {board});

	const auto entry =
		database.One<int64_t, DateTime>("SELECT score, reached FROM scores WHERE board = ? AND account = ?", {board, account});
	if (!entry)
		return rank;
	const auto [score, reached] = *entry;
	rank.score = score;
	// The rank is the number of entries ahead: a higher score, or the same one reached earlier,
	// with the account's name as the last tie-break. With scores 50, 40 and 40, the later 40 has
	// two ahead and gets 2. The order must stay the same as in Top, or the two would disagree.
	rank.rank = *database.One<int32_t>(
		"SELECT count(*) FROM scores WHERE board = ?1 AND score >= ?2 AND (score > ?2 OR (reached, account) < (?3, ?4))",
		{board, score, reached, account});
	return rank;
}

int64_t Leaderboards::ScoreOf(const std::string& board, const std::string& account) const
{
	return database.One<int64_t>("SELECT score FROM scores WHERE board = ? AND account = ?", {board, account}).value_or(0);
}

int64_t Leaderboards::SumOf(const std::string& board) const
{
	return database.One<int64_t>("SELECT score FROM score_sums WHERE board = ?", {board}).value_or(0);
}

std::vector<Vessa::ScoreModel> Leaderboards::Top(const std::string& board, int64_t limit) const
{
	// The limit does not matter here, as a sum is one entry.
	if (const int64_t sum = SumOf(board); sum > 0)
		return {{.userID = kEveryone, .score = sum}};

	std::vector<Vessa::ScoreModel> top;
	for (const auto& [account, score, metadata] : database.All<std::string, int64_t, Vessa::MaybeText>(
			 "SELECT account, score, metadata FROM scores WHERE board = ? ORDER BY score DESC, reached, account LIMIT ?",
			 {board, limit}))
		top.push_back({.userID = account, .score = score, .metadata = metadata});
	return top;
}

void Leaderboards::SetScore(const std::string& board, const Vessa::ScoreModel& entry, DateTime now)
{
	// The row is replaced whatever it held, even by a lower score, so comparing or adding is up to
	// the caller. The time is renewed too, which puts the account behind others with an equal
	// score.
	database.Run("INSERT OR REPLACE INTO scores (board, account, score, reached, metadata) VALUES (?, ?, ?, ?, ?)",
		{board, entry.userID, std::min(entry.score, kHighestScore), now, entry.metadata});
}

void Leaderboards::AddToSum(const std::string& board, int64_t score)
{
	database.Run(
		"INSERT OR REPLACE INTO score_sums (board, score) VALUES (?, ?)", {board, std::min(SumOf(board) + score, kHighestScore)});
}

} // namespace Local
