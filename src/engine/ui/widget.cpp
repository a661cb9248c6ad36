/*
 * Records what the pointer does to a widget, and copies it to the object's Animator at the start
 * and on every update. As the look is polled, a change of interactable shows without any event.
 */
#include "engine/ui/widget.h"

#include "engine/animation/animator.h"
#include "engine/ui/canvas_group.h"

REGISTER_KINDS(Button);

bool Widget::IsInteractable() const
{
	return interactable && CanvasGroup::AllowsInteraction(Object());
}

void Widget::OnPointerEnter(const PointerEvent&)
{
	hovered = true;
	onHoverChanged(true);
}

void Widget::OnPointerExit(const PointerEvent&)
{
	hovered = false;
	onHoverChanged(false);
}

void Widget::OnPointerDown(const PointerEvent& event)
{
	if (event.button == PointerButton::Left)
		pressed = true;
}

void Widget::OnPointerUp(const PointerEvent& event)
{
	if (event.button == PointerButton::Left)
		pressed = false;
}

void Widget::ShowState() const
{
	if (auto* animator = Object().GetComponent<Animator>())
		SetLook(*animator);
}

void Widget::SetLook(Animator& animator) const
{
	const bool usable = IsInteractable();
	animator.SetBool("Hovered", usable && hovered);
	// Pressed lasts until the left button's release is heard, so a press that leaves the widget
	// stops showing and shows again on return.
	animator.SetBool("Pressed", usable && hovered && pressed);

	// By its own switch. A group's goes off with its screen, and all buttons would pale before that leaves.
	animator.SetBool("Disabled", !interactable);
}

void Button::Click()
{
	if (IsRunning() && IsInteractable())
		onClick();
}
