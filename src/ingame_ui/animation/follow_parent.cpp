/*
 * Sets poses. Two components copy a world pose in OnLateUpdate, from a followed object or from the
 * main camera, while Flipper changes its own local pose when it is told to.
 */
#include "ingame_ui/animation/follow_parent.h"

#include "engine/graphics/camera.h"

REGISTER_KINDS(FollowParent, Flipper, QMFaceCamera);

void FollowParent::OnLateUpdate()
{
	if (!parent)
		return;
	Object().SetWorldPosition(parent->WorldPosition());
	Object().SetWorldRotation(parent->WorldRotation());
	Object().localScale = parent->WorldScale();
}

void Flipper::FlipAll(const SceneObject& root)
{
	for (Flipper* flipper : root.FindAllBelow<Flipper>(Search::IncludeInactive))
		flipper->Flip();
}

void Flipper::Flip()
{
	for (const FlipAxis flipped : {FlipAxis::X, FlipAxis::Y, FlipAxis::Z}) {
		// An axis that is listed twice is still negated once. A second flip restores the scale,
		// but not the rotation, which is set and not toggled.
		if (std::ranges::count(axis, flipped) > 0)
			Object().localScale[int(flipped)] *= -1;
	}
	Object().localRotation = Quaternion::FromEuler(rotation);
}

void QMFaceCamera::OnLateUpdate()
{
	if (const Camera* camera = Camera::Main())
		Object().SetWorldRotation(camera->Object().WorldRotation());
}
