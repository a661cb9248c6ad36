/*
 * Gathers the variable-driven components of a view and passes its values on to them in the order
 * they were found. It also holds the comparison behind their conditions.
 */
#include "ingame_ui/animation/variable_modifiers.h"

void VariableModifiers::Gather(const SceneObject& root)
{
	for (VariableModifier* modifier : root.FindAllBelow<VariableModifier>(Search::IncludeInactive)) {
		if (std::ranges::find(modifiers, modifier, &Ref<VariableModifier>::Get) == modifiers.end())
			modifiers.push_back(modifier);
	}
}

void VariableModifiers::Show(ViewVariables& variables) const
{
	for (VariableModifier* modifier : modifiers) {
		// A modifier may have been destroyed since it was gathered.
		if (modifier)
			modifier->UpdateVariables(variables);
	}
	// This comes last, because modifiers compare a value with its previous one to notice a change.
	variables.Settle();
}

void VariableModifiers::ShowOpponentHero(const ViewVariables& variables) const
{
	for (VariableModifier* modifier : modifiers) {
		if (modifier)
			modifier->UpdateOpponentHeroVariables(variables);
	}
}

// The actual value stands on the left: LessThan with a conditionValue of 3 holds for 2, but not
// for 3.
bool ViewConditionMet(ValueCondition condition, int conditionValue, int actualValue)
{
	switch (condition) {
	case ValueCondition::LessThan:
		return actualValue < conditionValue;
	case ValueCondition::GreaterThan:
		return actualValue > conditionValue;
	case ValueCondition::LessThanOrEqual:
		return actualValue <= conditionValue;
	case ValueCondition::GreaterThanOrEqual:
		return actualValue >= conditionValue;
	case ValueCondition::EqualTo:
		return actualValue == conditionValue;
	case ValueCondition::NotEqualTo:
		return actualValue != conditionValue;
	default:
		return false;
	}
}
