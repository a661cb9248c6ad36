#pragma once

#include "vessa/authentication/tokens.h"
#include "vessa/client/player_options.h"

namespace Vessa::Client::DataMigration {

// Carries a player's two files over from the first folder layout, and removes the old ones at the load after that.
// What is passed by reference must outlive the task.
Task<> MigrateIfNeeded(FileBase& newDataFile, FileBase& newIdentityFile, const Api& vessa, const PlayerOptions& options,
	CancellationToken canceller, TokenPtr token);

} // namespace Vessa::Client::DataMigration
