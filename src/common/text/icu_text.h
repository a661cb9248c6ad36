#pragma once

// Conversions for the source files of this folder; nothing else should need ICU's strings.

#include <string>
#include <string_view>
#include <unicode/unistr.h>

inline icu::UnicodeString ToIcu(std::string_view text)
{
	return icu::UnicodeString::fromUTF8(text);
}

inline std::string FromIcu(const icu::UnicodeString& text)
{
	std::string utf8;
	return text.toUTF8String(utf8);
}
