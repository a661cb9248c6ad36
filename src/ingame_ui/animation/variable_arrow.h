#pragma once

#include "engine/graphics/image.h"
#include "ingame_ui/animation/variable_modifiers.h"

// The triangle at a badge that tells which way its value went: up, or upside down. Without a maximum the value is
// compared with its base; with one, a wounded unit's points down, and that of a raised maximum up. Hidden otherwise.
class VariableArrow : public VariableModifier {
public:
	void UpdateVariables(const ViewVariables& variables) override;

	const VariableNameObject* variable = nullptr;
	const VariableNameObject* maxVariable = nullptr;
	Color raisedColour = Color::kWhite;
	Color loweredColour = Color::kWhite;

	FIELDS(variable, Optional(maxVariable), raisedColour, loweredColour)

private:
	int Direction(const ViewVariables& variables) const;
};
