/*
 * Tests how a player's save moves between memory, the device and the cloud, and what remains of it
 * after failures, log-outs, restarts, damage and changes from other devices. Most tests change one
 * number with Play, let simulated time pass, and read the number back with GamesOnDevice or
 * GamesInCloud. The wire in between counts, holds or fails the calls. The fixture's account and
 * player change with a sign-in or restart, so tests copy the ones they need later.
 */
#include "common/storage/storage_manager.h"
#include "common/time/timer.h"
#include "engine/scene/scene_loop.h"
#include "engine/scene/scene_object.h"
#include "engine/system/files.h"
#include "engine/system/user_folders.h"
#include "engine/system/workers.h"
#include "settings/application.h"
#include "settings/document/sku_settings.h"
#include "support/full_disk.h"
#include "support/player/player_test.h"
#include "user/removed_accounts.h"
#include "user/request_handler.h"
#include "vessa/api.h"
#include "vessa/client/local_storage/player_storage_paths.h"

#include <fstream>

namespace {

using namespace Vessa::Client;

constexpr const char* kDownload = "storage/load";
constexpr const char* kUpload = "storage/save/buffer";
constexpr const char* kFileName = User::PlayerService::PLAYER_SAVE_FILE_NAME;

class Saving : public PlayerTest {
protected:
	static User::PlayerService& Service() { return *Game::PlayerService(); }

	static std::string SavePath()
	{
		return PlayerStoragePaths{UserFolders::Persistent(), QMApplication::Current().ENVIRONMENT}.GetFile(kFileName, nullptr);
	}

	static std::string IdentityPath() { return std::filesystem::path(SavePath()).replace_filename("identity"); }

	static void FlipABit(const std::string& path)
	{
		Bytes bytes = Files::Read(path);
		// Changes one bit of the middle byte and keeps the length, so only a check of the content
		// can notice it. The file must not be empty.
		bytes[bytes.size() / 2] ^= 4;
		Files::Write(path, bytes);
	}

	// The device's save as plain JSON, as another build of the game would see it.
	static std::unique_ptr<File<Json>> OpenFile(const std::string& path = SavePath())
	{
		// Reading into plain Json goes round the game's own save type, so tests can store fields
		// and values that this type does not know.
		return FileStorage::Load<Json>(FileSystemStorage::CreateStorage(path, QMApplication::Current().StorageStrategy),
			std::make_shared<PlayerSavePasswordGenerator>(QMApplication::APP_ID));
	}

	static std::string StoredBytes() { return (std::ostringstream() << std::ifstream(SavePath()).rdbuf()).str(); }

	std::shared_ptr<Vessa::VessaAccount> OtherDevice()
	{
		// Reuses the session of the signed-in account, so this second client needs no password.
		return Await(
			MakeApi()->InstantiateVessaAccount({.user = {.vessaID = account.id}, .session = {.sessionID = account.session}}));
	}

	std::string CloudBytes()
	{
		return Await(OtherDevice()->storage_Load.Call(kFileName, account.id, Vessa::Storage_Load::Wanted::Body))
			.data.value_or("");
	}

	// Gives the bytes that the cloud has afterwards.
	std::string UploadFrom(const Guid& device, const std::string& json)
	{
		// The upload is encoded in a folder of its own, which leaves the save of the device under
		// test untouched.
		const TemporaryFolder folder;
		const auto file = OpenFile(folder.path + "/save");
		file->SetContentAndSave(Json::parse(json));
		// The id of the uploading device goes along, and by it the game tells a foreign save or an
		// administrator's from its own.
		const std::string metadata = ToJsonText(Vessa::StorageMetadataModel{device.ToString()});
		Await(OtherDevice()->storage_Save.Call(kFileName, file->GetBinary(), {.metadata = metadata}));
		return file->GetBinary();
	}

	// The device's file only lends its decoding here; the content is the cloud's.
	int GamesInCloud() { return std::any_cast<std::optional<Json>>(OpenFile()->DecodeContent(CloudBytes()))->at("gameIndex"); }
	static int GamesOnDevice() { return OpenFile()->content.value().at("gameIndex"); }

	void Play(int games) const
	{
		// Only marks the change for writing and syncing; both happen in later frames or on a
		// flush.
		player->Data().gameIndex = games;
		player->SaveAndSync();
	}
};

TEST_F(Saving, ManyMarksGiveOneStampedWriteAndOneUpload)
{
	for (int games = 1; games <= 3; ++games)
		Play(games);
	// No frame has passed since the marks, so nothing is on the device yet.
	EXPECT_FALSE(OpenFile()->content);
	StepFor(2s);
	EXPECT_EQ(OpenFile()->header.saveCount, 1);
	EXPECT_EQ(wire->CountOf(kUpload), 1);
	EXPECT_EQ(GamesInCloud(), 3);

	Restart();
	EXPECT_EQ(player->Data().miscId, account.id);
	EXPECT_EQ(player->Data().savedByGameVersion, QMApplication::Version());
	EXPECT_GE(player->Data().timeStamp, kTestStart);
	// A later save must not put the account's id over one that is already there.
	player->Data().miscId = "another";
	player->SaveNow();
	EXPECT_EQ(player->Data().miscId, "another");
}

TEST_F(Saving, AFailedWriteIsTriedAgainAtGrowingIntervals)
{
	{
		const LogCapture log;
		const FullDisk full;
		Play(4);
		StepFor(20s);
		// Trying again in every frame would log far more than five errors in 20 seconds.
		EXPECT_EQ(log.Count("Error saving game! "), 5);
	}
	// The disk has room again since the block ended, and no new change is made: the next try has
	// to come by itself within this time.
	StepFor(20s);
	EXPECT_EQ(GamesInCloud(), 4);
}

TEST_F(Saving, ASyncOutlastsALostConnectionAndARestart)
{
	Play(1);
	StepFor(1s);
	wire->offline = true;
	Play(2);
	// With true the failure is thrown and nothing stays pending. With false the call ends quietly
	// and the sync is left for later.
	EXPECT_THROW(Await(player->SyncNow(true)), Vessa::NetworkException);
	EXPECT_FALSE(player->IsPendingSync);
	Await(player->SyncNow(false));
	EXPECT_TRUE(player->IsPendingSync);

	// The mark of a pending sync has to come through the restart, since nothing changes afterwards
	// that could set it again.
	Restart();
	wire->offline = false;
	EXPECT_TRUE(Await(Service().FlushBeforeLeaving()));
	EXPECT_EQ(GamesInCloud(), 2);
}

TEST_F(Saving, AFailedSyncIsTriedAgainAtGrowingIntervals)
{
	int games = 0;
	const LogCapture log;
	for (const char* failure : {"ERR_API_IS_NOT_AVAILABLE", "ERR_SESSION_INVALID"}) {
		wire->calls.clear();
		wire->Refuse(kDownload, failure);
		Play(++games);
		// Long frames keep two simulated minutes down to 1200 steps. Fewer than 12 downloads in
		// that time show that the tries move apart.
		StepFor(2min, 100ms);
		EXPECT_LT(wire->CountOf(kDownload), 12) << failure;

		wire->Mend();
		StepFor(35s, 100ms);
		EXPECT_EQ(GamesInCloud(), games) << failure;
	}
	// Of the two failures only the invalid session is logged as an error; a service that is not
	// available is not.
	EXPECT_EQ(log.Messages(LogSeverity::Error).size(), 1);
	EXPECT_EQ(log.Count("The save did not reach the cloud: InvalidSessionException"), 1);
}

TEST_F(Saving, ChangesBehindASlowSyncShareTheNextOne)
{
	wire->calls.clear();
	// A sync begins with the download, so holding it keeps the first sync open while ten changes
	// pile up. After the release one more sync carries them all, which makes two downloads.
	wire->Hold(kDownload);
	for (int games = 1; games <= 10; ++games) {
		Play(games);
		StepFor(1s);
	}
	wire->Release();
	StepFor(5s);
	EXPECT_EQ(wire->CountOf(kDownload), 2);
	EXPECT_EQ(GamesInCloud(), 10);
}

TEST_F(Saving, EveryWayOutWritesWhatIsPendingAtOnce)
{
	const std::function<void()> ways[] = {[] { SceneLoop::NotifyFocus(false); }, [] { SceneLoop::NotifyPause(true); },
		[] { Service().FlushBeforeLeaving(); }, [] { Service().LoadAndInitializePlayer().IgnoreFailure(); },
		[] { Service().Unload(); }, [&] { game->Object().Destroy(); }, SceneLoop::Quit};
	int games = 0;
	for (const auto& leave : ways) {
		// Some of these ways unload the player or end the game, so each round needs a running one.
		Restart();
		Play(++games);
		// No frame is stepped between this and the check, so the write must be finished when the
		// call returns.
		leave();
		EXPECT_EQ(GamesOnDevice(), games);
	}
}

TEST_F(Saving, LeavingWaitsForTheCloudButNotForEver)
{
	wire->Hold(kUpload);
	player->Data().gameIndex = 1;
	player->Save();
	const TimeSpan start = Clock::RealTimeSpan();
	// The upload is held, so the flush can only run into its limit of 2 seconds; the check below
	// leaves one second to spare.
	EXPECT_FALSE(Await(Service().FlushBeforeLeaving(2s)));
	EXPECT_LT(Clock::RealTimeSpan() - start, 3s);

	// What changes during the wait goes too.
	const Task<bool> second = Service().FlushBeforeLeaving();
	// Made after the flush began, yet the flush may report true only when this change is in the
	// cloud too.
	Play(2);
	wire->Release();
	EXPECT_TRUE(Await(second));
	EXPECT_EQ(GamesInCloud(), 2);
}

TEST_F(Saving, ProgressSurvivesALogOutAtAnyMoment)
{
	const TestAccount first = account;
	const TestAccount second = SignUp("Second");
	int games = 0;
	// Each call is held once with the log-out right after the change and once a second later, when
	// the sync may be under way. No call is held in the round of "nothing", so it covers the
	// undisturbed case.
	for (const char* held : {kDownload, kUpload, "user/online/singleSession", "nothing"}) {
		for (const TimeSpan wait : {0s, 1s}) {
			wire->Hold(held);
			Play(++games);
			StepFor(wait);
			Service().LogOut();
			// The held call is answered only after the log-out, when its player is gone.
			wire->Release();

			Restart();
			SignIn(second);
			// The second account must start empty, and the first must find its progress again both
			// on the device and in the cloud.
			EXPECT_EQ(player->Data().gameIndex, 0) << held;
			LogOut();
			SignIn(first);
			EXPECT_EQ(player->Data().gameIndex, games) << held;
			EXPECT_EQ(GamesInCloud(), games) << held;
		}
	}
}

TEST_F(Saving, ASaveWhoseIdentityWasLostWaitsForItsOwnAccount)
{
	GiveStarterPacks();
	TestAccount owner = account;
	int games = 0;
	for (void (*lose)(const std::string&) : {Files::Delete, FlipABit}) {
		// Keeps the new progress out of the cloud, so the save on the device is its only copy.
		wire->Fail(kUpload);
		Play(++games);
		StepFor(1s);
		// Unloading first makes the identity vanish between two runs of the game, not under a
		// running one.
		Service().Unload();
		lose(IdentityPath());
		const LogCapture log;
		Restart();
		// Nobody is signed in without the identity, but the save itself still opens with its
		// progress.
		EXPECT_FALSE(player->HasVessaAccount());
		EXPECT_EQ(player->Data().gameIndex, games);

		wire->Mend();
		SignIn(SignUp("Next" + std::to_string(games)));
		EXPECT_EQ(player->Data().gameIndex, 0);
		EXPECT_TRUE(player->Decks().empty());
		// Progress of the next account, which must neither replace the owner's save nor reach the
		// owner's cloud.
		Play(100);
		LogOut();
		SignIn(owner);
		EXPECT_EQ(player->Data().gameIndex, games);
		EXPECT_EQ(GamesInCloud(), games);
		// The comparison counts as 1 or 0: a damaged identity logs exactly one of the two
		// messages, a deleted one logs neither.
		EXPECT_EQ(log.Count("Nobody counts as signed in") + log.Count("identity is damaged"), lose == FlipABit);
	}
}

TEST_F(Saving, ASaveThatIsDamagedInEveryCopyComesFromTheCloud)
{
	// Saves twice, so that there is an older copy to damage beside the save itself.
	for (int games = 1; games <= 2; ++games) {
		Play(games);
		StepFor(2s);
	}
	Service().Unload();
	const std::string copies[] = {SavePath(), std::filesystem::path(SavePath()).replace_extension("bak")};
	std::ranges::for_each(copies, FlipABit);

	const LogCapture log;
	wire->offline = true;
	StartGame();
	// With no readable copy and no connection, loading has to fail; an empty save in its place
	// would look like lost progress.
	EXPECT_THROW(Await(game->LoadPlayer()), Vessa::NetworkException);
	wire->offline = false;
	Restart();
	EXPECT_EQ(player->Data().gameIndex, 2);
	EXPECT_FALSE(player->HasLostSave());
	EXPECT_EQ(GamesOnDevice(), 2);
	// Logged once although the game loads twice.
	EXPECT_EQ(log.Count("Profile.save is damaged, and so is every copy"), 1);
}

TEST_F(Saving, ADamagedSaveInTheCloudKeepsNobodyOut)
{
	const PlayerStoragePaths paths = {UserFolders::Persistent(), QMApplication::Current().ENVIRONMENT};
	const std::string metadata = ToJsonText(Vessa::StorageMetadataModel{Guid::NewGuid().ToString()});
	// The first text is not Base64, the second is but holds no save. The first device logs out and
	// in again; the second loses its save and every copy but stays signed in.
	const std::pair<const char*, std::function<void()>> devices[] = {
		{"no Base64!", [&] { SignIn((LogOut(), account)); }},
		{"AAAA",
			[&] {
				Service().Unload();
				Files::Write(SavePath(), {});
				Files::Delete(std::filesystem::path(SavePath()).replace_extension("bak"));
				Files::Delete(std::filesystem::path(SavePath()).replace_extension("tmp"));
			}},
	};
	for (const auto& [left, loseSaveOfDevice] : devices) {
		SCOPED_TRACE(left);
		Play(3);
		StepFor(2s);
		Await(OtherDevice()->storage_Save.Call(kFileName, left, {.metadata = metadata}));
		const LogCapture log;
		loseSaveOfDevice();
		Restart();
		EXPECT_TRUE(player->HasLostSaveInCloud());
		EXPECT_EQ(player->Data().gameIndex, 0);
		EXPECT_EQ(log.Count("The cloud's copy of Profile.save is damaged"), 1);
		// The unreadable bytes are kept on the device under the account's id, because the next
		// upload replaces them in the cloud.
		EXPECT_EQ(Files::Read(paths.GetDamagedFile(kFileName, account.id)), Bytes(left, left + strlen(left)));

		Play(4);
		StepFor(2s);
		EXPECT_EQ(GamesInCloud(), 4);
		// The flag ends once a readable save has been uploaded and the game has loaded again.
		Restart();
		EXPECT_FALSE(player->HasLostSaveInCloud());
		EXPECT_EQ(player->Data().gameIndex, 4);
	}
}

TEST_F(Saving, RepliesForAPlayerWhoLeftReachNobody)
{
	GiveStarterPacks();
	const auto left = player;
	const LogCapture log;
	wire->Hold("bank/balances");
	wire->Hold("bank/purchase/item");
	const TaskCompletionSource<> request;
	// Four tasks of the leaving player stay open: the wire holds two calls, and the last task
	// waits for a request that the test itself will fail.
	const Task<> open = WhenAll({left->RefreshWalletCaches(), left->CheckAndAwardAddedToDeckFeat(),
		left->TryPurchaseProduct("NoAdditivesNecessaryFeat", 1), VessaRequestHandler::Request(request.GetTask())});
	StepFrames(5);
	ASSERT_EQ(wire->held, 2);

	LogOut();
	SignIn(SignUp("Next"));
	const size_t callsBefore = wire->calls.size();
	wire->Release();
	// This failure belongs to the old session. Were it reported, the game would count an invalid
	// session against the player who is signed in now.
	request.SetFailure(std::make_exception_ptr(Vessa::InvalidSessionException("")));
	Await(open);
	// The old player saves after leaving, and neither the device nor the cloud may receive
	// anything from it.
	left->SaveNow();
	StepFor(1s);

	EXPECT_EQ(wire->calls.size(), callsBefore);
	EXPECT_EQ(game->invalidSessions, 0);
	EXPECT_FALSE(player->IsHeroUnlocked(HeroId::Harrow));
	EXPECT_TRUE(left->WalletCacheStorage().Keys().empty());
	EXPECT_TRUE(player->WalletCacheStorage().Keys().empty());
	EXPECT_FALSE(OpenFile()->content);
	EXPECT_TRUE(log.Messages(LogSeverity::Error).empty());
}

TEST_F(Saving, ARestartFreesThePlayer)
{
	GiveStarterPacks();
	// A weak pointer does not keep the player alive, so it expires as soon as the last real owner
	// lets go.
	const std::weak_ptr left = player;
	Restart();
	// Queued file work and a number of frames get the time to let go of the player before the
	// check.
	FileWorker().WaitUntilIdle();
	for (int frame = 0; frame < 60; ++frame)
		SceneLoop::Step();
	EXPECT_TRUE(left.expired());
}

TEST_F(Saving, ANewerSaveStaysAsItIsOnTheDeviceAndInTheCloud)
{
	const TestAccount owner = account;
	// Either number makes a save newer, the game's version or the format's. Comparing whole bytes
	// shows that nothing was rewritten, which could drop a field such as pets.
	for (const char* newer : {R"({"savedByGameVersion": "999.0", "pets": 3})", R"({"version": 27, "pets": 3})"}) {
		LogOut();
		const std::string original = UploadFrom(Guid::NewGuid(), newer);
		SignIn(owner);
		const std::string stored = StoredBytes();
		Restart();
		EXPECT_TRUE(player->Data().IsFromNewerGame());
		Play(1);
		// Ten minutes cover the automatic backups too, and the flush afterwards must not write
		// either.
		StepFor(10min, 1s);
		Await(Service().FlushBeforeLeaving());
		EXPECT_EQ(StoredBytes(), stored);
		EXPECT_EQ(CloudBytes(), original);

		// Also when it is set aside, and taken back.
		wire->offline = true;
		// Offline, the log-out cannot reach the cloud, so the device has to keep the save until
		// its owner returns.
		Restart();
		LogOut();
		wire->offline = false;
		SignIn(owner);
		EXPECT_EQ(OpenFile()->GetBinary(), original);
		EXPECT_EQ(CloudBytes(), original);
	}
}

TEST_F(Saving, ASaveThatCannotBeReadIsNotReplaced)
{
	StartGame();
	// The file is intact, but the game's save type does not know this avatar. Loading must throw
	// and leave the file alone, not treat it as damaged or empty.
	OpenFile()->SetContentAndSave(Json::parse(R"({"selectedAvatarId": "AvatarOfTheFuture"})"));
	const std::string stored = StoredBytes();
	EXPECT_THROW(Await(game->LoadPlayer()), JsonError);
	// Leaves time for a write that should not come.
	StepFor(2s);
	StartGame();
	EXPECT_EQ(StoredBytes(), stored);
}

TEST_F(Saving, AnotherDevicesSaveIsForTheGameToDecide)
{
	Play(1);
	StepFor(1s);
	UploadFrom(Guid::NewGuid(), R"({"gameIndex": 8})");
	Play(2);
	// False, because the conflict is still open; until the game decides, the cloud keeps the other
	// device's 8.
	EXPECT_FALSE(Await(Service().FlushBeforeLeaving()));
	ASSERT_EQ(game->conflicts.size(), 1);
	EXPECT_EQ(GamesInCloud(), 8);
	Await(game->conflicts[0].UseRemote());
	EXPECT_EQ(player->Data().gameIndex, 8);
}

TEST_F(Saving, AnAdministratorsSaveRestartsTheGameAfterTheMatch)
{
	Play(1);
	StepFor(1s);
	// The administrator's device id makes the difference: the game gets a restart and not a
	// conflict to decide.
	UploadFrom(Vessa::Deployment::Current().adminGuid, R"({"gameIndex": 8})");
	game->ingame = true;
	Play(2);
	StepFor(5s);
	EXPECT_EQ(game->restarts, 0);
	game->ingame = false;
	StepFrames(2);
	EXPECT_EQ(game->restarts, 1);
	// The running player keeps its own progress; the administrator's save is taken over only by
	// the restart below.
	EXPECT_EQ(player->Data().gameIndex, 2);
	Restart();
	EXPECT_EQ(player->Data().gameIndex, 8);
}

TEST_F(Saving, TheSettingsTimeTheBackups)
{
	// Each row gives the period and the checks that are set, then what is expected. A period of 0
	// or less becomes 180. Checks below 0 become 1, but 0 stays 0.
	const std::array<int, 4> rows[] = {{0, -1, 180, 1}, {-1, 0, 180, 0}, {60, 3, 60, 3}};
	for (const auto& [period, checks, expectedPeriod, expectedChecks] : rows) {
		ChangeSettings(
			[&](Sku& sku) { sku.settings = {.dataBackupPeriodSeconds = period, .playSessionChecksPerBackup = checks}; });
		StartGame();
		EXPECT_EQ(Service().Options()->autoBackupPeriod, std::chrono::seconds(expectedPeriod));
		EXPECT_EQ(Service().Options()->playSessionChecksPerBackup, expectedChecks);
	}
}

TEST_F(Saving, NothingStaysOfAnAccountThatWasRemoved)
{
	const auto isKept = [](const std::string& file) {
		return file.find("WalletCache_") != file.npos || file.find("/kept/") != file.npos;
	};
	GiveStarterPacks();
	// The failed upload leaves progress that only the device has, which the removal must also
	// cover.
	wire->Fail(kUpload);
	Play(1);
	StepFor(1s);
	using enum Vessa::User_Delete::ConfirmationType;
	const TimeSpan timeLeft = Await(player->GetVessaAccount()->user_Delete.Call(account.password, EMAIL_PASSWORD));
	// The call gives the time left until the removal, and the device has to note it to act on its
	// own later.
	RemovedAccounts::Note(player->ID(), timeLeft);
	FileWorker().WaitUntilIdle();
	// Shows that there is something to remove; without it the last check could pass on an empty
	// folder.
	EXPECT_TRUE(std::ranges::any_of(Files::ListFiles(UserFolders::Persistent(), true), isKept));

	// Due, and removed on the next day of service.
	const LogCapture log;
	wire->Mend();
	PassTime(timeLeft + 1h);
	QMTimer::ServerTimeSuccess(Clock::UtcNow());
	Restart();
	StartGame();
	PassTime(24h);
	QMTimer::ServerTimeSuccess(Clock::UtcNow());
	// The account no longer exists, so its session is refused and the log-out has to clear what is
	// left.
	EXPECT_THROW(Await(game->LoadPlayer()), Vessa::InvalidSessionException);
	Service().LogOut();
	EXPECT_TRUE(std::ranges::none_of(Files::ListFiles(UserFolders::Persistent(), true), isKept));
}

TEST_F(Saving, AServerThatCannotSignInQuits)
{
	// Must be set before the log-out, since that is when the game fails to sign in and has to quit
	// with code 9.
	QMApplication::Current().IsDedicatedServer = true;
	const LogCapture log;
	LogOut();
	EXPECT_EQ(game->exitCode, 9);
	EXPECT_EQ(log.Count("Failed signing in to Vessa account! "), 1);
}

} // namespace
