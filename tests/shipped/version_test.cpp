// Who plays on a server with an older game sees gaps where a match shows what that game lacks. The host turns another major or
// minor version away, and the update document asks it to update before that.

#include "common/basics/version.h"
#include "data/game_data.h"
#include "engine/core/paths.h"
#include "engine/system/device.h"
#include "settings/remote/update_settings.h"

#include <gtest/gtest.h>

TEST(Version, RisesWithTheRecords)
{
	constexpr std::ptrdiff_t kRecordsOfThisVersion = 2329;
	EXPECT_LE(std::ssize(GameData::Shipped().store.All<DataAsset>()), kRecordsOfThisVersion)
		<< "Older games lack a record. Raise VERSION in CMakeLists.txt, unless nobody plays this one yet, and then this number.";
}

TEST(Version, OlderGamesAreAskedToUpdate)
{
	const std::string document = ReadWholeFile(ContentPath("services/documents/appdocs/21/appdocs/UpdateSettings"));
	EXPECT_EQ(FromJsonText<UpdateSettings>(document).Default->RequiredVersion.ToString(),
		Version::GetMajorMinorVersionString(AppFacts::VersionText()));
}
