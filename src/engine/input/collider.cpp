/*
 * Keeps a list of the enabled colliders and casts rays against it. A collider joins the list in
 * OnEnable and leaves it in OnDisable; CastRay measures each box in its object's own space and
 * sorts the hits by distance.
 */
#include "engine/input/collider.h"

REGISTER_KINDS(BoxCollider);

namespace {

// Empties itself, because every collider is disabled before it ends.
std::vector<BoxCollider*> runningColliders;

// An affine mapping keeps distances that are measured in lengths of the ray's direction.
std::optional<float> DistanceAlong(const Ray& ray, const BoxCollider& collider)
{
	// An object scaled to nothing has no inverse, so no ray hits it.
	const auto toLocal = collider.Object().LocalToWorld().Inverse();
	if (!toLocal)
		return std::nullopt;
	return Ray{toLocal->Point(ray.origin), toLocal->Direction(ray.direction)}.DistanceTo(collider.Box());
}

} // namespace

Bounds BoxCollider::Box() const
{
	if (size != Vector3{})
		return {center, size};
	const Rect rect = Object().LocalRect();
	return {center + WithZ(rect.Center()), WithZ(rect.Size())};
}

void BoxCollider::OnEnable()
{
	runningColliders.push_back(this);
}

void BoxCollider::OnDisable()
{
	std::erase(runningColliders, this);
}

std::vector<RayHit> Colliders::CastRay(const Ray& ray, float maxDistance, uint32_t layerMask)
{
	// With a direction of length 1, distances compare directly with maxDistance in world units.
	const Ray unitRay = {ray.origin, ray.direction.Normalized()};
	std::vector<RayHit> hits;
	for (BoxCollider* collider : runningColliders) {
		if (!(layerMask & Layers::MaskOf(collider->Object().layer)))
			continue;
		if (const auto distance = DistanceAlong(unitRay, *collider); distance && *distance <= maxDistance)
			hits.push_back({collider, unitRay.PointAt(*distance), *distance});
	}
	// Hits at equal distance stay in the order of the list.
	std::ranges::stable_sort(hits, {}, &RayHit::distance);
	return hits;
}
