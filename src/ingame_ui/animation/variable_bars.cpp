/*
 * Fills two images by a value's share of its maximum. A preview gives the lower value to the front
 * bar and the higher to the other, and while that one is not empty, ordinary updates leave the
 * front bar alone.
 */
#include "ingame_ui/animation/variable_bars.h"

REGISTER_KINDS(VariableMultiFillBar);

float FillShare(int value, int maxValue)
{
	return maxValue > 0 ? Clamp01(static_cast<float>(value) / static_cast<float>(maxValue)) : 0;
}

void VariableMultiFillBar::UpdateVariables(const ViewVariables& variables)
{
	// A preview stays until it is renewed or cancelled, as that of the number does.
	if (previewFillbar->fillAmount == 0)
		fillbar->fillAmount = FillShare(variables.Get(IdOf(currentVariable)), variables.Get(IdOf(maxVariable)));
}

void VariableMultiFillBar::PreviewChange(VariableId, int value, int maxValue, int prevValue)
{
	// A preview from 5 to 3 of 10 fills the front bar to 0.3 and the other to 0.5.
	fillbar->fillAmount = FillShare(std::min(value, prevValue), maxValue);
	previewFillbar->fillAmount = FillShare(std::max(value, prevValue), maxValue);
}

void VariableMultiFillBar::CancelPreview(VariableId, int value, int maxValue)
{
	fillbar->fillAmount = FillShare(value, maxValue);
	previewFillbar->fillAmount = 0;
}
