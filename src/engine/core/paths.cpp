/*
 * Finds content files and reads files whole. ContentPath settles the base folder on its first
 * call, then looks through the overlays for a regular file before it falls back on the base.
 * LayOverContent adds to that shared list under the same mutex, so a path depends on the overlays
 * present at the time of the call.
 */
#include "engine/core/paths.h"

#include "engine/core/global_state.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <system_error>
#include <vector>

namespace {

// Newest first. Workers ask for paths too.
std::vector<std::string> overlays;
std::mutex overlaysInUse;

const GlobalState reset([] {
	const std::lock_guard lock(overlaysInUse);
	overlays.clear();
});

std::string FindContentFolder()
{
	if (const char* named = std::getenv("ZUV_CONTENT"))
		return named;
	std::error_code ignored;
	const auto besideProgram = std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path() / "content";
	return std::filesystem::is_directory(besideProgram, ignored) ? besideProgram.string() : ZUV_SOURCE_DIR "/content";
}

std::string Existing(std::string folder)
{
	std::error_code ignored;
	if (std::filesystem::is_directory(folder, ignored) && !std::filesystem::is_empty(folder, ignored))
		return folder;
	throw std::runtime_error("The game's content is missing: there is nothing in " + folder +
		". Keep the folder \"content\" beside the program, or name it in ZUV_CONTENT.");
}

} // namespace

std::string ContentPath(std::string_view relative)
{
	// Settled once, so a later change of ZUV_CONTENT has no effect. If Existing throws, the next
	// call tries again.
	static const std::string folder = Existing(FindContentFolder());
	if (relative.empty())
		return folder;

	const std::lock_guard lock(overlaysInUse);
	for (const std::string& overlay : overlays) {
		std::string path = overlay + "/" + std::string(relative);
		if (std::error_code ignored; std::filesystem::is_regular_file(path, ignored))
			return path;
	}
	// Not checked for existence: a missing file shows up when it is opened. Folders end here too,
	// since overlays count only for regular files.
	return folder + "/" + std::string(relative);
}

void LayOverContent(std::string folder)
{
	const std::lock_guard lock(overlaysInUse);
	overlays.insert(overlays.begin(), std::move(folder));
}

std::string ReadWholeFile(const std::string& path)
{
	// unique_ptr never calls fclose on null, so a failed open falls through to the throw below.
	const std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "rb"), std::fclose);
	std::string text;
	char block[16384];
	while (file && !std::feof(file.get()) && !std::ferror(file.get()))
		text.append(block, std::fread(block, 1, sizeof block, file.get()));
	if (!file || std::ferror(file.get()))
		throw std::system_error(errno, std::generic_category(), path);
	return text;
}
