#pragma once

// The variable-driven components that show or hide their own object, or tell an animator.

#include "common/records/asset_references.h"
#include "engine/animation/animator.h"
#include "engine/graphics/image.h"
#include "ingame_ui/animation/variable_modifiers.h"

// Shown while a variable meets a condition. Nothing changes when the owner lacks the variable.
class VariableEnabler : public VariableModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	const VariableNameObject* variable = nullptr;
	ValueCondition condition = ValueCondition::LessThan;
	int target = 0;

	FIELDS(variable, condition, target)
};

// Shown while a variable relates so to another.
class VariableCompareEnabler : public VariableModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	const VariableNameObject* variable = nullptr;
	const VariableNameObject* targetVariable = nullptr;
	ValueCondition condition = ValueCondition::LessThan;

	FIELDS(variable, targetVariable, condition)
};

// Shown while all conditions of the first list hold and, unless it is empty, one of the second.
class MultiVariableEnabler : public VariableModifier {
public:
	struct VariableGroup {
		const VariableNameObject* variable = nullptr;
		ValueCondition condition = ValueCondition::LessThan;
		int target = 0;

		FIELDS(variable, condition, target)
	};

	// A variable that the owner lacks is logged and left out.
	void UpdateVariables(const ViewVariables& variables) override;

	std::vector<VariableGroup> variableCompares;
	std::vector<VariableGroup> variableOrCompares;

	FIELDS(variableCompares, variableOrCompares)
};

// The base of those that tell an animator: without one, that of their own object.
class VariableAnim : public VariableModifier {
public:
	const VariableNameObject* variable = nullptr;
	Ref<Animator> anim;
	std::string animTrigger;

	FIELDS(variable, Optional(anim), animTrigger)
};

// Fires a trigger when the variable has risen.
class VariableIncreaseAnim : public VariableAnim {
public:
	void UpdateVariables(const ViewVariables& variables) override;
};

// Fires a trigger when it has fallen.
class VariableReduceAnim : public VariableAnim {
public:
	void UpdateVariables(const ViewVariables& variables) override;
};

// Lets the amount of every change float away, with its sign. The template has a "plate" with a Text and an "icon", and removes
// itself.
class VariableChangeAmount : public VariableModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	// From now on amounts stay where they are, although their unit goes on.
	void StayBehind() { staysBehind = true; }

	const VariableNameObject* variable = nullptr;
	TemplateReference amountTemplate{"match/units/amount"};
	SpriteReference icon;

	// Without a colour, a change that way is not shown.
	std::optional<Color> gainColour;
	std::optional<Color> lossColour;

	FIELDS(variable, amountTemplate, icon, gainColour, lossColour)

protected:
	void OnLateUpdate() override;
	void OnDestroy() override;

private:
	Task<> Show(int64_t change, Color colour);

	// Changes in quick succession add up in one amount, which would otherwise cover one another.
	Ref<SceneObject> shown;
	int64_t shownChange = 0;
	double shownAt = 0;
	Vector3 lastPosition;
	bool staysBehind = false;
};
