/*
 * Switches a toggle by a click or from code, and when one comes on, switches off the others of its
 * group. Both ways end in Switch, which calls itself on the others; the group keeps no list and
 * searches its objects anew.
 */
#include "engine/ui/toggle.h"

#include "engine/animation/animator.h"

REGISTER_KINDS(Toggle, ToggleGroup);

ToggleGroup* Toggle::Group() const
{
	auto* group = Object().FindAbove<ToggleGroup>();
	return group && group->IsEnabled() ? group : nullptr;
}

void Toggle::OnClick(const PointerEvent&)
{
	const bool mustStayOn = isOn && Group() && !Group()->allowSwitchOff;
	if (IsInteractable() && !mustStayOn)
		SetIsOn(!isOn);
}

void Toggle::Switch(bool value, bool notify)
{
	if (isOn == value)
		return;
	isOn = value;
	if (const ToggleGroup* group = value ? Group() : nullptr) {
		// A listener may switch this one off again during the loop; isOn then stops it.
		for (Toggle* other : group->Toggles()) {
			if (other != this && isOn)
				other->Switch(false, notify);
		}
	}

	// Whoever heard another one go off may have chosen anew.
	if (notify && isOn == value)
		onValueChanged(value);
}

void Toggle::SetLook(Animator& animator) const
{
	Widget::SetLook(animator);
	animator.SetBool("On", isOn);
}

std::vector<Toggle*> ToggleGroup::Toggles() const
{
	auto toggles = Object().FindAllBelow<Toggle>(Search::IncludeInactive);
	std::erase_if(toggles, [this](const Toggle* toggle) { return toggle->Group() != this; });
	return toggles;
}
