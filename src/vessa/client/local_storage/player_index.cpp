/*
 * Ties account keys to GUID-named folders through a small file, and rebuilds that file from the
 * folders on disk when it is corrupted. The constructor settles the file first and then copies its
 * content into a map. Lookups work on that copy alone, so a GUID made for an unknown key is never
 * written back.
 */
#include "vessa/client/local_storage/player_index.h"

#include "engine/system/files.h"
#include "vessa/client/analytics/analytics_service.h"
#include "vessa/client/local_storage/player_storage_paths.h"

#include <algorithm>
#include <filesystem>

namespace Vessa::Client {
namespace {

bool DirectoryContainsSave(const std::string& folder, const std::string& saveName)
{
	// Side files count whatever their stem, so a folder still qualifies when its main save is gone
	// and only a staged, replaced or backup file is left.
	return std::ranges::any_of(Files::ListFiles(folder), [&](const std::string& name) {
		return name == saveName || name == kIdentityFileName || name.ends_with(FileSystemStorage::kStaged) ||
			name.ends_with(FileSystemStorage::kReplaced) || name.ends_with(FileSystemStorage::kBackup);
	});
}

std::optional<Guid> FindLatestSaveFolder(const std::string& root, const std::string& saveName)
{
	std::optional<Guid> latest;
	auto latestTime = std::filesystem::file_time_type::min();
	for (const std::string& name : Files::ListFolders(root)) {
		const std::string folder = Files::Join(root, name);
		const auto time = std::filesystem::last_write_time(folder);
		// Names that are no GUID, such as an environment's folder, are passed over. With times of
		// 10:00, 12:00 and 11:00 the second folder wins; on a tie the one listed first stays.
		if (Guid::Parse(name) && time > latestTime && DirectoryContainsSave(folder, saveName)) {
			latest = Guid::Parse(name);
			latestTime = time;
		}
	}
	return latest;
}

} // namespace

PlayerIndex::PlayerIndex(const std::string& environment, const std::string& storageRootPath, const PlayerOptions& options)
	: path(Files::Join(storageRootPath, "player-index-" + environment))
{
	try {
		indexFile = FileStorage::Load<Index>(FileSystemStorage::CreateStorage(path, options.storageStrategy));
	} catch (const CorruptedException&) {
		logger.Log(LogLevel::DEBUG, "PlayerIndex:: regenerating index file...");
		RegenerateIndexFile(storageRootPath, options);
	}
	index = indexFile->content.value_or(Index());
	logger.Log(LogLevel::TRACE, "PlayerIndex:: instantiated");
}

Guid PlayerIndex::GetFileID(const std::string& key)
{
	logger.Log(LogLevel::TRACE, "PlayerIndex:: getting ID for key \"{0}\"", key);
	const bool isListed = index.contains(key);
	// Looked up beforehand, because reading index[key] would itself insert an entry.
	if (!isListed)
		index[key] = Guid::NewGuid();
	logger.Log(LogLevel::TRACE, isListed ? "PlayerIndex:: -> found {0}" : "PlayerIndex:: -> created {0}", index[key].ToString());
	return index[key];
}

void PlayerIndex::RegenerateIndexFile(const std::string& storageRootPath, const PlayerOptions& options)
{
	const auto latest = FindLatestSaveFolder(storageRootPath, options.playerDataFileName);
	Analytics::AnalyticsService::Send(Analytics::IndexFileRegenEvent(latest.has_value()));
	logger.Log(LogLevel::INFO,
		latest ? "PlayerIndex:: index file regenerated" : "PlayerIndex:: regen failed - no potential save directories found");

	// Built without loading, since a load would meet the same corruption again.
	indexFile = std::make_unique<File<Index>>(FileSystemStorage::CreateStorage(path, options.storageStrategy), nullptr);
	indexFile->Wipe();
	// A folder's name does not tell whose it is, so only the latest can be listed, as the player
	// without a token. Other accounts' keys are unknown from here on.
	if (latest)
		indexFile->content = Index{{CURRENT, *latest}};
	indexFile->Save();
}

} // namespace Vessa::Client
