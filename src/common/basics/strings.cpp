/*
 * Cuts, splits, joins and replaces text byte by byte; the trimming functions return views into the
 * caller's text, which must outlive them.
 */
#include "common/basics/strings.h"

#include <algorithm>

namespace Strings {
namespace {

constexpr std::string_view kWhiteSpace = " \t\n\v\f\r";

} // namespace

std::string_view Trim(std::string_view text)
{
	// Blank text gives npos here, and remove_prefix must not go past the end, so the size caps it.
	text.remove_prefix(std::min(text.find_first_not_of(kWhiteSpace), text.size()));
	return TrimEnd(text);
}

std::string_view TrimEnd(std::string_view text)
{
	// For blank text npos + 1 wraps round to 0, which leaves an empty view.
	return text.substr(0, text.find_last_not_of(kWhiteSpace) + 1);
}

bool IsBlank(std::string_view text)
{
	return TrimEnd(text).empty();
}

std::vector<std::string> Split(std::string_view text, char delimiter, size_t maxParts)
{
	std::vector<std::string> parts;
	for (size_t end; parts.size() + 1 < maxParts && (end = text.find(delimiter)) != text.npos; text.remove_prefix(end + 1))
		parts.emplace_back(text.substr(0, end));
	parts.emplace_back(text);
	return parts;
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator)
{
	std::string text;
	for (const std::string& part : parts) {
		if (&part != parts.data())
			text += separator;
		text += part;
	}
	return text;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to)
{
	std::string result;
	// An empty from would be found at 0 again and again without shortening the text, so it
	// replaces nothing.
	for (size_t at; !from.empty() && (at = text.find(from)) != text.npos; text.remove_prefix(at + from.size()))
		result.append(text.substr(0, at)).append(to);
	return result.append(text);
}

} // namespace Strings
