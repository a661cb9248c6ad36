/*
 * Measures what objects draw by growing a box over the world corners of their graphics, and finds
 * root canvases and screen corners. Both bounds functions share one loop and differ in the
 * starting point, which stays in the box.
 */
#include "spare/tools/drawn_bounds.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"

namespace {

Bounds EncloseGraphics(const SceneObject& object, Vector3 start)
{
	Bounds bounds = {start};
	for (const Graphic* graphic : object.FindAllBelow<Graphic>()) {
		for (const Vector3& corner : graphic->Object().WorldCorners())
			bounds.Enclose(corner);
	}
	return bounds;
}

} // namespace

Bounds GetBounds(const SceneObject& object)
{
	// Starting from a drawn corner keeps the object's own position from widening the box.
	const Graphic* first = object.FindBelow<Graphic>();
	return EncloseGraphics(object, first ? first->Object().WorldCorners()[0] : object.WorldPosition());
}

Bounds CalculateLocalBounds(SceneObject& object)
{
	const Quaternion rotation = object.localRotation;
	// World corners follow the rotation, so it is cleared while measuring and the saved local
	// rotation is put back afterwards.
	object.SetWorldRotation({});
	Bounds bounds = EncloseGraphics(object, object.WorldPosition());
	bounds.center -= object.WorldPosition();
	object.localRotation = rotation;
	return bounds;
}

Canvas* GetRootCanvas(const SceneObject& object)
{
	Canvas* nearest = object.FindAbove<Canvas>();
	return nearest ? &nearest->RootCanvas() : nullptr;
}

std::array<Vector3, 4> LayoutRectExtensions::GetScreenCorners(const SceneObject& object, const Camera* cam)
{
	auto corners = object.WorldCorners();
	for (Vector3& corner : corners)
		corner = cam ? cam->WorldToScreenPoint(corner) : corner;
	return corners;
}
