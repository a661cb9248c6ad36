#pragma once

// What the Arabic and Thai scripts need.

#include <span>
#include <string>

class Text;

namespace LocalizationUtils {

bool IsArabicCharacter(char32_t character);

// Whether the first letter outside tags is Arabic.
bool IsRTLString(std::string_view text);

// Without the short vowels and other reading aids. Joining the letters is left to the drawing of text, so that a table's
// words can still be compared with what a player types.
std::string RemoveTashkeel(std::string_view text);

// Ligatures, and the placing of marks on letters and on each other.
constexpr std::string_view kThaiFontFeatures[] = {"liga", "mark", "mkmk"};

void EnableDisableFeatures(Text& textObject, bool enable, std::span<const std::string_view> tags);

} // namespace LocalizationUtils
