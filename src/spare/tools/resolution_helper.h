#pragma once

#include "engine/core/enum.h"

NAMED_ENUM(ResolutionCategory, int32_t, Low, High, Ultra);

// The screen in density-independent pixels, of which 160 make an inch.
namespace ResolutionHelper {

constexpr float ReferenceDpi = 160;

// Both are 0 when the display does not tell its density.
float ScreenDpi();
float DensityPixelRatio();

// An unknown density counts as twice the reference.
float ToDp(float px, float dpi);
float WidthDp();
float HeightDp();
float SmallestWidthDp();

ResolutionCategory DetermineScreenResolutionCategory();
ResolutionCategory DetermineScreenResolutionCategory(float smallestWidthDp, float densityPixelRatio);

} // namespace ResolutionHelper
