/*
 * Drives the player service through loading, signing in, play sessions and logging out, against
 * fake network services and a temporary device folder. Outcome waits for a task and rethrows its
 * failure; StepFor and StepFrames let the timed checks and delayed events run. The fakes record
 * calls and can go offline or answer chosen paths differently, so tests inspect both what was sent
 * and what was stored. Several tests load again on the same device to show what outlasts the
 * player object.
 */
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "support/full_disk.h"
#include "support/services/stored_file.h"
#include "support/services/test_device.h"

#include <gmock/gmock.h>

using namespace Vessa;
using namespace Vessa::Client;

namespace {

constexpr const char* kClaim = "/user/online/singleSession";

class PlayerServiceTest : public testing::Test {
protected:
	// Declared before the device, so the fakes are installed before a device is made.
	const std::shared_ptr<FakeServices> services = FakeServices::Install();
	TestDevice device;
};

TEST_F(PlayerServiceTest, RemembersTheAccountLoadsOfflineAndLogsNoSecret)
{
	// Shared with the subscription, since the device is a fixture member and outlives this
	// function's variables.
	const auto log = std::make_shared<std::string>();
	device.service.logger->trace.Subscribe([log](const std::string& lines) { *log += lines; });
	EXPECT_TRUE(device.Load().ID().starts_with("no_vessa"));
	EXPECT_TRUE(services->calls.empty());

	EXPECT_EQ(Outcome(device.player->AccountController().LogInToNewChildAccount()), "SHORTY-RAW123");
	Outcome(device.player->GetVessaAccount()->UpdateDisplayName("Pip"));
	// This progress is what the offline load below has to find again.
	device.Reach(3);
	EXPECT_EQ(MessageOf<InvalidOperationException>([&] { device.SignIn(); }), "Vessa Account already exists");

	const std::string identityPath = device.folder.path + "/vessa/STAGING/current/identity";
	EXPECT_EQ(JsonInFile(identityPath, device.service.Options()->passwordGeneratorForPlayerSaves),
		R"({"VessaID":"child","ShortCode":"SHORTY","DisplayName":"Pip","SafeName":null,"ProvidersAvailable":null,"Age":0,)"
		R"("recoveryCode":"SHORTY-RAW123","SessionID":"secret-session-1","encryptedSessionID":null})");
	EXPECT_EQ(std::filesystem::status(identityPath).permissions(), std::filesystem::perms(0600));

	services->offline = true;
	// Keeps the replaced player alive, to show that it refuses to save. Otherwise a stale object
	// could overwrite the files of its successor.
	const auto before = device.player;
	EXPECT_EQ(device.Load().ID(), "child");
	EXPECT_EQ(device.Level(), 3);
	EXPECT_THROW(before->Save(), InvalidOperationException);
	EXPECT_THAT(*log, testing::HasSubstr("ignoring error in first sync"));
	// The session ID contains "secret" and the recovery code "RAW123"; neither may reach even the
	// finest log level.
	EXPECT_THAT(*log, testing::Not(testing::ContainsRegex("secret|RAW123")));

	device.service.RemoveCurrentPlayer();
	device.Load().GetVessa().RefreshServerTime().IgnoreFailure();
	// The call fails offline but is still recorded, and its empty session shows that the removed
	// account's was not carried over.
	EXPECT_EQ(services->calls.back().session, "");
	EXPECT_EQ(device.Level(), 0);
}

TEST_F(PlayerServiceTest, OnlyTheLatestLoadPublishesAndIsAnnouncedOnce)
{
	int announcements = 0;
	device.service.NewPlayerEvent.Add([&](PlayerBase&) { ++announcements; });
	const auto first = device.service.Load(TestDevice::TokenOf("first@b.c"));
	// Starts before the first load has finished, which cancels the first and leaves its player
	// unpublished.
	const auto second = device.service.Load(TestDevice::TokenOf("id"));
	EXPECT_THROW(Outcome(first), TaskCancelled);
	EXPECT_EQ(Outcome(second), device.service.GetPlayer());
	EXPECT_EQ(device.service.GetPlayer()->ID(), "id");
	EXPECT_TRUE(Files::FileExists(device.folder.path + "/vessa/STAGING/b80bb7740288fda1f201890375a60c8f/identity"));
	// The event is not raised within the load but on a later frame. Another load follows after one
	// frame, and the total is still a single announcement, not one per load.
	EXPECT_EQ(announcements, 0);
	StepFrames(1);
	device.Load();
	StepFrames(2);
	EXPECT_EQ(announcements, 1);
}

TEST_F(PlayerServiceTest, ChecksItsPlaySessionAndBacksUpEveryThirdTime)
{
	TestDevice thrice(3);
	thrice.Load();
	Outcome(thrice.SignIn());
	EXPECT_EQ(services->calls.back().data, R"({"duration":90000,"gamestate":"test","makeCurrent":true})");
	// Drops the calls of the sign-in, so the counts below belong to the timed checks.
	services->calls.clear();
	StepFor(130s);
	// Checks come once a minute: two within 130 seconds, and the third within 190, which brings
	// the backup with it.
	EXPECT_EQ(std::pair(services->CountOf(kClaim), services->CountOf("/storage/load")), std::pair(2, 0));
	StepFor(60s);
	EXPECT_EQ(std::pair(services->CountOf(kClaim), services->CountOf("/storage/load")), std::pair(3, 1));

	// The network's failures are not the game's business, and no failure stops the checks.
	int errors = 0;
	thrice.service.ErrorEvent.Add([&](std::exception_ptr) { ++errors; });
	services->offline = true;
	StepFor(60s);
	services->offline = false;
	services->EndAllSessions();
	StepFor(120s);
	// The offline minute adds no error. The two checks after the session has ended add one each,
	// so the first failure did not stop the second check.
	EXPECT_EQ(errors, 2);
}

TEST_F(PlayerServiceTest, TakesThePlaySessionBackWhenTheGameSaysSo)
{
	device.Load();
	Outcome(device.SignIn());
	std::optional<PlaySessionConflict> conflict;
	device.service.SetPlaySessionConflictAction([&](PlaySessionConflict found) { conflict = found; });
	// Stands for a claim by another device, which the next check discovers.
	services->playSessions["a@b.c"] = "elsewhere";
	device.Reach(4);

	StepFor(10min, 1s);
	// Until the game answers, progress stays on the device, even over ten minutes, because the
	// other session may be uploading its own.
	EXPECT_EQ(services->CountOf("/storage/save/buffer"), 0);
	Outcome(conflict.value().PlayHere());
	EXPECT_EQ(services->CountOf("/storage/save/buffer"), 1);
	EXPECT_EQ(services->playSessions["a@b.c"], device.player->GetVessaAccount()->SessionID());
}

TEST_F(PlayerServiceTest, ASignInWhoseSyncFailsStillSavesLaterChanges)
{
	device.Load();
	services->intercept = [](const FakeServices::Call& call) {
		// Only the download fails; nullopt leaves other calls to the fake's usual answer.
		return call.path == "/storage/load" ? std::optional(WebResponse::NoReply("gone")) : std::nullopt;
	};
	EXPECT_THROW(Outcome(device.SignIn()), NetworkException);
	Outcome(device.player->GetVessaAccount()->UpdateDisplayName("Pip"));
	// The account had been accepted before the sync failed, so its changes must still reach the
	// identity file.
	EXPECT_EQ(device.service.LoadPlayerIdentityFile()->content->displayName, "Pip");
}

TEST_F(PlayerServiceTest, LoadsFromAFullDiskAlthoughTheAccountHasChanged)
{
	device.Load();
	Outcome(device.SignIn());
	device.Reach(3);
	// The changed name makes the next load want to write the identity file, which the full disk
	// prevents. The load must carry on with the new name in memory.
	services->names["a@b.c"] = "Pip";
	{
		const FullDisk fullDisk;
		EXPECT_EQ(device.Load().GetVessaAccount()->DisplayName(), "Pip");
		EXPECT_EQ(device.Level(), 3);
	}
	// With space again, the next load writes what could not be stored before.
	device.Load();
	EXPECT_EQ(device.service.LoadPlayerIdentityFile()->content->displayName, "Pip");
}

TEST_F(PlayerServiceTest, TellsToolsWhereTheFilesAreButNotItsKey)
{
	device.service.WritePlayerEditorInfo();
	// Read without passwords, as this file is plain JSON for other programs.
	const std::string json = JsonInFile(UserFolders::Persistent() + "/player-editor/sdk-info", nullptr);
	EXPECT_THAT(json, testing::HasSubstr(device.folder.path));
	EXPECT_THAT(json, testing::Not(testing::HasSubstr(FakeServices::kSkuSignature)));
}

} // namespace
