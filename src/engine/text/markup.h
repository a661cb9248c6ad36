#pragma once

#include "engine/math/color.h"

#include <optional>
#include <string>
#include <vector>

// What tags say about a stretch of text.
struct TextStyle {
	std::optional<Color> color;
	float alpha = 1;
	float scale = 1;
	bool bold = false;
	bool italic = false;
	bool underline = false;
};

struct MarkupOptions {
	// Without this, tags are shown as they stand.
	bool tags = true;

	// The size that the tag <size=30> is compared with.
	float fontSize = 1;

	bool bold = false;
	bool italic = false;
};

// A text with its tags taken out. The tags are <b>, <i>, <u>, <color=#RRGGBB>, <alpha=#AA>, <size=30>, <size=150%>,
// <size=+4>, <br> and <link=id>, which shows nothing; each closes by its own name, in any order. Anything else in angle
// brackets is text.
struct StyledText {
	static StyledText Parse(std::string_view source, const MarkupOptions& options = {});

	const TextStyle& StyleAt(int unit) const { return styles[styleOfUnit[unit]]; }

	std::u16string units;
	std::vector<TextStyle> styles;
	std::vector<int> styleOfUnit;

	// Where each unit begins in the source, and then the source's length.
	std::vector<int> sourceOffsets;
};

// The code points of a UTF-8 text in reverse order.
std::string ReverseCodePoints(std::string_view text);
