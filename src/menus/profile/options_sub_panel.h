#pragma once

#include "engine/ui/widget.h"

// What takes the place of the options' page for a while. Each kind reads the present state whenever it is enabled.
class OptionsSubPanel : public Component {
public:
	// The player has closed it with one of its own buttons.
	Event<> OnReturnToOptions;

	Ref<Button> closeBtn;
	Ref<Button> closeBG;

	FIELDS(closeBtn, closeBG)

	// Brings what is selected into view, once the panel is enabled: a list is not laid out any earlier.
	virtual void ScrollToSelected() {}

protected:
	void OnCreate() override
	{
		Listen(closeBtn->onClick, [this] { OnReturnToOptions(); });
		Listen(closeBG->onClick, [this] { OnReturnToOptions(); });
	}
};
