#pragma once

// A component hears the pointer by also deriving from one of the handlers below. It works alike for interface
// objects, which are hit through what they draw, and for objects in the world, which need a BoxCollider.

#include "engine/input/input.h"
#include "engine/scene/scene_object.h"

struct PointerEvent {
	// In pixels from the window's bottom left corner.
	Vector2 position;
	Vector2 delta;
	Vector2 pressPosition;
	Vector2 wheel;
	PointerButton button = PointerButton::Left;

	// Whether the left button is down now, and whether it has moved far enough since to count as a drag.
	bool held = false;
	bool dragging = false;

	// 2 for the second of two quick presses on one spot, and so on.
	int clickCount = 0;

	// The same, but it begins anew when something else has come to that spot.
	int clicksHere = 0;

	// The foremost object under the pointer.
	Ref<SceneObject> hit;
};

// Told when the pointer comes over its object or any descendant, and when it is over none of them any more.
class HoverHandler {
public:
	virtual void OnPointerEnter(const PointerEvent&) {}
	virtual void OnPointerExit(const PointerEvent&) {}

protected:
	~HoverHandler() = default;
};

// The other events go to the nearest object, from the one that was hit upwards, with a running handler.

class PressHandler {
public:
	// For every button. The release goes to whoever had the press, wherever the pointer is by then.
	virtual void OnPointerDown(const PointerEvent&) {}
	virtual void OnPointerUp(const PointerEvent&) {}

	// Pressed and released on this object, unless another object took over the press as a drag.
	virtual void OnClick(const PointerEvent&) {}
	virtual void OnRightClick(const PointerEvent&) {}

protected:
	~PressHandler() = default;
};

class DragHandler {
public:
	// Refusing leaves the drag to a handler further up.
	virtual bool WantsDrag(const PointerEvent&) const { return true; }

	virtual void OnDragBegin(const PointerEvent&) {}
	virtual void OnDrag(const PointerEvent&) {}
	virtual void OnDragEnd(const PointerEvent&) {}

	// True while it still moves from the last drag. The press then takes hold of it at once, and reaches nothing that lies there.
	virtual bool CatchesPress(const PointerEvent&) const { return false; }

protected:
	~DragHandler() = default;
};

class WheelHandler {
public:
	virtual void OnWheel(const PointerEvent&) = 0;

protected:
	~WheelHandler() = default;
};

namespace Pointer {

// The interface objects at a point of the window that take the pointer, foremost first.
std::vector<SceneObject*> InterfaceHits(Vector2 position);

// The foremost of those; without one, the nearest collider that a camera sees there.
SceneObject* ObjectAt(Vector2 position);

} // namespace Pointer
