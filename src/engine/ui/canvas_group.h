#pragma once

#include "engine/scene/scene_object.h"

// Fades or switches off an interface object together with all below it. Nested groups add up.
class CanvasGroup : public Component {
public:
	// What the enabled groups on the object and above it allow.
	static bool AllowsInteraction(const SceneObject& object);
	static bool AllowsPointer(const SceneObject& object);

	float alpha = 1;

	// Off, the widgets look disabled and do nothing, but still shield what lies behind them.
	bool interactable = true;

	// Off, the pointer passes through.
	bool blocksPointer = true;

	FIELDS(alpha, interactable, blocksPointer)
};
