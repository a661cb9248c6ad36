/*
 * Passes a click on to Click only if its place in a quick series allows it.
 */
#include "engine/ui/single_click_button.h"

REGISTER_KINDS(SingleClickButton, RowButton);

void SingleClickButton::OnClick(const PointerEvent& event)
{
	if (event.clickCount <= 1)
		Click();
}

void RowButton::OnClick(const PointerEvent& event)
{
	if (event.clickCount <= 1 || event.clicksHere > 1)
		Click();
}
