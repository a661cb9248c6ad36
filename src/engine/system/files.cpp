/*
 * Reads, writes, lists and moves files by path; changes that fail throw a std::system_error. Write
 * does not fill the target itself: it locks a neighbour with the unfinished suffix, fills and
 * flushes it, then renames it over the target, so a reader finds either the old contents or the
 * new. ListFiles leaves such neighbours out, and DeleteWithRemains removes them together with the
 * file.
 */
#include "engine/system/files.h"

#include "engine/system/descriptor.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace Files {
namespace {

// One name for each file, so that the next write takes over what a crash left behind.
constexpr std::string_view kUnfinished = ".~unfinished";

DateTime ToDateTime(const statx_timestamp& time)
{
	// Nanoseconds are cut to steps of 100, so 1234 becomes 12.
	return DateTime::FromUnixTime(std::chrono::seconds(time.tv_sec) + TimeSpan(time.tv_nsec / 100));
}

// Another thread or process may be writing the same file. Once it lets go it has renamed or removed what we opened.
Descriptor OpenAlone(const std::string& path)
{
	while (true) {
		// Opened without O_TRUNC, because another writer may still be filling it. WriteAndFlush
		// empties it once the lock is held.
		Descriptor file(open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600));
		struct stat opened, named;
		if (!file.IsOpen() || TEMP_FAILURE_RETRY(flock(file.Number(), LOCK_EX)) != 0 || fstat(file.Number(), &opened) != 0)
			ThrowSystemError("Cannot create " + path);
		// The lock belongs to the opened file, not to its name. If the name now leads elsewhere or
		// nowhere, this one is closed and the loop tries again.
		if (stat(path.c_str(), &named) == 0 && named.st_ino == opened.st_ino)
			return file;
	}
}

bool WriteAndFlush(const Descriptor& file, std::span<const uint8_t> bytes)
{
	if (ftruncate(file.Number(), 0) != 0)
		return false;
	// The system may take fewer bytes than it was offered, so the rest is offered again.
	while (!bytes.empty()) {
		const ssize_t count = TEMP_FAILURE_RETRY(write(file.Number(), bytes.data(), bytes.size()));
		if (count < 0)
			return false;
		bytes = bytes.subspan(count);
	}
	// Flushed before the rename, or a crash could leave the final name on incomplete contents.
	return fsync(file.Number()) == 0;
}

template <class Iterator>
std::vector<std::string> List(const std::string& folder, bool (*wanted)(const fs::directory_entry&))
{
	std::vector<std::string> paths;
	if (!FolderExists(folder))
		return paths;
	for (const fs::directory_entry& entry : Iterator(folder)) {
		if (wanted(entry))
			paths.push_back(entry.path().lexically_relative(folder));
	}
	// Directories are read in no particular order; sorting makes the result repeatable.
	std::ranges::sort(paths);
	return paths;
}

bool IsFinishedFile(const fs::directory_entry& entry)
{
	return entry.is_regular_file() && !entry.path().native().ends_with(kUnfinished);
}

} // namespace

std::string Join(std::string_view folder, std::string_view path)
{
	return fs::path(folder) / path;
}

bool FileExists(const std::string& path)
{
	return FactsOf(path).has_value();
}

bool FolderExists(const std::string& path)
{
	std::error_code ignored;
	return fs::is_directory(path, ignored);
}

std::optional<FileFacts> FactsOf(const std::string& path)
{
	struct statx facts;
	// A folder counts as nothing here, so FileExists is false for one.
	if (statx(AT_FDCWD, path.c_str(), 0, STATX_BASIC_STATS | STATX_BTIME, &facts) != 0 || S_ISDIR(facts.stx_mode))
		return std::nullopt;
	// Where the file system records no creation time, the time of the last write stands in.
	return FileFacts{.size = static_cast<int64_t>(facts.stx_size),
		.created = ToDateTime(facts.stx_mask & STATX_BTIME ? facts.stx_btime : facts.stx_mtime),
		.accessed = ToDateTime(facts.stx_atime),
		.written = ToDateTime(facts.stx_mtime)};
}

void SetLastAccessTime(const std::string& path, DateTime time)
{
	// Rounding down keeps the remainder from being negative, which utimensat would reject: half a
	// second before 1970 becomes -1 second and 500000000 nanoseconds. UTIME_OMIT leaves the time
	// of writing alone.
	const auto seconds = floor<std::chrono::seconds>(time.UnixTime());
	const timespec times[] = {{seconds.count(), (time.UnixTime() - seconds).count() * 100}, {0, UTIME_OMIT}};
	if (utimensat(AT_FDCWD, path.c_str(), times, 0) != 0)
		ThrowSystemError("Cannot set the time of " + path);
}

Bytes Read(const std::string& path)
{
	const Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
	if (!file.IsOpen())
		ThrowSystemError("Cannot open " + path);

	Bytes bytes;
	uint8_t block[1 << 16];
	while (const ssize_t count = TEMP_FAILURE_RETRY(read(file.Number(), block, sizeof block))) {
		if (count < 0)
			ThrowSystemError("Cannot read " + path);
		bytes.insert(bytes.end(), block, block + count);
	}
	return bytes;
}

std::optional<Bytes> ReadIfThere(const std::string& path)
try {
	return Read(path);
} catch (const std::system_error& error) {
	// Only a missing file counts as nothing; a lack of permission, for instance, is still thrown.
	if (error.code() != std::errc::no_such_file_or_directory)
		throw;
	return std::nullopt;
}

void Write(const std::string& path, std::span<const uint8_t> bytes)
{
	const std::string unfinished = path + std::string(kUnfinished);
	// Holds the lock until the function returns, so the rename, or the removal after a failure,
	// happens before another writer gets its turn.
	const Descriptor file = OpenAlone(unfinished);
	if (WriteAndFlush(file, bytes) && rename(unfinished.c_str(), path.c_str()) == 0)
		return;

	// Saved first, since unlink may overwrite errno.
	const int failure = errno;
	unlink(unfinished.c_str());
	throw std::system_error(failure, std::generic_category(), "Cannot write " + path);
}

void Move(const std::string& source, const std::string& destination)
{
	// A rename would silently replace an existing file, hence the check; Replace is for callers
	// who want that.
	if (fs::exists(destination))
		throw std::system_error(std::make_error_code(std::errc::file_exists), "Cannot move " + source + " to " + destination);
	Replace(source, destination);
}

void Replace(const std::string& source, const std::string& destination)
{
	fs::rename(source, destination);
}

void Delete(const std::string& path)
{
	// A file that is already gone counts as deleted.
	if (unlink(path.c_str()) != 0 && errno != ENOENT)
		ThrowSystemError("Cannot delete " + path);
}

void DeleteWithContents(const std::string& path)
{
	fs::remove_all(path);
}

void DeleteWithRemains(const std::string& path)
{
	Delete(path + std::string(kUnfinished));
	Delete(path);
}

void CreateFolder(const std::string& path)
{
	fs::create_directories(path);
}

std::vector<std::string> ListFiles(const std::string& folder, bool recursive)
{
	return recursive ? List<fs::recursive_directory_iterator>(folder, IsFinishedFile)
					 : List<fs::directory_iterator>(folder, IsFinishedFile);
}

std::vector<std::string> ListFolders(const std::string& folder)
{
	return List<fs::directory_iterator>(folder, [](const fs::directory_entry& entry) { return entry.is_directory(); });
}

std::vector<std::string> ListEverything(const std::string& folder)
{
	// Unfinished files are included here, unlike in ListFiles.
	return List<fs::directory_iterator>(folder, [](const fs::directory_entry&) { return true; });
}

} // namespace Files
