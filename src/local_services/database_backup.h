#pragma once

#include "engine/system/workers.h"
#include "local_services/database.h"
#include "local_services/options.h"

namespace Local {

// What a start had to do about the database.
struct Recovery {
	enum class Outcome { NotNeeded, CopyTaken, StartedAfresh };

	Outcome outcome = Outcome::NotNeeded;

	// When the copy that took the place was made.
	DateTime copiedAt;
};

// The database's second copy, which lies beside it. It is made anew when the services stop, and once a day while they run, and
// replaces the one before only when it is sound.
class DatabaseBackup {
public:
	// For a database that is not open yet. If its file is damaged or gone, the copy takes its place, or nothing where there is
	// none and the options allow it. What is left of a damaged file stays in the folder under another name.
	static Recovery Recover(const std::string& path, const Options& options);

	DatabaseBackup(Database& database, const Options& options);

	// Once in a frame.
	void Step();

	// Makes the last copy, in the call.
	void Finish();

private:
	Task<> Copy();

	Database& database;
	const Options& options;
	DateTime copiedAt;
	Task<> copying;
	WorkerPool worker{1};
};

} // namespace Local
