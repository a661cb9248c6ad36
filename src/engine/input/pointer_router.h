#pragma once

#include "engine/core/clock.h"
#include "engine/input/pointer.h"

// Turns what the pointer does into events for the objects under it.
class PointerRouter {
public:
	void Move(Vector2 position);
	void Leave();
	void Press(PointerButton button);
	void Release(PointerButton button);
	void TurnWheel(Vector2 notches);

	// Of all buttons. Drags end, and no press becomes a click.
	void LetGo();

	// Objects also come and go under a pointer that rests.
	void RefreshHover();

	bool IsInWindow() const { return inWindow; }

private:
	using Receivers = std::vector<Ref<Component>>;

	bool CatchWhatGlides();
	void BeginDrag();
	void CountClick();
	PointerEvent EventFor(PointerButton button) const;

	struct Hold {
		Receivers receivers;

		// Where the pointer was, in the window and on the object that took the press.
		Vector2 position;
		Vector3 spot;
	};
	bool HasSlidAway(const Hold& hold) const;

	PointerEvent state;
	bool inWindow = false;
	TimeSpan lastPressTime = {};
	Ref<SceneObject> pressHit;
	Receivers lastPressed;
	Receivers hovered;
	Receivers dragged;

	// For each button.
	std::array<Hold, 3> pressed;
};
