/*
 * Supplies the passwords of save files by version number. A version is a function that GetPassword
 * runs on demand, and those of the player's files are computed from the application ID and the
 * deployment's secret instead of being stored.
 */
#include "vessa/client/files/password_generator.h"

#include "common/text/time_text.h"
#include "engine/system/crypto.h"
#include "vessa/deployment.h"

#include <fmt/core.h>

namespace Vessa::Client {
namespace {

// Existing saves depend on every detail of these two functions.
uint64_t DeriveNumber(int32_t appID, int32_t version)
{
	const std::string subject = fmt::format("{}/{}", appID, version);
	return BinaryReader(Crypto::HmacSha1(AsBytes(Deployment::Current().saveSecret), AsBytes(subject))).Read<uint64_t>();
}

std::string DeriveDate(int32_t appID, int32_t version, std::string_view format)
{
	// About 7,922 years, so that a date counted from 1970 stays below the year 10000 and its year
	// has four digits.
	constexpr uint64_t kSecondsToChooseFrom = 250'000'000'000;
	return FormatDate(DateTime::FromUnixTime(std::chrono::seconds(DeriveNumber(appID, version) % kSecondsToChooseFrom)), format);
}

} // namespace

PasswordGenerator::PasswordGenerator(std::vector<Version> versions) : versions(std::move(versions))
{
	// The parameter of the same name has been moved from, so the test needs this->. An empty list
	// would make LatestVersion -1.
	if (this->versions.empty())
		throw std::invalid_argument("versions can't be zero length");
}

PasswordGenerator::PasswordGenerator(const std::string& onlyPassword) : versions{[onlyPassword] { return onlyPassword; }} {}

void PasswordGenerator::SetLatestVersion(int32_t version)
{
	if (version < 0)
		throw InvalidOperationException("version can't be less than zero");
	latestVersion = version;
}

std::string PasswordGenerator::GetPassword(int32_t version) const
{
	if (version < 0 || version >= VersionCount())
		throw LaterPasswordException(fmt::format("unknown password version {}", version));
	return versions[version]();
}

// A password's place in the list is the version that files carry, so a new one can only go at the
// end.
PlayerSavePasswordGenerator::PlayerSavePasswordGenerator(int32_t appID)
	: PasswordGenerator(std::vector<Version>{
		  [appID] { return DeriveDate(appID, 0, "MM/dd/yyyy HH:mm:ss"); },
		  [appID] { return DeriveDate(appID, 1, "yyyy-MM-dd HH:mm:ss"); },
		  [appID] { return std::to_string(DeriveNumber(appID, 2)); },
	  })
{}

} // namespace Vessa::Client
