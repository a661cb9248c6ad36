#include "ingame_ui/animation/screen_fit.h"

#include "engine/graphics/camera.h"
#include "ingame_ui/animation/follow_parent.h"
#include "support/display/fixture.h"
#include "support/near.h"

namespace {

using ScreenFit = DisplayTest;

TEST(ScreenRatios, AreSortedWithALittleTolerance)
{
	using enum ScreenRatioType;
	const std::pair<ScreenRatio, ScreenRatioType> cases[] = {{{1920, 1080}, Ratio16_9}, {{1280, 800}, Ratio16_9},
		{{2160, 1080}, SuperWide}, {{155, 100}, Ratio16_9}, {{154, 100}, Ratio4_3}, {{640, 0}, Ratio16_9}, {{0, 480}, Invalid}};
	for (const auto& [screen, type] : cases)
		EXPECT_EQ(screen.ToRatioType(), type) << screen.ratio;
}

TEST_F(ScreenFit, TheCameraAndWhatIsPinnedToItFollowTheWindow)
{
	LoadObjects(R"({"name": "camera", "rotation": [52, 0, 0], "Camera": {}, "RatioFovSetter": {"ratio4_3": 40, "ratio16_9": 30}},
		{"name": "belt", "QMTransform": {"cameraAnchor": [0, 0], "cameraPosition": [0, 0, 7]}})");
	const Camera& camera = Find<Camera>("camera");
	EXPECT_EQ(camera.fieldOfView, 30);
	Resize(1024, 768);
	Step();
	EXPECT_EQ(camera.fieldOfView, 40);

	Screen::SetSize({2400, 1080}, {.left = 80, .bottom = 54});
	Find<QMTransform>("belt").ForceUpdate();
	EXPECT_TRUE(Near(camera.WorldToViewportPoint(Find("belt").WorldPosition()), {0.0333f, 0.05f, 7}, 0.001f));
}

TEST_F(ScreenFit, AFollowerStaysWhereItsParentWasLast)
{
	LoadObjects(R"({"name": "unit", "position": [1, 2, 3], "scale": 2}, {"name": "effect", "FollowParent": {}})");
	Find<FollowParent>("effect").SetParent(&Find("unit"));
	Step();
	Find("unit").Destroy();
	Step();
	EXPECT_TRUE(Near(Find("effect").WorldPosition(), {1, 2, 3}));
	EXPECT_TRUE(Near(Find("effect").localScale, {2, 2, 2}));
}

} // namespace
