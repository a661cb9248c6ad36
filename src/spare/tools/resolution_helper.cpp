/*
 * Converts the screen's size to density-independent pixels and sorts the screen into a category by
 * its shorter side and density.
 */
#include "spare/tools/resolution_helper.h"

#include "engine/graphics/screen.h"
#include "engine/system/device.h"

namespace ResolutionHelper {

float ScreenDpi()
{
	return Device::Graphics().dpi;
}

float DensityPixelRatio()
{
	return ScreenDpi() / ReferenceDpi;
}

float ToDp(float px, float dpi)
{
	// At 480 dpi, 1080 px become 1080 / 3 = 360.
	return px / (dpi > 0 ? dpi / ReferenceDpi : 2);
}

float WidthDp()
{
	return ToDp(Screen::Size().x, ScreenDpi());
}

float HeightDp()
{
	return ToDp(Screen::Size().y, ScreenDpi());
}

float SmallestWidthDp()
{
	return std::min(WidthDp(), HeightDp());
}

ResolutionCategory DetermineScreenResolutionCategory()
{
	return DetermineScreenResolutionCategory(SmallestWidthDp(), DensityPixelRatio());
}

ResolutionCategory DetermineScreenResolutionCategory(float smallestWidthDp, float densityPixelRatio)
{
	const bool isLarge = smallestWidthDp >= 600;
	// A large screen needs less density: 600 at a ratio of 1.5 is Ultra, but 599 only High. With a
	// ratio of 0 the width alone decides between High and Low.
	if (densityPixelRatio >= (isLarge ? 1.5f : 2.5f))
		return ResolutionCategory::Ultra;
	return isLarge || densityPixelRatio >= 1.5f ? ResolutionCategory::High : ResolutionCategory::Low;
}

} // namespace ResolutionHelper
