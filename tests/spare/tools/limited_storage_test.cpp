/*
 * Runs a storage with a limit on bytes or number of files over a temporary folder, and checks
 * which files are left after writes. The order of deletion depends on time of use, so the fixture
 * sets the clock and Write moves it on after each file. One stubborn path makes deletion fail on
 * demand.
 */
#include "common/basics/exceptions.h"
#include "spare/tools/limited_storage.h"
#include "support/support.h"

#include <gmock/gmock.h>

using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

constexpr StorageSize kUnlimited = StorageManagerLimitedCapacity::UnlimitedStorageSize;
// Four gigabytes are 2^32 bytes, one more than 32 bits can hold, so the total must be computed in
// a wider type.
static_assert(StorageSize{SizeUnit::GigaBytes, 4}.TotalBytes() == 4'294'967'296);

// Refuses to delete "box/stuck" and passes other paths on, so a test can put one undeletable file
// among normal ones.
struct StubbornFileIO : DefaultFileIO {
	using DefaultFileIO::DefaultFileIO;

	void FileDelete(const std::string& path) override
	{
		if (path == "box/stuck")
			throw std::system_error(std::make_error_code(std::errc::permission_denied));
		DefaultFileIO::FileDelete(path);
	}
};

class LimitedStorage : public testing::Test {
protected:
	// Ahead of the device's time, so that the file system's own stamps cannot pass for the storage's.
	LimitedStorage() { Clock::SetUtcNow(DateTime::FromDate(std::chrono::year(2036) / 1 / 1)); }

	// The second after each write gives the files distinct times. Without it, which one is oldest
	// would be undecided.
	void Write(StorageManager& storage, std::initializer_list<std::string> keys, size_t size = 1)
	{
		for (const std::string& key : keys) {
			storage.WriteBytes(Bytes(size), key);
			FrameLoop::Step(1s);
		}
	}

	std::vector<std::string> Stored() const { return files->FilesInDirectory("box", true); }

	TemporaryFolder root;
	std::shared_ptr<IFileIO> files = std::make_shared<StubbornFileIO>(root.path);
};

TEST_F(LimitedStorage, DeletesWhatWasUsedLongestAgo)
{
	StorageManagerLimitedCapacity storage("box", files, kUnlimited, 3);
	EXPECT_NO_THROW(storage.WriteBytes(std::nullopt, "before there is a folder"));
	Write(storage, {"a", "b", "c"});
	// Reading counts as use. It makes a newer than b, so b is the one deleted when d exceeds the
	// limit of three.
	storage.GetBytes("a");
	Write(storage, {"d"});
	EXPECT_THAT(Stored(), UnorderedElementsAre("a", "c", "d"));
	// The asynchronous read has to renew c as well. Then e and f push out a and d, which were used
	// before it.
	Finish(storage.GetBytesAsync("c"));
	FrameLoop::Step(1s);
	Write(storage, {"e", "f"});
	EXPECT_THAT(Stored(), UnorderedElementsAre("c", "e", "f"));
}

TEST_F(LimitedStorage, KeepsToItsBytesWithFilesInFoldersAndAtTheCostOfTheNewFile)
{
	root.Write("box/old/stray", "x");
	StorageManagerLimitedCapacity storage("box", files, {SizeUnit::KiloBytes, 1}, 0);
	// Two files of 512 bytes fill the 1024 exactly, so both stay despite the one-byte stray that
	// was there first. A file limit of 0 sets no limit on their number.
	Write(storage, {"old_stray", "b"}, 512);
	EXPECT_THAT(Stored(), UnorderedElementsAre("old_stray", "b"));
	// At 2000 bytes the new file is over the budget by itself, so after the older ones it is
	// deleted too.
	Write(storage, {"huge"}, 2000);
	EXPECT_THAT(Stored(), IsEmpty());
}

TEST_F(LimitedStorage, WithoutABudgetMarksAndDeletesNothing)
{
	StorageManagerLimitedCapacity storage("box", files, kUnlimited, 0);
	Write(storage, {"a", "b"});
	EXPECT_THAT(Stored(), UnorderedElementsAre("a", "b"));
	// The clock stands in 2036, so a stamp set by the storage would be recent. An older one shows
	// that the file system's own was left alone.
	EXPECT_LT(files->GetLastAccessTime("box/a"), Clock::UtcNow() - 1h);
}

TEST_F(LimitedStorage, GoesOnPastAFileThatStaysAlsoAfterTheStorageHasEnded)
{
	std::optional<StorageManagerLimitedCapacity> storage(std::in_place, "box", files, kUnlimited, 2);
	Write(*storage, {"stuck", "a"});
	// The third file exceeds the limit of two. Deleting the oldest, stuck, fails, so a goes in its
	// place, and the error is reported only after b is written. The task must finish without the
	// storage, which is gone by then.
	const Task<> written = storage->WriteAsync(5, "b");
	storage.reset();
	EXPECT_THROW(Finish(written), AggregateException);
	EXPECT_THAT(Stored(), UnorderedElementsAre("stuck", "b"));
}

} // namespace
