#pragma once

// More components that show a view's variables.

#include "ingame_ui/animation/variable_bars.h"
#include "ingame_ui/animation/variable_switches.h"
#include "ingame_ui/animation/variable_texts.h"

// One variable as a share of another.
class VariableFillBar : public VariableModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	const VariableNameObject* currentVariable = nullptr;
	const VariableNameObject* maxVariable = nullptr;
	Ref<Image> fillbar;

	FIELDS(currentVariable, maxVariable, fillbar)
};

// One of a row of bars, of which a variable names the one in use: those after it are full, and those before it empty.
class VariableBracketFillBar : public VariableFillBar {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	const VariableNameObject* bracketVariable = nullptr;
	int bracketIndex = 0;

	FIELDS_WITH_BASE(VariableFillBar, bracketVariable, bracketIndex)
};

// One pip of a monkey's ammunition, counted from 1: tinted when it is temporary. In reverse, the pip's empty socket.
class AmmoEnabler : public VariableModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	bool reverse = false;
	int ammoIndex = 1;
	Ref<Image> ammoIcon;
	Color baseColor = Color::kWhite;
	Color tintColor = Color::kWhite;

	FIELDS(reverse, ammoIndex, Optional(ammoIcon), baseColor, tintColor)
};

// Sets a bool to whether the variable relates so to another.
class VariableChangeAnim : public VariableAnim {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	const VariableNameObject* compareVariable = nullptr;
	ValueCondition condition = ValueCondition::LessThan;

	FIELDS_WITH_BASE(VariableAnim, compareVariable, condition)
};

// Writes a variable of the other side's hero.
class OpponentVariableText : public VariableText {
public:
	void UpdateVariables(const ViewVariables&) override {}
	void UpdateOpponentHeroVariables(const ViewVariables& variables) override { Write(variables); }
};

// Sets the colour when a variable relates so to another, and otherwise leaves it.
class VariableCompareTextColour : public VariableTextModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	const VariableNameObject* variable = nullptr;
	const VariableNameObject* targetVariable = nullptr;
	ValueCondition condition = ValueCondition::LessThan;
	Color colour = Color::kWhite;

	FIELDS_WITH_BASE(VariableTextModifier, variable, targetVariable, condition, colour)
};
