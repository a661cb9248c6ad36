/*
 * Runs one or two devices against a fake cloud and checks which save survives a sync. A device
 * compares its own file's GUID with the one in the cloud's metadata, then uploads, downloads or
 * asks the game through a conflict or notice callback. Tests hold, drop or fail single requests to
 * place a save, a log-out or another device's upload in the middle of a sync. Afterwards they
 * compare the level in memory, on disk and in the cloud.
 */
#include "engine/system/crypto.h"
#include "support/services/test_device.h"

using namespace Vessa;
using namespace Vessa::Client;

namespace {

constexpr const char* kAccount = "a@b.c";

class Sync : public testing::Test {
protected:
	static std::string CloudForm(int level) { return ToBase64(FileCodec::Encode(ToJsonText(TestSave{level}), Passwords())); }
	// Hides the type of the same name within this class, hence the qualified return type.
	static Client::Passwords Passwords() { return std::make_shared<PlayerSavePasswordGenerator>(21); }

	int CloudLevel() const
	{
		const std::string& data = services->cloud[kAccount].data;
		// 0 stands for an empty cloud, matching the level of a device without a save.
		return data.empty() ? 0 : FromJsonText<TestSave>(FileCodec::Decode(*FromBase64(data), Passwords())).level;
	}

	// Level 0 signs in without having made a save, which the sync treats differently from a save
	// at a low level.
	void SignInAt(int level, TestDevice& device)
	{
		device.Load();
		if (level > 0)
			device.Reach(level);
		Outcome(device.SignIn());
	}

	// Replaces just the latest file, so an older copy in the same folder can still take over on
	// the next load.
	static void DamageSave(const TestDevice& device) { device.folder.Write("vessa/STAGING/current/Profile.save", "junk"); }

	void HoldDownloads()
	{
		// Matches only requests that ask for the content, so a request for the metadata alone
		// still passes and the sync stops right at the download.
		services->hold = [](const FakeServices::Call& call) { return call.data.ends_with(R"("includeBody":true})"); };
	}

	const std::shared_ptr<FakeServices> services = FakeServices::Install();
	TestDevice phone;
	TestDevice tablet;
};

TEST_F(Sync, DecidesByTheTwoGuids)
{
	enum Cloud { kNone, kUnreadableMetadata, kOurs, kOtherDevice, kAdmin };
	enum Local { kNoSave, kUnchanged, kChanged };
	struct Row {
		Local local;
		Cloud cloud;
		bool isFirst;
		std::string outcome;

		// Afterwards, on the device and in the cloud. The device starts at 1, or 2 when changed; another's save is at 9.
		int level;
	};
	// A first sync uploads even an unchanged save. The admin's GUID in the cloud wins without a
	// question, over a changed save too, whereas another device's GUID leads to a conflict unless
	// there is no local save to lose.
	const Row rows[] = {
		{kNoSave, kNone, false, "NOTHING", 0},
		{kChanged, kOurs, false, "UPLOAD", 2},
		{kUnchanged, kOurs, true, "UPLOAD", 1},
		{kUnchanged, kOurs, false, "NOTHING", 1},
		{kUnchanged, kAdmin, true, "DOWNLOAD", 9},
		{kChanged, kAdmin, false, "OVERWRITE", 9},
		{kUnchanged, kOtherDevice, true, "CONFLICT", 1},
		{kChanged, kOtherDevice, false, "CONFLICT", 2},
		{kUnchanged, kNone, false, "UPLOAD", 1},
		{kUnchanged, kUnreadableMetadata, false, "UPLOAD", 1},
		{kNoSave, kOtherDevice, false, "DOWNLOAD", 9},
		{kNoSave, kAdmin, false, "DOWNLOAD", 9},
	};
	for (const Row& row : rows) {
		SCOPED_TRACE(&row - rows);
		services->cloud.clear();
		TestDevice device, other;
		SignInAt(row.local == kNoSave ? 0 : 1, device);
		if (row.local == kChanged)
			device.Reach(2);
		// Cleared after the sign-in, which had uploaded the device's own save.
		if (row.cloud == kNone)
			services->cloud.clear();
		if (row.cloud == kUnreadableMetadata)
			services->cloud[kAccount] = {CloudForm(9), "{"};
		// No conflict action is set, and then the local save wins. That is how this device gets
		// its 9 over the 1 in the cloud, and why the CONFLICT rows end at the first device's own
		// level.
		if (row.cloud == kOtherDevice)
			SignInAt(9, other);
		// The metadata is not JSON; the admin's GUID is found inside other text.
		if (row.cloud == kAdmin)
			services->cloud[kAccount] = {CloudForm(9), "by " + Deployment::Current().adminGuid.ToString()};

		const auto log = std::make_shared<std::string>();
		device.service.logger->info.Subscribe([log](const std::string& lines) { *log += lines; });
		// Subscribing delivers entries kept from the sign-in, whose sync lines would otherwise
		// satisfy the search below.
		log->clear();
		if (row.isFirst)
			device.Load();
		else
			Outcome(device.player->Backup());

		EXPECT_NE(log->find("sync will " + row.outcome), log->npos) << *log;
		EXPECT_EQ(device.Level(), row.level);
		EXPECT_EQ(device.StoredLevel(), row.level);
		EXPECT_EQ(CloudLevel(), row.level);
		// After a download, too, the cloud must carry this device's GUID, or the next sync would
		// take the save for another device's. Without any save there is no GUID to compare.
		if (const auto guid = device.service.LoadPlayerDataFile()->header.guid)
			EXPECT_EQ(services->cloud[kAccount].metadata, R"({"deviceID":")" + guid->ToString() + R"("})");
	}
}

// Saving gives a file its GUID, so only a header that was cleared by hand can be changed without one.
TEST_F(Sync, AChangedFileWithoutGuidIsUploaded)
{
	// The using declaration makes a protected member nameable, and the pointer formed from it fits
	// any player, so the object need not really be an Exposed.
	struct Exposed : TestDevice::Player {
		using PlayerBase::dataFile;
	};
	SignInAt(0, phone);
	phone.Reach(1);
	((*phone.player).*&Exposed::dataFile)->LocalFile().header.guid.reset();
	Outcome(phone.player->Backup());
	EXPECT_EQ(services->cloud[kAccount].metadata, R"({"deviceID":""})");
}

TEST_F(Sync, AConflictWaitsForTheGamesFirstAnswer)
{
	SignInAt(1, phone);
	SignInAt(2, tablet);
	std::optional<DataConflict<TestSave>> conflict;
	phone.service.SetDataConflictAction([&](DataConflict<TestSave> asked) { conflict = asked; });

	const auto backup = phone.player->Backup();
	StepFor(1min);
	// The backup neither times out nor decides by itself.
	EXPECT_FALSE(backup.IsDone());
	EXPECT_EQ(std::pair(conflict.value().localData->level, conflict->remoteData->level), std::pair(1, 2));
	const auto resolved = conflict->UseRemote();
	// Comes second and must have no effect, or the device would end at 1.
	conflict->UseLocal();
	Outcome(resolved);
	EXPECT_EQ(phone.StoredLevel(), 2);
	Outcome(backup);

	// A damaged cloud save cannot be chosen over a sound one.
	services->cloud[kAccount] = {"AAAA", R"({"deviceID":"00112233-4455-6677-8899-aabbccddeeff"})"};
	phone.service.SetDataConflictAction([](DataConflict<TestSave> asked) {
		EXPECT_TRUE(asked.remoteDataError && !asked.remoteData);
		asked.UseRemote();
	});
	EXPECT_THROW(Outcome(phone.player->Backup()), DamagedCopy);
	EXPECT_EQ(phone.StoredLevel(), 2);
}

TEST_F(Sync, AnAnswerSaysNothingAboutWhatCameAfterTheQuestion)
{
	SignInAt(1, phone);
	SignInAt(2, tablet);
	std::vector<DataConflict<TestSave>> questions;
	phone.service.SetDataConflictAction([&](DataConflict<TestSave> asked) { questions.push_back(asked); });
	// Either answer must fail, because the tablet has replaced the copy the question was about.
	// The cloud goes from 2 to 3 in the first round and from 3 to 4 in the second, while the phone
	// stays at 1.
	for (const bool usesRemote : {false, true}) {
		const int before = CloudLevel();
		questions.clear();
		const auto backup = phone.player->Backup();
		ASSERT_TRUE(StepUntil([&] { return !questions.empty(); }));
		tablet.service.SetDataConflictAction(nullptr);
		tablet.Reach(before + 1);
		Outcome(tablet.player->Backup());
		Outcome(usesRemote ? questions.back().UseRemote() : questions.back().UseLocal());
		EXPECT_THROW(Outcome(backup), NetworkException);
		EXPECT_EQ(std::pair(phone.StoredLevel(), CloudLevel()), std::pair(1, before + 1));
	}
}

TEST_F(Sync, ADeviceWithoutASaveDoesNotPlayBeforeItKnowsTheClouds)
{
	SignInAt(9, tablet);
	phone.Load();
	services->intercept = [](const FakeServices::Call& call) {
		return call.path == "/storage/load" ? std::optional(WebResponse::NoReply("down")) : std::nullopt;
	};
	EXPECT_THROW(Outcome(phone.SignIn()), NetworkException);
	// Loading fails as well instead of starting at level 0, since a fresh save would then compete
	// with the one in the cloud.
	EXPECT_THROW(phone.Load(), NetworkException);

	services->intercept = nullptr;
	EXPECT_EQ(phone.Load().Data()->level, 9);
}

TEST_F(Sync, EqualSavesAreNoConflict)
{
	SignInAt(9, tablet);
	phone.Load();

	// The download arrives, and the upload that follows is lost.
	services->intercept = [](const FakeServices::Call& call) -> std::optional<WebResponse> {
		return call.path == "/storage/save/buffer" ? std::optional(WebResponse::NoReply("lost")) : std::nullopt;
	};
	EXPECT_THROW(Outcome(phone.SignIn()), NetworkException);
	services->intercept = nullptr;

	// The cloud still carries the tablet's GUID although both sides hold level 9. Equal content
	// settles that without a question, and the upload puts the phone's GUID in place.
	phone.service.SetDataConflictAction([](const DataConflict<TestSave>&) { FAIL(); });
	Outcome(phone.player->Backup());
	EXPECT_EQ(services->cloud[kAccount].metadata,
		R"({"deviceID":")" + phone.service.LoadPlayerDataFile()->header.guid->ToString() + R"("})");
}

TEST_F(Sync, AFirstSaveDuringTheDownloadIsNotReplacedUnasked)
{
	SignInAt(9, tablet);
	phone.Load();
	int questions = 0;
	phone.service.SetDataConflictAction([&](DataConflict<TestSave> asked) {
		++questions;
		asked.UseLocal();
	});
	HoldDownloads();
	const auto signIn = phone.SignIn();
	ASSERT_TRUE(StepUntil([&] { return services->held > 0; }));

	// When the sync decided to download, there was no local save. Now there is one, so the
	// decision must be made again and the game asked.
	phone.Reach(1);
	services->Release();
	Outcome(signIn);
	EXPECT_EQ(questions, 1);
	EXPECT_EQ(phone.StoredLevel(), 1);
	EXPECT_EQ(CloudLevel(), 1);
}

TEST_F(Sync, ASaveDuringAnUploadGoesWithTheNextAndBackupsTakeTurns)
{
	SignInAt(1, phone);
	phone.Reach(2);
	services->hold = [](const FakeServices::Call& call) { return call.path == "/storage/save/buffer"; };
	const auto first = phone.player->Backup();
	const auto second = phone.player->Backup();
	StepFor(1s);
	// Two backups are under way but only one upload is waiting: the second backup has not started
	// its own.
	EXPECT_EQ(services->held, 1);

	phone.Reach(3);
	// Cleared before the release, or the second upload would be held in turn.
	services->hold = nullptr;
	services->Release();
	Outcome(second);
	// The save at 3 was made during the first upload. It must still count as changed afterwards,
	// or the second backup would skip it.
	EXPECT_EQ(CloudLevel(), 3);
}

TEST_F(Sync, ABackupThatTookOverAsksOnceBeforeItReplacesTheClouds)
{
	enum Case { kUseRemote, kUseLocal, kUseRemoteAfterPlayingOffline };
	const LogCapture log;
	for (const Case choice : {kUseRemote, kUseLocal, kUseRemoteAfterPlayingOffline}) {
		SCOPED_TRACE(choice);
		services->cloud.clear();
		TestDevice device;
		SignInAt(1, device);
		device.Reach(5);
		Outcome(device.player->Backup());
		// The older copy, level 1, takes over at the next load, while the cloud holds 5 from this
		// same device. Uploading without a question would throw four levels away.
		DamageSave(device);
		if (choice == kUseRemoteAfterPlayingOffline) {
			services->offline = true;
			device.Load();
			// Playing on from the older copy writes a new sound save, which must not make the
			// device forget that it still has to ask.
			device.Reach(2);
			services->offline = false;
		}

		int questions = 0;
		device.service.SetDataConflictAction([&](DataConflict<TestSave> asked) {
			++questions;
			choice == kUseLocal ? asked.UseLocal() : asked.UseRemote();
		});
		device.Load();
		// The second load shows that the answer was remembered: the count stays at one.
		device.Load();
		EXPECT_EQ(questions, 1);
		EXPECT_EQ(device.Level(), choice == kUseLocal ? 1 : 5);
		EXPECT_EQ(CloudLevel(), device.Level());
	}
}

TEST_F(Sync, ASaveThatIsDamagedDuringPlayIsWrittenAgainBeforeItIsUploaded)
{
	SignInAt(1, phone);
	phone.Reach(2);
	DamageSave(phone);
	// The level in memory is still 2, so the file is rewritten from it first. Reading it back from
	// disk would give junk or the older level 1.
	Outcome(phone.player->Backup());
	EXPECT_EQ(CloudLevel(), 2);
	EXPECT_EQ(phone.StoredLevel(), 2);
}

TEST_F(Sync, ADownloadThatEndsAfterLogOutWritesAndSendsNothing)
{
	SignInAt(5, tablet);
	phone.Load();
	HoldDownloads();
	const auto signIn = phone.SignIn();
	ASSERT_TRUE(StepUntil([&] { return services->held > 0; }));

	phone.service.RemoveCurrentPlayer();
	// Counted after the log-out, so that any call the cancelled sign-in still made would show.
	const size_t calls = services->calls.size();
	services->Release();
	EXPECT_THROW(Outcome(signIn), TaskCancelled);
	EXPECT_EQ(services->calls.size(), calls);
	EXPECT_TRUE(std::filesystem::is_empty(phone.folder.path + "/vessa/STAGING/current"));
}

TEST_F(Sync, ANoticeThatIsNeverAnsweredEndsWithThePlayer)
{
	SignInAt(1, phone);
	services->cloud[kAccount] = {CloudForm(9), Deployment::Current().adminGuid.ToString()};
	std::optional<DataInvalid> notice;
	phone.service.SetDataInvalidAction([&](DataInvalid given) { notice = given; });
	// Not awaited, since it waits for an answer to the notice.
	phone.player->Backup();
	ASSERT_TRUE(StepUntil([&] { return notice.has_value(); }));

	// Leaves only a weak reference in the test, so the player can expire as soon as nothing else
	// holds it; the unanswered notice must not.
	const std::weak_ptr<TestDevice::Player> old = std::exchange(phone.player, nullptr);
	phone.service.Unload();
	StepFrames(2);
	EXPECT_TRUE(old.expired());
	// An answer that comes after the player is gone must do nothing: the file stays at 1 until the
	// next load fetches 9.
	notice->Proceed();
	StepFor(1s);
	EXPECT_EQ(phone.StoredLevel(), 1);
	phone.Load();
	EXPECT_EQ(phone.Level(), 9);
}

TEST_F(Sync, AnInvalidSessionKeepsUnsyncedProgressForThatAccountAlone)
{
	for (const bool noticedAtStart : {false, true}) {
		SCOPED_TRACE(noticedAtStart);
		services->cloud.clear();
		TestDevice device;
		SignInAt(1, device);
		device.Reach(7);
		// Level 7 has not been uploaded, and with the session ended it cannot be, so the device
		// has to keep it for this account.
		services->EndAllSessions();
		EXPECT_THROW(noticedAtStart ? void(device.Load()) : Outcome(device.player->Backup()), InvalidSessionException);
		device.service.RemoveCurrentPlayer();

		EXPECT_FALSE(device.Load().GetVessaAccount());
		Outcome(device.SignIn("other@b.c"));
		// The other account must not see the kept progress.
		EXPECT_EQ(device.Level(), 0);
		device.service.RemoveCurrentPlayer();

		// As the game does: it begins a fresh save before the sign-in, and restarts when told that this is replaced.
		device.Load();
		device.Reach(0);
		bool told = false;
		device.service.SetDataInvalidAction([&](DataInvalid) { told = true; });
		device.service.SetDataConflictAction([](auto) { ADD_FAILURE() << "Nobody else has played"; });
		// Not awaited, because the sign-in waits for the notice, which this game answers by
		// loading again.
		device.SignIn();
		ASSERT_TRUE(StepUntil([&] { return told; }));
		device.Load();
		EXPECT_EQ(device.Level(), 7);
		// The cloud had stopped at 1, so the kept progress was uploaded as well as restored.
		EXPECT_EQ(CloudLevel(), 7);

		// Kept progress is used once: if it were still applied on each load, 7 would replace the
		// newer 8.
		device.Reach(8);
		device.Load();
		EXPECT_EQ(device.Level(), 8);
	}
}

} // namespace
