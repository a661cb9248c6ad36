/*
 * Checks that a tooltip follows the object it was opened on, stays on screen near an edge, and is
 * hidden once that object is destroyed.
 */
#include "menus/widgets/tooltip.h"
#include "support/display/fixture.h"
#include "support/near.h"

namespace {

using TooltipTest = DisplayTest;

TEST_F(TooltipTest, FollowsItsAnchorWithinTheScreenAndGoesWithIt)
{
	LoadInterface(R"({"name": "icon", "size": 40}, {"template": "widgets/tooltip"})");
	Tooltip& tooltip = Find<Tooltip>("tooltip");
	SceneObject& icon = Find("icon");

	tooltip.OnHovered(true, &icon, "Lantern", "It lights the way home.", SpriteReference("pictures/icon.svg"), Vector3{0, 30, 0});
	icon.localPosition = {100, 0, 0};
	Step(2);
	EXPECT_TRUE(Near(tooltip.hoverObject->WorldPosition(), {740, 390, 0}));

	// World positions here add 640 and 360, so the icon stands at 1270, 710, above the tooltip's
	// top at 680.
	icon.localPosition = {630, 350, 0};
	Step(2);
	const Vector3 topRight = tooltip.hoverObject->WorldCorners()[2];
	EXPECT_TRUE(Near(topRight, {1272, 680, 0})) << "below the icon, since there is no room above";

	icon.Destroy();
	Step();
	EXPECT_FALSE(tooltip.hoverObject->IsActive());
}

} // namespace
