#include "engine/ui/widget.h"

// A Button that lets the second click of a double click pass. It is for what the first click may have brought under the
// pointer: the dimmer of a popup, or the next row of a list.
class SingleClickButton : public Button {
public:
	void OnClick(const PointerEvent& event) override
	{
		if (event.clickCount <= 1)
			Click();
	}
};

REGISTER_KINDS(SingleClickButton);
