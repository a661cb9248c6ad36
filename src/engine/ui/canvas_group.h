#pragma once

#include "engine/math/color.h"
#include "engine/scene/scene_object.h"

// Fades, colours or switches off an object together with all below it. Nested groups add up.
class CanvasGroup : public Component {
public:
	// What the enabled groups on the object and above it allow.
	static bool AllowsInteraction(const SceneObject& object);
	static bool AllowsPointer(const SceneObject& object);

	float alpha = 1;

	// Multiplies every colour. Grey and flash, from 0 to 1, draw it towards its own brightness and towards white.
	Color tint;
	float grey = 0;
	float flash = 0;

	// Off, the widgets do nothing, but still shield what lies behind them.
	bool interactable = true;

	// Off, the pointer passes through.
	bool blocksPointer = true;

	FIELDS(alpha, tint, grey, flash, interactable, blocksPointer)
};
