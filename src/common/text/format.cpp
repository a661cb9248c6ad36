/*
 * Fills composite formats with values. FormatComposite copies the text and hands what stands
 * between two braces to FillPlaceholder, which picks the argument, has FormatValue write it by its
 * type, and pads the result. A placeholder that cannot be filled throws, so no partly filled text
 * is returned.
 */
#include "common/text/format.h"

#include "common/basics/strings.h"
#include "common/text/number_format.h"
#include "common/text/time_text.h"
#include "common/text/unicode.h"

#include <algorithm>

namespace {

// Takes what stands between the braces.
std::string FillPlaceholder(std::string_view placeholder, std::span<const FormatArgument> arguments, const CultureInfo& culture)
{
	// The colon is split off first, so that a comma in the format, as in "{0:#,0}", is not taken
	// for the start of a width.
	const auto parts = Strings::Split(placeholder, ':', 2);
	const auto numbers = Strings::Split(parts[0], ',', 2);
	const auto index = Strings::Parse<size_t>(numbers[0]);
	const auto width = Strings::Parse<int16_t>(numbers.size() > 1 ? numbers[1] : "0");
	if (!index || !width || *index >= arguments.size())
		throw FormatException("Cannot fill the placeholder {" + std::string(placeholder) + "}");

	const std::string text = FormatValue(arguments[*index], parts.size() > 1 ? parts[1] : "", culture);
	// The width is a least length, so a longer text stays whole. For "ab", 5 puts three blanks
	// before it and -5 puts them after it.
	const std::string padding(std::max(std::abs(*width) - static_cast<int>(Unicode::Length(text)), 0), ' ');
	return *width < 0 ? text + padding : padding + text;
}

} // namespace

std::string FormatValue(const FormatArgument& argument, std::string_view format, const CultureInfo& culture)
{
	const auto formatted = [&]<class T>(const T& value) {
		// A string ignores the format.
		if constexpr (std::is_same_v<T, std::string>)
			return value;
		else if constexpr (std::is_same_v<T, DateTime>)
			return FormatDate(value, format, culture);
		else if constexpr (std::is_same_v<T, TimeSpan>)
			return FormatTimeSpan(value, format);
		else
			return FormatNumber(value, format, culture);
	};
	return std::visit(formatted, argument.value);
}

std::string FormatComposite(std::string_view format, std::span<const FormatArgument> arguments, const CultureInfo& culture)
{
	std::string text;
	for (size_t at = 0; at < format.size(); at++) {
		const std::string_view rest = format.substr(at);
		if (rest.starts_with("{{") || rest.starts_with("}}")) {
			text += format[at++];
		} else if (rest[0] == '{' || rest[0] == '}') {
			const size_t end = rest.find_first_of("{}", 1);
			if (rest[0] == '}' || end == rest.npos || rest[end] == '{')
				throw FormatException("Unbalanced brace in '" + std::string(format) + "'");
			text += FillPlaceholder(rest.substr(1, end - 1), arguments, culture);
			// Moves to the closing brace, which the loop then steps over: for "{0}" end is 2.
			at += end;
		} else {
			text += rest[0];
		}
	}
	return text;
}
