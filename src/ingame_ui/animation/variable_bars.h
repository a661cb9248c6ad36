#pragma once

// The variable-driven components that fill an image.

#include "engine/graphics/image.h"
#include "ingame_ui/animation/variable_modifiers.h"

// From 0 to 1. A maximum of 0 leaves a bar empty.
float FillShare(int value, int maxValue);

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
