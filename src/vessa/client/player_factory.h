#pragma once

#include "vessa/client/local_storage/player_storage_paths.h"
#include "vessa/client/player.h"

namespace Vessa::Client {

// Makes a player from the two files of a folder. A null token stands for the folder of the player without one.
class PlayerFactory : public KeptByTasks {
public:
	// The game's own classes.
	struct Types {
		std::shared_ptr<PlayerBase> (*makePlayer)();
		std::unique_ptr<FileBase> (*makeDataFile)(std::shared_ptr<IStorage>, Passwords);
	};

	// Takes the file and gives a synced one, or leaves it and gives null.
	using SyncedFileFactory = std::function<std::shared_ptr<SyncedFile>(std::unique_ptr<FileBase>& file)>;

	PlayerFactory(std::shared_ptr<Api> vessa, std::shared_ptr<const PlayerOptions> options, Types types);

	Task<std::shared_ptr<PlayerBase>> CreatePlayer(CancellationToken canceller, TokenPtr token);

	// One that cannot be read is empty: whoever was signed in can sign in again.
	std::unique_ptr<File<SavedIdentity>> LoadPlayerIdentityFile(const TokenPtr& token) const;
	std::unique_ptr<FileBase> LoadPlayerDataFile(const TokenPtr& token) const
	{
		return LoadPlayerDataFile(token, options->ignoreUnreadableFiles ? IfUnreadable::StartAfresh : IfUnreadable::Fail);
	}
	void WipeIdentityFile(const TokenPtr& token) const { IdentityStorage(token)->Wipe(); }

	SyncedFileFactory syncedFileFactory;
	const std::shared_ptr<Logger> logger = std::make_shared<Logger>();

private:
	std::unique_ptr<FileBase> LoadPlayerDataFile(const TokenPtr& token, IfUnreadable rule) const;
	std::shared_ptr<IStorage> IdentityStorage(const TokenPtr& token) const;
	std::shared_ptr<IStorage> GetFileSystemStorage(std::string_view fileName, const TokenPtr& token) const;
	std::shared_ptr<SyncedFile> MakeSyncedFile(std::unique_ptr<FileBase> file) const;

	const std::shared_ptr<Api> vessa;
	const std::shared_ptr<const PlayerOptions> options;
	const Types types;
	const PlayerStoragePaths paths;
};

} // namespace Vessa::Client
