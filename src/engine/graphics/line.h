#pragma once

#include "engine/graphics/graphic.h"
#include "engine/graphics/sprite.h"

// A band through points in its object's space, always turned to the viewer. Its colour runs to endColor.
class Line : public Graphic {
public:
	void Draw(Painter& painter, const Rect& rect) override;

	std::vector<Vector3> points;
	float width = 1;
	std::optional<Color> endColor;

	// Stretched along the band, left to right.
	Sprite sprite;

	// Leaves out every second stretch between two points. Each of the others shows the whole picture of a dash.
	bool dashed = false;
	Sprite dash;

	FIELDS_WITH_BASE(Graphic, points, width, endColor, sprite, dashed, dash)
};
