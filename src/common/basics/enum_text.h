#pragma once

// Enumerations kept as text. A value is written as a member's exact name, as several names with commas between them,
// which are combined bit by bit, or as a number, which need not be a member's. White space around each is ignored.

#include "common/basics/strings.h"
#include "engine/core/enum.h"

#include <stdexcept>
#include <utility>

namespace EnumAsString {

// Nothing when the text is not a combination of the table's names.
std::optional<int64_t> CombineNames(const EnumTable& table, std::string_view text);

template <NamedEnum E>
std::optional<E> TryParse(std::string_view text)
{
	if (const auto number = Strings::Parse<std::underlying_type_t<E>>(text))
		return static_cast<E>(*number);
	if (const auto combined = CombineNames(EnumTableOf(E{}), text))
		return static_cast<E>(*combined);
	return std::nullopt;
}

template <NamedEnum E>
E Parse(std::string_view text)
{
	if (const auto value = TryParse<E>(text))
		return *value;
	throw std::invalid_argument("'" + std::string(text) + "' is no " + std::string(EnumTableOf(E{}).typeName));
}

// Zero for a text that does not parse.
template <NamedEnum E>
E ToEnum(std::string_view enumString)
{
	return TryParse<E>(enumString).value_or(E{});
}

} // namespace EnumAsString

// Lists of members with commas between them. A part that does not parse throws std::invalid_argument.
namespace EnumAsCommaDelimitedString {

template <NamedEnum E>
std::vector<E> ToArray(std::string_view flags)
{
	std::vector<E> values;
	for (const std::string& part : Strings::Split(flags, ','))
		values.push_back(EnumAsString::Parse<E>(part));
	return values;
}

// A member's value is the number of its bit, modulo the width of the mask. Empty parts are skipped.
template <NamedEnum E, class Mask = int32_t>
Mask ToMask(std::string_view flags)
{
	uint64_t mask = 0;
	for (const std::string& part : Strings::Split(flags, ',')) {
		if (!part.empty())
			mask |= uint64_t{1} << static_cast<uint64_t>(EnumAsString::Parse<E>(part)) % (sizeof(Mask) * 8);
	}
	return static_cast<Mask>(mask);
}

template <NamedEnum E>
int64_t ToLongMask(std::string_view flags)
{
	return ToMask<E, int64_t>(flags);
}

} // namespace EnumAsCommaDelimitedString
