#pragma once

#include "engine/graphics/graphic.h"
#include "engine/graphics/sprite.h"

// Horizontal fills from the left, Vertical from the bottom, Radial clockwise from the top.
NAMED_ENUM(ImageFill, uint8_t, Horizontal, Vertical, Radial);

// Shows a sprite tinted with its colour or, without a sprite, a box of that colour.
class Image : public Graphic {
public:
	Image() { blocksPointer = true; }

	void Draw(Painter& painter, const Rect& rect) override;
	bool Covers(const Rect& rect, Vector2 point) const override;

	Sprite sprite;

	// Makes the colour a gradient from the top to this one.
	std::optional<Color> bottomColor;

	// Adds its light to what lies behind, as a glow does.
	bool additive = false;

	// The share that is shown, from 0 to 1.
	float fillAmount = 1;
	ImageFill fill = ImageFill::Horizontal;

	// For a sprite: fitting it into the rectangle unstretched, edges in its own units that keep their size while the
	// middle stretches, and how opaque it must be at a point to take the pointer there.
	bool keepAspect = false;
	Insets border;
	float hitAlpha = 0;

	// For both.
	float cornerRadius = 0;

	// For a box. The outline lies inside the rectangle. Softness blurs the edge over that width, as for a shadow.
	float outlineWidth = 0;
	Color outlineColor;
	float softness = 0;

	FIELDS_WITH_BASE(Graphic, sprite, bottomColor, additive, fillAmount, fill, keepAspect, border, hitAlpha, cornerRadius,
		outlineWidth, outlineColor, softness)

private:
	Rect ShownRect(const Rect& rect) const;
	void DrawWhole(Painter& painter, const Rect& shown) const;
};
