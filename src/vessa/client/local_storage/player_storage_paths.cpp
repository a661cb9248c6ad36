/*
 * Builds the paths of a player's files from the root, the environment and a hash of the account,
 * without touching the disk.
 */
#include "vessa/client/local_storage/player_storage_paths.h"

#include "engine/system/files.h"
#include "vessa/authentication/tokens.h"
#include "vessa/utils/hash.h"

namespace Vessa::Client {

std::string PlayerStoragePaths::GetVessaFolder() const
{
	return Files::Join(rootPath, "vessa");
}

std::string PlayerStoragePaths::GetFile(std::string_view fileName, const AuthenticationProviderToken* token) const
{
	// The hash is 32 hex digits whatever the identifier contains, so a slash in it cannot add a
	// folder level.
	const std::string player = token ? Hash::HexMD5(token->PrimaryIdentifier()) : "current";
	const std::string folder = Files::Join(GetVessaFolder(), ToString(environment) + '/' + player);
	return fileName.empty() ? folder : Files::Join(folder, fileName);
}

std::string PlayerStoragePaths::GetKeptFile(std::string_view fileName, const std::string& vessaID) const
{
	// All accounts of an environment share this folder, and the hashed ID in front of the name
	// keeps them apart.
	return Files::Join(GetVessaFolder(), ToString(environment) + "/kept/" + Hash::HexMD5(vessaID) + '-' + std::string(fileName));
}

std::string PlayerStoragePaths::GetDamagedFile(std::string_view fileName, const std::string& vessaID) const
{
	return GetKeptFile(fileName, vessaID) + ".damaged";
}

} // namespace Vessa::Client
