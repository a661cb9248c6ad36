#pragma once

#include <string>

// The last things that the careless player did. They are also told when the process dies or hangs.
namespace Diary {

void Begin(int seed);
void Note(const std::string& deed);

// With the seed.
std::string Text();

} // namespace Diary
