#pragma once

#include "engine/input/pointer.h"

class Animator;

// Something that the player operates. How it looks is data: it sets the bools "Hovered", "Pressed" and "Disabled",
// and those of its own kind, on the Animator of its object.
class Widget : public Component, public HoverHandler, public PressHandler {
public:
	// Its own switch, and that of every CanvasGroup around it.
	bool IsInteractable() const;

	void OnPointerEnter(const PointerEvent& event) override;
	void OnPointerExit(const PointerEvent& event) override;
	void OnPointerDown(const PointerEvent& event) override;
	void OnPointerUp(const PointerEvent& event) override;

	bool interactable = true;

	// Raised whether it is interactable or not, as a hint about a locked thing needs it.
	Event<bool> onHoverChanged;

	FIELDS(interactable)

protected:
	void OnStart() override { ShowState(); }
	void OnUpdate() override { ShowState(); }
	virtual void SetLook(Animator& animator) const;

private:
	void ShowState() const;

	bool hovered = false;
	bool pressed = false;
};

// A widget to click.
class Button : public Widget {
public:
	// Does what a click does: nothing, unless the button is running and interactable.
	void Click();

	void OnClick(const PointerEvent&) override { Click(); }

	Event<> onClick;
};
