#pragma once

#include <string>

// Where the program keeps its own files: under XDG_DATA_HOME and XDG_CACHE_HOME, or both below the folder that
// ZUV_USER_DIR names. Tests always run with that set. The folders are made when asked for, if they can be.
namespace UserFolders {

std::string Persistent();

// May be emptied between two runs.
std::string Temporary();

// Sets ZUV_USER_DIR, as for a second player on one machine. Call it before anything is read or written.
void Redirect(const std::string& folder);

} // namespace UserFolders
