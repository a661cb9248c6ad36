#pragma once

#include "engine/scene/scene_object.h"

// Places an interface object's rectangle in its parent's.
namespace LayoutRectExtensions {

NAMED_ENUM(AnchorPresets, int32_t, TopLeft, TopCenter, TopRight, MiddleLeft, MiddleCenter, MiddleRight, BottomLeft, BottonCenter,
	BottomRight, VertStretchLeft, VertStretchRight, VertStretchCenter, HorStretchTop, HorStretchMiddle, HorStretchBottom,
	StretchAll);
NAMED_ENUM(PivotPresets, int32_t, TopLeft, TopCenter, TopRight, MiddleLeft, MiddleCenter, MiddleRight, BottomLeft, BottomCenter,
	BottomRight);

// (0, 0) is the bottom left corner, (1, 1) the top right.
Vector3 NormalisedToWorldPoint(const SceneObject& object, Vector2 normalisedPoint);

// Spanned by those two corners.
Bounds GetWorldBounds(const SceneObject& object);

// Each moves one side to that distance inwards from its anchor.
void SetLeft(SceneObject& object, float left);
void SetRight(SceneObject& object, float right);
void SetTop(SceneObject& object, float top);
void SetBottom(SceneObject& object, float bottom);

// Unlike those, this measures right and top outwards.
void SetOffset(SceneObject& object, float left, float right, float top, float bottom);

void StretchToFill(SceneObject& object);

// A value that is no member leaves the anchors, or the pivot, as they are.
void SetAnchor(SceneObject& object, AnchorPresets align, int offsetX = 0, int offsetY = 0);
void SetPivot(SceneObject& object, PivotPresets preset);

} // namespace LayoutRectExtensions
