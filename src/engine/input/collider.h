#pragma once

#include "engine/scene/scene_object.h"

// A box that turns and scales with its object, for rays and the pointer to hit.
class BoxCollider : public Component {
public:
	// In the object's own space.
	Bounds Box() const;

	Vector3 center;

	// Without a size, the box is the object's rectangle.
	Vector3 size;

	FIELDS(center, size)

protected:
	void OnEnable() override;
	void OnDisable() override;
};

struct RayHit {
	Ref<BoxCollider> collider;
	Vector3 point;
	float distance = 0;
};

namespace Colliders {

// Every running collider on those layers that the ray meets, the nearest first.
std::vector<RayHit> CastRay(
	const Ray& ray, float maxDistance = std::numeric_limits<float>::infinity(), uint32_t layerMask = Layers::kAll);

} // namespace Colliders
