/*
 * Makes, parses and prints 128-bit identifiers; both text forms come from the same 32 hex digits,
 * and JSON goes through the hyphenated one.
 */
#include "engine/system/guid.h"

#include "engine/core/fields.h"
#include "engine/system/crypto.h"

#include <algorithm>
#include <charconv>

namespace {

std::string WithHyphens(std::string digits)
{
	// The order must ascend, as each position counts the hyphens already put in: 32 digits become
	// 36 characters.
	for (const size_t position : {8, 13, 18, 23})
		digits.insert(position, "-");
	return digits;
}

} // namespace

Guid Guid::NewGuid()
{
	Guid guid;
	std::ranges::copy(Crypto::RandomBytes(guid.bytes.size()), guid.bytes.begin());

	// The marks of a random identifier: version 4, variant 1.
	guid.bytes[6] = (guid.bytes[6] & 0x0F) | 0x40;
	guid.bytes[8] = (guid.bytes[8] & 0x3F) | 0x80;
	return guid;
}

std::optional<Guid> Guid::Parse(std::string_view text)
{
	Guid guid;
	std::string digits(text);
	std::erase(digits, '-');
	// The length is checked first, because inserting hyphens into too short a text would throw.
	// Rebuilding the text then refuses misplaced hyphens.
	if (digits.size() != 2 * guid.bytes.size() || (text != digits && text != WithHyphens(digits)))
		return std::nullopt;

	for (const char* pair = digits.data(); uint8_t& byte : guid.bytes) {
		// Parsing stops at the first character that is no hex digit, so "4g" ends one short and
		// fails.
		if (std::from_chars(pair, pair + 2, byte, 16).ptr != pair + 2)
			return std::nullopt;
		pair += 2;
	}
	return guid;
}

std::string Guid::ToString() const
{
	return WithHyphens(ToDigits());
}

std::string Guid::ToDigits() const
{
	return ToHex(bytes);
}

void Guid::ReadJson(const Json& json, JsonReader& reader)
{
	std::string text = ToString();
	reader.Read(json, text);
	if (const auto guid = Parse(text))
		*this = *guid;
	else
		reader.Fail("'" + text + "' is no GUID");
}

void Guid::WriteJson(Json& json, JsonWriter& writer) const
{
	writer.Write(ToString(), json);
}
