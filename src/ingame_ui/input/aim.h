#pragma once

#include "data/ids.h"
#include "engine/input/collider.h"

#include <span>

class PlayFieldUI;
class Target;

// What the pointer points at in the world, in this frame.
class Aim {
public:
	explicit Aim(bool shiftUpOnDevice);

	// The nearest unit under the pointer, or else a hero; null when there is neither.
	Target* AnyTarget() const;
	Target* TargetAmong(std::span<const ObjectId> allowed) const;

	bool IsOver(const BoxCollider* collider) const;

	// The point that is so much nearer than where the ray meets the ground; none above the horizon.
	std::optional<Vector3> ShortOfGround(float distance) const;

	// Where a line to the pointer ends.
	std::optional<Vector3> LineEnd() const;

	// To the target, or without one to the pointer.
	void DrawLine(PlayFieldUI& field, Vector3 start, const Target* target) const;

	// Turns a view that faces that way towards the end of that line.
	void Turn(Target& view, Vector3 facing, const Target* target) const;

	const Ray ray;
	const std::vector<RayHit> hits;

private:
	Target* FirstTarget(const std::function<bool(const Target&)>& accepts) const;
};

// In degrees from -90 to 90, on the ground; positive to the right of the way that it faces.
float AimAngle(Vector3 position, Vector3 facing, Vector3 aimPoint);

// How far the pointer has come, in the pixels of a 1280 x 720 window.
namespace PointerTravel {

// From a position of the pointer to its present one.
Vector2 Since(Vector2 start);
float HeightAboveBottom();

} // namespace PointerTravel
