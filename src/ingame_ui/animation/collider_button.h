#pragma once

#include "engine/input/pointer.h"

// A button in the world. It hears the pointer through a BoxCollider on its object or below it.
class ColliderButton : public Component, public HoverHandler, public PressHandler {
public:
	bool IsPointerOver() const { return isOver; }

	void OnPointerEnter(const PointerEvent& event) override;
	void OnPointerExit(const PointerEvent& event) override;
	void OnPointerDown(const PointerEvent& event) override;
	void OnPointerUp(const PointerEvent& event) override;

	// Pressed, or entered while the button is held.
	Event<> OnMouseDown;
	Event<> OnClicked;
	Event<bool> OnHovered;

	bool interactable = true;

	FIELDS(interactable)

protected:
	void OnDisable() override;

private:
	bool isOver = false;
};
