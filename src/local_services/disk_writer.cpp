/*
 * Uses the commit count as a ticket: a flush notes the newest commit as wanted, and one sync of
 * the log then serves every commit wanted before it began. Each step asks for a flush and then
 * checks the length of the log, copying it through the second connection or, far behind, through
 * the main one.
 */
#include "local_services/disk_writer.h"

#include "engine/system/folder_lock.h"

#include <fcntl.h>
#include <fmt/core.h>
#include <unistd.h>

namespace Local {
namespace {

constexpr int kPagesBeforeCopying = 2000;

// The log starts afresh only when a copy has caught up with it, which the worker may never do while commits keep coming.
constexpr int kPagesBeforeCatchingUp = 16'000;

constexpr Sql kCopyLog = "PRAGMA wal_checkpoint(PASSIVE)";

} // namespace

DiskWriter::DiskWriter(Database& database, const Options& options)
	: database(database), options(options),
	  copier(database.path, options.waitsForDisk ? Database::Syncing::Careful : Database::Syncing::Careless)
{
	if (const int version = *database.One<int>("PRAGMA user_version"); version > kVersion)
		throw FolderOfLaterVersion(fmt::format(
			"{} belongs to a later game: it is of version {}, and this game reads {}", database.path, version, kVersion));

	const std::string logPath = database.path + "-wal";
	log = Descriptor(open(logPath.c_str(), O_RDONLY | O_CLOEXEC));
	if (!log.IsOpen())
		ThrowSystemError(logPath);
}

Task<> DiskWriter::Flush()
{
	const int64_t commit = database.CommitCount();
	// The exchange tells whether this commit was wanted before. If so, the caller gets the task
	// already under way instead of a second sync.
	if (options.waitsForDisk && wantedCommits.exchange(commit) != commit)
		flushing = Perform([this, commit] { FlushUpTo(commit); });
	return flushing;
}

void DiskWriter::Step()
{
	// What a match granted was not part of any request.
	Flush();

	if (database.PagesInLog() < kPagesBeforeCopying || database.CommitCount() == commitsAtLastCopy || !copying.IsDone())
		return;
	commitsAtLastCopy = database.CommitCount();
	// On the main connection the copy holds up the frame, so no commit can lengthen the log
	// meanwhile.
	if (database.PagesInLog() >= kPagesBeforeCatchingUp)
		database.Run(kCopyLog);
	else
		copying = Perform([this] { copier.Run(kCopyLog); });
}

Task<> DiskWriter::Perform(std::function<void()> job)
{
	if (options.slowWork == SlowWork::OnWorkers)
		co_await worker.Run(std::move(job));
	else
		job();
}

void DiskWriter::FlushUpTo(int64_t commit)
{
	if (flushedCommits >= commit)
		return;
	// Read before the sync, since a commit wanted during it may not be covered. With 5 and 7
	// waiting, the job for 5 notes 7, and the job for 7 returns at once.
	const int64_t covered = wantedCommits;
	if (fdatasync(log.Number()) != 0)
		ThrowSystemError(copier.path);
	flushedCommits = covered;
}

} // namespace Local
