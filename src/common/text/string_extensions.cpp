/*
 * Splits delimited text into lists and maps, and indents blocks of text. The comma forms rest on
 * DelimitedItems; the cached one stores what its Impl twin computes. The plain ToDictionary hands
 * StringParser to the template for both keys and values.
 */
#include "common/text/string_extensions.h"

#include <algorithm>
#include <map>

namespace StringExtensions {

int CountCharsInString(std::string_view str, char chr)
{
	return static_cast<int>(std::ranges::count(str, chr));
}

std::vector<std::string> DelimitedItems(std::string_view input, char delimiter, bool removeWhiteSpace)
{
	// Tested before spaces are removed: a text of spaces alone still goes on to Split.
	if (input.empty())
		return {};
	return Strings::Split(removeWhiteSpace ? Strings::Replace(input, " ", "") : input, delimiter);
}

std::vector<std::string> CommaSeparatedListToStringEnumerable(std::string_view input, bool removeWhiteSpace)
{
	return DelimitedItems(input, kComma, removeWhiteSpace);
}

const std::vector<std::string>& CommaSeperatedListToStringArray(std::string_view input, bool removeWhiteSpace)
{
	// Never reset: callers keep references, and an answer cannot go stale.
	static std::map<std::pair<std::string, bool>, std::vector<std::string>> splitStrings;

	// The flag is part of the key because it changes the answer for the same text. Map nodes stay
	// put on insertion, which keeps earlier references valid.
	const auto [entry, isNew] = splitStrings.try_emplace({std::string(input), removeWhiteSpace});
	if (isNew)
		entry->second = CommaSeperatedListToStringArrayImpl(input, removeWhiteSpace);
	return entry->second;
}

std::vector<std::string> CommaSeperatedListToStringArrayImpl(std::string_view input, bool removeWhiteSpace)
{
	auto items = DelimitedItems(input, kComma, removeWhiteSpace);
	// With spaces removed, "a, ,b" gives "a" and "b"; otherwise the " " stays as an item.
	std::erase(items, "");
	return items;
}

std::string StringParser(std::string_view text)
{
	return std::string(text);
}

int32_t IntParser(std::string_view text)
{
	if (const auto number = Strings::Parse<int32_t>(text))
		return *number;
	throw std::invalid_argument("'" + std::string(text) + "' is no 32-bit integer");
}

OrderedMap<std::string, std::string> ToDictionary(std::string_view input, char entryDelimiter, char pairDelimiter)
{
	return ToDictionary(input, StringParser, StringParser, entryDelimiter, pairDelimiter);
}

} // namespace StringExtensions

std::string& AppendIndented(std::string& builder, std::string_view textBlock)
{
	// "a\n\nb\n" is appended as "\ta\n\tb\n"; indentation that a line already has is kept behind
	// the new tab.
	for (const std::string& line : Strings::Split(Strings::TrimEnd(textBlock), '\n')) {
		if (!Strings::IsBlank(line))
			builder += '\t' + line + '\n';
	}
	return builder;
}
