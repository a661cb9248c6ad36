/*
 * Checks StorageManager, which keeps each key as one file in a folder of its own, and the file
 * store beneath it. The fixture supplies a temporary folder, a store that notes asynchronous
 * transfers, and a manager over both. Many tests mix blocking and queued calls on one key, then
 * judge their order by the results, the noted transfers and the files left on disk. Finish waits
 * for one task, while WaitUntilIdle lets the file worker empty its queue.
 */
#include "common/storage/storage_manager.h"
#include "engine/core/paths.h"
#include "engine/system/files.h"
#include "engine/system/workers.h"
#include "support/full_disk.h"
#include "support/support.h"

#include <future>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Wallet {
	int coins = 0;

	FIELDS(coins)
};

// The real store, which also notes each transfer that is asked of it.
struct WatchedFileIO : DefaultFileIO {
	using DefaultFileIO::DefaultFileIO;

	Task<Bytes> ReadAllBytesAsync(const std::string& path, CancellationToken token) override
	{
		// Noted when the transfer is asked for, not when it ends, so the list shows the order in
		// which the manager starts its work.
		transfers.push_back("read");
		return DefaultFileIO::ReadAllBytesAsync(path, token);
	}

	Task<> WriteAllBytesAsync(const std::string& path, Bytes bytes, CancellationToken token) override
	{
		// The bytes are copied here because the next statement moves them away.
		transfers.emplace_back(bytes.begin(), bytes.end());
		return DefaultFileIO::WriteAllBytesAsync(path, std::move(bytes), token);
	}

	std::vector<std::string> transfers;
};

class Storage : public testing::Test {
protected:
	// The order of these members matters: files is built from root.path, and storage from files.
	TemporaryFolder root;
	std::shared_ptr<WatchedFileIO> files = std::make_shared<WatchedFileIO>(root.path);
	StorageManager storage{"my/box", files};
};

TEST_F(Storage, TheFileStoreListsMovesAndCleans)
{
	root.Write("box/a", "");
	root.Write("box/sub/b", "text");
	EXPECT_THAT(files->FilesInDirectory("box", false), ElementsAre("a"));
	EXPECT_THAT(files->FilesInDirectory("box/", true), ElementsAre("a", "sub/b"));
	EXPECT_THAT(files->FilesInDirectory("missing", true), IsEmpty());
	EXPECT_FALSE(files->FileExists("box/sub"));

	// Moving onto an existing file fails and leaves it whole, as the size of "text", 4, shows.
	EXPECT_THROW(files->FileMove("box/a", "box/sub/b"), std::system_error);
	EXPECT_EQ(files->GetFileSize("box/sub/b"), 4);
	files->SetLastAccessTime("box/a", kTestStart + 500ms);
	EXPECT_EQ(files->GetLastAccessTime("box/a"), kTestStart + 500ms);
	EXPECT_THAT(files->ReadAllBytes("box/a"), IsEmpty());

	files->CleanDirectory("box");
	EXPECT_TRUE(files->DirectoryExists("box"));
	EXPECT_FALSE(files->DirectoryExists("box/sub") || files->FileExists("box/a"));
	// Asking a missing file for its write time is no error and gives the start of 1601, while
	// reading it throws.
	EXPECT_EQ(files->GetLastWriteTime("box/a"), DateTime::FromDate(std::chrono::year(1601) / 1 / 1));
	EXPECT_THROW(Finish(files->ReadAllBytesAsync("box/a", {})), std::system_error);
	EXPECT_THROW(files->WriteAllBytes("missing/a", {}), std::system_error);
}

TEST_F(Storage, AKeyIsOneFileWithNothingAdded)
{
	EXPECT_THAT(storage.Keys(), IsEmpty());
	EXPECT_EQ(storage.Get<int>("../a"), std::nullopt);

	storage.Write(std::string("x"), "../a");
	// The slash in a name or key becomes an underscore, so "../a" stays inside the folder as
	// ".._a". The quotes are there because a string is stored as JSON.
	EXPECT_EQ(ReadWholeFile(root.path + "/my_box/.._a"), "\"x\"");
	EXPECT_THAT(storage.Keys(), ElementsAre(".._a"));

	// Writing an empty optional removes the key, and is no error for a key that has no file.
	storage.Write(std::optional<int>(), "../a");
	storage.Write(std::optional<int>(), "never written");
	EXPECT_EQ(storage.GetBytes("../a"), std::nullopt);
}

TEST_F(Storage, KeysComeOldestFirst)
{
	struct LongerIsYounger : DefaultFileIO {
		using DefaultFileIO::DefaultFileIO;
		// Uses the size as the age, so the dots give c the time 1, a the time 2 and b the time 3.
		// That order differs from the order of the names.
		DateTime GetCreationTime(const std::string& path) override { return {GetFileSize(path)}; }
	};
	root.Write("aged/a", "..");
	root.Write("aged/b", "...");
	root.Write("aged/c", ".");
	EXPECT_THAT(StorageManager("aged", std::make_shared<LongerIsYounger>(root.path)).Keys(), ElementsAre("c", "a", "b"));
}

TEST_F(Storage, RefusesNamesAndKeysThatNameNothing)
{
	EXPECT_THROW(StorageManager("   ", files), std::invalid_argument);
	EXPECT_THROW(StorageManager("..", files), std::invalid_argument);
	EXPECT_THROW(storage.Write(1, ""), std::invalid_argument);
	EXPECT_THROW(storage.Move("a", ""), std::invalid_argument);
	EXPECT_THROW(Finish(storage.WriteAsync(1, "")), std::invalid_argument);
}

TEST_F(Storage, MovingNeverOverwrites)
{
	// A missing source gives false, but an occupied target throws and both keys keep their values.
	EXPECT_FALSE(storage.Move("a", "b"));
	storage.Write(1, "a");
	EXPECT_TRUE(storage.Move("a", "b"));
	storage.Write(2, "a");
	EXPECT_THROW(storage.Move("a", "b"), std::system_error);
	EXPECT_EQ(storage.Get<int>("a"), 2);
	EXPECT_EQ(storage.Get<int>("b"), 1);
}

TEST_F(Storage, OperationsOnOneFileTakeTurnsAndReadsAreShared)
{
	// "a/b" and "a_b" lead to the same file and so share one queue. This first write is a blocking
	// one, which is why no "0" shows up among the transfers.
	storage.Write(0, "a/b");
	const auto first = storage.GetAsync<int>("a/b");
	const auto joined = storage.GetAsync<int>("a/b");
	storage.WriteAsync(1, "a/b");
	storage.WriteAsync(2, "a_b");
	storage.WriteAsync(3, "a/b");
	const auto last = storage.GetAsync<int>("a/b");
	storage.WriteAsync(9, "other");

	EXPECT_EQ(Finish(last), 3);
	EXPECT_EQ(first.Result(), 0);
	EXPECT_EQ(joined.Result(), 0);
	// The first two reads were served by a single transfer. The last one could not join them,
	// because writes had been queued in between.
	EXPECT_THAT(files->transfers, ElementsAre("read", "1", "2", "3", "read", "9"));
}

TEST_F(Storage, AWriteOnAFullDiskKeepsTheOldValueAndFreesTheKey)
{
	storage.Write(Wallet{5}, "wallet");
	const FullDisk full;
	const auto failed = storage.WriteAsync(Wallet{6}, "wallet");
	// Queued behind the write that fails, this read shows that a failure does not block the key
	// and that the old file is still whole.
	const auto read = storage.GetAsync<Wallet>("wallet");

	EXPECT_THROW(Finish(failed), std::system_error);
	EXPECT_EQ(Finish(read).value().coins, 5);
}

TEST_F(Storage, ABlockingChangeLandsAfterTheTransferUnderWay)
{
	const auto slow = storage.WriteBytesAsync(Bytes(1 << 20), "key");
	// The delete has to wait for the large write. If it went ahead, the write would land
	// afterwards and bring the key back.
	storage.Delete("key");
	Finish(slow);
	EXPECT_FALSE(storage.Exists("key"));
}

TEST_F(Storage, BlockingCallsKeepTheOrderOfTheirKeyAndWaitForNoOther)
{
	std::promise<void> gate;
	// Holds up the file worker, so that whatever is done before the gate opens was done by the
	// blocking calls themselves. The limit of five seconds turns a call that waits for the worker
	// into a failed check instead of a hang.
	FileWorker().Run([opened = gate.get_future().share()] { opened.wait_for(5s); });
	StorageManager other("my_box2", files);
	other.WriteAsync(0, "key");

	storage.WriteAsync(1, "key");
	// The queued write of 1 must be carried out within this call, as the worker is still held.
	EXPECT_EQ(storage.Get<int>("key"), 1);
	storage.WriteAsync(2, "key");
	storage.WriteAsync(3, "key");
	// Stands between the writes of 3 and 4, so it must give 3 although it is finished long after 4
	// was written.
	const auto before = storage.GetAsync<int>("key");
	storage.Write(4, "key");
	const auto after = storage.GetAsync<int>("key");
	storage.WriteAsync(5, "purged");
	storage.WriteAsync(6, "purged");
	storage.PurgeAllFiles();
	// The other manager's write still waits behind the gate, so none of the blocking calls above
	// emptied the whole queue.
	EXPECT_FALSE(Files::FileExists(root.path + "/my_box2/key"));

	gate.set_value();
	EXPECT_EQ(Finish(before), 3);
	EXPECT_EQ(Finish(after), 4);
	FileWorker().WaitUntilIdle();
	EXPECT_THAT(storage.Keys(), IsEmpty());
}

TEST_F(Storage, WhatIsQueuedIsDoneInOrderWithoutAnotherFrame)
{
	storage.WriteAsync(1, "purged");
	storage.PurgeAllFilesAsync();
	storage.WriteAsync(2, "key");
	storage.WriteAsync(3, "key");
	storage.WriteAsync(4, "deleted");
	storage.WriteAsync(std::optional<int>(), "deleted");
	const auto deleted = storage.GetAsync<int>("deleted");

	// No frame is stepped here: the worker alone must carry each key from one operation to the
	// next.
	FileWorker().WaitUntilIdle();
	EXPECT_THAT(Files::ListFiles(root.path + "/my_box"), ElementsAre("key"));
	EXPECT_EQ(ReadWholeFile(root.path + "/my_box/key"), "3");
	EXPECT_EQ(Finish(deleted), std::nullopt);
}

TEST_F(Storage, APurgeWaitsForWritesAndBothOutliveTheStorage)
{
	// Uses the same folder as the fixture's manager, which can therefore look at the result once
	// this one is gone.
	auto brief = std::make_unique<StorageManager>("my_box", files);
	brief->WriteAsync(1, "key");
	brief->WriteAsync(2, "key");
	const auto read = brief->GetAsync<int>("key");
	const auto purge = brief->PurgeAllFilesAsync();
	brief = nullptr;

	Finish(purge);
	// The value 2 proves that both writes and the read came before the purge.
	EXPECT_EQ(read.Result(), 2);
	EXPECT_THAT(storage.Keys(), IsEmpty());
}

TEST_F(Storage, ADamagedFileIsReportedUntilItIsWrittenAgain)
{
	// The closing brace is missing. Each read reports that instead of giving a default, until a
	// write replaces the file.
	root.Write("my_box/wallet", "{\"coins\": 1");
	EXPECT_THROW(storage.Get<Wallet>("wallet"), JsonError);
	EXPECT_THROW(Finish(storage.GetAsync<Wallet>("wallet")), JsonError);

	Finish(storage.WriteAsync(Wallet{2}, "wallet"));
	EXPECT_EQ(storage.Get<Wallet>("wallet").value().coins, 2);
}

TEST_F(Storage, AnOwnerChoosesTheFormat)
{
	// The serialiser makes the text and encode then turns it round, so -300 is stored as "003-";
	// decode undoes this before parsing. A number outside the range of int8_t is a JsonError, but
	// a type this serialiser cannot handle is an invalid_argument.
	StorageManager mirrored("mirror", files,
		{.decode = [](const Bytes& bytes) { return std::string(bytes.rbegin(), bytes.rend()); },
			.encode = [](const std::string& text) { return Bytes(text.rbegin(), text.rend()); },
			.serialiser = std::make_shared<StorageManagerStringSerialiser>()});
	mirrored.Write(-300, "number");

	EXPECT_EQ(ReadWholeFile(root.path + "/mirror/number"), "003-");
	EXPECT_EQ(mirrored.Get<int>("number"), -300);
	EXPECT_EQ(mirrored.Get<std::string>("number"), "-300");
	EXPECT_THROW(mirrored.Get<int8_t>("number"), JsonError);
	EXPECT_THROW(mirrored.Get<Wallet>("number"), std::invalid_argument);
}

} // namespace
