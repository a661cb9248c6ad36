#pragma once

// The variable-driven components that fill an image.

#include "engine/graphics/image.h"
#include "ingame_ui/animation/variable_modifiers.h"

// From 0 to 1. A maximum of 0 leaves a bar empty.
float FillShare(int value, int maxValue);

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

// A bar with a second one behind it, which shows what would be gained or lost.
class VariableMultiFillBar : public VariablePreviewModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;
	void PreviewChange(VariableId variableId, int value, int maxValue, int prevValue) override;
	void CancelPreview(VariableId variableId, int value, int maxValue) override;

	const VariableNameObject* currentVariable = nullptr;
	const VariableNameObject* maxVariable = nullptr;
	Ref<Image> fillbar;
	Ref<Image> previewFillbar;

	FIELDS(currentVariable, maxVariable, fillbar, previewFillbar)
};
