/*
 * Checks how a screen's width and height are sorted into ratio types, and that a camera's field of
 * view follows the window from one type to another.
 */
#include "engine/graphics/camera.h"
#include "spare/components/camera_fit.h"
#include "support/display/fixture.h"

namespace {

using CameraFit = DisplayTest;

TEST(ScreenRatios, AreSortedWithALittleTolerance)
{
	using enum ScreenRatioType;
	// The border lies between 1.54 and 1.55, so 1280x800 at 1.6 still counts as Ratio16_9. A
	// height of 0 is accepted as Ratio16_9, while a width of 0 is Invalid.
	const std::pair<ScreenRatio, ScreenRatioType> cases[] = {{{1920, 1080}, Ratio16_9}, {{1280, 800}, Ratio16_9},
		{{2160, 1080}, SuperWide}, {{155, 100}, Ratio16_9}, {{154, 100}, Ratio4_3}, {{640, 0}, Ratio16_9}, {{0, 480}, Invalid}};
	for (const auto& [screen, type] : cases)
		EXPECT_EQ(screen.ToRatioType(), type) << screen.ratio;
}

TEST_F(CameraFit, TheFieldOfViewFollowsTheWindow)
{
	LoadObjects(R"({"name": "camera", "Camera": {}, "RatioFovSetter": {"ratio4_3": 40, "ratio16_9": 30}})");
	const Camera& camera = Find<Camera>("camera");
	EXPECT_EQ(camera.fieldOfView, 30);
	Resize(1024, 768);
	Step();
	EXPECT_EQ(camera.fieldOfView, 40);
}

} // namespace
