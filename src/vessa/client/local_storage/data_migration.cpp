#include "vessa/client/local_storage/data_migration.h"

#include "engine/system/files.h"
#include "vessa/client/local_storage/player_index.h"
#include "vessa/client/local_storage/player_storage_paths.h"

#include <algorithm>

namespace Vessa::Client::DataMigration {
namespace {

// It lies in the old folder that it speaks for, so that one player's migration cannot pass for another's.
constexpr const char* kMarker = "migrated.v1";

std::unique_ptr<FileBase> LoadOld(const FileBase& like, const std::string& path, const PlayerOptions& options)
{
	auto file = like.MakeSibling(FileSystemStorage::CreateStorage(path, options.storageStrategy));
	file->Load(IfUnreadable::StartAfresh);
	return file;
}

// An old save that was played for long also wins over a new one that was hardly begun.
bool IsWorthCopying(int32_t oldCount, int32_t newCount, int32_t threshold)
{
	return oldCount >= 1 && (newCount < 1 || (oldCount > threshold && newCount < threshold));
}

bool HasOldFolders(const std::string& vessaFolder)
{
	return std::ranges::any_of(
		Files::ListFolders(vessaFolder), [](const std::string& name) { return Guid::Parse(name).has_value(); });
}

} // namespace

Task<> MigrateIfNeeded(FileBase& newDataFile, FileBase& newIdentityFile, const Api& vessa, const PlayerOptions& options,
	CancellationToken canceller, TokenPtr token)
{
	const std::string vessaFolder = PlayerStoragePaths{options.playerDataRootPath}.GetVessaFolder();
	PlayerIndex index(ToString(vessa.Environment()), vessaFolder, options);
	if (index.SaveCount() == 0)
		co_return;

	std::string key = PlayerIndex::CURRENT;
	if (token) {
		co_await vessa.TrySignUp(*token);
		key = (co_await vessa.SignIn(*token)).user.vessaID;
		canceller.ThrowIfCancellationRequested();
	}

	const std::string oldFolder = Files::Join(vessaFolder, index.GetFileID(key).ToString());
	const std::string marker = Files::Join(oldFolder, kMarker);
	if (Files::FileExists(marker) || !Files::FolderExists(oldFolder)) {
		Files::DeleteWithContents(oldFolder);

		// The index is the only way to the folders of the players that have yet to load.
		if (!HasOldFolders(vessaFolder))
			index.Delete();
		co_return;
	}

	const auto oldData = LoadOld(newDataFile, Files::Join(oldFolder, options.playerDataFileName), options);
	const auto oldIdentity = LoadOld(newIdentityFile, Files::Join(oldFolder, kIdentityFileName), options);
	if (IsWorthCopying(oldData->header.saveCount, newDataFile.header.saveCount, options.dataMigrationSaveCountThreshold)) {
		// The save comes last: once it is there, a migration that was cut short is not tried again.
		newIdentityFile.ReadFrom(*oldIdentity);
		newDataFile.ReadFrom(*oldData);
	}
	Files::Write(marker, {});
}

} // namespace Vessa::Client::DataMigration
