/*
 * Tells Arabic text from other text, strips its vowel marks and switches font features on a text
 * object. The text functions decode UTF-8 first and judge whole code points, since an Arabic
 * letter takes several bytes.
 */
#include "common/localisation/scripts.h"

#include "common/text/unicode.h"
#include "engine/text/text.h"

#include <algorithm>
#include <unicode/uchar.h>

namespace {

struct CharacterRange {
	// Both ends belong to the range.
	bool Contains(char32_t character) const { return character >= low && character <= high; }

	char32_t low, high;
};

// The base block, the two extended ones and the two of presentation forms.
constexpr CharacterRange kArabic[] = {{0x0600, 0x06FF}, {0x0870, 0x089F}, {0x08A0, 0x08FF}, {0xFB50, 0xFDFF}, {0xFE70, 0xFEFF}};

// From fathatan to sukun in Unicode's order.
constexpr CharacterRange kVowelMarks = {0x064B, 0x0652};
constexpr char32_t kSuperscriptAlef = 0x0670;

} // namespace

namespace LocalizationUtils {

bool IsArabicCharacter(char32_t character)
{
	return std::ranges::any_of(kArabic, [character](CharacterRange range) { return range.Contains(character); });
}

bool IsRTLString(std::string_view text)
{
	bool inTag = false;
	for (const char32_t character : Unicode::Decode(text)) {
		// Letters in a tag do not count, nor do digits. In "<b>12" followed by an Arabic word, the
		// b and the number are passed over and the word decides.
		if (character == '<' || character == '>')
			inTag = character == '<';
		else if (!inTag && u_isalpha(UChar32(character)))
			return IsArabicCharacter(character);
	}
	return false;
}

std::string RemoveTashkeel(std::string_view text)
{
	std::u32string characters = Unicode::Decode(text);
	std::erase_if(
		characters, [](char32_t character) { return kVowelMarks.Contains(character) || character == kSuperscriptAlef; });
	return Unicode::Encode(characters);
}

void EnableDisableFeatures(Text& textObject, bool enable, std::span<const std::string_view> tags)
{
	std::vector<std::string>& features = textObject.fontFeatures;
	for (const std::string_view tag : tags) {
		// Adds only what is absent, so repeated language switches do not pile up tags. Features
		// outside the given list are left alone.
		if (!enable)
			std::erase(features, tag);
		else if (std::ranges::find(features, tag) == features.end())
			features.emplace_back(tag);
	}
}

} // namespace LocalizationUtils
