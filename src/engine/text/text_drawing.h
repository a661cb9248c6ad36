#pragma once

#include "engine/text/text_layout.h"

class Painter;

// One coat of paint over a text. A shadow and an outline are coats of their own, below the letters.
struct TextCoat {
	// Its alpha always counts; the rest gives way to colour tags unless the coat is plain.
	Color color;
	bool plain = false;

	Vector2 offset;
	float border = 0;
	size_t characters = SIZE_MAX;
};

void DrawText(Painter& painter, const TextLayout& layout, const TextCoat& coat);
