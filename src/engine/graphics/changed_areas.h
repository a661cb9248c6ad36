#pragma once

#include "engine/graphics/draw_list.h"
#include "engine/math/geometry.h"

// Whether each triangle is filled with the same brush in both.
bool HaveSameBrushes(const DrawList& before, const DrawList& now);

// The few areas in which two pictures differ, in pixels from the top left corner. None when that may be anywhere.
// The software device scales each part of a picture on its own, and the parts do not quite meet; so it has to have them whole.
std::vector<Rect> ChangedAreas(const DrawList& before, const DrawList& now, bool keepsPicturesWhole);
