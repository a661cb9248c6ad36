#pragma once

#include "engine/ui/widget.h"

// A number between two ends, from left to right. Not interactable, it serves as a progress bar.
class Slider : public Widget, public DragHandler {
public:
	float Value() const { return value; }

	// From 0 at the lower end to 1 at the upper.
	float Fraction() const { return InverseLerp(minValue, maxValue, value); }

	// Both keep the value between the ends.
	void SetValue(float wanted);
	void SetValueWithoutNotify(float wanted);

	void OnPointerDown(const PointerEvent& event) override;
	bool WantsDrag(const PointerEvent&) const override { return IsInteractable(); }
	void OnDrag(const PointerEvent& event) override { FollowPointer(event); }

	float minValue = 0;
	float maxValue = 1;
	bool wholeNumbers = false;

	Event<float> onValueChanged;

	FIELDS_WITH_BASE(Widget, value, minValue, maxValue, wholeNumbers, track, Optional(fill), Optional(handle))

protected:
	void OnLateUpdate() override;

private:
	void FollowPointer(const PointerEvent& event);

	float value = 0;

	// The other two are children of the track, and move by their anchors.
	Ref<SceneObject> track;
	Ref<SceneObject> fill;
	Ref<SceneObject> handle;
};
