#pragma once

// The variable-driven components that write or colour a text. In a template:
//     "Text": {...}, "VariableText": {"variable": "BasicDamage"}, "VariableTextColour": {...}

#include "engine/animation/animator.h"
#include "engine/text/text.h"
#include "ingame_ui/animation/variable_modifiers.h"

// Their base. Without a text, it takes that of its own object.
class VariableTextModifier : public VariableModifier {
public:
	Ref<Text> text;

	FIELDS(Optional(text))
};

// One variable: through the format if there is one, else through the text of that key, else as a plain number.
class VariableText : public VariableTextModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override { Write(variables); }

	const VariableNameObject* variable = nullptr;
	std::string formatString;
	std::string locsString;

	FIELDS_WITH_BASE(VariableTextModifier, variable, formatString, locsString)

protected:
	// The text stays as it is when the variable is missing.
	void Write(const ViewVariables& variables);
};

// Two variables, as "3/5" unless there is a format.
class MultiVariableText : public VariableTextModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	const VariableNameObject* currentVariable = nullptr;
	const VariableNameObject* maxVariable = nullptr;
	std::string formatString;

	FIELDS_WITH_BASE(VariableTextModifier, currentVariable, maxVariable, formatString)
};

class VariableCurrentAndMaxText : public MultiVariableText {};

// "3/5", with a second text for a value that may come. Its animator has the bool "Previewing".
class VariableCurrentAndMaxPreviewable : public VariablePreviewModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;
	void PreviewChange(VariableId variableId, int value, int maxValue, int prevValue) override;
	void CancelPreview(VariableId variableId, int value, int maxValue) override;

	const VariableNameObject* currentVariable = nullptr;
	const VariableNameObject* maxVariable = nullptr;
	Ref<Text> text;
	Ref<Text> previewingText;
	Ref<Animator> previewAnimation;

	FIELDS(currentVariable, maxVariable, Optional(text), previewingText, previewAnimation)
};

// A Plimp's delay, which is endless while it is immobile.
class DelayText : public VariableTextModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;
	void SetOverrideDelay(int delay);
};

// A monkey's reload time, which is endless for a temporary one.
class ReloadDelayText : public VariableTextModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	// The turns that are left, instead of the whole time.
	bool useCurrent = false;

	FIELDS_WITH_BASE(VariableTextModifier, useCurrent)
};

// Tells a wounded unit, and one whose maximum was raised, from the rest.
class HealthTextColour : public VariableTextModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	const VariableNameObject* healthvariable = nullptr;
	const VariableNameObject* maxVariable = nullptr;
	Color underColour = Color::kWhite;
	Color overColour = Color::kWhite;

	FIELDS_WITH_BASE(VariableTextModifier, healthvariable, maxVariable, underColour, overColour)
};

// Sets the colour when a variable meets a condition, and otherwise leaves it.
class VariableTextColour : public VariableTextModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	const VariableNameObject* variable = nullptr;

	// Below 0, the variable's base value.
	int compareToValue = -1;
	ValueCondition condition = ValueCondition::LessThan;
	Color colour = Color::kWhite;

	FIELDS_WITH_BASE(VariableTextModifier, variable, compareToValue, condition, colour)
};
