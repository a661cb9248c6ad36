/*
 * Reads text tables from CSV files line by line, splitting at the first comma and unwrapping the
 * value. A folder's files are merged in path order, so a later file replaces a key, while within
 * one file the first usable entry stays.
 */
#include "common/records/text_table.h"

#include "common/basics/strings.h"
#include "engine/core/paths.h"

#include <algorithm>
#include <filesystem>
#include <set>

namespace {

// Only the outermost pair of quotes means anything: commas and doubled quotes inside are text.
std::string_view Unwrap(std::string_view value)
{
	// The comma goes first, or the closing quote before it would stay: "Hi, you", becomes Hi, you.
	if (value.ends_with(','))
		value.remove_suffix(1);
	if (value.starts_with('"'))
		value.remove_prefix(1);
	if (value.ends_with('"'))
		value.remove_suffix(1);
	return value;
}

} // namespace

namespace LocalizationUtils {

TextTable ReadAsCSV(std::string_view text)
{
	constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
	if (text.starts_with(kByteOrderMark))
		text.remove_prefix(kByteOrderMark.size());

	TextTable table;
	while (!text.empty()) {
		const std::string_view line = text.substr(0, text.find_first_of("\r\n"));
		// The last line may have no line end, hence the min. A two-character line end leaves an
		// empty line, which has no comma and is skipped.
		text.remove_prefix(std::min(line.size() + 1, text.size()));
		const size_t comma = line.find(',');
		if (comma != line.npos && !line.starts_with("//"))
			TryAddLocEntry(table, line.substr(0, comma), Unwrap(line.substr(comma + 1)));
	}
	return table;
}

void TryAddLocEntry(TextTable& table, std::string_view key, std::string_view value)
{
	if (!key.empty() && !value.empty())
		table.emplace(key, Strings::Replace(value, "\\n", "\n"));
}

TextTable ReadFolder(const std::string& folder)
{
	if (!std::filesystem::is_directory(folder))
		throw std::runtime_error("The game's texts are missing: there is no folder " + folder);
	// Directory iteration has no fixed order; the sorted set makes the winner among duplicate keys
	// predictable.
	std::set<std::string> files;
	for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
		if (entry.path().extension() == ".csv")
			files.insert(entry.path());
	}

	TextTable table;
	for (const std::string& file : files) {
		for (auto& [key, text] : ReadAsCSV(ReadWholeFile(file)))
			table[key] = std::move(text);
	}
	return table;
}

} // namespace LocalizationUtils
