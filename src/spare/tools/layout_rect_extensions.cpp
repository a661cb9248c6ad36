/*
 * Positions interface rectangles by writing their anchors, pivot and offsets from the anchors. The
 * single-side setters read both offsets back and replace one component, so the other three sides
 * stay put. The presets are indices into one table, so its order and that of the enums must change
 * together.
 */
#include "spare/tools/layout_rect_extensions.h"

namespace LayoutRectExtensions {
namespace {

// In the order of AnchorPresets. The nine points are also the pivots.
// clang-format off
constexpr Anchors kPresets[] = {
	{{0, 1}}, {{0.5f, 1}}, {{1, 1}},
	{{0, 0.5f}}, {{0.5f, 0.5f}}, {{1, 0.5f}},
	{{0, 0}}, {{0.5f, 0}}, {{1, 0}},
	{{0, 0}, {0, 1}}, {{1, 0}, {1, 1}}, {{0.5f, 0}, {0.5f, 1}},
	{{0, 1}, {1, 1}}, {{0, 0.5f}, {1, 0.5f}}, {{0, 0}, {1, 0}},
	{{0, 0}, {1, 1}},
};
// clang-format on

} // namespace

Vector3 NormalisedToWorldPoint(const SceneObject& object, Vector2 normalisedPoint)
{
	return object.ToWorld(WithZ(object.LocalRect().PointAt(normalisedPoint)));
}

Bounds GetWorldBounds(const SceneObject& object)
{
	const auto corners = object.WorldCorners();
	return {(corners[0] + corners[2]) / 2, corners[2] - corners[0]};
}

void SetLeft(SceneObject& object, float left)
{
	object.SetOffsets({left, object.OffsetMin().y}, object.OffsetMax());
}

void SetRight(SceneObject& object, float right)
{
	// The upper offset grows outwards, so an inset of 10 is stored as -10. SetTop does the same.
	object.SetOffsets(object.OffsetMin(), {-right, object.OffsetMax().y});
}

void SetTop(SceneObject& object, float top)
{
	object.SetOffsets(object.OffsetMin(), {object.OffsetMax().x, -top});
}

void SetBottom(SceneObject& object, float bottom)
{
	object.SetOffsets({object.OffsetMin().x, bottom}, object.OffsetMax());
}

void SetOffset(SceneObject& object, float left, float right, float top, float bottom)
{
	object.SetOffsets({left, bottom}, {right, top});
}

void StretchToFill(SceneObject& object)
{
	// Anchors go first, because the offsets are measured from them; zero offsets then put the
	// sides on the parent's.
	SetAnchor(object, AnchorPresets::StretchAll);
	object.SetOffsets({}, {});
}

void SetAnchor(SceneObject& object, AnchorPresets align, int offsetX, int offsetY)
{
	// Set before the preset is checked, so an undefined preset still moves the object. z is kept.
	object.localPosition.x = static_cast<float>(offsetX);
	object.localPosition.y = static_cast<float>(offsetY);
	if (!IsDefined(align))
		return;
	object.rect.anchorMin = kPresets[static_cast<int>(align)].min;
	object.rect.anchorMax = kPresets[static_cast<int>(align)].max;
}

void SetPivot(SceneObject& object, PivotPresets preset)
{
	// PivotPresets lists its nine points in the same order as AnchorPresets, so the same index
	// fits.
	if (IsDefined(preset))
		object.rect.pivot = kPresets[static_cast<int>(preset)].min;
}

} // namespace LayoutRectExtensions
