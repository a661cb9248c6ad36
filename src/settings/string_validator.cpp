/*
 * Reduces free text to a small ASCII alphabet and answers yes-or-no questions about a whole
 * string. Validate decides character by character through IsValidNameChar, so a text it returns
 * holds nothing that this check refuses for the same symbols.
 */
#include "settings/string_validator.h"

#include "common/basics/strings.h"
#include "common/text/regex.h"
#include "orvel/utils/extensions.h"

#include <algorithm>

namespace StringValidator {
namespace {

bool IsLetter(char c)
{
	return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

bool IsLetterOrDigit(char c)
{
	return IsLetter(c) || (c >= '0' && c <= '9');
}

} // namespace

std::string Validate(std::string_view text, size_t maxLength, std::string_view allowedSymbols)
{
	if (Strings::IsBlank(text))
		return {};

	std::string cleaned;
	for (char c : Orvel::Extensions::LatinToAscii(text)) {
		if (c == '\n' || c == '\t')
			c = ' ';
		// Tabs and line breaks are blanks by now, so "a\t b" gives "a b".
		if (IsValidNameChar(c, allowedSymbols) && !(c == ' ' && cleaned.ends_with(' ')))
			cleaned += c;
	}
	// The cut comes last, so dropped characters don't count towards maxLength.
	return cleaned.substr(0, maxLength);
}

bool IsValidNameChar(char c, std::string_view allowedSymbols)
{
	return c == ' ' || IsLetterOrDigit(c) || allowedSymbols.find(c) != allowedSymbols.npos;
}

bool IsAlphaNumeric(std::string_view text)
{
	return !text.empty() && std::ranges::all_of(text, IsLetterOrDigit);
}

bool IsAlpha(std::string_view text)
{
	return !text.empty() && std::ranges::all_of(text, IsLetter);
}

bool IsWebAddress(std::string_view url)
{
	// Static, so the pattern is compiled once.
	static const Regex address(R"(\Ahttps?://[^/?#\s\p{Cc}][^\s\p{Cc}]*\z)");
	return address.IsMatch(url);
}

} // namespace StringValidator
