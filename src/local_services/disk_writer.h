#pragma once

#include "engine/system/descriptor.h"
#include "engine/system/workers.h"
#include "local_services/database.h"
#include "local_services/options.h"

#include <atomic>

namespace Local {

// Does the database's waiting for the disk, so that no frame has to. A commit only appends to the write-ahead log, which the
// system keeps when the process dies. This pushes the log to the disk, once for all commits that have piled up, and now and then
// copies it into the main file.
class DiskWriter {
public:
	// What a change of the tables that older services could not read would raise.
	static constexpr int kVersion = 1;

	DiskWriter(Database& database, const Options& options);

	// Ends when all that is committed by now would survive a power cut.
	Task<> Flush();

	// Once in a frame.
	void Step();

private:
	Task<> Perform(std::function<void()> job);
	void FlushUpTo(int64_t commit);

	Database& database;
	const Options& options;

	// The worker's own.
	Database copier;
	Descriptor log;
	int64_t flushedCommits = 0;

	std::atomic<int64_t> wantedCommits = 0;
	Task<> flushing;
	Task<> copying;
	int64_t commitsAtLastCopy = 0;

	// Last, so that it has finished before the rest goes.
	WorkerPool worker{1};
};

} // namespace Local
