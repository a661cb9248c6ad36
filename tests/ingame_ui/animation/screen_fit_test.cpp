/*
 * Checks two components that place an object by something else: the camera's view within the safe
 * area, or a parent that may vanish.
 */
#include "ingame_ui/animation/screen_fit.h"

#include "engine/graphics/camera.h"
#include "ingame_ui/animation/follow_parent.h"
#include "support/display/fixture.h"
#include "support/near.h"

namespace {

using ScreenFit = DisplayTest;

TEST_F(ScreenFit, APinnedObjectStaysInTheSafeArea)
{
	LoadObjects(R"({"name": "camera", "rotation": [52, 0, 0], "Camera": {}},
		{"name": "belt", "QMTransform": {"cameraAnchor": [0, 0], "cameraPosition": [0, 0, 7]}})");
	Screen::SetSize({2400, 1080}, {.left = 80, .bottom = 54});
	// Applies the new screen size at once, without waiting for a frame. The corner of the safe
	// area is at 80 / 2400 = 0.0333 and 54 / 1080 = 0.05 of the view, and 7 is the distance from
	// the camera.
	Find<QMTransform>("belt").ForceUpdate();
	EXPECT_TRUE(Near(Find<Camera>("camera").WorldToViewportPoint(Find("belt").WorldPosition()), {0.0333f, 0.05f, 7}, 0.001f));
}

TEST_F(ScreenFit, AFollowerStaysWhereItsParentWasLast)
{
	LoadObjects(R"({"name": "unit", "position": [1, 2, 3], "scale": 2}, {"name": "effect", "FollowParent": {}})");
	Find<FollowParent>("effect").SetParent(&Find("unit"));
	// The follower needs one frame with its parent alive to take over position and scale. After
	// the parent is destroyed, another frame must not move it.
	Step();
	Find("unit").Destroy();
	Step();
	EXPECT_TRUE(Near(Find("effect").WorldPosition(), {1, 2, 3}));
	EXPECT_TRUE(Near(Find("effect").localScale, {2, 2, 2}));
}

} // namespace
