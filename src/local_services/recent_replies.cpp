/*
 * Stores replies in a table keyed by account and request, so that a repeated request can be looked
 * up with Find before its change is made again.
 */
#include "local_services/recent_replies.h"

namespace Local::RecentReplies {

void Declare(Database& database)
{
	database.Declare(R"(
		CREATE TABLE IF NOT EXISTS recent_replies (
			number INTEGER PRIMARY KEY,
			account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
			request TEXT NOT NULL,
			sent_at INTEGER NOT NULL,
			reply TEXT NOT NULL,
			UNIQUE (account, request));
		CREATE INDEX IF NOT EXISTS recent_replies_by_time ON recent_replies (sent_at))");
}

std::optional<std::string> Find(Database& database, std::string_view account, std::string_view request)
{
	return database.One<std::string>("SELECT reply FROM recent_replies WHERE account = ? AND request = ?", {account, request});
}

// Makes room before it inserts. With 32 replies stored, the offset of 31 picks the account's
// oldest, and the new one brings it back to 32; with fewer, the subquery is null and matches no
// row.
void Keep(Database& database, std::string_view account, std::string_view request, std::string_view reply, DateTime now)
{
	// Those of the future are left over from a clock that was set back.
	database.Run(R"(DELETE FROM recent_replies WHERE sent_at < ? OR sent_at > ? OR number =
		(SELECT number FROM recent_replies WHERE account = ? ORDER BY number DESC LIMIT 1 OFFSET ?))",
		{now - kLife, now + kLife, account, kMost - 1});
	database.Run(
		"INSERT INTO recent_replies (account, request, sent_at, reply) VALUES (?, ?, ?, ?)", {account, request, now, reply});
}

} // namespace Local::RecentReplies
