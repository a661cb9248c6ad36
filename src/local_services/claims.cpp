#include "local_services/claims.h"

#include "settings/days_ahead.h"

namespace Local::Claims {

void Declare(Database& database)
{
	database.Declare(R"(CREATE TABLE IF NOT EXISTS claims (
		account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
		kind TEXT NOT NULL,
		period TEXT NOT NULL,
		PRIMARY KEY (account, kind, period)) WITHOUT ROWID)");
}

bool Take(Database& database, std::string_view account, std::string_view kind, std::string_view period)
{
	return database.Run("INSERT INTO claims VALUES (?, ?, ?) ON CONFLICT DO NOTHING", {account, kind, period}) == 1;
}

bool IsTaken(Database& database, std::string_view account, std::string_view kind, std::string_view period)
{
	return database.Any("SELECT 1 FROM claims WHERE account = ? AND kind = ? AND period = ?", {account, kind, period});
}

std::vector<std::string> PeriodsTaken(Database& database, std::string_view account, std::string_view kind)
{
	return database.All<std::string>("SELECT period FROM claims WHERE account = ? AND kind = ?", {account, kind});
}

bool TakeDay(Database& database, std::string_view account, std::string_view kind, int64_t day)
{
	return NextDay(database, account, kind, day) == day && Take(database, account, kind, std::to_string(day));
}

int64_t NextDay(Database& database, std::string_view account, std::string_view kind, int64_t today)
{
	// One that was brought back keeps its own number behind a colon, so that it is not taken again when it comes.
	int64_t day = std::max(today, DaysTaken(database, account, kind).latest + 1);
	while (database.Any("SELECT 1 FROM claims WHERE account = ? AND kind = ? AND period LIKE '%:' || ?", {account, kind, day}))
		++day;
	return day;
}

void BringBackDays(Database& database, std::string_view kinds, int64_t today)
{
	// With the accounts named, the key leads to these kinds, and a start need not read every claim.
	database.Run(R"(UPDATE claims SET period = ?1 || ':' || period
		WHERE account IN (SELECT id FROM accounts) AND kind GLOB ?2 AND CAST(period AS INTEGER) > ?1 + ?3)",
		{today, kinds, kMostDaysAhead});
}

Days DaysTaken(Database& database, std::string_view account, std::string_view kind)
{
	const auto [count, latest] = *database.One<int64_t, int64_t>(
		"SELECT COUNT(*), MAX(CAST(period AS INTEGER)) FROM claims WHERE account = ? AND kind = ?", {account, kind});
	return {count, latest};
}

} // namespace Local::Claims
