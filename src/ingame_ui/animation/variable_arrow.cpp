/*
 * Turns a variable's change into a sign, which decides whether the arrow is active, which way it
 * points and its colour.
 */
#include "ingame_ui/animation/variable_arrow.h"

REGISTER_KINDS(VariableArrow);

int VariableArrow::Direction(const ViewVariables& variables) const
{
	const VariableId id = IdOf(variable);
	if (!variables.Has(id))
		return 0;
	if (!maxVariable)
		return variables.Get(id) - variables.Base(id);
	const int maximum = variables.Get(IdOf(maxVariable));
	// A wound goes before a raised maximum: with a maximum of 5 and a base of 3, a value of 4
	// gives -1, and 5 gives 2.
	return variables.Get(id) < maximum ? -1 : maximum - variables.Base(IdOf(maxVariable));
}

void VariableArrow::UpdateVariables(const ViewVariables& variables)
{
	const int direction = Direction(variables);
	Object().SetActive(direction != 0);
	Object().localRotation = Quaternion::FromEuler({0, 0, direction < 0 ? 180.f : 0.f});
	if (auto* image = Object().GetComponent<Image>())
		image->color = direction < 0 ? loweredColour : raisedColour;
}
