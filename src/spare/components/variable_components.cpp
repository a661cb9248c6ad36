/*
 * Shows a view's variables as bars, pips, animator bools and text colours. The methods read their
 * inputs afresh from the given variables and write straight to the display.
 */
#include "spare/components/variable_components.h"

REGISTER_KINDS(
	VariableFillBar, VariableBracketFillBar, AmmoEnabler, VariableChangeAnim, OpponentVariableText, VariableCompareTextColour);

void VariableFillBar::UpdateVariables(const ViewVariables& variables)
{
	fillbar->fillAmount = FillShare(variables.Get(IdOf(currentVariable)), variables.Get(IdOf(maxVariable)));
}

void VariableBracketFillBar::UpdateVariables(const ViewVariables& variables)
{
	// When the variable is 2, bar 1 is empty, bar 2 shows its share and bar 3 is full.
	const int bracket = variables.Get(IdOf(bracketVariable));
	if (bracket == bracketIndex)
		VariableFillBar::UpdateVariables(variables);
	else
		fillbar->fillAmount = bracket < bracketIndex ? 1 : 0;
}

void AmmoEnabler::UpdateVariables(const ViewVariables& variables)
{
	const int ammo = variables.Get(VariableId::CurrentAmmo);
	// With 2 ammo and 1 temporary, pips 1 to 3 are loaded, and pip 3 is tinted. If the maximum is
	// 4, only socket 4 shows in reverse.
	const bool loaded = ammoIndex <= ammo + variables.Get(VariableId::TempAmmo);
	if (reverse) {
		Object().SetActive(!loaded && ammoIndex <= variables.Get(VariableId::MaxAmmo));
		return;
	}

	Object().SetActive(loaded);
	if (loaded)
		Own(ammoIcon).color = ammoIndex <= ammo ? baseColor : tintColor;
}

void VariableChangeAnim::UpdateVariables(const ViewVariables& variables)
{
	Own(anim).SetBool(
		animTrigger, ViewConditionMet(condition, variables.Get(IdOf(compareVariable)), variables.Get(IdOf(variable))));
}

void VariableCompareTextColour::UpdateVariables(const ViewVariables& variables)
{
	if (ViewConditionMet(condition, variables.Get(IdOf(targetVariable)), variables.Get(IdOf(variable))))
		Own(text).color = colour;
}
