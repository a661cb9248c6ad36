/*
 * Tests the system layer on real files, threads and environment variables. A FullDisk held for the
 * length of a block makes the writes inside it fail, and the checks after the block look at what
 * is left on disk. GlobalState::ResetAll plays the part of a new run: what was held in memory
 * goes, so the next call has to read the files again. Where messages are counted, the LogCapture
 * must be created before the call that should log.
 */
#include "engine/core/fields.h"
#include "engine/core/global_state.h"
#include "engine/core/paths.h"
#include "engine/system/crypto.h"
#include "engine/system/device.h"
#include "engine/system/files.h"
#include "engine/system/folder_lock.h"
#include "engine/system/guid.h"
#include "engine/system/preferences.h"
#include "engine/system/user_folders.h"
#include "engine/system/workers.h"
#include "support/full_disk.h"
#include "support/support.h"

#include <filesystem>
#include <gmock/gmock.h>
#include <thread>

using testing::ElementsAre;
using testing::ExitedWithCode;

namespace {

TEST(Workers, AnswerOnTheMainThreadWhenAFrameBegins)
{
	const auto result = Workers().Run([] { return std::this_thread::get_id(); });
	const auto failure = Workers().Run([] { throw std::length_error("too long"); });
	// Both jobs have finished after this, yet the result is not done. It is handed over only when
	// FrameLoop::Step begins a frame.
	Workers().WaitUntilIdle();
	EXPECT_FALSE(result.IsDone());

	FrameLoop::Step();
	// A thread id other than the test's own shows that the job ran elsewhere. An exception thrown
	// in a job is kept and comes out of Result().
	EXPECT_NE(result.Result(), std::this_thread::get_id());
	EXPECT_THROW(failure.Result(), std::length_error);
}

TEST(Workers, APoolFinishesItsJobsInOrderBeforeItGoes)
{
	std::string order;
	{
		// A single thread makes the order of the jobs certain. The pool is destroyed at the end of
		// the block and must finish the waiting jobs first, and order is declared before it
		// because the jobs write to it by reference.
		WorkerPool pool(1);
		for (const char letter : std::string("abcdef"))
			pool.Run([&order, letter] { order += letter; });
	}
	EXPECT_EQ(order, "abcdef");
}

TEST(Files, AFullDiskLeavesTheOldFile)
{
	const TemporaryFolder folder;
	const std::string file = folder.Write("save", "old");
	{
		const FullDisk full;
		EXPECT_THROW(Files::Write(file, AsBytes("too much for the disk")), std::system_error);
	}
	EXPECT_EQ(ReadWholeFile(file), "old");
	// The failed write must not leave a partly written file beside the old one.
	EXPECT_THAT(Files::ListEverything(folder.path), ElementsAre("save"));
}

TEST(FolderLock, KeepsAFolderToOneHolderThatCanWriteThere)
{
	const TemporaryFolder folder;
	const std::string path = folder.path + "/data";
	{
		// Nothing has created the data folder yet, so taking the lock has to make it.
		const FolderLock lock(path);
		EXPECT_THROW(FolderLock second(path), FolderInUse);
	}
	{
		// The first lock ended with its block, so the folder is free here and the failure comes
		// from the disk alone.
		const FullDisk full;
		EXPECT_THROW(FolderLock lock(path), std::system_error);
	}
	// The parent of this path is a plain file, so no folder can be made in it.
	EXPECT_THROW(FolderLock lock(folder.Write("file", "") + "/data"), std::system_error);
	// The attempt on the full disk must not have kept the folder locked. The lock file stays
	// empty, so a trial write leaves no bytes in it.
	const FolderLock again(path);
	EXPECT_EQ(std::filesystem::file_size(path + "/lock"), 0);
}

TEST(FilesDeathTest, ACrashInMidWriteLeavesTheOldFile)
{
	const TemporaryFolder folder;
	const std::string file = folder.Write("save", "old");
	const auto crashWhileWriting = [&] {
		// _exit ends the process in the middle of the write, without running destructors, so no
		// cleanup can hide what a crash leaves.
		const FullDisk full([](int) { _exit(9); });
		Files::Write(file, AsBytes("never finished"));
	};
	// EXPECT_EXIT runs the write in a child process. The folder belongs to the parent and is still
	// there to be examined.
	EXPECT_EXIT(crashWhileWriting(), ExitedWithCode(9), "");

	EXPECT_EQ(ReadWholeFile(file), "old");
	// The second entry is what the unfinished write left. ListEverything shows it, ListFiles does
	// not.
	EXPECT_EQ(Files::ListEverything(folder.path).size(), 2u);
	EXPECT_THAT(Files::ListFiles(folder.path), ElementsAre("save"));

	// The next write has to succeed in spite of the remnant and clear it away. One byte is shorter
	// than both earlier contents, so any bytes kept from them would show.
	Files::Write(file, AsBytes("n"));
	EXPECT_EQ(ReadWholeFile(file), "n");
	EXPECT_THAT(Files::ListEverything(folder.path), ElementsAre("save"));
}

TEST(Files, WritersOfOneFileNeverMixTheirBytes)
{
	const TemporaryFolder folder;
	const std::string file = folder.path + "/shared";
	std::vector<Task<Bytes>> readings;
	// Each job writes as many bytes as their value says, so size 3 writes 3, 3, 3. Its read may
	// find another job's file, but that has to be a whole one.
	for (uint8_t size = 1; size <= 24; size++) {
		readings.push_back(Workers().Run([=] {
			Files::Write(file, Bytes(size, size));
			return Files::Read(file);
		}));
	}
	for (const auto& reading : readings) {
		const Bytes bytes = Finish(reading);
		// The first byte gives both the length and the value expected of the rest. An empty
		// reading makes at(0) throw.
		EXPECT_EQ(bytes, Bytes(bytes.at(0), bytes.at(0)));
	}
}

TEST(UserFoldersDeathTest, FollowTheDesktopUnlessRedirected)
{
	const TemporaryFolder home;
	// This runs in a child process, so the changed environment and the redirection do not reach
	// other tests.
	const auto locate = [&] {
		unsetenv("ZUV_USER_DIR");
		setenv("HOME", home.path.c_str(), 1);
		setenv("XDG_DATA_HOME", (home.path + "/xdg").c_str(), 1);
		// A relative path is not accepted here, so the cache folder falls back to .cache under
		// HOME.
		setenv("XDG_CACHE_HOME", "not/absolute", 1);
		UserFolders::Persistent();
		UserFolders::Temporary();
		UserFolders::Redirect(home.path + "/second");
		UserFolders::Persistent();
		_exit(0);
	};
	EXPECT_EXIT(locate(), ExitedWithCode(0), "");
	for (const char* folder : {"/xdg/zuv", "/.cache/zuv", "/second/data"})
		EXPECT_TRUE(Files::FolderExists(home.path + folder)) << folder;
}

TEST(Preferences, KeepWhatWasSavedWithItsType)
{
	Preferences::SetInt("count", -3);
	Preferences::SetInt("volume", 1);
	Preferences::SetString("name", "é\n\"");
	Preferences::SetString("gone", "soon");
	Preferences::DeleteKey("gone");
	EXPECT_TRUE(Preferences::Save());
	// The number is the same as the one saved before and only its type changes from int to float.
	// That alone must count as a change worth saving.
	Preferences::SetFloat("volume", 1);
	EXPECT_TRUE(Preferences::Save());
	Preferences::SetInt("unsaved", 1);
	Preferences::Reload();

	EXPECT_EQ(Preferences::GetInt("count"), -3);
	EXPECT_EQ(Preferences::GetFloat("volume"), 1);
	EXPECT_EQ(Preferences::GetString("name"), "é\n\"");
	// Reading a string as an int gives the default, not an error.
	EXPECT_EQ(Preferences::GetInt("name", 7), 7);
	EXPECT_FALSE(Preferences::HasKey("gone") || Preferences::HasKey("unsaved"));
}

TEST(Preferences, ADamagedFileIsReportedOnceAndReplaced)
{
	const LogCapture log;
	// In turn: an empty file, an object that is cut off, JSON that is no object, and bytes that
	// are not UTF-8.
	for (const char* damage : {"", "{\"count\": 1", "[1]", "\xFF\xFE"}) {
		Files::Write(UserFolders::Persistent() + "/preferences.json", AsBytes(damage));
		Preferences::Reload();
		EXPECT_EQ(Preferences::GetInt("count", 5), 5);
		// The same damaged file is loaded a second time, yet four kinds of damage must give four
		// messages, not eight.
		Preferences::Reload();
		Preferences::SetInt("count", 2);
		EXPECT_TRUE(Preferences::Save());
	}
	EXPECT_EQ(log.Count("is damaged"), 4);
}

TEST(Preferences, AFailedSaveIsMadeUpForByTheNext)
{
	const LogCapture log;
	Preferences::SetInt("count", 2);
	{
		const FullDisk full;
		EXPECT_FALSE(Preferences::Save());
	}
	EXPECT_EQ(log.Count("not saved"), 1);
	// Nothing was set since the failed save, so the value must still count as unsaved or this call
	// would write nothing.
	EXPECT_TRUE(Preferences::Save());
	Preferences::Reload();
	EXPECT_EQ(Preferences::GetInt("count"), 2);
}

TEST(Device, KeepsItsIdFromRunToRunUnlessThatIsDamaged)
{
	const std::string id = Device::UniqueId();
	GlobalState::ResetAll();
	EXPECT_EQ(Device::UniqueId(), id);

	Files::Write(UserFolders::Persistent() + "/device-id", AsBytes("cut"));
	GlobalState::ResetAll();
	const LogCapture log;
	EXPECT_THAT(Device::UniqueId(), testing::AllOf(testing::Ne(id), testing::MatchesRegex("[0-9a-f]{32}")));
	EXPECT_EQ(log.Count("is damaged"), 1);
}

TEST(UserFiles, WhatCouldNotBeReadIsNeverSavedOver)
{
	const std::string id = Device::UniqueId();
	Preferences::SetInt("count", 57);
	Preferences::Save();
	GlobalState::ResetAll();

	// A link to itself cannot be opened even by the superuser, but can be replaced.
	const LogCapture log;
	const std::string files[] = {UserFolders::Persistent() + "/preferences.json", UserFolders::Persistent() + "/device-id"};
	for (const std::string& file : files) {
		// The good files are put aside and come back below, so that the last checks can tell
		// whether their contents survived.
		Files::Move(file, file + ".sound");
		std::filesystem::create_symlink(file, file);
	}
	EXPECT_NE(Device::UniqueId(), id);
	// The stored 57 cannot be read here, so this changes a value that did not come from the file.
	// Saving it would lose the 57.
	Preferences::SetInt("count", Preferences::GetInt("count") + 1);
	for (const std::string& file : files) {
		EXPECT_TRUE(std::filesystem::is_symlink(file));
		Files::Replace(file + ".sound", file);
	}
	// The file is readable again, but what is in memory was never loaded from it, so saving is
	// still refused until the state is reset.
	EXPECT_FALSE(Preferences::Save());

	GlobalState::ResetAll();
	EXPECT_EQ(Preferences::GetInt("count"), 57);
	EXPECT_EQ(Device::UniqueId(), id);
}

TEST(Guid, HasTheStandardText)
{
	EXPECT_THAT(
		Guid::NewGuid().ToString(), testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
	// Text without hyphens and in capitals is accepted, and is written back in small letters with
	// hyphens.
	EXPECT_EQ(
		ToJsonText(FromJsonText<Guid>(R"("00112233445566778899AABBCCDDEEFF")")), R"("00112233-4455-6677-8899-aabbccddeeff")");
	// The second has the right length but a hyphen one place too early, and the third ends in a
	// letter that is no hex digit.
	for (const char* wrong : {"", "0011223-34455-6677-8899-aabbccddeeff", "00112233445566778899aabbccddeefg"})
		EXPECT_FALSE(Guid::Parse(wrong)) << wrong;
}

TEST(Crypto, MatchesThePublishedExamples)
{
	EXPECT_EQ(ToHex(Crypto::Md5(AsBytes("abc"))), "900150983cd24fb0d6963f7d28e17f72");
	EXPECT_EQ(ToHex(Crypto::HmacSha1(AsBytes("Jefe"), AsBytes("what do ya want for nothing?"))),
		"effcdf6ae5eb2fa2d27416d5f184df9c259a7c79");
	EXPECT_EQ(ToHex(Crypto::HmacSha1({}, {})), "fbdb1d1b18aa6c08324b7d64b71fb76370690e1d");
}

TEST(Base64, KeepsTheLengthAndRefusesMalformedText)
{
	for (const auto& [plain, encoded] : {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foobar", "Zm9vYmFy"}}) {
		EXPECT_EQ(ToBase64(AsBytes(plain)), encoded);
		// A line break after the encoded text is ignored.
		EXPECT_EQ(AsText(FromBase64(std::string(encoded) + "\r\n").value()), plain);
	}
	// These lack padding, have too much of it, go on after it, or hold characters outside the
	// alphabet.
	for (const char* wrong : {"Zg", "Z===", "Zg==Zg==", "Zm9*", "Zm9v----"})
		EXPECT_FALSE(FromBase64(wrong)) << wrong;
}

} // namespace
