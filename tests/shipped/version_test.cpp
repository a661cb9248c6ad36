// Who plays on a server with an older game sees gaps where a match shows what that game lacks. Who says what the server does not
// know is thrown out, and loses the match. On a player's other device, it drops what is new in the save. The host turns another
// major or minor version away, and the update document asks it to update before that.

#include "common/basics/version.h"
#include "common/random/random.h"
#include "data/game_data.h"
#include "engine/core/paths.h"
#include "engine/system/device.h"
#include "settings/remote/update_settings.h"
#include "simbridge/protocol/messages.h"
#include "user/save/player_save_data.h"
#include "vessa/utils/hash.h"

#include <gtest/gtest.h>

namespace {

constexpr const char* kWhatToDo =
	"Older games do not know what is new. If anybody plays this VERSION already, raise its second number in CMakeLists.txt. Then "
	"write the new number here.";

// How far the readers of messages and event records get in the same noise. It changes when one is added or grows.
uint32_t FingerprintOfTheProtocol()
{
	Random random(1);
	Bytes noise(300);
	uint32_t fingerprint = 0;
	for (int count = 0; count < 100'000; ++count) {
		std::ranges::generate(noise, [&] { return random.Next(4) == 0; });
		noise[0] = random.Next(EnumValues<SimEventType>().size());
		BinaryReader reader(noise);
		try {
			ReadPayload(ServerMessageType(random.Next(1, kServerMessageTypeMaxValue + 1)), reader);
		} catch (const BinaryError&) {
		}
		fingerprint = fingerprint * 31 + reader.Position();
	}
	return fingerprint;
}

} // namespace

TEST(Version, RisesWithTheRecordsTheProtocolAndTheSave)
{
	EXPECT_LE(std::ssize(GameData::Shipped().store.All<DataAsset>()), 2329) << kWhatToDo;
	EXPECT_EQ(FingerprintOfTheProtocol(), 4'173'823'523u) << kWhatToDo;

	// A match tells only what has changed of these, and an older game would show its own.
	std::string figures;
	for (const auto* record : GameData::Shipped().store.All<VariableObjectData>())
		figures += record->name + ToJsonText(record->AllVariables());
	EXPECT_EQ(Vessa::Hash::HexMD5(figures), "f8a2b7958a7001521f5a4ea3f64dc675") << kWhatToDo;

	// One of each, as a list without any does not show their members.
	PlayerSaveData save;
	save.savedDecks.resize(1);
	save.lastPlayedGames.SetLastGamePlayed(GameType::Adventure, CampaignId::Campaign1);
	save.nexus.emplace();
	EXPECT_EQ(Vessa::Hash::HexMD5(ToJsonText(save)), "84265140e39080148b4641140c74bafb") << kWhatToDo;
}

TEST(Version, OlderGamesAreAskedToUpdate)
{
	const std::string document = ContentPath("services/documents/appdocs/21/appdocs/UpdateSettings");
	EXPECT_EQ(FromJsonText<UpdateSettings>(ReadWholeFile(document)).Default->RequiredVersion.ToString(),
		Version::GetMajorMinorVersionString(AppFacts::VersionText()))
		<< "After raising VERSION, raise RequiredVersion in " << document;
}
