/*
 * Checks a save file from its bytes up to its recovery: content is encoded with or without a
 * password, put behind a header and handed to a storage in a folder, in the preferences or in
 * memory. The fixture supplies a temporary folder, a password generator and helpers that load
 * either through a storage strategy or from bare bytes. Tests often save through one file object
 * and open another on the same path, so that the value checked comes from the storage and not from
 * the first object. Time moves through StepFor and StepFrames, which the backup and reporting
 * tests rely on.
 */
#include "engine/system/crypto.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "support/hex.h"
#include "support/services/fake_services.h"
#include "support/services/test_save.h"
#include "vessa/client/analytics/analytics_service.h"
#include "vessa/client/files/file.h"
#include "vessa/client/files/file_system_storage.h"
#include "vessa/deployment.h"
#include "vessa/errors/errors.h"

#include <gmock/gmock.h>

#include <algorithm>

using namespace Vessa;
using namespace Vessa::Client;
using Strategy = FileSystemStorage::Strategy;

namespace {

// Put together with Python and the openssl command: the content is {"level":7,"notes":"hi"}.
const std::string kHeader = "01000000 24000000 05000000 33221100 5544 7766 8899aabbccddeeff 00c000995c0adc48 00c000995c0adc48";
const std::string kPlain = "785e7bbf7b7fb5524e6a596a8e9295b98e525e7e496ab192955246a6522d00a0d20a17";
// The same content as kPlain, encoded under password version 2, which stands in the first byte. It
// carries no file header, so it serves both after kHeader as a whole file and alone as a cloud
// copy.
const std::string kSealed = "0200000000000000 0102030405060708090a0b0c0d0e0f101112131415161718"
							"92abb4e6d0e98479b5b801fb1c099ea6f2295f1e9a4045cce2dc96ad3b5e70f4f5873f51eb360e372971ee73bda4e3a1";

class SaveFile : public testing::Test {
protected:
	// Members are initialised before this body runs, so passwords already exists when the secret
	// is set.
	SaveFile() { Deployment::Current().saveSecret = "lantern-moth-4172-quay"; }

	// Without passwords the content is taken as plain, as kPlain is. Being static, it cannot fall
	// back on the fixture's own generator, so a test has to pass that in.
	static auto LoadHex(const std::string& hex, Passwords passwords = {})
	{
		return FileStorage::Load<TestSave>(std::make_shared<MemoryStreamStorage>("memory", FromHex(hex)), passwords);
	}

	auto Open(Strategy strategy = Strategy::TimedBackup, IfUnreadable rule = IfUnreadable::Fail) const
	{
		return FileStorage::Load<TestSave>(FileSystemStorage::CreateStorage(path, strategy), passwords, rule);
	}

	// Loads one named file through memory, so the level comes from that very copy and not from
	// whichever copy a strategy would choose.
	int LevelIn(const std::string& name) const
	{
		return LoadHex(ToHex(Files::Read(folder.path + '/' + name)), passwords)->content->level;
	}

	const std::shared_ptr<PasswordGenerator> passwords = std::make_shared<PlayerSavePasswordGenerator>(21);
	const TemporaryFolder folder;
	// Built from folder, so it must be declared after it.
	const std::string path = folder.path + "/Profile.save";
};

TEST_F(SaveFile, ReadsAndWritesWhatOtherToolsMake)
{
	EXPECT_EQ(passwords->GetPassword(0), "12/13/7603 19:49:04");
	EXPECT_EQ(passwords->GetPassword(1), "2210-01-04 10:41:59");
	EXPECT_EQ(passwords->GetPassword(2), "1415711038161747440");

	const auto file = LoadHex(kHeader + kSealed, passwords);
	EXPECT_EQ(ToJsonText(file->content), R"({"level":7,"notes":"hi"})");
	EXPECT_EQ(file->header.saveCount, 5);
	// The first three groups are stored with their lowest byte first: 33221100 reads as 00112233,
	// while the last eight bytes keep their order.
	EXPECT_EQ(file->header.guid->ToString(), "00112233-4455-6677-8899-aabbccddeeff");
	EXPECT_EQ(file->header.dateModified, DateTime::FromDate(std::chrono::year(2024) / 1 / 1));
	// The second field, hex 24, is the length of what follows it: 4 bytes of save count, 16 of
	// GUID and two dates of 8 make 36. Changing the layout breaks files that already exist, which
	// is what this comparison guards.
	EXPECT_EQ(file->header.ToBytes(), FromHex(kHeader));
	// The binary form leaves the header out.
	EXPECT_EQ(file->GetBinary(), ToBase64(FromHex(kSealed)));
	// An exact comparison works only without a password; with one, each encoding differs, as the
	// next test shows.
	EXPECT_EQ(FileCodec::Encode(ToJsonText(file->content), nullptr), FromHex(kPlain));

	// A later version's longer header is passed over.
	EXPECT_EQ(LoadHex("02000000 26000000" + kHeader.substr(17) + "ffff" + kPlain)->content->level, 7);
}

TEST_F(SaveFile, EveryPasswordVersionStaysReadableAndALaterOneIsNoDamage)
{
	// 10 lies beyond the versions the generator has, and it falls back to 2, the highest.
	for (const int version : {0, 1, 2, 10}) {
		passwords->SetLatestVersion(version);
		const Bytes content = FileCodec::Encode("{}", passwords);
		// Version 0 has no prefix, so "{}" takes 24 + 16 = 40 bytes. Later versions put 8 bytes in
		// front, which makes 48.
		EXPECT_EQ(content.size(), version == 0 ? 24u + 16 : 8u + 24 + 16);
		EXPECT_TRUE(version == 0 || content[0] == std::min(version, 2));
		EXPECT_NE(content, FileCodec::Encode("{}", passwords));
		// The reader is a fresh generator that was never told which version is latest, so it has
		// to find the version from the content itself.
		EXPECT_EQ(FileCodec::Decode(content, std::make_shared<PlayerSavePasswordGenerator>(21)), "{}");
		EXPECT_THROW(FileCodec::Decode(content, std::make_shared<PlayerSavePasswordGenerator>(22)), DamagedCopy);
	}

	// Eight versions make 7 the latest, which the fixture's generator does not know. The exception
	// must not be DamagedCopy, or a file from a later version would be treated as broken and
	// replaced by an older copy.
	const auto later = std::make_shared<PasswordGenerator>(std::vector<PasswordGenerator::Version>(8, [] { return "new"; }));
	EXPECT_EQ(MessageOf<InvalidOperationException>([&] { FileCodec::Decode(FileCodec::Encode("{}", later), passwords); }),
		"unknown password version 7");
	EXPECT_THROW(LoadHex(kHeader + ToHex(FileCodec::Encode("not JSON", nullptr))), JsonError);
}

TEST_F(SaveFile, TakesACloudCopyUnderItsOwnHeaderOrNotAtAll)
{
	const auto file = Open();
	EXPECT_EQ(file->GetBinary(), "");
	file->SetContentAndSave({1});
	const Guid guid = file->header.guid.value();
	const Bytes before = Files::Read(path);

	// Both refusals, for text that is not Base64 and for content without the expected password,
	// must come before anything is changed, on disk or in memory.
	EXPECT_ANY_THROW(file->ReloadFromBinary("no Base64!"));
	EXPECT_THROW(file->ReloadFromBinary(ToBase64(FromHex(kPlain))), DamagedCopy);
	EXPECT_EQ(Files::Read(path), before);
	EXPECT_EQ(file->content->level, 1);

	// Sets the modification time apart from the creation time, which must stay at kTestStart.
	StepFor(1s);
	file->ReloadFromBinary(ToBase64(FromHex(kSealed)));
	// The header's 44 bytes are 88 hex digits; after them the cloud's bytes must stand exactly as
	// they came, not encoded anew.
	EXPECT_EQ(ToHex(Files::Read(path)).substr(88), ToHex(FromHex(kSealed)));
	const FileFormat header = Open()->header;
	// The file keeps its own GUID and creation date, and the reload counts as its second save.
	EXPECT_EQ(std::tuple(header.guid, header.saveCount, header.dateCreated, header.dateModified),
		std::tuple(guid, 2, kTestStart, Clock::UtcNow()));

	// An empty cloud copy is valid and clears the content, and the file still exists afterwards.
	file->ReloadFromBinary("");
	EXPECT_FALSE(Open()->content);
	EXPECT_EQ(std::filesystem::status(path).permissions(), std::filesystem::perms(0600));
}

TEST_F(SaveFile, ATimedBackupSettlesOnceWritesPause)
{
	const auto file = Open();
	file->SetContentAndSave({1});
	StepFor(60s, 1s);
	file->SetContentAndSave({2});
	// Shorter than the pause, so the third save arrives before a backup has settled.
	StepFor(5s, 1s);
	file->SetContentAndSave({3});
	// 14 seconds after the third save, but 19 after the second: the older copy is still in
	// Profile.tmp, because the wait starts again with each save. Two seconds later it has become
	// Profile.bak.
	StepFor(14s, 1s);
	EXPECT_EQ(Files::ListEverything(folder.path), (Texts{"Profile.save", "Profile.tmp"}));
	StepFor(2s, 1s);
	EXPECT_EQ(Files::ListEverything(folder.path), (Texts{"Profile.bak", "Profile.save"}));
	// The backup is the save before the latest: 2 was in Profile.save when 3 was written.
	EXPECT_EQ(LevelIn("Profile.bak"), 2);

	// A damaged file is never promoted over a sound one.
	folder.Write("Profile.save", "junk");
	const LogCapture log;
	const auto recovered = Open();
	EXPECT_EQ(recovered->content->level, 2);
	EXPECT_EQ(log.Count("Profile.save is damaged; an older copy takes its place"), 1);
	// Saving moves the previous Profile.save aside, and that is now junk. After the pause the
	// backup must still hold 2, or the only sound older copy would be gone.
	recovered->SetContentAndSave({4});
	StepFor(20s, 1s);
	EXPECT_EQ(LevelIn("Profile.bak"), 2);

	// Wiping has to clear leftovers of an interrupted write too, not just the three regular names.
	folder.Write("Profile.temp.~unfinished", "what a crash left");
	recovered->Wipe();
	EXPECT_EQ(Files::ListEverything(folder.path), Texts());
}

TEST_F(SaveFile, RevisionsKeepTheLastFour)
{
	// The suffix is no number, so this file must neither count as a revision nor upset the search
	// for the latest.
	folder.Write("Profile.save.rev_x", "not a revision");
	for (int level = 0; level < 5; ++level)
		Open(Strategy::Revisions)->SetContentAndSave({level});
	// Five saves make rev_0 to rev_4, and the fifth pushes out rev_0.
	EXPECT_FALSE(Files::FileExists(path + ".rev_0"));
	EXPECT_EQ(LevelIn("Profile.save.rev_1"), 1);
	// An empty file with the highest number is passed over, as a damaged one is below: first 4 is
	// loaded, then 3.
	folder.Write("Profile.save.rev_5", "");
	EXPECT_EQ(Open(Strategy::Revisions)->content->level, 4);
	folder.Write("Profile.save.rev_4", "junk");
	const LogCapture log;
	EXPECT_EQ(Open(Strategy::Revisions)->content->level, 3);
}

TEST_F(SaveFile, DamageIsReportedUntilTheCollectorDeclines)
{
	const auto services = FakeServices::Install();
	Deployment::Current().dataHealthCollector = "https://collector.test";
	Analytics::AnalyticsService::noVessaID = "me";
	// One path is answered with an error in JSON, every other with a body that is not JSON, so
	// reporting must cope with both.
	services->intercept = [](const FakeServices::Call& call) {
		return WebResponse{.status = 200, .body = call.path.ends_with("ignorefailedread") ? R"({"error":"disabled"})" : "<html>"};
	};
	for (const char* name : {"Profile.save", "Profile.tmp", "Profile.bak"})
		folder.Write(name, "junk");

	EXPECT_THROW(Open(), FileStorage::CorruptedException);
	// One report for each unreadable copy. The second, checked next, is about Profile.tmp.
	ASSERT_EQ(services->CountOf("/vessa/mobile/corvexreadfile"), 3);
	EXPECT_THAT(services->calls[1].request.body,
		testing::MatchesRegex("filename=Profile&filetype=.tmp&created_at=2026-03-14%2000%3A00%3A00&platform=LinuxPlayer&app=Zuv&"
							  "version=[0-9]+&userId=me"));

	const LogCapture log;
	// With StartAfresh the same damage gives an empty file instead of an exception.
	for (int load = 0; load < 2; ++load) {
		EXPECT_EQ(Open(Strategy::TimedBackup, IfUnreadable::StartAfresh)->header.saveCount, 0);
		StepFrames(2);
	}
	EXPECT_EQ(services->CountOf("/vessa/mobile/ignorefailedread"), 1);
	// Three loads with three unreadable copies each make nine reports, while the path that
	// answered with an error was called once in all.
	EXPECT_EQ(services->CountOf("/vessa/mobile/corvexreadfile"), 9);
	EXPECT_EQ(log.entries.size(), 1);
}

TEST_F(SaveFile, CanLiveInThePreferencesOrInMemory)
{
	const auto inPreferences = std::make_shared<PreferenceStorage>("key");
	inPreferences->Write({1, 2, 3});
	// Preferences hold text, so the bytes 1, 2, 3 are stored as Base64.
	EXPECT_EQ(Preferences::GetString("key"), "AQID");
	inPreferences->Wipe();
	FileStorage::Load<TestSave>(inPreferences)->SetContentAndSave({5});
	Preferences::Reload();
	EXPECT_EQ(FileStorage::Load<TestSave>(inPreferences)->content->level, 5);

	const auto inMemory = std::make_shared<MemoryStreamStorage>("name");
	std::vector<bool> heardBytes;
	// A wipe is announced as well, with empty bytes, so a listener can tell it from a save.
	inMemory->SaveEvent.Add([&](const Bytes& bytes) { heardBytes.push_back(!bytes.empty()); });
	FileStorage::Load<TestSave>(inMemory)->SetContentAndSave({6});
	FileStorage::Load<TestSave>(inMemory)->Wipe();
	EXPECT_EQ(heardBytes, (std::vector{true, false}));
}

} // namespace
