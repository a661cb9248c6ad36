#pragma once

// Keeps what stands before the camera on the screen, whatever its shape.

#include "engine/scene/scene_object.h"

// The edges of the screen's safe area, as viewport fractions.
namespace QM3DSafeArea {

float LeftRatio();
float RightRatio();
float BottomRatio();
float TopRatio();

} // namespace QM3DSafeArea

// Pins its object to a point of the main camera's viewport, kept inside the safe area, after every frame.
class QMTransform : public Component {
public:
	void ForceUpdate();

	// Offsets along the camera's right and up, and the distance in front of it.
	Vector3 cameraPosition;

	// From (0, 0) at the bottom left to (1, 1).
	Vector2 cameraAnchor;

	FIELDS(cameraPosition, cameraAnchor)

protected:
	void OnLateUpdate() override { ForceUpdate(); }
};
