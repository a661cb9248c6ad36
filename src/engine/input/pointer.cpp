/*
 * Finds what lies under a point of the window. Interface objects go before the world: only when
 * none of them takes the pointer does ObjectAt ask the cameras in turn for a collider.
 */
#include "engine/input/pointer.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/input/collider.h"
#include "engine/ui/canvas_group.h"

namespace {

SceneObject* ColliderSeenBy(const Camera& camera, Vector2 position)
{
	if (!camera.PixelRect().Contains(position))
		return nullptr;
	// The hits come nearest first. One on a layer that this camera does not show is passed over
	// and hides nothing behind it.
	for (const RayHit& hit : Colliders::CastRay(camera.ScreenPointToRay(position))) {
		SceneObject& object = hit.collider->Object();
		if (camera.Sees(object.layer))
			return &object;
	}
	return nullptr;
}

} // namespace

std::vector<SceneObject*> Pointer::InterfaceHits(Vector2 position)
{
	std::vector<SceneObject*> hits;
	for (const Graphic* graphic : Canvas::GraphicsAt(position)) {
		if (CanvasGroup::AllowsPointer(graphic->Object()))
			hits.push_back(&graphic->Object());
	}
	return hits;
}

SceneObject* Pointer::ObjectAt(Vector2 position)
{
	if (const auto hits = InterfaceHits(position); !hits.empty())
		return hits.front();

	// Reversed first, so that among cameras of equal sortOrder the last one goes first.
	std::vector<Camera*> foremostFirst(Camera::All().rbegin(), Camera::All().rend());
	std::ranges::stable_sort(foremostFirst, std::greater(), &Camera::sortOrder);
	for (const Camera* camera : foremostFirst) {
		if (SceneObject* object = ColliderSeenBy(*camera, position))
			return object;
	}
	return nullptr;
}
