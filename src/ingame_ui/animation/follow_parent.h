#pragma once

// Small components that keep an object's pose.

#include "engine/core/enum.h"
#include "engine/scene/scene_object.h"

// Takes another object's pose in the world after every frame. It stays where it was when that one is destroyed.
class FollowParent : public Component {
public:
	void SetParent(SceneObject* followed) { parent = followed; }

protected:
	void OnLateUpdate() override;

private:
	Ref<SceneObject> parent;
};

// Marks what is mirrored on the far side of the board. Numbers and texts stay outside it.
class Flipper : public Component {
public:
	NESTED_ENUM(FlipAxis, uint8_t, X, Y, Z);

	// Flips every one on the object and below it, active or not.
	static void FlipAll(const SceneObject& root);

	// Negates the scale on its axes, and takes on its rotation.
	void Flip();

	std::vector<FlipAxis> axis = {FlipAxis::X};
	Vector3 rotation;

	FIELDS(axis, rotation)
};

// Turns as the main camera is turned, after every frame.
class QMFaceCamera : public Component {
protected:
	void OnLateUpdate() override;
};
