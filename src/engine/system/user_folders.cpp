/*
 * Works out the data and cache folders from environment variables, tries to make them and returns
 * absolute paths. The environment is read at each call, so a redirection holds for the calls after
 * it.
 */
#include "engine/system/user_folders.h"

#include "engine/system/device.h"

#include <cstdlib>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

constexpr const char* kRedirection = "ZUV_USER_DIR";

fs::path FromEnvironment(const char* variable)
{
	const char* value = std::getenv(variable);
	return value ? value : "";
}

fs::path Locate(const char* redirectedName, const char* xdgVariable, const char* belowHome)
{
	// With the variable at /tmp/a, the data folder is /tmp/a/data, without the program's own
	// folder name.
	if (const fs::path root = FromEnvironment(kRedirection); !root.empty())
		return root / redirectedName;
	const fs::path xdg = FromEnvironment(xdgVariable);
	// An unset or relative XDG path is passed over, so the data then lies below HOME in
	// .local/share.
	return (xdg.is_absolute() ? xdg : FromEnvironment("HOME") / belowHome) / AppFacts::kFolderName;
}

// A failure shows later, in the write that needs the folder.
std::string Made(const fs::path& folder)
{
	std::error_code ignored;
	fs::create_directories(folder, ignored);
	return fs::absolute(folder);
}

} // namespace

std::string UserFolders::Persistent()
{
	return Made(Locate("data", "XDG_DATA_HOME", ".local/share"));
}

std::string UserFolders::Temporary()
{
	return Made(Locate("cache", "XDG_CACHE_HOME", ".cache"));
}

void UserFolders::Redirect(const std::string& folder)
{
	setenv(kRedirection, folder.c_str(), 1);
}
