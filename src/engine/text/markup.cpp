/*
 * Turns marked-up UTF-8 into UTF-16 units, with the index of a style and a source byte offset for
 * each. One pass runs over the source: at a '<' it tries to take a tag, and whatever is refused is
 * taken as an ordinary character. An accepted tag may push or pop a stack of open values, and the
 * tops of the stacks then form a new style for the units that follow.
 */
#include "engine/text/markup.h"

#include <algorithm>
#include <charconv>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace {

constexpr float kSmallestScale = 0.05f;
constexpr float kLargestScale = 20;

constexpr std::pair<std::string_view, std::string_view> kColorNames[] = {{"black", "#000000"}, {"blue", "#0000FF"},
	{"green", "#00FF00"}, {"grey", "#808080"}, {"orange", "#FF8000"}, {"purple", "#A020F0"}, {"red", "#FF0000"},
	{"white", "#FFFFFF"}, {"yellow", "#FFFF00"}};

std::optional<Color> ParseColorValue(std::string_view value)
{
	for (const auto& [name, digits] : kColorNames) {
		if (value == name)
			return Color::Parse(digits);
	}
	return Color::Parse(value);
}

std::optional<float> ParseAlpha(std::string_view value)
{
	uint8_t alpha = 0;
	// Two hex digits cannot overflow the byte, and the end pointer catches a bad digit, as in #8G.
	// #80 gives 128 / 255, about 0.5.
	if (value.size() != 3 || value[0] != '#' || std::from_chars(&value[1], value.end(), alpha, 16).ptr != value.end())
		return std::nullopt;
	return alpha / 255.0f;
}

std::optional<float> ParseScale(std::string_view value, float fontSize)
{
	// A sign makes the size relative: at a font size of 20, 30 gives 1.5, +4 gives 1.2 and -50%
	// gives 0.5.
	const bool relative = value.starts_with('+') || value.starts_with('-');
	if (value.starts_with('+'))
		value.remove_prefix(1);
	float number = 0;
	const auto [end, error] = std::from_chars(value.begin(), value.end(), number);
	const std::string_view unit(end, value.end());
	if (error != std::errc() || !(unit.empty() || unit == "%"))
		return std::nullopt;
	const float scale = (relative ? 1 : 0) + number / (unit.empty() ? fontSize : 100);
	// A NaN, as from 0 over a font size of 0, fails the comparison and gives the smallest scale.
	return scale > kSmallestScale ? std::min(scale, kLargestScale) : kSmallestScale;
}

std::string_view Unquoted(std::string_view value)
{
	return value.size() >= 2 && value.front() == '"' && value.back() == '"' ? value.substr(1, value.size() - 2) : value;
}

// The values of the tags of one name that are open; the innermost counts.
template <class T>
class OpenTags {
public:
	// False for an opening tag without a sound value.
	bool Apply(bool closing, std::optional<T> value)
	{
		if (closing && !values.empty())
			values.pop_back();
		else if (!closing && value)
			values.push_back(std::move(*value));
		// A closing tag is accepted even when nothing is open, so a stray one disappears from the
		// text.
		return closing || value;
	}

	std::optional<T> Current() const { return values.empty() ? std::nullopt : std::optional(values.back()); }

private:
	std::vector<T> values;
};

class MarkupParser {
public:
	MarkupParser(std::string_view source, const MarkupOptions& options) : source(source), options(options) {}

	StyledText Parse()
	{
		// Append points at the last style, so one must exist before the first unit.
		BeginStyle();
		while (position < int(source.size())) {
			if (!options.tags || !TakeTag())
				TakeCharacter();
		}
		text.sourceOffsets.push_back(position);
		return std::move(text);
	}

private:
	bool TakeTag()
	{
		if (source[position] != '<')
			return false;
		// The tag ends at the next bracket of either kind; if that is another '<', this one is
		// text, as in 1 < 2 before a bold tag.
		const size_t end = source.find_first_of("<>", position + 1);
		if (end == source.npos || source[end] != '>' || !ApplyTag(source.substr(position + 1, end - position - 1)))
			return false;
		position = int(end) + 1;
		BeginStyle();
		return true;
	}

	bool ApplyTag(std::string_view tag)
	{
		const bool closing = tag.starts_with('/');
		tag.remove_prefix(closing);
		const std::string_view name = tag.substr(0, tag.find('='));
		// Without an '=' the name is the whole tag, and the minimum keeps substr from starting
		// past its end, which would throw.
		const std::string_view value = Unquoted(tag.substr(std::min(name.size() + 1, tag.size())));

		if (tag == "b")
			return bold.Apply(closing, true);
		if (tag == "i")
			return italic.Apply(closing, true);
		if (tag == "u")
			return underline.Apply(closing, true);
		if (name == "color")
			return color.Apply(closing, ParseColorValue(value));
		if (name == "alpha")
			return alpha.Apply(closing, ParseAlpha(value));
		if (name == "size")
			return scale.Apply(closing, ParseScale(value, options.fontSize));
		if (name == "link")
			return true;
		// position still stands at the '<', so the newline's offset is where the tag begins.
		if (tag == "br")
			Append(u'\n', position);
		return tag == "br";
	}

	void BeginStyle()
	{
		text.styles.push_back({.color = color.Current(),
			.alpha = alpha.Current().value_or(1),
			.scale = scale.Current().value_or(1),
			.bold = bold.Current().value_or(options.bold),
			.italic = italic.Current().value_or(options.italic),
			.underline = underline.Current().value_or(false)});
	}

	void TakeCharacter()
	{
		const int start = position;
		UChar32 character = 0;
		// Moves position on by at least one byte even when the bytes are malformed; those become
		// U+FFFD.
		U8_NEXT_OR_FFFD(source.data(), position, int(source.size()), character);
		if (U_IS_SUPPLEMENTARY(character)) {
			Append(U16_LEAD(character), start);
			Append(U16_TRAIL(character), start);
		} else if (character != '\r') {
			Append(char16_t(character), start);
		}
	}

	void Append(char16_t unit, int sourceOffset)
	{
		text.units += unit;
		text.styleOfUnit.push_back(int(text.styles.size()) - 1);
		text.sourceOffsets.push_back(sourceOffset);
	}

	std::string_view source;
	const MarkupOptions& options;
	int position = 0;
	StyledText text;
	OpenTags<bool> bold, italic, underline;
	OpenTags<Color> color;
	OpenTags<float> alpha, scale;
};

} // namespace

StyledText StyledText::Parse(std::string_view source, const MarkupOptions& options)
{
	return MarkupParser(source, options).Parse();
}

std::string ReverseCodePoints(std::string_view text)
{
	std::string reversed;
	for (size_t end = text.size(), start = end; start-- > 0;) {
		// A trail byte waits until its lead byte is reached, so the bytes 61 C3 A9 become C3 A9
		// 61.
		if (start == 0 || !U8_IS_TRAIL(text[start])) {
			reversed += text.substr(start, end - start);
			end = start;
		}
	}
	return reversed;
}
