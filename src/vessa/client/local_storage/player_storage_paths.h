#pragma once

#include "vessa/deployment.h"

namespace Vessa {
struct AuthenticationProviderToken;
}

namespace Vessa::Client {

constexpr const char* kIdentityFileName = "identity";

// Each player has a folder "<root>/vessa/<environment>/<player>": "current" for the one that is loaded without a token.
struct PlayerStoragePaths {
	std::string GetVessaFolder() const;

	// Without a file name, the folder itself.
	std::string GetFile(std::string_view fileName, const AuthenticationProviderToken* token) const;

	// Where a save waits for the next sign-in of an account whose session was ended.
	std::string GetKeptFile(std::string_view fileName, const std::string& vessaID) const;

	// What is left of the account's copy in the cloud, after that was found damaged.
	std::string GetDamagedFile(std::string_view fileName, const std::string& vessaID) const;

	std::string rootPath;
	Environments environment = Environments::STAGING;
};

} // namespace Vessa::Client
