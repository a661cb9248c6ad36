#pragma once

#include <map>
#include <string>
#include <string_view>

// The texts of one language by key.
using TextTable = std::map<std::string, std::string, std::less<>>;

namespace LocalizationUtils {

// One "key,text" to a line; lines that begin with "//" are comments. A text may stand in double quotes.
TextTable ReadAsCSV(std::string_view text);

// Skips an empty key or text, and a key that the table has. A backslash and an n become a line break.
void TryAddLocEntry(TextTable& table, std::string_view key, std::string_view value);

// The CSV tables in and below a folder as one. Of two files that have one key, the later by its path wins.
TextTable ReadFolder(const std::string& folder);

} // namespace LocalizationUtils
