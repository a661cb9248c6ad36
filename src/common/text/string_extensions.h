#pragma once

#include "common/basics/enum_text.h"
#include "common/basics/strings.h"
#include "common/text/format.h"
#include "engine/core/ordered_map.h"

// Lists and maps kept as delimited text. "Removing white space" removes every space, and nothing else.
namespace StringExtensions {

constexpr char kComma = ',';
constexpr char kEntryDelimiter = ',';
constexpr char kPairDelimiter = ':';

int CountCharsInString(std::string_view str, char chr);

// Every item, also the empty ones. The empty text has none.
std::vector<std::string> DelimitedItems(std::string_view input, char delimiter, bool removeWhiteSpace = true);
std::vector<std::string> CommaSeparatedListToStringEnumerable(std::string_view input, bool removeWhiteSpace = true);

// The items that are not empty. The first form remembers every answer for good; the second none.
const std::vector<std::string>& CommaSeperatedListToStringArray(std::string_view input, bool removeWhiteSpace = true);
std::vector<std::string> CommaSeperatedListToStringArrayImpl(std::string_view input, bool removeWhiteSpace = true);

// The values of the items for which tryParse, which returns an optional, has one.
template <class TryParse>
auto DelimitedListToArray(std::string_view input, TryParse tryParse, char delimiter, bool removeWhiteSpace = true)
{
	std::vector<typename decltype(tryParse(input))::value_type> values;
	for (const std::string& item : DelimitedItems(input, delimiter, removeWhiteSpace)) {
		if (auto value = tryParse(item))
			values.push_back(std::move(*value));
	}
	return values;
}

template <class T>
using ParseSpanDelegate = T (*)(std::string_view text);

// Parsers for ToDictionary. They throw std::invalid_argument.
std::string StringParser(std::string_view text);
int32_t IntParser(std::string_view text);

template <NamedEnum E>
E EnumParser(std::string_view text)
{
	return EnumAsString::Parse<E>(text);
}

// Reads "a:1,b:2". Entries without a pair delimiter are skipped; a repeated key throws std::invalid_argument.
template <class Key, class Value>
OrderedMap<Key, Value> ToDictionary(std::string_view input, ParseSpanDelegate<Key> keyParser,
	ParseSpanDelegate<Value> valueParser, char entryDelimiter = kEntryDelimiter, char pairDelimiter = kPairDelimiter)
{
	OrderedMap<Key, Value> result;
	for (std::string_view entry : Strings::Split(input, entryDelimiter)) {
		const auto pair = Strings::Split(entry, pairDelimiter, 2);
		if (pair.size() < 2)
			continue;
		const Key key = keyParser(pair[0]);
		if (result.contains(key))
			throw std::invalid_argument("The key '" + pair[0] + "' occurs twice");
		result[key] = valueParser(pair[1]);
	}
	return result;
}

OrderedMap<std::string, std::string> ToDictionary(
	std::string_view input, char entryDelimiter = kEntryDelimiter, char pairDelimiter = kPairDelimiter);

// Nothing is escaped: a key or value that holds a delimiter does not survive ToDictionary.
template <class Dictionary>
std::string FromDictionary(
	const Dictionary& dictionary, char entryDelimiter = kEntryDelimiter, char pairDelimiter = kPairDelimiter)
{
	std::string text;
	for (const auto& [key, value] : dictionary) {
		if (!text.empty())
			text += entryDelimiter;
		text += FormatValue(key) + pairDelimiter + FormatValue(value);
	}
	return text;
}

} // namespace StringExtensions

// Appends each line of the block that is not blank, behind a tab.
std::string& AppendIndented(std::string& builder, std::string_view textBlock);
