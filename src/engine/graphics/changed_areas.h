#pragma once

#include "engine/graphics/draw_list.h"
#include "engine/math/geometry.h"

// The few areas in which two pictures differ, in pixels from the top left corner. None when that may be anywhere, or is so much
// that a whole picture costs less. The earlier one has to have been compared before.
// The software device scales each part of a picture on its own, and the parts do not quite meet; so it has to have them whole.
std::vector<Rect> ChangedAreas(const DrawList& before, DrawList& now, bool keepsPicturesWhole);
