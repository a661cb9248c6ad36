#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Everyday operations on text that look at ASCII only. Case and length are in "common/text/unicode.h".
namespace Strings {

std::string_view Trim(std::string_view text);
std::string_view TrimEnd(std::string_view text);
bool IsBlank(std::string_view text);

// Keeps empty parts, so there is always one. The last of maxParts holds the rest, delimiters included.
std::vector<std::string> Split(std::string_view text, char delimiter, size_t maxParts = -1);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);

// A decimal number with an optional sign and white space around it. Nothing when it is malformed or out of range.
template <class Number>
std::optional<Number> Parse(std::string_view text)
{
	text = Trim(text);
	if (text.starts_with('+') && !text.starts_with("+-"))
		text.remove_prefix(1);

	Number number{};
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if (error != std::errc() || end != text.data() + text.size())
		return std::nullopt;
	return number;
}

} // namespace Strings
