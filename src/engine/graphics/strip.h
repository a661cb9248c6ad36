#pragma once

#include "engine/graphics/graphic.h"
#include "engine/graphics/sprite.h"
#include "engine/math/spline.h"

// A band that lies along a spline in its object's x-y plane. Each segment shows one of the sprites, stretched from left
// to right; a segment whose index has no sprite is left out.
class Strip : public Graphic {
public:
	void Draw(Painter& painter, const Rect& rect) override;

	Spline spline;
	std::vector<Sprite> sprites;
	float width = 1;

	FIELDS_WITH_BASE(Graphic, spline, sprites, width)

private:
	void DrawSegment(Painter& painter, size_t segment, const Sprite& sprite) const;
};
