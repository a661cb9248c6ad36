/*
 * Keeps one checked copy beside the database and puts it in place when the database is damaged.
 * Recover has to run before the database is opened for use, since it may move the file away. After
 * that, Step renews the copy about once a day, and Finish makes a last one. A failed renewal is
 * only logged, and the earlier copy stays.
 */
#include "local_services/database_backup.h"

#include "engine/core/log.h"
#include "engine/system/files.h"

#include <fmt/chrono.h>

namespace Local {
namespace {

constexpr TimeSpan kBetweenCopies = 24h;

std::string CopyOf(const std::string& path)
{
	return path + ".copy";
}

Database::Syncing SyncingFor(const Options& options)
{
	return options.waitsForDisk ? Database::Syncing::Careful : Database::Syncing::Careless;
}

std::string Describe(DateTime time)
{
	return fmt::format("{:%F %H:%M} UTC", fmt::gmtime(floor<std::chrono::seconds>(time.UnixTime()).count()));
}

bool HoldsSomething(const std::string& path)
{
	const auto facts = Files::FactsOf(path);
	return facts && facts->size > 0;
}

// Only for a file that should hold something: SQLite takes an empty one for a new database.
bool IsSound(const std::string& path)
try {
	if (!HoldsSomething(path))
		return false;
	ReadThrough(path);
	return Database(path).IsSound();
} catch (const DatabaseError& error) {
	// Other errors, such as a busy file, do not prove damage. They go on to the caller, so that a
	// good database is not set aside.
	if (!error.isDamage)
		throw;
	return false;
}

// SQLite's log goes with its file, under the name at which SQLite looks for it.
std::string SetAside(const std::string& path, DateTime now)
{
	const std::string kept = fmt::format("{}.damaged-{}", path, floor<std::chrono::seconds>(now.UnixTime()).count());
	// A log left behind could be applied to the file that takes this one's place.
	for (const char* part : {"", "-wal"}) {
		if (Files::FileExists(path + part))
			Files::Replace(path + part, kept + part);
	}
	Files::Delete(path + "-shm");
	return kept;
}

// As on a full disk.
void ReportOldCopy(const std::exception& failure)
{
	EngineLog::Error(std::string("The copy of the database stays as it was. ") + failure.what());
}

} // namespace

Recovery DatabaseBackup::Recover(const std::string& path, const Options& options)
{
	const auto copy = Files::FactsOf(CopyOf(path));

	// The very first start may have been killed before it wrote anything.
	const bool isNew = !copy && !HoldsSomething(path) && !HoldsSomething(path + "-wal");
	if (isNew || IsSound(path))
		return {};

	const bool hasCopy = copy && IsSound(CopyOf(path));
	// Thrown before SetAside, so the damaged files stay where they are.
	if (!hasCopy && !options.mayStartAfresh)
		throw DatabaseError(path + " is damaged, and there is no copy of it");

	const std::string kept = SetAside(path, options.clock());
	if (!hasCopy) {
		EngineLog::Error(fmt::format("{} was damaged, and there was no copy of it. What is left is in {}", path, kept));
		return {.outcome = Recovery::Outcome::StartedAfresh};
	}
	// Copying leaves the copy itself in place. If this fails, the next start finds it again and
	// takes it then.
	Database(CopyOf(path)).CopyTo(path, SyncingFor(options));
	const std::string remains = Files::FileExists(kept) ? "What is left is in " + kept : "Nothing was left of it";
	EngineLog::Error(
		fmt::format("{} was damaged. The copy of {} has taken its place. {}", path, Describe(copy->written), remains));
	return {.outcome = Recovery::Outcome::CopyTaken, .copiedAt = copy->written};
}

DatabaseBackup::DatabaseBackup(Database& database, const Options& options) : database(database), options(options)
{
	const auto copy = Files::FactsOf(CopyOf(database.path));
	// Without a copy, the first one is due a day after the start, not at once.
	copiedAt = copy ? copy->written : options.clock();
}

void DatabaseBackup::Step()
{
	// The clock may have been set back, too.
	const DateTime now = options.clock();
	// After a copy at noon on the 5th, the next is due from noon on the 6th, or once the clock
	// shows noon on the 4th or earlier.
	if (!copying.IsDone() || std::chrono::abs(now - copiedAt) < kBetweenCopies)
		return;
	// Set before the outcome is known, so a failed copy is not tried again at every step.
	copiedAt = now;
	copying = Copy();
}

Task<> DatabaseBackup::Copy()
try {
	// A Database is for one thread, so the worker opens its own connection.
	const auto copy = [path = database.path, syncing = SyncingFor(options)] { Database(path).CopyTo(CopyOf(path), syncing); };
	if (options.slowWork == SlowWork::OnWorkers)
		co_await worker.Run(copy);
	else
		copy();
} catch (const TaskCancelled&) {
} catch (const std::runtime_error& failure) {
	ReportOldCopy(failure);
}

void DatabaseBackup::Finish()
try {
	// Both copies would write to the same unfinished file.
	worker.WaitUntilIdle();
	database.CopyTo(CopyOf(database.path), SyncingFor(options));
} catch (const std::runtime_error& failure) {
	ReportOldCopy(failure);
}

} // namespace Local
