#pragma once

#include "vessa/errors/errors.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Vessa::Client {

// A later build wrote the file.
struct LaterPasswordException : InvalidOperationException {
	using InvalidOperationException::InvalidOperationException;
};

// Every password that a kind of file has had. A file says which version it was written with.
class PasswordGenerator {
public:
	using Version = std::function<std::string()>;

	explicit PasswordGenerator(std::vector<Version> versions);
	explicit PasswordGenerator(const std::string& onlyPassword);

	int32_t VersionCount() const { return versions.size(); }

	// The version to write with. One beyond the last counts as the last.
	int32_t LatestVersion() const { return std::min(latestVersion, VersionCount() - 1); }
	void SetLatestVersion(int32_t version);

	// Throws LaterPasswordException for a version that it does not have.
	std::string GetPassword(int32_t version) const;

private:
	std::vector<Version> versions;
	int32_t latestVersion = INT32_MAX;
};

// Null for a file that is not encrypted.
using Passwords = std::shared_ptr<const PasswordGenerator>;

// The three passwords of the player's files, derived from the application and the secret of the settings.
class PlayerSavePasswordGenerator : public PasswordGenerator {
public:
	explicit PlayerSavePasswordGenerator(int32_t appID);
};

} // namespace Vessa::Client
