/*
 * Turns event ids into repeatable random seeds, and text into plain ASCII.
 */
#include "orvel/utils/extensions.h"

#include <stdexcept>
#include <unicode/normalizer2.h>

namespace Orvel {

int64_t RandomSeeds::DecodeBase36(std::string_view input)
{
	constexpr std::string_view kDigits = "0123456789abcdefghijklmnopqrstuvwxyz";
	uint64_t value = 0;
	// The byte is unsigned because std::tolower is undefined for most negative values. The id "a1"
	// gives 10 * 36 + 1 = 361.
	for (const uint8_t letter : input) {
		const size_t digit = kDigits.find(std::tolower(letter));
		value = value * kDigits.size() + (digit == kDigits.npos ? 0 : digit);
	}
	return value;
}

int32_t RandomSeeds::Get(std::string_view eventId)
{
	// Unsigned again, so that an id decoded to a negative number still ends in range. "zzzzzz" is
	// 2176782335, above INT32_MAX, and becomes 217678233.
	uint64_t value = DecodeBase36(eventId);
	while (value > INT32_MAX)
		value /= 10;
	return value;
}

std::string Extensions::RemoveNonAsciiCharacters(std::string_view source)
{
	std::string text(source);
	std::erase_if(text, [](uint8_t byte) { return byte >= 0x80; });
	return text;
}

std::string Extensions::LatinToAscii(std::string_view source)
{
	UErrorCode status = U_ZERO_ERROR;
	const icu::Normalizer2* decomposer = icu::Normalizer2::getNFKDInstance(status);
	if (U_FAILURE(status))
		throw std::runtime_error("ICU cannot decompose text");
	std::string decomposed;
	// NFKD splits an accented letter into the plain letter and a combining accent, whose bytes are
	// not ASCII and so are dropped next.
	decomposer->normalize(icu::UnicodeString::fromUTF8(source), status).toUTF8String(decomposed);
	return RemoveNonAsciiCharacters(decomposed);
}

} // namespace Orvel
