#pragma once

#include "engine/ui/widget.h"

class ToggleGroup;

// A widget that is on or off. It also sets the bool "On".
class Toggle : public Widget {
public:
	bool IsOn() const { return isOn; }

	// In a group, the toggle that goes off is heard before the one that comes on.
	void SetIsOn(bool value) { Switch(value, true); }
	void SetIsOnWithoutNotify(bool value) { Switch(value, false); }

	// The nearest one above it, if that is enabled.
	ToggleGroup* Group() const;

	void OnClick(const PointerEvent& event) override;

	Event<bool> onValueChanged;

	FIELDS_WITH_BASE(Widget, isOn)

protected:
	void SetLook(Animator& animator) const override;

private:
	void Switch(bool value, bool notify);

	bool isOn = false;
};

// Of the toggles below it, at most one is on.
class ToggleGroup : public Component {
public:
	// Inactive ones too.
	std::vector<Toggle*> Toggles() const;

	// Lets a click switch off the toggle that is on. Code always may.
	bool allowSwitchOff = false;

	FIELDS(allowSwitchOff)
};
