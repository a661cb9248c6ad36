#pragma once

// Where objects are seen, in the world and on the screen.

#include "engine/scene/scene_object.h"

class Camera;
class Canvas;

// The box in the world around what the object and its active descendants draw; its position when they draw nothing.
Bounds GetBounds(const SceneObject& object);

// The same as if the object were not rotated, measured from its position, which the box always holds.
Bounds CalculateLocalBounds(SceneObject& object);

// The outermost canvas around the object, or null.
Canvas* GetRootCanvas(const SceneObject& object);

namespace LayoutRectExtensions {

// Bottom left, top left, top right, bottom right. Without a camera they stay in the world.
std::array<Vector3, 4> GetScreenCorners(const SceneObject& object, const Camera* cam);

} // namespace LayoutRectExtensions
