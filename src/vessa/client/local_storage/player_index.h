#pragma once

#include "vessa/client/logging/logger.h"
#include "vessa/client/player_options.h"

namespace Vessa::Client {

// The first folder layout named each player's folder by a GUID, and listed them in this file by account.
class PlayerIndex {
public:
	// The key of the player that was loaded without a token.
	static constexpr const char* CURRENT = "current";

	// An index that cannot be read is made anew, pointing to the folder that was written last.
	PlayerIndex(const std::string& environment, const std::string& storageRootPath, const PlayerOptions& options);

	int32_t SaveCount() const { return indexFile->header.saveCount; }

	// A key that is not listed gets a GUID that no folder has.
	Guid GetFileID(const std::string& key);
	void Delete() const { FileSystemStorage::DeleteWithSideFiles(path); }

	Logger logger;

private:
	using Index = OrderedMap<std::string, Guid>;

	void RegenerateIndexFile(const std::string& storageRootPath, const PlayerOptions& options);

	const std::string path;
	std::unique_ptr<File<Index>> indexFile;
	Index index;
};

} // namespace Vessa::Client
