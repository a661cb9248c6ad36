/*
 * Builds a table of names and values from the text of an enum's member list and looks members up
 * in either direction by a linear search.
 */
#include "engine/core/enum.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace {

std::string_view Trimmed(std::string_view text)
{
	const size_t first = text.find_first_not_of(' ');
	if (first == text.npos)
		return {};
	return text.substr(first, text.find_last_not_of(' ') + 1 - first);
}

int64_t ParseValue(std::string_view text, std::string_view typeName)
{
	const bool hexadecimal = text.starts_with("0x");
	const char* end = text.data() + text.size();
	int64_t value = 0;
	// from_chars does not accept the prefix "0x", so it is stepped over. It also stops quietly at
	// the first character that does not fit, so the end is compared to refuse text such as "1 <<
	// 2".
	const auto parsed = std::from_chars(text.data() + (hexadecimal ? 2 : 0), end, value, hexadecimal ? 16 : 10);
	if (parsed.ec != std::errc() || parsed.ptr != end)
		throw std::logic_error(std::string(typeName) + ": \"" + std::string(text) + "\" is not a plain integer");
	return value;
}

} // namespace

EnumTable::EnumTable(std::string_view typeName, std::string_view declaration) : typeName(typeName)
{
	int64_t value = 0;
	while (!Trimmed(declaration).empty()) {
		const std::string_view member = declaration.substr(0, declaration.find(','));
		// The last member has no comma after it, so the step is cut to what is left.
		declaration.remove_prefix(std::min(member.size() + 1, declaration.size()));

		const size_t equals = member.find('=');
		if (equals != member.npos)
			value = ParseValue(Trimmed(member.substr(equals + 1)), typeName);
		// A member without a value gets the one after its predecessor: "A, B = 5, C" gives 0, 5
		// and 6.
		members.push_back({Trimmed(member.substr(0, equals)), value++});
	}
}

std::optional<int64_t> EnumTable::ValueOf(std::string_view name) const
{
	const auto found = std::ranges::find(members, name, &Member::name);
	return found == members.end() ? std::nullopt : std::optional(found->value);
}

std::string_view EnumTable::NameOf(int64_t value) const
{
	// When several names share a value, the one declared first is found.
	const auto found = std::ranges::find(members, value, &Member::value);
	return found == members.end() ? std::string_view() : found->name;
}

std::string EnumTable::TextOf(int64_t value) const
{
	const std::string_view name = NameOf(value);
	return name.empty() ? std::to_string(value) : std::string(name);
}
