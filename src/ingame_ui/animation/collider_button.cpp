/*
 * Turns pointer events into hover, press and click events while the button is interactable. The
 * handlers share isOver: entering sets it, leaving or disabling clears it, and a release is a
 * click only while it is set.
 */
#include "ingame_ui/animation/collider_button.h"

#include "engine/scene/scene_loop.h"

#include <utility>

REGISTER_KINDS(ColliderButton);

void ColliderButton::OnPointerEnter(const PointerEvent& event)
{
	if (!SceneLoop::HasFocus() || !interactable)
		return;

	isOver = true;
	if (event.held)
		OnMouseDown();
	OnHovered(true);
}

void ColliderButton::OnPointerExit(const PointerEvent&)
{
	if (!interactable)
		return;

	isOver = false;
	OnHovered(false);
}

void ColliderButton::OnPointerDown(const PointerEvent& event)
{
	if (SceneLoop::HasFocus() && interactable && !event.dragging && event.button != PointerButton::Right)
		OnMouseDown();
}

void ColliderButton::OnPointerUp(const PointerEvent& event)
{
	if (interactable && isOver && !event.dragging && event.button != PointerButton::Right)
		OnClicked();
}

// A hidden button hears no exit, and whatever its hover has shown would stay.
void ColliderButton::OnDisable()
{
	// The flag is cleared before listeners hear of it, and without a hover nothing is raised.
	if (std::exchange(isOver, false))
		OnHovered(false);
}
