#pragma once

#include "engine/core/clock.h"
#include "engine/system/byte_text.h"

#include <optional>

struct FileFacts {
	int64_t size = 0;

	// The time of the last write, on a file system that does not keep this one.
	DateTime created;
	DateTime accessed;
	DateTime written;
};

// Blocking calls on the file system, for any thread. A failure throws a std::system_error that names the path.
namespace Files {

// A path that is already absolute stays as it is.
std::string Join(std::string_view folder, std::string_view path);

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);

// Nothing when there is no such file.
std::optional<FileFacts> FactsOf(const std::string& path);
void SetLastAccessTime(const std::string& path, DateTime time);

Bytes Read(const std::string& path);

// Nothing only when there is no such file. One that is out of reach throws.
std::optional<Bytes> ReadIfThere(const std::string& path);

// Writes beside the file, flushes, then renames: after a crash or a full disk the file is the old one or the new one,
// never a piece of either. The folder must exist.
void Write(const std::string& path, std::span<const uint8_t> bytes);

// Move fails when the destination exists; Replace takes its place in one step.
void Move(const std::string& source, const std::string& destination);
void Replace(const std::string& source, const std::string& destination);

// Neither minds that there is nothing to delete.
void Delete(const std::string& path);
void DeleteWithContents(const std::string& path);

// Deletes a file, and what a crash may have left of a write to it.
void DeleteWithRemains(const std::string& path);

// Makes missing parents too.
void CreateFolder(const std::string& path);

// Sorted paths relative to the folder; none for a missing one. Unfinished writes are not listed.
std::vector<std::string> ListFiles(const std::string& folder, bool recursive = false);
std::vector<std::string> ListFolders(const std::string& folder);

// The names of everything directly in the folder, what a crash left behind included.
std::vector<std::string> ListEverything(const std::string& folder);

} // namespace Files
