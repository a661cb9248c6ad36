/*
 * Keeps a storage folder within its budget by using the files' last access times as the record of
 * use. Reads and writes stamp the file they touch, and each write then lists the folder afresh and
 * deletes from the oldest stamp on. No tally is held between calls, so the files themselves are
 * the only state.
 */
#include "spare/tools/limited_storage.h"

#include "common/basics/exceptions.h"

#include <algorithm>
#include <system_error>

namespace {

struct StoredFile {
	std::string path;
	DateTime lastAccess;
	int64_t size = 0;
};

// A file whose size cannot be read still counts as a file and can still be deleted, but adds no
// bytes.
int64_t SizeOrZero(IFileIO& store, const std::string& path)
{
	try {
		return store.GetFileSize(path);
	} catch (const std::system_error&) {
		return 0;
	}
}

std::vector<StoredFile> LeastRecentlyUsedFirst(IFileIO& store, const std::string& folder)
{
	std::vector<StoredFile> files;
	for (const std::string& name : store.FilesInDirectory(folder, true)) {
		const std::string path = folder + "/" + name;
		files.push_back({.path = path, .lastAccess = store.GetLastAccessTime(path), .size = SizeOrZero(store, path)});
	}
	// Stable, so files with equal times keep the order in which the store listed them.
	std::ranges::stable_sort(files, {}, &StoredFile::lastAccess);
	return files;
}

} // namespace

StorageManagerLimitedCapacity::StorageManagerLimitedCapacity(const std::string& name, std::shared_ptr<IFileIO> storageInterface,
	StorageSize maximumStorageSize, int maximumFileCount, StorageFormat format)
	: StorageManager(name, storageInterface, std::move(format)),
	  budget{storageInterface, this->name, maximumStorageSize.TotalBytes(), maximumFileCount}
{}

void StorageManagerLimitedCapacity::WriteBytes(const std::optional<Bytes>& bytes, const std::string& key)
{
	StorageManager::WriteBytes(bytes, key);
	// Stamped before trimming, so that the new file is normally the last to be deleted.
	budget.UpdateLastAccessTime(GetFilePath(key));
	budget.KeepStorageFolderWithinLimits();
}

Task<> StorageManagerLimitedCapacity::WriteBytesAsync(std::optional<Bytes> bytes, const std::string& key)
{
	// Both are taken before the wait, since the storage and the key may be gone when the write
	// resumes. Nothing after the wait may touch a member.
	const Budget keptBudget = budget;
	const std::string file = GetFilePath(key);
	co_await StorageManager::WriteBytesAsync(std::move(bytes), key);
	keptBudget.UpdateLastAccessTime(file);
	keptBudget.KeepStorageFolderWithinLimits();
}

std::optional<Bytes> StorageManagerLimitedCapacity::GetBytes(const std::string& key)
{
	budget.UpdateLastAccessTime(GetFilePath(key));
	return StorageManager::GetBytes(key);
}

Task<std::optional<Bytes>> StorageManagerLimitedCapacity::GetBytesAsync(const std::string& key)
{
	// Not a coroutine: the time is stamped during the call, not when the returned task finishes.
	budget.UpdateLastAccessTime(GetFilePath(key));
	return StorageManager::GetBytesAsync(key);
}

bool StorageManagerLimitedCapacity::Budget::Allows(int64_t bytes, int64_t fileCount) const
{
	return (maximumBytes <= 0 || bytes <= maximumBytes) && (maximumFileCount <= 0 || fileCount <= maximumFileCount);
}

void StorageManagerLimitedCapacity::Budget::UpdateLastAccessTime(const std::string& file) const
{
	// Without limits the times are never used, so the store is not asked at all.
	if (HasLimits() && store->FileExists(file))
		store->SetLastAccessTime(file, Clock::UtcNow());
}

void StorageManagerLimitedCapacity::Budget::KeepStorageFolderWithinLimits() const
{
	if (!HasLimits())
		return;

	const std::vector<StoredFile> files = LeastRecentlyUsedFirst(*store, folder);
	int64_t count = std::ssize(files);
	int64_t total = 0;
	for (const StoredFile& file : files)
		total += file.size;

	std::vector<std::exception_ptr> failures;
	for (const StoredFile& file : files) {
		// Checked before each deletion, so no more go than needed. With a budget of 100 bytes and
		// files of 60, 30 and 40, oldest first, the total of 130 drops to 70 and the other two
		// stay.
		if (Allows(total, count))
			break;
		try {
			store->FileDelete(file.path);
			count--;
			total -= file.size;
		} catch (const std::system_error&) {
			// The file stays in both totals, so newer ones are deleted in its place. The failures
			// are thrown only after the loop, even if the folder fits by then.
			failures.push_back(std::current_exception());
		}
	}
	if (!failures.empty())
		throw AggregateException(std::move(failures));
}
