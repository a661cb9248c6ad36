/*
 * Keeps a number between two ends, takes it from the pointer's place along the track, and shows it
 * through the anchors of fill and handle.
 */
#include "engine/ui/slider.h"

REGISTER_KINDS(Slider);

void Slider::SetValue(float wanted)
{
	const float before = value;
	SetValueWithoutNotify(wanted);
	// Compared after rounding and clamping, so a drag beyond an end does not notify again.
	if (value != before)
		onValueChanged(value);
}

void Slider::SetValueWithoutNotify(float wanted)
{
	value = std::max(minValue, std::min(wholeNumbers ? std::round(wanted) : wanted, maxValue));
}

void Slider::OnPointerDown(const PointerEvent& event)
{
	Widget::OnPointerDown(event);
	if (event.button == PointerButton::Left)
		FollowPointer(event);
}

void Slider::FollowPointer(const PointerEvent& event)
{
	if (!IsInteractable())
		return;
	const Rect span = track->LocalRect();
	SetValue(Lerp(minValue, maxValue, InverseLerp(span.x, span.Max().x, track->ToLocal(WithZ(event.position)).x)));
}

void Slider::OnLateUpdate()
{
	if (fill)
		fill->rect.anchorMax.x = Fraction();
	if (handle)
		handle->rect.anchorMin.x = handle->rect.anchorMax.x = Fraction();
}
