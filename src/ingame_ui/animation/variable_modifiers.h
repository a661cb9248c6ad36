#pragma once

// Templates show a view's variables through small components that each watch one or two of them and drive one thing.
// The kinds are in variable_texts.h, variable_bars.h and variable_switches.h.

#include "data/variables.h"
#include "engine/scene/scene_object.h"
#include "ingame_ui/animation/view_variables.h"

// One such component.
class VariableModifier : public Component {
public:
	// After every change of the owner's variables.
	virtual void UpdateVariables(const ViewVariables& /*variables*/) {}

	// After every change of the other side's hero.
	virtual void UpdateOpponentHeroVariables(const ViewVariables& /*variables*/) {}

protected:
	// A part that the template does not name is looked for on the component's own object.
	template <class Part>
	Part& Own(Ref<Part>& part) const
	{
		if (!part)
			part = Object().template FindBelow<Part>(Search::IncludeInactive);
		return *part;
	}
};

// One that can also show a value before it comes true.
class VariablePreviewModifier : public VariableModifier {
public:
	virtual void PreviewChange(VariableId variableId, int value, int maxValue, int prevValue) = 0;
	virtual void CancelPreview(VariableId variableId, int value, int maxValue) = 0;
};

// The variable-driven components of one view.
class VariableModifiers {
public:
	// Adds those on the object and below it, active or not. None is listed twice.
	void Gather(const SceneObject& root);

	// Lets each show the variables, whose changes then count as shown.
	void Show(ViewVariables& variables) const;
	void ShowOpponentHero(const ViewVariables& variables) const;

private:
	std::vector<Ref<VariableModifier>> modifiers;
};

// IsEven and IsOdd never hold here.
bool ViewConditionMet(ValueCondition condition, int conditionValue, int actualValue);
