#pragma once

// The order of drawing. A sheet is the graphics of one canvas, or of one thing in the world, in the order of the tree;
// sheets are sorted among each other. Drawing and the pointer use the same sheets, so what is seen is what is hit.

#include "engine/math/vector.h"

#include <vector>

class Graphic;
class Painter;

void PaintScenes(Painter& painter);

// The graphics of the canvases that are not faded out, hindmost first.
std::vector<Graphic*> PaintedInterface();

// The graphics of the canvases that take the pointer at a point, foremost first.
std::vector<Graphic*> HitInterface(Vector2 screenPoint);
