/*
 * Assembles a player from its files, its account and the services around them. CreatePlayer loads
 * the identity and the save, lets the migration fill them from the old layout, and only then turns
 * the identity into an account. The token picks the folder throughout, unless a storage override
 * takes its place.
 */
#include "vessa/client/player_factory.h"

#include "engine/core/log.h"
#include "vessa/client/local_storage/data_migration.h"
#include "vessa/client/synced_files/vessa_synced_file.h"

namespace Vessa::Client {

PlayerFactory::PlayerFactory(std::shared_ptr<Api> vessa, std::shared_ptr<const PlayerOptions> options, Types types)
	: vessa(vessa), options(options), types(types), paths{options->playerDataRootPath, vessa->Environment()}
{
	logger->Log(LogLevel::TRACE, "PlayerFactory::instantiated - save file \"{0}\"", options->playerDataFileName);
}

Task<std::shared_ptr<PlayerBase>> PlayerFactory::CreatePlayer(CancellationToken canceller, TokenPtr token)
{
	// Or a player without account would go on under the session of the one before.
	vessa->ForgetSession();

	auto identityFile = LoadPlayerIdentityFile(token);

	// The first sync brings the cloud's copy, where there is one.
	auto dataFile = LoadPlayerDataFile(token, IfUnreadable::StartAfresh);
	// Zero switches the migration off. It has to run before the identity is read below, as it may
	// replace the content.
	if (options->dataMigrationSupportEarliestVersion >= 1) {
		co_await DataMigration::MigrateIfNeeded(*dataFile, *identityFile, *vessa, *options, canceller, token);
		canceller.ThrowIfCancellationRequested();
	}

	std::shared_ptr<VessaAccount> account;
	// Without content the account stays null, and the player starts as one that is not signed in.
	if (identityFile->content)
		account = co_await vessa->InstantiateVessaAccount(identityFile->content->ConvertToVessaAccountModel());

	const auto player = types.makePlayer();
	player->Initialise(vessa, options, MakeSyncedFile(std::move(dataFile)), std::move(identityFile), account);
	// What the player logged during Initialise waited in its own buffer and is passed on now.
	player->logger->SetParent(logger);
	co_return player;
}

std::unique_ptr<File<SavedIdentity>> PlayerFactory::LoadPlayerIdentityFile(const TokenPtr& token) const
{
	auto file = std::make_unique<File<SavedIdentity>>(IdentityStorage(token), options->passwordGeneratorForPlayerSaves);
	try {
		// A failure is logged and swallowed, so that a player can still be made and can sign in
		// again.
		file->Load(IfUnreadable::StartAfresh);
	} catch (const std::exception& failure) {
		EngineLog::ErrorOnce("Nobody counts as signed in, because " + file->Name() + " cannot be read. " + failure.what());
	}
	return file;
}

std::unique_ptr<FileBase> PlayerFactory::LoadPlayerDataFile(const TokenPtr& token, IfUnreadable rule) const
{
	// With an override the token plays no part, so every account gets the same storage.
	const auto storage =
		options->dataStorageOverride ? options->dataStorageOverride : GetFileSystemStorage(options->playerDataFileName, token);
	auto file = types.makeDataFile(storage, options->passwordGeneratorForPlayerSaves);
	// Unlike with the identity, an exception here reaches the caller, and no player is made.
	file->Load(rule);
	return file;
}

std::shared_ptr<IStorage> PlayerFactory::IdentityStorage(const TokenPtr& token) const
{
	return options->identityStorageOverride ? options->identityStorageOverride : GetFileSystemStorage(kIdentityFileName, token);
}

std::shared_ptr<IStorage> PlayerFactory::GetFileSystemStorage(std::string_view fileName, const TokenPtr& token) const
{
	return FileSystemStorage::CreateStorage(paths.GetFile(fileName, token.get()), options->storageStrategy);
}

std::shared_ptr<SyncedFile> PlayerFactory::MakeSyncedFile(std::unique_ptr<FileBase> file) const
{
	// The factory may decline by returning null. It must then leave the file in place, because the
	// default takes it over next.
	auto synced = syncedFileFactory ? syncedFileFactory(file) : nullptr;
	if (!synced)
		synced = std::make_shared<VessaSyncedFile>(std::move(file));
	// The paths and the name are captured by value, so this works after the factory is gone. The
	// ID comes with the call, as the account may not be known yet.
	synced->keptStorage = [paths = paths, name = options->playerDataFileName](const std::string& vessaID) {
		return FileSystemStorage::CreateStorage(paths.GetKeptFile(name, vessaID), FileSystemStorage::Strategy::Basic);
	};
	synced->damagedStorage = [paths = paths, name = options->playerDataFileName](const std::string& vessaID) {
		return FileSystemStorage::CreateStorage(paths.GetDamagedFile(name, vessaID), FileSystemStorage::Strategy::Basic);
	};
	return synced;
}

} // namespace Vessa::Client
