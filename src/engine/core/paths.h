#pragma once

#include <string>
#include <string_view>

// The path of a file or folder in the game's content. The folder is the one that ZUV_CONTENT names,
// else "content" beside the program, else the one in the source tree.
std::string ContentPath(std::string_view relative = {});

// From now on, a file that this folder has is taken from there. Of two such folders the later wins.
void LayOverContent(std::string folder);

// Throws a std::system_error that names the file.
std::string ReadWholeFile(const std::string& path);
