/*
 * Limits how much strangers can make the database hold: by its total size, by what each address
 * adds in a day, and by removing accounts that went unused. RequireRoom and Grow do nothing unless
 * the server is open to strangers, while RemoveUnusedAccounts leaves that question to its caller.
 * The limits come from the economy's content.
 */
#include "local_services/accounts/disk_bounds.h"

#include "engine/core/log.h"
#include "local_services/call.h"
#include "local_services/economy/content.h"
#include "local_services/economy/economy.h"

#include <fmt/core.h>

namespace Local {
namespace {

constexpr int64_t kMegabyte = 1'000'000;

const StrangerRules& Rules(const LocalServices& services)
{
	return services.Get<Economy>().content.strangers;
}

} // namespace

void DiskBounds::RequireRoom(LocalServices& services)
{
	if (!services.options.servesStrangers)
		return;
	Database& database = services.database;
	// Free pages are left out, because SQLite keeps them in the file for reuse; deleting rows can
	// thus make room again.
	const int64_t pages = *database.One<int64_t>("PRAGMA page_count") - *database.One<int64_t>("PRAGMA freelist_count");
	const int most = Rules(services).mostMegabytes;
	if (pages * *database.One<int64_t>("PRAGMA page_size") < most * kMegabyte)
		return;
	EngineLog::ErrorOnce(fmt::format("{} has reached the {} MB of strangers.json: no new accounts", database.path, most));
	throw Refusal(kTooManyRequests);
}

void DiskBounds::Declare(Database& database)
{
	database.Declare("CREATE TABLE IF NOT EXISTS days_served (day INTEGER PRIMARY KEY)");
}

void DiskBounds::RemoveUnusedAccounts(Database& database, DateTime now)
{
	// Days are counted only when the server ran a cleaning, so time spent switched off does not
	// make accounts look unused.
	database.Run("INSERT OR IGNORE INTO days_served VALUES (?)", {DayOf(now)});
	// If kUnusedFor were 30 days, this would be the 31st latest day served. With fewer on record
	// there is none, and nothing is removed.
	const auto firstDay = database.One<int64_t>(
		"SELECT day FROM days_served ORDER BY day DESC LIMIT 1 OFFSET ?", {kUnusedFor / std::chrono::days(1)});
	if (!firstDay)
		return;

	// An account's age is first stated when it is made.
	database.Run(R"(DELETE FROM accounts WHERE id IN (SELECT id FROM accounts WHERE age_stated_at < ?1
		AND NOT EXISTS (SELECT 1 FROM wallets WHERE account = id AND wallet = 'Stats')
		AND NOT EXISTS (SELECT 1 FROM play_sessions WHERE account = id AND ends_at > ?1) LIMIT 1000))",
		{std::min(now - kUnusedFor, StartOfDay(*firstDay + 1))});
}

void DiskBounds::Grow(LocalServices& services, const std::string& address, int64_t bytes)
{
	if (!services.options.servesStrangers)
		return;
	RequireRoom(services);
	// The first growth on a new day clears the sums of all addresses.
	if (const int64_t day = DayOf(services.Now()); std::exchange(today, day) != day)
		grown.clear();
	int64_t& sum = grown[address];
	if (sum + bytes > Rules(services).savedMegabytesADay * kMegabyte)
		throw Refusal(kTooManyRequests);
	// Added only after the check, so a refused upload uses up none of the day's allowance.
	sum += bytes;
}

} // namespace Local
