#pragma once

// What images are made of. Rectangles are in the space of the painter's projection; all edges are smooth.

#include "engine/graphics/painter.h"
#include "engine/graphics/sprite.h"

// A colour that changes from the top of a shape to its bottom.
struct Tint {
	Color top;
	Color bottom = top;
	Blend blend = Blend::Mix;
};

struct BoxStyle {
	float cornerRadius = 0;
	float outlineWidth = 0;
	Color outlineColor;
	float softness = 0;
};

void DrawBox(Painter& painter, Rect rect, const Tint& tint, const BoxStyle& style = {});

// The border, in the sprite's units, keeps its size unless the rectangle is too small for it. Rounded corners have none.
void DrawSprite(
	Painter& painter, Rect rect, const Tint& tint, const Sprite& sprite, const Insets& border = {}, float cornerRadius = 0);
