#pragma once

#include "engine/math/color.h"
#include "engine/scene/scene_object.h"

class Painter;

// A component that draws in its object's rectangle. Below a Canvas it is part of the interface; anywhere else it
// lies in the world, in its object's x-y plane, and the cameras see it.
class Graphic : public Component {
public:
	// The painter is set up for the object's own space.
	virtual void Draw(Painter& painter, const Rect& rect) = 0;

	// Whether a point inside the rectangle counts as a hit.
	virtual bool Covers(const Rect& /*rect*/, Vector2 /*point*/) const { return true; }

	Color color;

	// For the interface only: objects in the world take the pointer through colliders.
	bool blocksPointer = false;

	FIELDS(color, blocksPointer)
};

// Hides whatever its object's descendants draw outside its rectangle, also from the pointer.
class ClipRect : public Component {
public:
	Insets padding;

	FIELDS(padding)
};

// Says when a thing in the world is drawn: lower queues first, and within a queue the farthest first. Such a thing is
// the topmost object with a Graphic or a DrawGroup, and all below it is drawn with it, in the order of the tree, down
// to the next DrawGroup.
class DrawGroup : public Component {
public:
	static constexpr int kUsualQueue = 3000;

	int queue = kUsualQueue;

	// Draws nothing while the camera sees the back, as a card's face should.
	bool oneSided = false;

	FIELDS(queue, oneSided)
};
