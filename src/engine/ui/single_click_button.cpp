#include "engine/ui/single_click_button.h"

REGISTER_KINDS(SingleClickButton);

void SingleClickButton::OnClick(const PointerEvent& event)
{
	if (event.clickCount <= 1)
		Click();
}
