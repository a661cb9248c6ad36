/*
 * Places a child rectangle within a parent of 200 by 100 centred on the origin, and checks the
 * resulting world positions.
 */
#include "spare/tools/layout_rect_extensions.h"
#include "support/near.h"

namespace {

TEST(LayoutRectExtensions, PlaceTheRectangleInItsParent)
{
	using namespace LayoutRectExtensions;
	SceneObject& parent = SceneObject::Create("parent");
	parent.SetSize({200, 100});
	SceneObject& child = SceneObject::Create("child", &parent);

	StretchToFill(child);
	SetLeft(child, 1);
	SetRight(child, 2);
	SetTop(child, 3);
	SetBottom(child, 4);
	// Insets are measured inwards from the parent's edges: -100 + 1 and -50 + 4 here, 100 - 2 and
	// 50 - 3 below.
	EXPECT_TRUE(Near(GetWorldBounds(child).Min(), {-99, -46, 0}));
	EXPECT_TRUE(Near(GetWorldBounds(child).Max(), {98, 47, 0}));
	// The offsets push the right edge out to 110 and the top to 70, so the middle of the height is
	// (-50 + 70) / 2 = 10.
	SetOffset(child, 0, 10, 20, 0);
	EXPECT_TRUE(Near(NormalisedToWorldPoint(child, {1, 0.5f}), {110, 10, 0}));

	SetAnchor(child, AnchorPresets::HorStretchTop, 5, -10);
	SetPivot(child, PivotPresets::TopLeft);
	// An unknown preset leaves the pivot at the top left. That corner lies 5 right of and 10 below
	// the parent's corner (-100, 50).
	SetPivot(child, static_cast<PivotPresets>(9));
	EXPECT_TRUE(Near(NormalisedToWorldPoint(child, {0, 1}), {-95, 40, 0}));
	EXPECT_TRUE(Near(child.Size(), {210, 20}));
}

} // namespace
