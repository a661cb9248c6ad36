#include "engine/math/color.h"

#include <charconv>
#include <fmt/core.h>

std::optional<Color> Color::Parse(std::string_view text)
{
	if (!text.starts_with('#'))
		return std::nullopt;
	text.remove_prefix(1);

	std::string digits;
	for (const char digit : text)
		digits.append(text.size() <= 4 ? 2 : 1, digit);
	if (digits.size() == 6)
		digits += "ff";

	uint32_t rgba = 0;
	const char* end = digits.data() + digits.size();
	if (digits.size() != 8 || std::from_chars(digits.data(), end, rgba, 16).ptr != end)
		return std::nullopt;
	return FromRgba(rgba);
}

uint32_t Color::Rgba() const
{
	const auto byte = [](float channel) { return static_cast<uint32_t>(Clamp01(channel) * 255 + 0.5f); };
	return byte(r) << 24 | byte(g) << 16 | byte(b) << 8 | byte(a);
}

std::string Color::Hex() const
{
	return fmt::format("#{:08x}", Rgba());
}
