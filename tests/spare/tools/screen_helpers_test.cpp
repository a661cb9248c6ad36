/*
 * Checks the measuring of drawn objects, the search for a root canvas and the grading of screens,
 * with scenes written as JSON and numbers that can be worked out by hand.
 */
#include "engine/graphics/canvas.h"
#include "engine/graphics/screen.h"
#include "engine/scene/scene.h"
#include "engine/system/device.h"
#include "spare/tools/drawn_bounds.h"
#include "spare/tools/resolution_helper.h"
#include "support/near.h"

namespace {

TEST(DrawnBounds, EncloseWhatActiveObjectsDraw)
{
	const Scene& scene = Scenes::LoadText("Main", R"({"objects": [{"name": "Cart", "position": [100, 0], "rotation": [0, 0, 90],
		"children": [
			{"name": "Load", "position": [10, 0], "size": [4, 2], "Image": {}},
			{"name": "Spare", "position": [50, 50], "size": [4, 2], "active": false, "Image": {}},
			{"name": "Hook", "position": [-3, 0]}]}]})");
	SceneObject& cart = *scene.FindObject("Cart");

	// Load covers x 8 to 12, but the local bounds start at 0 because they take in the cart's own
	// origin. Hook draws nothing, or the minimum would be -3.
	EXPECT_TRUE(Near(CalculateLocalBounds(cart).Min(), {0, -1, 0}));
	EXPECT_TRUE(Near(CalculateLocalBounds(cart).Max(), {12, 1, 0}));
	// The quarter turn swaps the sides: Load's 4 by 2 becomes 2 by 4, centred 10 above the cart.
	// The origin is not included here.
	EXPECT_TRUE(Near(GetBounds(cart).center, {100, 10, 0}));
	EXPECT_TRUE(Near(GetBounds(cart).size, {2, 4, 0}));
	EXPECT_TRUE(Near(GetBounds(*scene.FindObject("Hook")).Max(), {100, -3, 0}));
}

TEST(DrawnBounds, FindTheOutermostCanvas)
{
	const Scene& scene = Scenes::LoadText("Main", R"({"objects": [{"name": "Loose"},
		{"name": "Outer", "Canvas": {}, "children": [{"name": "Inner", "Canvas": {}, "children": [{"name": "Leaf"}]}]}]})");
	EXPECT_EQ(GetRootCanvas(*scene.FindObject("Leaf"))->Object().name, "Outer");
	EXPECT_EQ(GetRootCanvas(*scene.FindObject("Loose")), nullptr);
}

TEST(ResolutionHelper, JudgesBySizeAndDensity)
{
	using enum ResolutionCategory;
	// The width is the shorter side * 160 / dpi, so 1080 * 160 / 480 = 360. A density of 0 gives
	// 500, as 320 would.
	const std::tuple<PixelSize, float, float, ResolutionCategory> cases[] = {{{1080, 1920}, 480, 360, Ultra},
		{{720, 1280}, 320, 360, High}, {{1600, 2560}, 320, 800, Ultra}, {{1024, 768}, 160, 768, High},
		{{1000, 2000}, 0, 500, Low}};
	for (const auto& [size, dpi, smallestWidth, category] : cases) {
		Screen::SetSize(size);
		Device::Graphics().dpi = dpi;
		EXPECT_EQ(ResolutionHelper::SmallestWidthDp(), smallestWidth);
		EXPECT_EQ(ResolutionHelper::DetermineScreenResolutionCategory(), category) << size.width;
	}
}

} // namespace
