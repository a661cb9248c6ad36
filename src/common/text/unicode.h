#pragma once

#include <string>
#include <string_view>

// What needs to know the characters of UTF-8 text. Malformed bytes count as U+FFFD.
namespace Unicode {

std::u32string Decode(std::string_view text);
std::string Encode(std::u32string_view codePoints);

// In code points.
size_t Length(std::string_view text);
std::string Truncate(std::string_view text, size_t length);

// Character by character, and the same in every language.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);

// Without accents, with plain letters, digits and spaces for wide ones, and in one kind of kana: what a search compares.
std::string PlainCapitals(std::string_view text);

bool EqualsIgnoreCase(std::string_view a, std::string_view b);

// Negative, zero or positive, in the order of a dictionary: "apple" < "Banana" < "éclair" < "fig".
int Compare(std::string_view a, std::string_view b);

} // namespace Unicode

namespace DamerauLevenshteinDistance {

// The insertions, deletions, substitutions and swaps of neighbours that turn one word into the other.
// Case matters only to swaps.
int Lower(std::string_view a, std::string_view b);

} // namespace DamerauLevenshteinDistance
