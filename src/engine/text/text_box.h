#pragma once

#include "engine/core/enum.h"
#include "engine/math/geometry.h"

NAMED_ENUM(TextAlignment, uint8_t, Left = 1, Center = 2, Right = 4);
NAMED_ENUM(VerticalAlignment, uint8_t, Top, Middle, Bottom);

// The room for a text, and how to fill it.
struct TextBox {
	bool operator==(const TextBox&) const = default;

	Rect rect;
	float fontSize = 1;

	// Above zero, the text shrinks as far as this to fit.
	float minFontSize = 0;

	float lineSpacing = 1;
	bool wrap = true;
	TextAlignment alignment = TextAlignment::Left;
	VerticalAlignment verticalAlignment = VerticalAlignment::Top;
};
