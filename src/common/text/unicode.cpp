/*
 * Converts, compares and measures UTF-8 text by code point, with ICU supplying the character data.
 * Case mapping and Truncate decode to UTF-32 and encode again, so malformed input comes back as
 * U+FFFD even where nothing else changes. PlainCapitals and EqualsIgnoreCase build on ToUpper; the
 * edit distance works on decoded words.
 */
#include "common/text/unicode.h"

#include "common/text/icu_text.h"

#include <algorithm>
#include <memory>
#include <numeric>
#include <stdexcept>
#include <unicode/coll.h>
#include <unicode/translit.h>
#include <unicode/uchar.h>
#include <vector>

namespace Unicode {
namespace {

// Maps one code point to one, so the count stays the same and "ß" has no capital here, though the
// length in bytes may change.
std::string MapCodePoints(std::string_view text, UChar32 (*map)(UChar32))
{
	std::u32string codePoints = Decode(text);
	std::ranges::transform(codePoints, codePoints.begin(), map);
	return Encode(codePoints);
}

} // namespace

std::u32string Decode(std::string_view text)
{
	const icu::UnicodeString units = ToIcu(text);
	std::u32string codePoints;
	// A character beyond U+FFFF takes two UTF-16 units; moveIndex32 steps over both.
	for (int32_t at = 0; at < units.length(); at = units.moveIndex32(at, 1))
		codePoints += static_cast<char32_t>(units.char32At(at));
	return codePoints;
}

std::string Encode(std::u32string_view codePoints)
{
	icu::UnicodeString units;
	for (const char32_t codePoint : codePoints)
		units.append(static_cast<UChar32>(codePoint));
	return FromIcu(units);
}

size_t Length(std::string_view text)
{
	return ToIcu(text).countChar32();
}

std::string Truncate(std::string_view text, size_t length)
{
	return Encode(Decode(text).substr(0, length));
}

std::string ToLower(std::string_view text)
{
	return MapCodePoints(text, u_tolower);
}

std::string ToUpper(std::string_view text)
{
	return MapCodePoints(text, u_toupper);
}

std::string PlainCapitals(std::string_view text)
{
	// The marks beyond those removed make other letters, as in Japanese.
	UErrorCode status = U_ZERO_ERROR;
	// NFKD splits "é" into "e" and a mark, which the removal can then catch. NFC rejoins what is
	// left, such as kana with their voicing marks, before hiragana become katakana.
	static const std::unique_ptr<icu::Transliterator> plain(icu::Transliterator::createInstance(
		"[:^ASCII:]; NFKD; [\\u0300-\\u036F] Remove; NFC; Latin-ASCII; Hiragana-Katakana", UTRANS_FORWARD, status));
	// The static is built once, so after a failure later calls throw too.
	if (!plain)
		throw std::runtime_error("ICU has no transliteration data");
	icu::UnicodeString letters = ToIcu(text);
	plain->transliterate(letters);
	return ToUpper(FromIcu(letters));
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b)
{
	// Accents still count: "É" equals "é" but not "e".
	return ToUpper(a) == ToUpper(b);
}

int Compare(std::string_view a, std::string_view b)
{
	UErrorCode status = U_ZERO_ERROR;
	// The root locale keeps the order independent of the user's language.
	static const std::unique_ptr<icu::Collator> collator(icu::Collator::createInstance(icu::Locale::getRoot(), status));
	if (!collator)
		throw std::runtime_error("ICU has no collation data");
	return collator->compareUTF8(a, b, status);
}

} // namespace Unicode

int DamerauLevenshteinDistance::Lower(std::string_view a, std::string_view b)
{
	const std::u32string from = Unicode::Decode(a);
	const std::u32string to = Unicode::Decode(b);

	// distance[i][j] is that between the first i characters of one word and the first j of the other.
	std::vector distance(from.size() + 1, std::vector<int>(to.size() + 1));
	// Row 0 holds the insertions that build a word from nothing, column 0 the deletions that empty
	// one.
	std::iota(distance[0].begin(), distance[0].end(), 0);
	for (size_t i = 1; i <= from.size(); i++) {
		distance[i][0] = static_cast<int>(i);
		for (size_t j = 1; j <= to.size(); j++) {
			const int cost = u_tolower(from[i - 1]) != u_tolower(to[j - 1]);
			// In turn: a deletion, an insertion, and a substitution that is free for letters equal
			// but for case.
			distance[i][j] = std::min({distance[i - 1][j] + 1, distance[i][j - 1] + 1, distance[i - 1][j - 1] + cost});
			// "ab" to "ba" costs 1. The letters are compared as they stand, so "Ab" to "ba" costs
			// 2.
			if (i > 1 && j > 1 && from[i - 1] == to[j - 2] && from[i - 2] == to[j - 1])
				distance[i][j] = std::min(distance[i][j], distance[i - 2][j - 2] + 1);
		}
	}
	return distance.back().back();
}
