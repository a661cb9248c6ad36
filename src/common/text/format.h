#pragma once

// Formats that come from content and text tables. For texts written in the code, use fmt.

#include "common/text/culture.h"
#include "engine/core/clock.h"
#include "engine/core/enum.h"

#include <span>
#include <stdexcept>
#include <variant>

struct FormatException : std::runtime_error {
	using std::runtime_error::runtime_error;
};

// A value for a placeholder. Enumerations count as their names.
struct FormatArgument {
	FormatArgument(std::string text) : value(std::move(text)) {}
	FormatArgument(std::string_view text) : value(std::string(text)) {}
	FormatArgument(const char* text) : value(std::string(text)) {}
	FormatArgument(std::same_as<bool> auto flag) : value(std::string(flag ? "True" : "False")) {}
	FormatArgument(NamedEnum auto member) : value(ToString(member)) {}
	FormatArgument(std::floating_point auto number) : value(number) {}
	FormatArgument(DateTime time) : value(time) {}
	FormatArgument(TimeSpan span) : value(span) {}

	template <std::integral Integer>
		requires(!std::same_as<Integer, bool>)
	FormatArgument(Integer number) : value(static_cast<int64_t>(number))
	{}

	std::variant<std::string, int64_t, float, double, DateTime, TimeSpan> value;
};

// One value in a format; the empty format is the value's plain text.
//   numbers   N, F, P, D, X or G with a precision ("N0"), or a picture ("00", "0.##", "#,0.000", "+0;-0;0");
//             halves round away from zero
//   DateTime  "d", "m", "t", "T", "g", "G", "s", "o", or a pattern of y M d H h m s f F t ("yyyy-MMM-dd H:mm:ss")
//   TimeSpan  "c", or a pattern of d h m s f F with everything else escaped ("hh\:mm\:ss")
std::string FormatValue(
	const FormatArgument& argument, std::string_view format = {}, const CultureInfo& culture = CultureInfo::Invariant());

// Fills placeholders of the form {index[,width][:format]}; "{{" and "}}" are braces. Throws FormatException for an
// unbalanced brace, an index without an argument or an unknown format.
std::string FormatComposite(
	std::string_view format, std::span<const FormatArgument> arguments, const CultureInfo& culture = CultureInfo::Invariant());

// StringFormat("{0}:{1:00}", minutes, seconds), in the invariant culture.
template <class... Args>
std::string StringFormat(std::string_view format, const Args&... args)
{
	return FormatComposite(format, std::array<FormatArgument, sizeof...(Args)>{FormatArgument(args)...});
}
