/*
 * Combines names by OR: if A is 1 and C is 4, "A, C" gives 5, while one unknown name voids the
 * whole text.
 */
#include "common/basics/enum_text.h"

std::optional<int64_t> EnumAsString::CombineNames(const EnumTable& table, std::string_view text)
{
	int64_t combined = 0;
	for (const std::string& name : Strings::Split(text, ',')) {
		const auto value = table.ValueOf(Strings::Trim(name));
		if (!value)
			return std::nullopt;
		combined |= *value;
	}
	return combined;
}
